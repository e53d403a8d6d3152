/** Tables of models, id to label, as people edit them: "'ID 1': '名称 1', 'ID 2': '名称 2'". */

const QUOTES = `'"‘’“”`;
const ID = `[^${QUOTES}:：,，\\r\\n]+`;
/** Some ids hold colons, as those of OpenAI's fine-tuned models do. */
const QUOTED_ID = `(?<=['"‘“])[^${QUOTES},，\\r\\n]+(?=['"’”])`;
const LABEL = `[^${QUOTES},，\\r\\n]+`;
const PAIR = new RegExp(
  `['"‘“]?(?<id>${QUOTED_ID}|${ID})['"’”]?\\s*[:：]\\s*['"‘“]?(?<label>${LABEL})['"’”]?`,
  'g',
);

/** Also takes other quotes, or none. */
export function parseModelString(text: string): Record<string, string> {
  const pairs = Array.from(text.matchAll(PAIR), ({ groups }) => [
    groups!.id!.trim(),
    groups!.label!.trim(),
  ]);
  return Object.fromEntries(pairs.filter(([id, label]) => id && label));
}

export function stringifyModelObject(models?: Record<string, string>): string {
  return Object.entries(models ?? {})
    .map(([id, label]) => `'${id}': '${label}'`)
    .join(',\n');
}
