import { isMobile } from '../shared/platform.ts';
import type { UIDataRecord } from '../shared/ui-data.ts';
import { Connector } from './connector.ts';
import type { PageBodyProps } from './page-props.ts';
import { ignoreStrayTaps } from './stray-taps.ts';
import { m, sync, type Spec } from './tessaline/index.ts';

/**
 * Draws a page's body when it opens and whenever the background reports a change. Some pages are
 * drawn from more than its data: `loadExtras` gives that anew for each drawing.
 *
 * Gives what draws the page once more, or null when it could not start.
 */
export async function startPage<Extras extends object = object>(
  describeBody: (props: PageBodyProps & Extras) => Spec,
  loadExtras?: (actions: Connector) => Promise<Extras>,
  describeFailure = describeMissingData,
): Promise<(() => void) | null> {
  document.documentElement.classList.toggle('mobile', isMobile);
  ignoreStrayTaps();
  const actions = new Connector();
  addEventListener('unload', () => actions.disconnect(), { passive: true });

  let latest: Promise<[UIDataRecord, Extras | undefined]> | null = null;
  const draw = async (data: UIDataRecord | Promise<UIDataRecord>) => {
    const request = Promise.all([data, loadExtras?.(actions)]);
    latest = request;
    const [newData, extras] = await request;
    // A later change may have been answered sooner.
    if (request !== latest) return;
    sync(document.body, describeBody({ ...(extras as Extras), data: newData, actions }));
  };

  try {
    await draw(actions.getData());
  } catch (error) {
    console.error(error);
    sync(document.body, describeFailure());
    return null;
  }
  actions.subscribeToChanges((data) => void draw(data));
  return () => void draw(actions.getData());
}

function describeMissingData(): Spec {
  const text = 'Noctilumen can’t show this page. Close it and open it again.';
  return m('body', null, m('p', { role: 'alert' }, text));
}
