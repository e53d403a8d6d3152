export const failures = [
  'wrong-key',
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
] as const;

export type Failure = (typeof failures)[number];
