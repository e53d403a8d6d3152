import { Logger } from '../../core/logger.ts';
import {
  PLAYERS,
  toSelector,
  TranslationClass,
  TranslationState,
} from '../../core/translation-marks.ts';
import { getTargetLanguage } from '../languages.ts';
import { sanitizeMarkup } from '../markup-sanitizer.ts';
import { parseMarkup } from '../../core/markup.ts';
import type { UnitResult } from '../types.ts';
import { createRetryButton, describeFailure } from './error-display.ts';
import { setState } from './translation-state.ts';
import { addTranslation, removeTranslation, wrapContent } from './wrapped-content.ts';

/** Shows the result of a unit that has a form of its own. */
export type UnitRenderer = (unit: Element, result: UnitResult) => void;

/** Links find only what has a place on the page, and players stay in sight. */
const KEPT_PARTS = `[id], a[name], ${PLAYERS}`;

/** Writes the results of units into the page. The page's styles decide what of them shows. */
export class RenderDelegate {
  readonly #customRenderers: Map<Element, UnitRenderer>;

  constructor(customRenderers = new Map<Element, UnitRenderer>()) {
    this.#customRenderers = customRenderers;
  }

  applyResult(unit: Element, result: UnitResult, onRetry: (unit: Element) => void): void {
    const renderCustom = this.#customRenderers.get(unit);
    if (!renderCustom) {
      renderTranslation(unit, result, onRetry);
      return;
    }
    try {
      renderCustom(unit, result);
    } catch (error) {
      Logger.error('Translation', '自定义渲染失败', error);
      setState(unit, TranslationState.error);
    }
  }
}

/** Translations are in another language than the page, and may run the other way. */
export function createTranslatedSpan(className: string): HTMLSpanElement {
  const span = document.createElement('span');
  span.className = className;
  span.lang = getTargetLanguage();
  span.dir = 'auto';
  return span;
}

function renderTranslation(
  unit: Element,
  { status, content }: UnitResult,
  onRetry: (unit: Element) => void,
): void {
  const original = wrapContent(unit, TranslationClass.original);
  original.classList.toggle(TranslationClass.kept, original.querySelector(KEPT_PARTS) !== null);
  removeTranslation(unit, TranslationClass.translated);
  const isTranslated = status === 'success';
  const span = isTranslated
    ? createTranslatedSpan(TranslationClass.translated)
    : document.createElement('span');
  if (isTranslated) {
    span.append(readTranslation(content, original));
  } else {
    span.className = `${TranslationClass.translated} ${TranslationClass.error}`;
    const retry = createRetryButton(() => onRetry(unit));
    span.append(describeFailure(content), retry);
  }
  addTranslation(unit, span);
  markRepeatedParts(span);
  setState(unit, isTranslated ? TranslationState.translated : TranslationState.error);
}

function readTranslation(markup: string, original: Element): DocumentFragment {
  const { content } = sanitizeMarkup(getTranslation(markup), original);
  for (const player of content.querySelectorAll(PLAYERS)) removeWithFrame(player);
  return content;
}

/** Without its player, the frame that a skin gives it would be a hole in the translation. */
function removeWithFrame(part: Element): void {
  const frame = part.parentElement;
  part.remove();
  if (frame && !frame.firstElementChild && !frame.textContent.trim()) removeWithFrame(frame);
}

/** They would stand on those of the original. */
function markRepeatedParts(translation: Element): void {
  for (const part of translation.querySelectorAll(':scope > [class]')) {
    if (getComputedStyle(part).position !== 'absolute') continue;
    part.classList.add(TranslationClass.repeated);
  }
}

/** A unit that was sent with the wrapper of its original came back with it. */
function getTranslation(markup: string): string {
  if (!markup.includes(TranslationClass.original)) return markup;
  const wrappers = toSelector(TranslationClass.original, TranslationClass.translated);
  return parseMarkup(markup).content.querySelector(wrappers)?.innerHTML ?? markup;
}
