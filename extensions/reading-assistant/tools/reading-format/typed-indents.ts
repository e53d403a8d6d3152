import { findWithin } from '../../core/find-within.ts';
import { TranslationAttribute, TranslationClass } from '../../core/translation-marks.ts';
import { FormattingManager } from './profiles.ts';

const { textBlock, translated } = TranslationClass;
const CLEANED = `[${TranslationAttribute.indentCleaned}='true']:not(:has(.${translated}))`;

/**
 * Removes the spaces by which writers indent their lines, where the current reading format rules
 * the indent. Looks at a line again only when it has been translated.
 */
export function cleanManualIndents(root: Element | Document = document): void {
  const regions = FormattingManager.getIndentSelectors();
  if (regions.length === 0) return;
  const lines = `:is(${regions.join()}) :is(p, .${textBlock}):not(${CLEANED})`;
  for (const line of findWithin(root, lines)) {
    removeIndent(line);
    line.setAttribute(TranslationAttribute.indentCleaned, 'true');
  }
}

/** Says whether it has come to a visible character: the indent may be spread over several nodes. */
function removeIndent(node: Node): boolean {
  if (node instanceof Text) {
    const rest = node.data.replace(/^[ \t\n\r\u3000\u00a0]+/, '');
    if (rest.length < node.length) node.data = rest;
    return rest.trim() !== '';
  }
  for (let child = node.firstChild; child; child = child.nextSibling) {
    if (removeIndent(child)) return true;
  }
  return false;
}
