/**
 * The two national character sets show which script a character belongs to: GB 2312 was made for
 * Simplified Chinese, Big5 for Traditional, and what both have says nothing.
 */
let characterSets: { simplified: Set<string>; traditional: Set<string> } | undefined;

/** Counts the characters that only Traditional Chinese has against those that only Simplified has. */
export function isTraditionalChinese(text: string): boolean {
  characterSets ??= readCharacterSets();
  const { simplified, traditional } = characterSets;
  let balance = 0;
  for (const character of text) {
    if (traditional.has(character)) balance++;
    else if (simplified.has(character)) balance--;
  }
  return balance > 0;
}

function readCharacterSets() {
  const gb2312 = readCharacters('gb2312', [0xb0, 0xf7], [[0xa1, 0xfe]]);
  const big5 = readCharacters(
    'big5',
    [0xa4, 0xf9],
    [
      [0x40, 0x7e],
      [0xa1, 0xfe],
    ],
  );
  return { simplified: without(gb2312, big5), traditional: without(big5, gb2312) };
}

function without(characters: Set<string>, others: Set<string>): Set<string> {
  return new Set([...characters].filter((character) => !others.has(character)));
}

type ByteRange = [first: number, last: number];

/** Decodes every pair of a lead byte and a trail byte. */
function readCharacters(encoding: string, leads: ByteRange, trails: ByteRange[]): Set<string> {
  const bytes: number[] = [];
  for (let lead = leads[0]; lead <= leads[1]; lead++) {
    for (const [first, last] of trails) {
      for (let trail = first; trail <= last; trail++) bytes.push(lead, trail);
    }
  }
  return new Set(new TextDecoder(encoding).decode(new Uint8Array(bytes)));
}
