/*
 * Translates the tag links of a region and appends each translation to its link. The links are
 * collected, put into groups and sent group by group. A group that fails in a way one text may
 * have caused is halved and goes back through the same loop, until the refused tag stands alone.
 * Its error is thrown only after the other groups had their turn, so a run can reject although
 * most of its tags are translated.
 */
import { Logger } from '../../core/logger.ts';
import { keepSelection } from '../../core/keep-selection.ts';
import { keepReadingPlace } from '../../core/reading-place.ts';
import { AdvancedTranslationCleaner } from '../../core/translation-cleaner.ts';
import { TranslationClass, TranslationState } from '../../core/translation-marks.ts';
import { findWord } from '../../localisation/text-lookup.ts';
import { getTargetLanguage } from '../languages.ts';
import { parseMarkup } from '../../core/markup.ts';
import { translateParagraphs } from '../paragraph-pipeline.ts';
import { ProfileManager } from '../parameter-profiles.ts';
import { getValidEngineName } from '../services.ts';
import { mayOneTextBeToBlame, TranslationError } from '../translation-error.ts';
import type { CancellationCheck, UnitResult } from '../types.ts';
import { createTranslatedSpan } from './renderer.ts';
import { setState } from './translation-state.ts';
import { findChild, wrapContent } from './wrapped-content.ts';

/** In the order in which their tags are sent. */
const TAG_SELECTORS = [
  'dd.fandom a.tag',
  'dd.relationship a.tag',
  'dd.character a.tag',
  'dd.freeform a.tag',
  'dd.series a:not(.previous):not(.next)',
  'dd.collections a',
  'li.fandoms a.tag',
  'li.relationships a.tag',
  'li.characters a.tag',
  'li.freeforms a.tag',
  'a.tag:not(.rating):not(.warning):not(.category)',
  'a[class^="cloud"]',
];
/** The site's own words, and the fandoms in the heading of a work. */
const FIXED_TAGS = '.rating, .warnings, .category, .warning, h5.fandoms';
/**
 * Matches only while the parent lacks the class `ao3-blocker-unhide`, so a link left out now can
 * be picked up by a later run.
 */
const FOLDED_WORK = ':not(.ao3-blocker-unhide) > .ao3-blocker-cut';
/** They describe one work, and are understood together. */
const TAGS_OF_WORK = 'dl.work.meta, .blurb';

export interface TagOptions {
  containerElement: Element;
  isCancelled: CancellationCheck;
  knownFromLang?: string;
  /** Leaves a region alone that is in the target language. */
  skipTargetLanguage?: boolean;
}

/** Gives the region once its tags are dealt with, nothing when the run was cancelled. */
export async function runTagsTranslationEngine(options: TagOptions): Promise<Element | undefined> {
  const { containerElement, isCancelled, knownFromLang = 'auto', skipTargetLanguage } = options;
  if (isCancelled()) return undefined;
  if (skipTargetLanguage && knownFromLang === getTargetLanguage()) {
    setState(containerElement, TranslationState.skipped);
    return containerElement;
  }
  const tags = extractTagsToTranslate(containerElement);
  // The tags of one work stay in a single group, whatever their length; `chunk_size` limits only
  // the other lists.
  const groups = containerElement.closest(TAGS_OF_WORK) ? [tags] : splitTags(tags);
  await translateGroups(groups, isCancelled, knownFromLang);
  return isCancelled() ? undefined : containerElement;
}

function extractTagsToTranslate(container: Element): Element[] {
  const links = TAG_SELECTORS.flatMap((selector) => [...container.querySelectorAll(selector)]);
  // The selectors overlap, and the set keeps a link at its first match. The order is therefore
  // that of `TAG_SELECTORS`, not that of the page.
  return [...new Set(links)].filter(needsTranslation);
}

function prepareTagDOM(link: Element): Element {
  return wrapContent(link, TranslationClass.originalTag);
}

