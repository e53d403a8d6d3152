import { Logger } from '../../core/logger.ts';
import { PageNotes } from '../../core/page-notes.ts';
import type { PatternRule } from './glossary-rules.ts';

const LONGEST_RUN_MS = 500;

const OUT_OF_USE_KEY = 'ao3_slow_expressions';
/** Not for good: on a busy phone harmless ones are slow too. */
const OUT_OF_USE_MS = 24 * 60 * 60 * 1000;

/**
 * Runs an expression that the writer of a glossary thought up. Some take minutes for certain texts,
 * and none can be stopped while it runs: one that has shown itself slow is out of use for a day, on
 * all pages.
 */
export function runExpression({ regex, source }: PatternRule, text: string) {
  if (readOutOfUse().has(regex.source)) return null;
  const start = performance.now();
  let match: RegExpExecArray | null = null;
  let failure: string | undefined;
  try {
    match = findNonEmpty(text, regex);
  } catch (error) {
    failure = String(error);
  }
  const durationMs = Math.round(performance.now() - start);
  if (!failure && durationMs <= LONGEST_RUN_MS) return match;
  PageNotes.write(OUT_OF_USE_KEY, [...readOutOfUse(), [regex.source, Date.now()]]);
  const message = `术语表 "${source}" 中的正则 "${regex.source}" 过慢或出错，已暂停使用（最长一天）。`;
  Logger.warn('Data', message, { durationMs, failure });
  return null;
}

/** Those that failed or were slow, each with the time when. */
function readOutOfUse(): Map<string, number> {
  const notes = PageNotes.read<[string, number][]>(OUT_OF_USE_KEY, []);
  return new Map(notes.filter(([, time]) => Date.now() - time < OUT_OF_USE_MS));
}

export function findNonEmpty(text: string, regex: RegExp): RegExpExecArray | null {
  regex.lastIndex = 0;
  for (let match = regex.exec(text); match; match = regex.exec(text)) {
    if (match[0] !== '') return match;
    regex.lastIndex++;
  }
  return null;
}
