import { parseURL } from '../../dom/urls.ts';
import { readDataURL } from '../resources/data-urls.ts';
import { bgFetch, loadAsText } from '../resources/resource-loader.ts';

/** Constructed sheets keep no text of their own. */
const copiedTexts = new WeakMap<CSSStyleSheet, string>();

export function createSheetFromText(text: string): CSSStyleSheet {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(text);
  copiedTexts.set(sheet, text);
  return sheet;
}

/** Gives the text that a sheet was read from; a linked or imported one has to be loaded again. */
export function getSheetText(sheet: CSSStyleSheet): string | Promise<string> {
  const text = copiedTexts.get(sheet) ?? sheet.ownerNode?.textContent;
  if (text) return text;
  return sheet.href ? loadText(sheet.href) : '';
}

export async function loadText(url: string): Promise<string> {
  const { origin } = self;
  const mimeType = 'text/css';
  if (url.startsWith('data:')) return new TextDecoder().decode(readDataURL(url).bytes);
  if (parseURL(url).origin === origin) return loadAsText(url, mimeType, origin);
  return bgFetch({ url, responseType: 'text', mimeType, origin });
}
