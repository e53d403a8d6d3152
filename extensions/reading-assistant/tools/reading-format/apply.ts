import { FORMATTING_PROFILES_KEY, FORMATTING_SELECTED_ID_KEY } from '../../core/defaults.ts';
import { keepReadingPlace } from '../../core/reading-place.ts';
import { Setting } from '../../core/setting.ts';
import { splitBrParagraphs } from '../../core/text-blocks.ts';
import { listOf, record, text, textOrNumber } from '../../core/value-guards.ts';
import type { PageFollower } from '../../localisation/document-watcher.ts';
import { FormattingManager } from './profiles.ts';
import { buildFormatRules } from './rules.ts';
import { cleanManualIndents } from './typed-indents.ts';

const STYLE_ID = 'ao3-format-style';

const params = record(
  {},
  {
    indentElements: listOf(text),
    fontSize: textOrNumber,
    letterSpacing: textOrNumber,
    lineHeight: textOrNumber,
    margins: textOrNumber,
  },
);

export const formatSettings = [
  new Setting(
    FORMATTING_PROFILES_KEY,
    [],
    listOf(record({ id: text, params }, { name: text })),
    applyFormatting,
  ),
  new Setting(FORMATTING_SELECTED_ID_KEY, '', text, applyFormatting),
];

/** Shows the page's texts in the current reading format. */
export function applyFormatting(): void {
  const params = FormattingManager.getCurrentProfile()?.params;
  if (!params) return;
  const rules = buildFormatRules(params, FormattingManager.getIndentSelectors());
  keepReadingPlace(() => {
    splitBrParagraphs();
    cleanManualIndents();
    getStyle().textContent = rules;
  });
}

/** Gives texts that the site adds later the same paragraphs as those it brought. */
export const readingFormat: PageFollower = {
  onNavigation: applyFormatting,
  onChange(root) {
    // A paragraph whose lines are elements has changed as well when they were put back into it.
    const region = root.closest('p, blockquote') ?? root;
    splitBrParagraphs(region);
    cleanManualIndents(region);
  },
};

function getStyle(): HTMLElement {
  const existing = document.getElementById(STYLE_ID);
  if (existing) return existing;
  const style = document.createElement('style');
  style.id = STYLE_ID;
  document.head.append(style);
  return style;
}
