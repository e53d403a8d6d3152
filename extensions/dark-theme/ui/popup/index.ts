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

function start(): Promise<void> {
  const extras = Promise.all([getFontList(), getInstallationData()]).then(
    ([fonts, installation]) => ({ fonts, installation }),
  );
  return startPage(
    renderBody,
    () => extras,
    () => m('body', null, m(Loader, { hasFailed: true })),
  );
}

function renderBody(props: PopupProps): Spec {
  const { settings, news } = props.data;
  document.documentElement.classList.toggle('preview', settings.previewNewDesign);
  const [newest] = news;
  if (newest && !newest.displayed) props.actions.markNewsAsDisplayed([newest.id]);
  return m(Body, props);
}
