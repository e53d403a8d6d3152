import {
  toSelector,
  TranslationAttribute,
  TranslationClass,
  TranslationState,
} from '../../core/translation-marks.ts';
import { findWithin } from '../../core/find-within.ts';
import { removeState } from './translation-state.ts';
import { findChild, removeTranslation, unwrap } from './wrapped-content.ts';

const OUTPUT = toSelector(
  TranslationClass.translated,
  TranslationClass.translatedTitle,
  TranslationClass.translatedTag,
  TranslationClass.translatedTags,
  TranslationClass.lineStart,
);

/** Makes a unit as the site had it. */
export function unwrapUnit(unit: Element): void {
  removeTranslation(unit, TranslationClass.translated);
  const original = findChild(unit, TranslationClass.original);
  if (original) unwrap(original);
  removeState(unit);
  unit.removeAttribute(TranslationAttribute.lineBreaksSplit);
  unit.removeAttribute(TranslationAttribute.indentCleaned);
}

/**
 * Makes the failed units of a region, which may be one itself, ready to be translated again, and
 * gives them in order.
 */
export function resetFailedUnits(container: Element): Element[] {
  const units = findWithin(
    container,
    `[${TranslationAttribute.state}="${TranslationState.error}"]`,
  );
  for (const unit of units) unwrapUnit(unit);
  return units;
}

/**
 * Removes translations and their marks from a region. A full clean-up is for the whole page: it
 * takes the translate buttons too. Titles are restored by who translated them.
 */
export function deepCleanup(container: Element, isFullCleanup = false): void {
  const buttons = `.${TranslationClass.translateButton}`;
  removeAll(container, `.${TranslationClass.regionError}`);
  if (isFullCleanup) removeAll(container, buttons);
  for (const unit of findWithin(container, `[${TranslationAttribute.state}]:not(${buttons})`)) {
    unwrapUnit(unit);
  }
  removeAll(container, OUTPUT);
  for (const block of container.querySelectorAll(`.${TranslationClass.textBlock}`)) unwrap(block);
  removeAttribute(container, TranslationAttribute.lineBreaksSplit);
  for (const original of container.querySelectorAll(`.${TranslationClass.originalTag}`)) {
    if (original.parentElement) removeState(original.parentElement);
    unwrap(original);
  }
  if (isFullCleanup) removeAttribute(container, TranslationAttribute.handled);
}

function removeAll(container: Element, selector: string): void {
  for (const element of container.querySelectorAll(selector)) element.remove();
}

function removeAttribute(container: Element, name: string): void {
  for (const element of findWithin(container, `[${name}]`)) element.removeAttribute(name);
}
