export const failures = [
  'no-network',
  'no-answer',
  'wrong-key',
  'no-credit',
  'rate-limit',
  'overload',
  'slow-answer',
  'refusal',
  'cut-off-json',
  'code-fence',
  'lost-placeholder',
  'ids-out-of-order',
  'ids-from-one',
  'hostile-markup',
  'unescaped-brackets',
  'escaped-markup',
] as const;

export type Failure = (typeof failures)[number];
