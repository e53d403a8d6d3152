/*
 * Holds the popup's main page and theme page side by side and marks one of them as active. The
 * store names the active page, and each move changes it, redraws and then places the focus. On
 * mobile, opening the theme page adds a history entry, so that the back gesture and the Back
 * button both return by way of popstate. This needs followHistory to have been called.
 */
import { isMobile } from '../../../shared/platform.ts';
import { Button } from '../../controls/button.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { openSettings } from '../actions.ts';
import type { PopupProps } from '../popup-props.ts';
import { MainPage } from './main-page.ts';
import { ThemePage } from './theme-page.ts';

/**
 * The popstate listener lives outside the component. Each render of Pages puts its own goBack
 * here, so the listener calls the latest one, or nothing before the first render.
 */
let goBackInLatest: (() => void) | null = null;

/** Lets the device's back gesture lead from the theme page to the main page. */
export function followHistory(): void {
  addEventListener('popstate', () => goBackInLatest?.(), { passive: true });
}

export function Pages(props: PopupProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<{ activePage: 'main' | 'theme' }>({ activePage: 'main' });

  function onThemeNavClick(): void {
    // Gives the back gesture an entry to use up, instead of leaving the popup's document.
    if (isMobile) history.pushState(undefined, '');
    store.activePage = 'theme';
    context.refresh();
    // Comes after the refresh, since the selector relies on the class that the new render sets.
    focusFirst('.page--active :is(button, input, [tabindex="0"])');
  }

  function goBack(): void {
    // A popstate may also arrive while the main page is showing; the focus then stays where it is.
    if (store.activePage === 'main') return;
    store.activePage = 'main';
    context.refresh();
    focusFirst('.theme-group__more-button');
  }
  goBackInLatest = goBack;

  function onBackClick(): void {
    // The popstate that follows runs goBack. Calling goBack directly would leave the added history
    // entry behind.
    if (isMobile) history.back();
    else goBack();
  }

  return m(
    'div',
    { class: 'page-viewer' },
    m(
      Page,
      { active: store.activePage === 'main' },
      m(MainPage, { ...props, onThemeNavClick, onSettingsNavClick: () => void openSettings() }),
    ),
    m(
      Page,
      { active: store.activePage === 'theme', onBackButtonClick: onBackClick },
      m(ThemePage, props),
    ),
  );
}

interface PageProps {
  active: boolean;
  /** The first page has no way back. */
  onBackButtonClick?: () => void;
}

function Page({ active, onBackButtonClick }: PageProps, content?: Child): Child {
  return m(
    'div',
    { class: ['page', { 'page--active': active }] },
    m('div', { class: 'page__content' }, content),
    onBackButtonClick
      ? m(Button, { class: 'page__back-button', onclick: onBackButtonClick }, 'Back')
      : null,
  );
}

/** Some of the elements may be out of use. */
function focusFirst(selector: string): void {
  for (const element of document.querySelectorAll<HTMLElement>(selector)) {
    element.focus();
    // An element that cannot take the focus ignores the call, so the loop goes on until one has
    // really received it.
    if (element === document.activeElement) return;
  }
}
