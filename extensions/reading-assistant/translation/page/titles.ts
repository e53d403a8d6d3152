/*
 * Has headings translated by way of a hidden copy of their text, which the engine treats as one
 * more unit. getOrPrepareTitle makes the copy and enters a record in the shared registry, keyed by
 * the heading element. The renderer from createRenderer then puts the translation beside the
 * wrapped original, or an error with a retry after the heading. A record stays with the controller
 * that made it until clearForController or clearAll takes it out and gives the heading its own
 * content back.
 */
import { AdvancedTranslationCleaner } from '../../core/translation-cleaner.ts';
import { toSelector, TranslationClass, TranslationState } from '../../core/translation-marks.ts';
import { isChapterNumber } from '../chapter-number.ts';
import { parseMarkup } from '../../core/markup.ts';
import type { UnitResult } from '../types.ts';
import { createErrorDisplay } from './error-display.ts';
import { createTranslatedSpan, type UnitRenderer } from './renderer.ts';
import { getState, removeState, setState } from './translation-state.ts';
import {
  addTranslation,
  findChild,
  removeTranslation,
  unwrap,
  wrapContent,
} from './wrapped-content.ts';

/** A title that somebody translates or has translated. */
export interface TitleRecord {
  /**
   * The only controller id for which getOrPrepareTitle hands this record out again.
   */
  ownerId: string;
  titleNode: Element;
  /** Holds the title's text, out of sight, for the engine to translate. */
  tempDiv: HTMLElement;
  /**
   * What was sent for translation: for a chapter with a number link, only the name after it.
   */
  originalText: string;
  isChapterTitle: boolean;
  errorElement?: HTMLElement | undefined;
}

const TITLES = 'h2.title.heading, h3.title, .news.module .header h3.heading';
const CHAPTER_TITLE = 'h3.title';
const WORK_TITLE = 'h2.title.heading';
/** Between the number of a chapter, which is a link, and its name. */
const LEADING_COLON = /^[:：]\s*/;
/**
 * The hidden copy and an earlier translation are listed too, so that getTitleText reads nothing
 * but the original.
 */
const NOT_TRANSLATED = `img, svg, ${toSelector(TranslationClass.titleUnit, TranslationClass.translatedTitle)}`;

/**
 * Keyed by element, so a heading has at most one record and one owner.
 */
const registry = new Map<Element, TitleRecord>();
let nextId = 1;

/** Several regions can lead to the same title, which the first of them translates. */
export const TitleTranslationManager = {
  generateId(): string {
    return `ctrl_${nextId++}`;
  },

  /** The title that belongs to a region, or the region itself if it is one. */
  findTitleNode(region: Element): Element | null {
    if (region.matches(TITLES)) return region;
    // A chapter's own title goes before the work's; a preface without one falls through to the
    // work title below.
    const chapterTitle = findPrefaceBefore(region)?.querySelector(CHAPTER_TITLE);
    if (chapterTitle) return chapterTitle;
    const preface = region.closest('.preface.group') ?? document.querySelector('.preface.group');
    return preface?.querySelector(WORK_TITLE) ?? null;
  },

  /** Nothing for a title that says no more than a chapter's number. */
  extractTextToTranslate(
    title: Element,
  ): { textToTranslate: string; isChapterTitle: boolean } | undefined {
    const isChapterTitle = title.matches(CHAPTER_TITLE);
    const textToTranslate = isChapterTitle ? getChapterName(title) : getTitleText(title);
    return textToTranslate ? { textToTranslate, isChapterTitle } : undefined;
  },

  /** Nothing for a title that somebody else translates or has translated. */
  getOrPrepareTitle(region: Element, controllerId: string): TitleRecord | undefined {
    const titleNode = this.findTitleNode(region);
    if (!titleNode) return undefined;
    const known = registry.get(titleNode);
    // A controller that starts again gets its own record back instead of a second hidden copy.
    if (known) return known.ownerId === controllerId ? known : undefined;
    if (isTranslated(titleNode)) return undefined;
    // Read before the hidden copy is appended, or the text would be in the heading twice.
    const text = this.extractTextToTranslate(titleNode);
    if (!text) return undefined;
    const tempDiv = document.createElement('span');
    tempDiv.className = TranslationClass.titleUnit;
    tempDiv.style.display = 'none';
    tempDiv.append(text.textToTranslate);
    titleNode.append(tempDiv);
    const record: TitleRecord = {
      ownerId: controllerId,
      titleNode,
      tempDiv,
      originalText: text.textToTranslate,
      isChapterTitle: text.isChapterTitle,
    };
    registry.set(titleNode, record);
    return record;
  },

  /** Shows the result of the title's hidden text. */
  createRenderer(record: TitleRecord, onRetry: (unit: Element) => void): UnitRenderer {
    // Any status but success counts as a failure, and its content is then the message to show.
    return (_unit, { status, content }: UnitResult) => {
      if (status === 'success') this.renderSuccess(record, content);
      else this.renderError(record, content, onRetry);
    };
  },

  /** @param translation as markup */
  renderSuccess(record: TitleRecord, translation: string): void {
    const { titleNode, tempDiv, originalText, isChapterTitle } = record;
    // Only the text is taken from the markup; tags in the translation do not reach the heading.
    const { textContent } = parseMarkup(translation).content;
    const text = AdvancedTranslationCleaner.cleanTitle(textContent, originalText);
    // Has to go before the wrapping, so that the hidden copy is no part of the original that
    // translateChapterTitle clones.
    tempDiv.remove();
    const original = wrapContent(titleNode, TranslationClass.originalTitle);
    removeTranslation(titleNode, TranslationClass.translatedTitle);
    const span = createTranslatedSpan(TranslationClass.translatedTitle);
    span.append(...(isChapterTitle ? translateChapterTitle(original, text) : [text]));
    addTranslation(titleNode, span);
    // From here on isTranslated holds for the heading, even for callers that do not find it in the
    // registry.
    setState(titleNode, TranslationState.translatedTitle);
    removeError(record);
  },

  renderError(record: TitleRecord, message: string, onRetry: (unit: Element) => void): void {
    const { titleNode, tempDiv } = record;
    // The hidden unit is marked as well as the visible heading, so the retry below has to reset
    // both.
    for (const element of [titleNode, tempDiv]) setState(element, TranslationState.error);
    removeError(record);
    record.errorElement = createErrorDisplay(message, () => {
      removeError(record);
      setState(titleNode, TranslationState.queued);
      // Without a state the unit is free again in the sense of isFree, and can be handed to the
      // engine once more.
      removeState(tempDiv);
      onRetry(tempDiv);
    });
    titleNode.after(record.errorElement);
  },

  clearForController(controllerId: string): void {
    // A Map allows the current entry to be deleted while it is iterated, which _clearRecord does.
    for (const record of registry.values()) {
      if (record.ownerId === controllerId) this._clearRecord(record);
    }
  },

  clearAll(): void {
    for (const record of registry.values()) this._clearRecord(record);
  },

  // Works at every stage of a record: the wrapper is looked up first, and removing a hidden copy
  // or an error that is already gone does nothing.
  _clearRecord(record: TitleRecord): void {
    const { titleNode, tempDiv } = record;
    registry.delete(titleNode);
    removeState(titleNode);
    const original = findChild(titleNode, TranslationClass.originalTitle);
    if (original) unwrap(original);
    removeTranslation(titleNode, TranslationClass.translatedTitle);
    tempDiv.remove();
    removeError(record);
  },
};

