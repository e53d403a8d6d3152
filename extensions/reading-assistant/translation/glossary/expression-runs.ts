import { Logger } from '../../core/logger.ts';
import type { PatternRule } from './glossary-rules.ts';

const LONGEST_RUN_MS = 500;

/** Those that failed or were slow on this page. */
const outOfUse = new Set<string>();

/**
 * Runs an expression that the writer of a glossary thought up. Some take minutes for certain texts,
 * and none can be stopped while it runs: one that has shown itself slow is not run again.
 */
export function runExpression({ regex, source }: PatternRule, text: string) {
  if (outOfUse.has(regex.source)) return null;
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
  outOfUse.add(regex.source);
  const message = `术语表 "${source}" 中的正则 "${regex.source}" 过慢或出错，本页不再使用。`;
  Logger.warn('Data', message, { durationMs, failure });
  return null;
}

export function findNonEmpty(text: string, regex: RegExp): RegExpExecArray | null {
  regex.lastIndex = 0;
  for (let match = regex.exec(text); match; match = regex.exec(text)) {
    if (match[0] !== '') return match;
    regex.lastIndex++;
  }
  return null;
}
