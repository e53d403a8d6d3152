/*
 * Gathers, without duplicates, the markup that the page's texts had when sent to a translation
 * service. Originals kept beside translations are read first, then the target regions are walked
 * by kind: titles, tag links and units of ordinary text. Where a unit holds its kept original,
 * that is read instead of the unit.
 */
import { toSelector, TranslationClass } from '../../core/translation-marks.ts';
import { pageConfig } from '../../localisation/page-config.ts';
import { findTargetRegions } from '../../translation/page/target-rules.ts';
import { TitleTranslationManager } from '../../translation/page/titles.ts';
import { DOMNormalizer } from '../../translation/page/units.ts';
import { findChild } from '../../translation/page/wrapped-content.ts';
import { sanitizeForTranslation } from '../../translation/translatable-markup.ts';

const ORIGINALS = toSelector(TranslationClass.original, TranslationClass.originalTag);
const TITLE_OUTPUT = toSelector(TranslationClass.translatedTitle, TranslationClass.titleUnit);

/** Gives all texts of the page that a service may have been sent, as they were sent. */
export async function collectSourceTexts(): Promise<Set<string>> {
  const texts = new Set<string>();
  for (const original of document.querySelectorAll(ORIGINALS)) {
    texts.add(sanitizeForTranslation(original));
  }
  const normalizer = new DOMNormalizer();
  const regions = findTargetRegions(document, pageConfig.currentPageType ?? null);
  for (const { region, rule } of regions) {
    if (rule.isTitle) {
      texts.add(getTitleMarkup(region));
    } else if (rule.isTags) {
      for (const link of region.querySelectorAll('a')) texts.add(getSource(link));
    } else {
      for await (const unit of normalizer.generateUnits(region)) texts.add(getSource(unit));
    }
  }
  // Elements without text can give an empty string, which is no source text.
  texts.delete('');
  return texts;
}

function getSource(unit: Element): string {
  const original =
    findChild(unit, TranslationClass.original) ?? findChild(unit, TranslationClass.originalTag);
  return sanitizeForTranslation(original ?? unit);
}

/**
 * Works on a copy, so the page keeps its translated title. Setting textContent and then reading
 * innerHTML escapes the text, so an ampersand comes out as an entity.
 */
function getTitleMarkup(title: Element): string {
  const copy = title.cloneNode(true) as Element;
  for (const output of copy.querySelectorAll(TITLE_OUTPUT)) output.remove();
  copy.textContent = TitleTranslationManager.extractTextToTranslate(copy)?.textToTranslate ?? '';
  return copy.innerHTML;
}
