import { isMobile } from '../../shared/platform.ts';
import { startPage } from '../start-page.ts';
import { m, type Spec } from '../tessaline/index.ts';
import { Body } from './body.ts';
import { closeDrawersByEscape } from './close-button.ts';
import { getFontList } from './fonts.ts';
import { getInstallationData } from './installation.ts';
import { setPageLanguage } from './language.ts';
import { fixNotClosingPopupOnNavigation } from './links.ts';
import { Loader } from './loader.ts';
import type { PopupProps } from './popup-props.ts';
import { followHistory } from './redesigned/pages.ts';

setPageLanguage();
fixNotClosingPopupOnNavigation();
closeDrawersByEscape();
if (isMobile) followHistory();
void start();

async function start(): Promise<void> {
  const extras = Promise.all([getFontList(), getInstallationData()]).then(
    ([fonts, installation]) => ({ fonts, installation }),
  );
  const redraw = await startPage(
    renderBody,
    () => extras,
    () => m('body', null, m(Loader, { hasFailed: true })),
  );
  if (redraw) followActiveTab(redraw);
}

/**
 * On a slow line the popup is open before the page is there. It would go on naming the site before,
 * while its switch acts on the new one.
 */
function followActiveTab(redraw: () => void): void {
  // Titles and icons change all the time. Android has no filter for these events.
  browser.tabs.onUpdated.addListener((_tabId, { url, status }, { active }) => {
    if (active && (url || status)) redraw();
  });
}

function renderBody(props: PopupProps): Spec {
  const { settings, news } = props.data;
  document.documentElement.classList.toggle('preview', settings.previewNewDesign);
  const [newest] = news;
  if (newest && !newest.displayed) props.actions.markNewsAsDisplayed([newest.id]);
  return m(Body, props);
}
