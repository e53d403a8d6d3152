import { toSelector, TranslationClass } from './translation-marks.ts';

const ORIGINAL_MARKS = [
  TranslationClass.original,
  TranslationClass.originalTitle,
  TranslationClass.originalTag,
];
const TRANSLATED_PARTS = toSelector(
  TranslationClass.translateButton,
  TranslationClass.translated,
  TranslationClass.translatedTitle,
  TranslationClass.translatedTag,
  TranslationClass.translatedTags,
  TranslationClass.regionError,
);

/** What a part of the page said before it was translated. */
export function getOriginalText(node: Node): string {
  if (node instanceof Text) return node.data;
  if (!(node instanceof Element)) return '';
  const original = [node, ...node.children].find(({ classList }) =>
    ORIGINAL_MARKS.some((mark) => classList.contains(mark)),
  );
  if (original) return original.textContent;
  if (!node.querySelector(TRANSLATED_PARTS)) return node.textContent;
  const copy = node.cloneNode(true) as Element;
  copy.querySelectorAll(TRANSLATED_PARTS).forEach((part) => part.remove());
  return copy.textContent;
}
