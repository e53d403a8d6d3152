import { Logger } from '../core/logger.ts';

/**
 * Takes the JSON object out of a language model's reply, which may wrap it in a code fence or in
 * words. Gives null when there is none.
 */
export function extractJson(reply: unknown): unknown {
  if (typeof reply !== 'string') return null;
  const start = reply.indexOf('{');
  const end = reply.lastIndexOf('}');
  if (start < 0 || end < start) return null;
  try {
    return JSON.parse(reply.slice(start, end + 1));
  } catch {
    Logger.warn('Translation', 'JSON 解析失败', {
      textSnippet: reply.slice(start, start + 100),
    });
    return null;
  }
}
