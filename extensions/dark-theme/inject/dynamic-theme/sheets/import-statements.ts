import { removeCSSComments } from '../../../shared/css-text.ts';
import { getParenthesesRange } from '../../../shared/text-search.ts';
import { findURLTokens } from '../resources/css-urls.ts';

/** What an import is limited to, as its rule gives it too. */
export interface ImportConditions {
  /** Empty for a layer without a name, null for no layer. */
  readonly layerName: string | null;
  readonly supportsText: string | null;
  readonly mediaText: string;
}

export interface ImportStatement extends ImportConditions {
  readonly address: string;
}

const blanksAndComments = /(?:\s+|\/\*[^]*?\*\/|<!--|-->)*/y;
const keyword = /@(charset|import|layer)(?![\w-])/iy;
const quoted = /"[^"\\]*(?:\\[^][^"\\]*)*"|'[^'\\]*(?:\\[^][^'\\]*)*'/;
/** Up to the semicolon or brace that ends the statement. */
const prelude = new RegExp(
  String.raw`(?:${quoted.source}|\/\*[^]*?(?:\*\/|$)|url\([^"')]*|\\[^]|[^;{}])*`,
  'iy',
);
const importTarget = new RegExp(
  String.raw`^\s*(?:(url\(\s*(?:${quoted.source})\s*\)|url\([^"')]*\))|(${quoted.source}))`,
  'i',
);

/**
 * Splits a sheet's text into its imports and the text between and behind them. Only statements before
 * the first rule import anything.
 */
export function splitAtImports(text: string): Array<string | ImportStatement> {
  const parts: Array<string | ImportStatement> = [];
  let position = skip(blanksAndComments, text, 0);
  let name = matchAt(keyword, text, position)?.[1]?.toLowerCase();
  while (name) {
    const start = skip(keyword, text, position);
    const end = skip(prelude, text, start);
    // A layer with a block is a rule. Whatever is never closed ends with the text.
    if (text[end] === '{' || text[end] === '}') break;
    if (name === 'layer') parts.push(text.slice(position, end + 1));
    if (name === 'import') parts.push(...parseImport(text.slice(start, end)));
    position = skip(blanksAndComments, text, end + 1);
    name = matchAt(keyword, text, position)?.[1]?.toLowerCase();
  }
  return [...parts, text.slice(position)];
}

/** Gives nothing for a statement that imports nothing. */
function parseImport(statement: string): ImportStatement[] {
  const target = importTarget.exec(statement);
  const address = findURLTokens(target?.[1] ?? `url(${target?.[2] ?? ''})`)[0]?.address;
  if (!target || !address) return [];
  let rest = removeCSSComments(statement.slice(target[0].length)).trim();
  let layerName: string | null = null;
  let supportsText: string | null = null;
  if (/^layer(?![\w-])/i.test(rest)) {
    [layerName, rest] = takeArgument(rest, 'layer');
  }
  if (/^supports\(/i.test(rest)) [supportsText, rest] = takeArgument(rest, 'supports');
  return [{ address, layerName, supportsText, mediaText: rest }];
}

/** Splits "name(argument) rest"; the parentheses may be missing. */
function takeArgument(text: string, name: string): [argument: string, rest: string] {
  const range = text[name.length] === '(' ? getParenthesesRange(text) : null;
  const end = range?.end ?? name.length;
  return [text.slice(name.length + 1, end - 1).trim(), text.slice(end).trim()];
}

function matchAt(pattern: RegExp, text: string, position: number): RegExpExecArray | null {
  pattern.lastIndex = position;
  return pattern.exec(text);
}

function skip(pattern: RegExp, text: string, position: number): number {
  return position + (matchAt(pattern, text, position)?.[0].length ?? 0);
}
