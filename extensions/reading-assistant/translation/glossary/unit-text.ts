import { INLINE_TAGS } from '../inline-tags.ts';

/** Stands for the start of an inline element, which may lie between the words of a name. */
export const INLINE_MARK = '\u0001';
/** Stands for the edge of any other element, which ends a phrase. */
const BOUNDARY_MARK = '\u0002';

/** The text of a unit in one piece, with a way back from its characters to the text nodes. */
export interface UnitText {
  text: string;
  /** In document order. */
  pieces: { node: Text; start: number }[];
}

export function readUnitText(unit: Element): UnitText {
  const pieces: UnitText['pieces'] = [];
  let text = '';
  const read = (parent: Element): void => {
    for (const node of parent.childNodes) {
      if (node instanceof Text) {
        pieces.push({ node, start: text.length });
        text += node.data;
      } else if (node instanceof Element) {
        const isInline = INLINE_TAGS.has(node.tagName);
        text += isInline ? INLINE_MARK : BOUNDARY_MARK;
        read(node);
        if (!isInline) text += BOUNDARY_MARK;
      }
    }
  };
  read(unit);
  return { text, pieces };
}

/** The range from the character at `start` to just before the one at `end`; no mark stands there. */
export function getRange({ pieces }: UnitText, start: number, end: number): Range {
  const first = pieces.findLast((piece) => piece.start <= start)!;
  const last = pieces.findLast((piece) => piece.start < end)!;
  const range = document.createRange();
  range.setStart(first.node, start - first.start);
  range.setEnd(last.node, end - last.start);
  return range;
}
