/*
 * Finds the theme's traces by the marks they carry in the page, not by a list kept in memory,
 * which is why leftovers of another copy are found too. Root attributes and inline overrides go
 * first, then elements and adopted sheets, root by root.
 */
import { removeNode } from '../dom/nodes.ts';
import { iterateShadowHosts } from '../dom/shadow-hosts.ts';
import { removeInlineOverrides } from '../dynamic-theme/page/inline-marks.ts';
import {
  INSTANCE_META,
  MODE_ATTRIBUTE,
  OWN_CLASS,
  SCHEME_ATTRIBUTE,
} from '../dynamic-theme/marks.ts';
import { isOwnAdoptedSheet } from '../dynamic-theme/sheets/own-sheets.ts';

/** Takes every trace out of the page, also those of a copy of this script that no longer runs. */
export function removeAllMarks(): void {
  document.documentElement.removeAttribute(MODE_ATTRIBUTE);
  document.documentElement.removeAttribute(SCHEME_ATTRIBUTE);
  removeInlineOverrides();
  removeMarksFrom(document);
  iterateShadowHosts(document, ({ shadowRoot }) => removeMarksFrom(shadowRoot));
}

/**
 * A query doesn't enter shadow trees, so each root needs its own call.
 */
function removeMarksFrom(root: Document | ShadowRoot): void {
  root.querySelectorAll(`.${OWN_CLASS}, meta[name="${INSTANCE_META}"]`).forEach(removeNode);
  const { adoptedStyleSheets } = root;
  // The list is assigned anew only if it holds a sheet of ours; the page's sheets keep their
  // order.
  if (adoptedStyleSheets.some(isOwnAdoptedSheet)) {
    root.adoptedStyleSheets = adoptedStyleSheets.filter((sheet) => !isOwnAdoptedSheet(sheet));
  }
}