function renderTagTranslation(link: Element, { content }: UnitResult): void {
  if (findChild(link, TranslationClass.translatedTag)) return;
  // Only the text of the answer is used, so markup in it does not reach the link.
  const { textContent } = parseMarkup(content).content;
  const span = createTranslatedSpan(TranslationClass.translatedTag);
  span.append(AdvancedTranslationCleaner.smartStripPunctuation(textContent));
  link.append(span);
  setState(link, TranslationState.translated);
}

/**
 * A link whose translation failed has no translated tag and is collected again by the next run.
 * Text of digits alone, such as "2019", is left out, but "2019 AU" is sent.
 */
function needsTranslation(link: Element): boolean {
  if (link.closest(FIXED_TAGS) || link.closest(FOLDED_WORK)) return false;
  if (findChild(link, TranslationClass.translatedTag)) return false;
  const text = getTagText(link);
  return text !== '' && !/^\d+$/.test(text) && !findWord(text);
}

/**
 * Once a link is wrapped, only its original is read, so an appended translation counts neither as
 * text nor towards the length.
 */
function getTagText(link: Element): string {
  return (findChild(link, TranslationClass.originalTag) ?? link).textContent.trim();
}

/** The letter of an index can have hundreds of tags, too many for one answer. */
function splitTags(links: Element[]): Element[][] {
  const { chunk_size } = ProfileManager.getParamsByEngine(getValidEngineName());
  const groups: Element[][] = [];
  // No room at first makes the first tag open a group. With a `chunk_size` of 100, lengths of 60,
  // 50 and 40 give two groups: 60 leaves 40, too little for 50, which opens the second and leaves
  // 50 for the 40. A tag longer than the limit gets a group to itself.
  let room = 0;
  for (const link of links) {
    const { length } = getTagText(link);
    if (length > room) {
      groups.push([]);
      room = chunk_size;
    }
    groups.at(-1)?.push(link);
    room -= length;
  }
  return groups;
}

/** One after the other. A tag that the service refuses keeps none of the others back. */
async function translateGroups(
  groups: Element[][],
  isCancelled: CancellationCheck,
  knownFromLang: string,
): Promise<void> {
  let refusal: unknown;
  for (const links of groups) {
    if (links.length === 0 || isCancelled()) continue;
    try {
      await translateTags(links, isCancelled, knownFromLang);
    } catch (error) {
      // Any other error would meet the remaining groups too, so it ends the loop at once.
      if (!mayOneTextBeToBlame(error)) throw error;
      refusal = error;
    }
  }
  if (refusal) throw refusal;
}

async function translateTags(
  links: Element[],
  isCancelled: CancellationCheck,
  knownFromLang: string,
): Promise<void> {
  // Results come back under the wrapper that was sent, and this leads from it to the link that
  // takes the translation and the state.
  const linkOf = new Map<Element, Element>();
  keepSelection(() => {
    for (const link of links) linkOf.set(prepareTagDOM(link), link);
  });
  for (const link of links) setState(link, TranslationState.translating);
  const reqId = `Tags-${Logger.generateTraceId().slice(0, 4)}`;
  try {
    const options = { isCancelled, reqId, knownFromLang };
    const results = await translateParagraphs([...linkOf.keys()], options);
    if (isCancelled()) return;
    keepReadingPlace(() => {
      for (const [original, link] of linkOf) {
        const result = results.get(original);
        // A tag that has no result at all counts as failed.
        if (result?.status === 'success') renderTagTranslation(link, result);
        else setState(link, TranslationState.error);
      }
    });
  } catch (error) {
    const isWithdrawn = error instanceof TranslationError && error.type === 'user_cancelled';
    // A cancelled run is no failure: the links get no error state and the caller no exception.
    if (isCancelled() || isWithdrawn) return;
    for (const link of links) setState(link, TranslationState.error);
    // A single tag cannot be halved, which ends the recursion.
    if (links.length === 1 || !mayOneTextBeToBlame(error)) throw error;
    // Five tags become three and two. With at least two links here, neither half is empty, and
    // each half sets its links back to translating.
    const middle = Math.ceil(links.length / 2);
    const halves = [links.slice(0, middle), links.slice(middle)];
    await translateGroups(halves, isCancelled, knownFromLang);
  }
}
