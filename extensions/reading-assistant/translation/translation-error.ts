import type { CancellationCheck } from './types.ts';

/** What went wrong; retries, key rotation and batch splitting each react to the kind. */
export type TranslationErrorType =
  | 'auth_error'
  | 'rate_limit'
  | 'server_overloaded'
  | 'content_error'
  | 'api_error'
  | 'network'
  | 'timeout'
  | 'invalid_json'
  | 'validation_failed'
  | 'all_keys_cooling'
  | 'user_cancelled'
  | 'fatal_error';

export interface TranslationErrorDetails {
  /** Left out for an ordinary failure. */
  type?: TranslationErrorType;
  /** The API key of the failed attempt. */
  usedKey?: string;
  /** The kind before it was raised to `fatal_error`. */
  originalType?: TranslationErrorType;
  /** With `all_keys_cooling`: milliseconds until the first key is usable. */
  retryAfterMs?: number;
  cause?: unknown;
}

/** A failed translation request. Readers see the message, which is plain text. */
export class TranslationError extends Error {
  override readonly name = 'TranslationError';
  readonly type?: TranslationErrorType;
  readonly usedKey?: string;
  readonly originalType?: TranslationErrorType;
  readonly retryAfterMs?: number;

  constructor(message: string, { cause, ...details }: TranslationErrorDetails = {}) {
    super(message, { cause });
    Object.assign(this, details);
  }
}

/** Failures that a single text may cause, also those of no known kind. */
const ONE_TEXT_TO_BLAME: (TranslationErrorType | undefined)[] = [
  'content_error',
  'validation_failed',
  'invalid_json',
  undefined,
];

/** Whether the other texts of the failed request may do without this one. */
export function mayOneTextBeToBlame(error: unknown): boolean {
  return ONE_TEXT_TO_BLAME.includes(error instanceof TranslationError ? error.type : undefined);
}

/** Ends a cancelled run at its next step. */
export function throwIfCancelled(isCancelled: CancellationCheck | undefined): void {
  if (isCancelled?.()) throw new TranslationError('用户已取消翻译。', { type: 'user_cancelled' });
}
