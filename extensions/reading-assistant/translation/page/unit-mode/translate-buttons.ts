/*
 * Finds the regions of a page that can be translated, puts a button at each and connects it to the
 * controller for its kind of content. transDesc serves pages and added nodes, and
 * placeEarlyButtons serves a page still arriving; both filter the regions and then share
 * addTranslationButtons. The handled attribute on a region is what makes repeated calls harmless,
 * since each region gets a button only while it lacks that mark.
 */
import { FeatureSet } from '../../../core/feature-switches.ts';
import { keepReadingPlace } from '../../../core/reading-place.ts';
import { TranslationAttribute, TranslationClass } from '../../../core/translation-marks.ts';
import { prepareArrivingPage } from '../../../localisation/early-pass.ts';
import { pageConfig } from '../../../localisation/page-config.ts';
import { findTargetRegions, setTargetRule, type TranslationTargetRule } from '../target-rules.ts';
import type { UnitTranslationController } from './base-controller.ts';
import { createBlurbTranslationController } from './blurb-controller.ts';
import { createTagsTranslationController } from './tags-controller.ts';
import { createTranslationController } from './text-controller.ts';

const BLURB = '.blurb.group';
const BLURB_SUMMARY = 'blockquote.userstuff.summary, .summary > blockquote.userstuff';
const BLURB_TAGS = 'ul.tags.commas';

/** Texts that have a button of their own, also within a page's article. */
const SMALL_TEXTS = '.summary, .notes, .comment';

/** Gives every region that can be translated its button, once. */
export function transDesc(root: Document | Element = document): void {
  if (!FeatureSet.enable_transDesc) return;
  const regions = [...findTargetRegions(root, pageConfig.currentPageType ?? null)];
  addTranslationButtons(regions.filter(({ region, rule }) => needsButton(region, rule)));
}

/** Does so while the page is still arriving, when nothing moves by it that the reader has seen. */
export function placeEarlyButtons(): void {
  if (!FeatureSet.enable_transDesc || !prepareArrivingPage() || !pageConfig.currentPageType) return;
  const regions = [...findTargetRegions(document, pageConfig.currentPageType)];
  addTranslationButtons(
    regions.filter(({ region, rule }) => hasArrived(region, rule) && needsButton(region, rule)),
  );
}

/** A button before a text needs only its beginning. */
function hasArrived(region: Element, { above }: TranslationTargetRule): boolean {
  // Complete is what has something after it, or after an element around it.
  let element = region.closest(BLURB) ?? region;
  // Climbs while the element is the last in its parent: a quote that ends its box has arrived once
  // something follows the box. In a blurb the climb starts from the whole blurb, because
  // needsButton and findLinkedTags look through it for the other part.
  while (!element.nextSibling && element.parentElement) element = element.parentElement;
  return above === true || element.nextSibling !== null;
}

function addTranslationButtons(regions: { region: Element; rule: TranslationTargetRule }[]): void {
  // Spares the work of keeping the reading place when there is nothing to add.
  if (regions.length === 0) return;
  keepReadingPlace(() => {
    for (const { region, rule } of regions) {
      // Two rules can match one region.
      if (region.hasAttribute(TranslationAttribute.handled)) continue;
      addTranslationButton(region, rule, findLinkedTags(region));
    }
  });
}

function needsButton(region: Element, rule: TranslationTargetRule): boolean {
  // Titles get no button here; the text controller translates the title that belongs to its
  // region.
  if (rule.isTitle || rule.fullPageOnly) return false;
  if (region.hasAttribute(TranslationAttribute.handled)) return false;
  // Keeps a lazily loaded text from getting a second button inside a summary, note or comment that
  // has its own.
  if (rule.isLazyLoad && region.closest(SMALL_TEXTS)) return false;
  // Otherwise the summary's button is for the tags too.
  return rule.selector !== BLURB_TAGS || !region.closest(BLURB)?.querySelector(BLURB_SUMMARY);
}

/** The tags of a work in a list, if the region is its summary. */
function findLinkedTags(region: Element): Element | null {
  // With null the region gets a plain controller; with a tag list its button handles summary and
  // tags together.
  if (region.classList.contains('tags') || !region.closest('.summary')) return null;
  return region.closest(BLURB)?.querySelector(BLURB_TAGS) ?? null;
}

export function addTranslationButton(
  region: Element,
  rule: TranslationTargetRule,
  linkedTags: Element | null = null,
): void {
  // Set together with the button, so that later passes and a second matching rule leave the region
  // out.
  region.setAttribute(TranslationAttribute.handled, 'true');
  // detectRegionLanguage reads the rule back from the region when a run starts.
  setTargetRule(region, rule);
  // Has to stay the first div in the wrapper: updateButtonState writes the label into it, and
  // resumeRuns clicks it.
  const button = document.createElement('div');
  button.className = 'translate-me-ao3-button';
  button.append(rule.text);
  const wrapper = document.createElement('div');
  wrapper.className = `${TranslationClass.translateButton} state-idle`;
  if (rule.isTags) wrapper.classList.add('type-tags');
  // This state is neither absent nor queued, so isFree is false for the button even when it stands
  // inside the region.
  wrapper.setAttribute(TranslationAttribute.state, 'skipped');
  wrapper.append(button);
  placeButton(wrapper, region, rule);
  const controller = createController(region, wrapper, rule, linkedTags);
  button.addEventListener('click', () => controller.handleClick());
}

function placeButton(
  wrapper: Element,
  region: Element,
  { above, insertInside, isTags }: TranslationTargetRule,
): void {
  const frame = region.parentElement;
  // For a framed list of this kind the button is placed by its frame, and insertInside is not
  // looked at.
  if (isTags && region.matches('dl.meta') && frame?.classList.contains('wrapper')) {
    if (above) frame.prepend(wrapper);
    else frame.after(wrapper);
  } else if (insertInside) {
    region.append(wrapper);
  } else if (above) {
    // Goes inside the region as its first child, which is why hasArrived does not wait for the end
    // of such a region.
    region.prepend(wrapper);
  } else {
    region.after(wrapper);
  }
}

function createController(
  containerElement: Element,
  buttonWrapper: Element,
  { text: originalButtonText, isTags, isLazyLoad = false }: TranslationTargetRule,
  tagsElement: Element | null,
): UnitTranslationController {
  const button = { buttonWrapper, originalButtonText };
  // Checked first, because linked tags call for the controller that runs both parts.
  if (tagsElement) {
    return createBlurbTranslationController({
      summaryElement: containerElement,
      tagsElement,
      ...button,
    });
  }
  if (isTags) return createTagsTranslationController({ containerElement, ...button });
  return createTranslationController({ containerElement, isLazyLoad, ...button });
}
