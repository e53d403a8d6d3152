/**
 * How values lie in the extension's storage. Every page of the site reads all of them before it shows
 * anything, and the browser reads a long text several times as fast as an object of thousands of
 * parts: what is long is kept as its JSON text.
 */

/** In characters of JSON. */
const LONGEST_OBJECT = 10_000;

interface LongValue {
  longValueText: string;
}

/** From the JSON text of a value. */
export function toStoredForm(text: string): unknown {
  const longValue: LongValue = { longValueText: text };
  return text.length > LONGEST_OBJECT ? longValue : JSON.parse(text);
}

/** Gives the JSON text. */
export function fromStoredForm(value: unknown): string {
  return isLongValue(value) ? value.longValueText : JSON.stringify(value);
}

function isLongValue(value: unknown): value is LongValue {
  return typeof value === 'object' && value !== null && 'longValueText' in value;
}
