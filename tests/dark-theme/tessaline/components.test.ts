/*
 * Drives the component side of the library in a real page: state, hooks, removal and recovery
 * after errors. The tests share one page and mostly draw onto its body, so a drawing starts from
 * whatever the test before left there. Work is done in a single `evaluate` per case, and plain
 * results such as text or markup come back for comparison.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { openLibraryPage, type Library } from './library-page.ts';

declare const module: Library;

let page: Page;

beforeAll(async () => {
  page = await openLibraryPage();
});

test('a change of state draws the component alone, and lasts when its parent draws', async () => {
  const result = await page.evaluate(() => {
    const { m, render, useState, withState } = module;
    let drawings = 0;
    const Counter = withState(({ unit }: { unit: string }) => {
      const { state, setState } = useState({ count: 0, isOn: true });
      // Names only `count`; `isOn` is still true in the final text, so changes are merged into the
      // state. Each drawing makes a new listener with the current count, which is how two clicks
      // reach 2.
      const onclick = () => setState({ count: state.count + 1 });
      return m('button', { onclick }, `${state.count} ${unit} ${state.isOn}`);
    });
    const Page = (props: { unit: string }) => {
      drawings++;
      return m('div', null, m(Counter, props));
    };
    render(document.body, m(Page, { unit: 'px' }));
    document.querySelector('button')!.click();
    document.querySelector('button')!.click();
    // Still 1, from the first drawing: the clicks drew `Counter` without calling `Page`.
    const drawingsAfterClicks = drawings;
    render(document.body, m(Page, { unit: 'em' }));
    return { drawingsAfterClicks, text: document.body.textContent };
  });
  expect(result).toEqual({ drawingsAfterClicks: 1, text: '2 em true' });
});

test('hooks get the nodes of now, after whatever drawing', async () => {
  const calls = await page.evaluate(() => {
    const { getComponentContext, m, render } = module;
    const heard: string[] = [];
    let tags = ['a', 'b'];
    let refresh = () => {};
    const Changing = () => {
      const context = getComponentContext()!;
      // Kept outside so that the test can draw the component without its parent.
      refresh = context.refresh;
      const listen =
        (event: string) =>
        (...nodes: (Node | null)[]) =>
          void heard.push(`${event} ${nodes.map((node) => node?.nodeName.toLowerCase()).join()}`);
      context.onCreate(listen('create'));
      context.onUpdate(listen('update'));
      context.onRemove(listen('remove'));
      return tags.map((tag) => m(tag));
    };
    render(document.body, m(Changing));
    tags = ['i'];
    render(document.body, m(Changing));
    tags = ['s', 'u'];
    // The third drawing comes from the component itself, yet the removal that follows has to name
    // `s` and `u`, not the nodes of the last `render`.
    refresh();
    render(document.body, null);
    return heard;
  });
  expect(calls).toEqual(['create a,b', 'update i', 'update s,u', 'remove s,u']);
});

test('a component that is gone stays away, whoever asks for it', async () => {
  const html = await page.evaluate(() => {
    const { m, render, useState, withState } = module;
    let change = (_changes: object) => {};
    const Inner = withState(() => {
      const { setState } = useState({});
      change = setState;
      // Asks while it is being removed, and again later.
      return m('p', { onremove: () => setState({ isGone: true }) }, 'Inner');
    });
    const Outer = () => m('div', null, m(Inner));
    render(document.body, [m(Outer), m('hr')]);
    // The `null` keeps the place of `Outer`, so the `hr` stays the second child and only the
    // component goes.
    render(document.body, [null, m('hr')]);
    // By now the component has no place in the page. Drawing it again would put a paragraph beside
    // the `hr`.
    change({ isGone: true });
    return document.body.innerHTML;
  });
  expect(html).toBe('<hr>');
});

test('state can change while the component is still being drawn into the page', async () => {
  const html = await page.evaluate(() => {
    const { m, render, useState, withState } = module;
    const Measured = withState(() => {
      const { state, setState } = useState({ tag: '' });
      // Runs during the first `render`, before it has returned, and asks for a second drawing with
      // the tag `B`.
      const oncreate = ({ tagName }: Element) => setState({ tag: tagName });
      return [m('b', { oncreate }), m('i', null, state.tag), state.tag ? m('u') : null];
    });
    render(document.body, [m('p'), m(Measured), m('hr')]);
    return document.body.innerHTML;
  });
  // The `u` appears only in that second drawing and must still land before the `hr`, inside the
  // room that belongs to the component.
  expect(html).toBe('<p></p><b></b><i>B</i><u></u><hr>');
});

test.each([
  { wrong: 'setState', error: 'Setting state during unboxing causes infinite loop' },
  { wrong: 'refresh', error: 'Calling refresh during unboxing causes infinite loop' },
  { wrong: 'useState', error: '`useState()` should be called inside a component' },
])('$wrong at the wrong moment is refused', async ({ wrong, error }) => {
  const drawing = page.evaluate((what) => {
    const { getComponentContext, m, render, useState, withState } = module;
    const Wrong = () => {
      if (what === 'refresh') getComponentContext()!.refresh();
      else useState({}).setState({});
      return null;
    };
    // A detached element takes the failed drawing, so the body shared with the other tests is not
    // touched.
    render(document.createElement('div'), m(what === 'setState' ? withState(Wrong) : Wrong));
  }, wrong);
  await expect(drawing).rejects.toThrow(error);
});

test('a drawing that fails is followed by one that works', async () => {
  const result = await page.evaluate(() => {
    const { m, sync, useState, withForms, withState } = module;
    // Its input ends up without a `value` attribute in the expected markup, whereas the plain one
    // outside has it.
    const Fragile = withForms(({ fails }: { fails: boolean }) => {
      // Thrown after the body, the first input and the counter have been described, so the failure
      // hits a drawing that is already under way.
      if (fails) throw new Error('On purpose');
      return m('input', { value: 'inside' });
    });
    const Counter = withState(() => {
      const { state, setState } = useState({ count: 0 });
      return m('button', { onclick: () => setState({ count: state.count + 1 }) }, `${state.count}`);
    });
    const Body = ({ fails = false }) =>
      m('body', null, m('input', { value: 'outside' }), m(Counter), m(Fragile, { fails }), m('hr'));
    const draw = (fails: boolean) => {
      try {
        sync(document.body, m(Body, { fails }));
      } catch {
        return 'failed';
      }
      document.querySelector('button')!.click();
      return document.body.innerHTML;
    };
    return [draw(false), draw(true), draw(false), draw(false)];
  });
  const drawn = (count: number) => `<input value="outside"><button>${count}</button><input><hr>`;
  // The failed drawing costs the counter its state: the third one starts again at 0 and the click
  // makes it 1, the fourth goes on to 2. The markup is complete each time, with nothing doubled.
  expect(result).toEqual([drawn(1), 'failed', drawn(1), drawn(2)]);
});

test('a press brings back a page whose hook has failed', async () => {
  const html = await page.evaluate(() => {
    const { m, render, useState, withState } = module;
    let fails = true;
    const Switch = withState(() => {
      const { state, setState } = useState({ isOn: false });
      const onupdate = () => {
        if (fails) throw new Error('On purpose');
      };
      return m('button', { onclick: () => setState({ isOn: !state.isOn }), onupdate }, 'Press');
    });
    render(document.body, [m(Switch), m('hr')]);
    const press = () => document.querySelector('button')!.click();
    // An error in a listener goes to the window instead of the caller of `click()`. Cancelling the
    // event keeps this expected one from being reported; `once` leaves later errors visible.
    addEventListener('error', (event) => event.preventDefault(), { once: true });
    press();
    fails = false;
    // Removed behind the library's back. `Switch` draws only its button, so the rule can return
    // only if the press after the failure draws the whole container again.
    document.querySelector('hr')!.remove();
    press();
    return document.body.innerHTML;
  });
  expect(html).toBe('<button>Press</button><hr>');
});
