/*
 * Keeps the translation state of an element in an attribute on the element itself, so that it can
 * also be found with selectors.
 */
import { TranslationAttribute, TranslationState } from '../../core/translation-marks.ts';

export function getState(element: Element): string | null {
  return element.getAttribute(TranslationAttribute.state);
}

export function setState(element: Element, state: TranslationState): void {
  element.setAttribute(TranslationAttribute.state, state);
}

export function removeState(element: Element): void {
  element.removeAttribute(TranslationAttribute.state);
}

/** Nobody has translated it or is translating it. */
export function isFree(element: Element): boolean {
  // A queued element still counts as free, because its translation has not begun.
  const state = getState(element);
  return state === null || state === TranslationState.queued;
}