/**
 * Takes the nearest preface among the earlier siblings, and only then one directly under the
 * surrounding chapter.
 */
function findPrefaceBefore(region: Element): Element | undefined {
  let sibling = region.previousElementSibling;
  while (sibling && !sibling.classList.contains('preface')) {
    sibling = sibling.previousElementSibling;
  }
  if (sibling) return sibling;
  const { parentElement } = region;
  return parentElement?.classList.contains('chapter')
    ? findChild(parentElement, 'preface')
    : undefined;
}

function isTranslated(title: Element): boolean {
  return (
    getState(title) === TranslationState.translatedTitle ||
    title.querySelector(`.${TranslationClass.translatedTitle}`) !== null
  );
}

function getChapterName(title: Element): string {
  const text = title.textContent.trim();
  const link = title.querySelector('a');
  // Without a link, a bare number gives an empty string, which extractTextToTranslate turns into
  // nothing to translate.
  if (!link) return isChapterNumber(text) ? '' : text;
  // With the link "Chapter 2", the title "Chapter 2: The Storm" becomes ": The Storm" and then
  // "The Storm"; a title that is only the link becomes empty.
  return text
    .replace(link.textContent, () => '')
    .trim()
    .replace(LEADING_COLON, '');
}

function getTitleText(title: Element): string {
  // Works on a copy, since removing the parts from the heading itself would take them off the
  // page.
  const copy = title.cloneNode(true) as Element;
  for (const part of copy.querySelectorAll(NOT_TRANSLATED)) part.remove();
  return copy.textContent.trim();
}

/** Keeps the link with the chapter's number, and puts the translation in place of its name. */
function translateChapterTitle(original: Element, text: string): Node[] {
  const copy = original.cloneNode(true) as Element;
  const link = copy.querySelector('a');
  if (!link) return [document.createTextNode(text)];
  // Drops the old name but keeps what stands before the link, so "Chapter 2: The Storm" is cut to
  // "Chapter 2" before the translated name is added.
  while (link.nextSibling) link.nextSibling.remove();
  copy.append(`: ${text}`);
  // The list of child nodes is live; the array stays whole while the caller moves the nodes into
  // its span.
  return [...copy.childNodes];
}

function removeError(record: TitleRecord): void {
  // Also called before a new error is made, so that repeated failures do not pile up after the
  // heading.
  record.errorElement?.remove();
  record.errorElement = undefined;
}
