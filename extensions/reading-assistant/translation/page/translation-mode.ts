import { followArrivingPage } from '../../core/arriving-page.ts';
import { CUSTOM_EVENTS } from '../../core/custom-events.ts';
import { generalSettings } from '../../core/general-settings.ts';
import type { PageFollower } from '../../localisation/document-watcher.ts';
import { pageConfig } from '../../localisation/page-config.ts';
import {
  createFullPageTranslationController,
  type FullPageController,
} from './full-page/controller.ts';
import type { FabStatusLight } from './full-page/status-light.ts';
import { resumeRuns } from './unit-mode/kept-runs.ts';
import { placeEarlyButtons, transDesc } from './unit-mode/translate-buttons.ts';

let fullPage: FullPageController | undefined;
/** Without the fragment: a footnote is on the same page. */
let pageAddress = getPageAddress();

/** Has the buttons come with the page: later, they would push away what a finger is on its way to. */
export function startEarlyButtons(): void {
  if (isFullPageMode() || window.top !== window.self) return;
  followArrivingPage(placeEarlyButtons);
}

/** Offers translation as readers have chosen it: with a button at every text, or for the whole page. */
export function startTranslation(statusLightController?: FabStatusLight): void {
  const controller = createFullPageTranslationController({ statusLightController });
  fullPage = controller;
  if (pageConfig.currentPageType) {
    if (isFullPageMode()) {
      controller.checkAutoTranslate();
    } else {
      transDesc();
      resumeRuns();
    }
  }
  document.addEventListener(CUSTOM_EVENTS.MODE_CHANGED, ({ detail }) => {
    controller.clearAllTranslations();
    if (detail.mode === 'full_page') controller.checkAutoTranslate();
    else transDesc();
  });
  document.addEventListener(CUSTOM_EVENTS.AUTO_TRANSLATE_CHANGED, ({ detail }) => {
    if (detail.enabled) controller.checkAutoTranslate();
    else controller.clearAllTranslations();
  });
  document.addEventListener(CUSTOM_EVENTS.FAB_CLICKED, () => {
    controller.handleFabClick();
    // Clearing the page takes them too.
    placeButtons();
  });
}

/** Ends all runs, and makes the page as the site has it. */
export function clearTranslations(): void {
  fullPage?.clearAllTranslations();
}

/** Offers it for what the site adds, too. */
export const translation: PageFollower = {
  onNavigation() {
    const isSamePage = getPageAddress() === pageAddress;
    pageAddress = getPageAddress();
    if (!isFullPageMode()) {
      transDesc();
    } else if (fullPage) {
      if (!isSamePage) fullPage.isPseudoOff = false;
      fullPage.checkAutoTranslate();
    }
  },
  onChange(root) {
    if (isFullPageMode()) fullPage?.handleNewNodes(root);
    else transDesc(root);
  },
};

function placeButtons(): void {
  if (!isFullPageMode()) transDesc();
}

function getPageAddress(): string {
  return location.pathname + location.search;
}

function isFullPageMode(): boolean {
  return generalSettings.translationMode.read() === 'full_page';
}
