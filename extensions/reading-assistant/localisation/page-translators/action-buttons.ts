/*
 * Puts Chinese labels on the submit buttons of the page's forms, both the label now showing and
 * those kept in attributes for later. One table serves both, and its keys are the English labels.
 */
import { showOnButton } from '../submitted-values.ts';

const WAIT = 'Please wait...';

const actions = new Map([
  ['Subscribe', '订阅'],
  ['Unsubscribe', '取消订阅'],
  ['Favorite Tag', '收藏标签'],
  ['Unfavorite Tag', '取消收藏'],
]);

/** The site writes these labels itself when a button has done its work. */
export function translateActionButtons(): void {
  for (const form of document.forms) {
    for (const element of form.querySelectorAll(`[data-disable-with="${WAIT}"]`)) {
      element.setAttribute('data-disable-with', '请稍等…');
    }
    if (form.matches('.ajax-create-destroy')) {
      translateAttribute(form, 'data-create-value');
      translateAttribute(form, 'data-destroy-value');
    }
    const button = form.querySelector<HTMLInputElement>('input[name="commit"]');
    const label = button && actions.get(button.value);
    if (label) showOnButton(button, label);
  }
}

function translateAttribute(form: HTMLFormElement, name: string): void {
  // A missing attribute is looked up as an empty string, which the table lacks, so nothing is
  // written. A label already in Chinese is no key either, so a repeated run leaves it alone.
  const label = actions.get(form.getAttribute(name) ?? '');
  if (label) form.setAttribute(name, label);
}
