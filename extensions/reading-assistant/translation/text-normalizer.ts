import { getTextNodes } from './text-nodes.ts';

/** Small capitals are letters of their own, which no service reads as words. */
const CAPITALS: Record<string, string> = {
  ᴀ: 'A',
  ʙ: 'B',
  ᴄ: 'C',
  ᴅ: 'D',
  ᴇ: 'E',
  ғ: 'F',
  ɢ: 'G',
  ʜ: 'H',
  ɪ: 'I',
  ᴊ: 'J',
  ᴋ: 'K',
  ʟ: 'L',
  ᴍ: 'M',
  ɴ: 'N',
  ᴏ: 'O',
  ᴘ: 'P',
  ǫ: 'Q',
  ʀ: 'R',
  ꜱ: 'S',
  ᴛ: 'T',
  ᴜ: 'U',
  ᴠ: 'V',
  ᴡ: 'W',
  ʏ: 'Y',
  ᴢ: 'Z',
  Ɪ: 'I',
  Ɡ: 'G',
  Ʞ: 'K',
  Ɬ: 'L',
  Ɜ: 'E',
  Ꞷ: 'W',
};

const SMALL_CAPITALS = new RegExp(`[${Object.keys(CAPITALS).join('')}]`, 'g');

export const TextNormalizer = {
  /** Turns the small capitals in the texts below `root` into plain ones. */
  normalizeNode(root: Node): void {
    for (const node of getTextNodes(root)) {
      const text = node.data.replace(SMALL_CAPITALS, (letter) => CAPITALS[letter] ?? letter);
      if (text !== node.data) node.data = text;
    }
  },
};
