import { getAbsoluteURL } from '../../dom/urls.ts';

export interface URLToken {
  /** Where "url(" begins. */
  start: number;
  /** Behind its closing parenthesis. */
  end: number;
  /** Without quotes and escapes. */
  address: string;
}

/** Strings and escapes are matched so that what looks like a `url()` in them isn't taken for one. */
const tokens = createTokenPattern();

function createTokenPattern(): RegExp {
  const escape = String.raw`\\[^]`;
  const doubleQuoted = String.raw`"[^"\\\n]*(?:${escape}[^"\\\n]*)*"`;
  const singleQuoted = String.raw`'[^'\\\n]*(?:${escape}[^'\\\n]*)*'`;
  const unquoted = String.raw`[^"'()\\]*(?:${escape}[^"'()\\]*)*`;
  const quoted = String.raw`\s*(?:${doubleQuoted}|${singleQuoted})\s*`;
  const url = String.raw`\burl\((${unquoted}|${quoted})\)`;
  return new RegExp([escape, doubleQuoted, singleQuoted, url].join('|'), 'gi');
}

/** Finds them in a value as well as in a whole style sheet. */
export function findURLTokens(css: string): URLToken[] {
  const found: URLToken[] = [];
  for (const match of css.matchAll(tokens)) {
    const [text, content] = match;
    if (content === undefined) continue;
    const start = match.index;
    found.push({ start, end: start + text.length, address: readAddress(content) });
  }
  return found;
}

/** Takes the address out of a `url()`; null for anything else. */
export function readURL(token: string): string | null {
  const isURL = /^url\(/i.test(token) && token.endsWith(')');
  return isURL ? readAddress(token.slice('url('.length, -1)) : null;
}

/** Takes what stands between the parentheses. */
function readAddress(content: string): string {
  const text = content.trim();
  return removeEscapes(/^["']/.test(text) ? text.slice(1, -1) : text);
}

/** The number of a character, a line break that counts for nothing, or a character as it is. */
const escapes = /\\(?:([\da-f]{1,6})\s?|\r?\n|([^]))/gi;

export function removeEscapes(text: string): string {
  return text.replace(escapes, (_escape, codePoint?: string, character = '') =>
    codePoint ? readCodePoint(codePoint) : character,
  );
}

function readCodePoint(text: string): string {
  const codePoint = parseInt(text, 16);
  return codePoint > 0x10ffff ? '\ufffd' : String.fromCodePoint(codePoint);
}

/** Lets CSS text move to another place without losing its images and fonts. */
export function replaceCSSRelativeURLsWithAbsolute(css: string, base: string): string {
  const parts: string[] = [];
  let end = 0;
  for (const { start, end: tokenEnd, address } of findURLTokens(css)) {
    // Images within the text need no base, and an address of the last kind names a part of the page.
    if (!address || /^(?:data:|#)/i.test(address) || !URL.canParse(address, base)) continue;
    parts.push(css.slice(end, start), writeURL(getAbsoluteURL(base, address)));
    end = tokenEnd;
  }
  return parts.join('') + css.slice(end);
}

/** Writes an address so that none of its characters can end the `url()`. */
export function writeURL(address: string): string {
  return `url("${address.replace(/["\\\n\r\f]/g, writeCodePoint)}")`;
}

function writeCodePoint(character: string): string {
  return `\\${character.charCodeAt(0).toString(16)} `;
}
