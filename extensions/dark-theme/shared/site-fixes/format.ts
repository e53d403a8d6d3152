/**
 * The text format that the four site-fix files share. A line of "=" separates blocks. A block
 * starts with its site patterns, one a line; then each line of one to three words in capital
 * letters is a command, and the lines up to the next command are its value:
 *
 *     site.test
 *     *.site.test
 *
 *     INVERT
 *     .logo
 *
 *     ================================
 */
import { compareURLPatterns } from '../url-patterns.ts';
import type { SiteFixRecord } from './records.ts';

/** Reads and writes the values of one sort of command. */
export interface ValueFormat<V> {
  parse: (text: string) => V;
  /** Whole lines, or null when the command itself is left out. */
  format: (value: V) => string | null;
}

/** The commands of a file in writing order, each with the record's field that it fills. */
export type Vocabulary<T extends SiteFixRecord> = {
  [F in keyof T]-?: { command: string; field: F; value: ValueFormat<NonNullable<T[F]>> };
}[keyof T][];

/** Stands between blocks that end with a line feed. */
export const separator = `\n${'='.repeat(32)}\n\n`;
export const separatorPattern = /^[^\S\n]*={2,}[^\S\n]*$/gm;
export const commandPattern = /^[A-Z]+(?:[^\S\n][A-Z]+){0,2}(?=[^\S\n]*$)/gm;

/** The non-empty lines, trimmed. */
export function parseArray(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
}

export function formatArray(items: readonly string[]): string {
  return items.map((item) => `${item}\n`).join('');
}

export function parseSitesFixesConfig<T extends SiteFixRecord>(
  text: string,
  vocabulary: Vocabulary<T>,
): T[] {
  const commands = new Map(vocabulary.map((entry) => [entry.command, entry]));
  return text
    .replaceAll('\r', '')
    .split(separatorPattern)
    .flatMap((block) => {
      const [urls, ...values] = block.split(commandPattern);
      const names = block.match(commandPattern);
      if (!names) return [];
      const fields = names.flatMap((name, index) => {
        const entry = commands.get(name);
        return entry ? [[entry.field, entry.value.parse(values[index] ?? '')]] : [];
      });
      return [{ url: parseArray(urls ?? ''), ...Object.fromEntries(fields) } as T];
    });
}

/** Writes the records in the order of their first patterns. */
export function formatSitesFixesConfig<T extends SiteFixRecord>(
  fixes: readonly T[],
  vocabulary: Vocabulary<T>,
): string {
  return fixes
    .toSorted((a, b) => compareURLPatterns(a.url[0] ?? '', b.url[0] ?? ''))
    .map((fix) => formatArray(fix.url) + formatCommands(fix, vocabulary))
    .join(separator);
}

function formatCommands<T extends SiteFixRecord>(fix: T, vocabulary: Vocabulary<T>): string {
  return vocabulary
    .map(({ command, field, value }) => {
      const fieldValue = fix[field] ?? null;
      const text = fieldValue === null ? null : value.format(fieldValue);
      return text === null ? '' : `\n${command}\n${text}`;
    })
    .join('');
}
