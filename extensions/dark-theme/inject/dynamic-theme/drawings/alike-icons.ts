// Long lists and tables repeat an icon hundreds of times. Far from the view, those that look alike in items that do
// take over what was found for the first of them. Each gets a look of its own once it comes near.
import { describeColors, isNearView } from './appearances.ts';
import { getLook } from './element-paints.ts';
import type { FoundMarks } from './found-marks.ts';
import { getParents } from './ground-marks.ts';
import { onceALook } from './look-memory.ts';
import { SHAPE_SELECTOR } from './painted-shapes.ts';

/** By the looks of an icon and of what is around it in its item: a mark for each part. */
type MarksByLook = Map<string, readonly string[]>;

const getKnownMarks = onceALook((_list: Element | undefined): MarksByLook => new Map());

export async function shareMarks(
  icon: SVGElement,
  find: () => Promise<FoundMarks>,
): Promise<FoundMarks> {
  if (isNearView(icon)) return find();
  const parents = getParents(icon);
  const known = getKnownMarks(parents.pop());
  const parts = Array.from(icon.querySelectorAll(SHAPE_SELECTOR));
  const colors = parts.map(describeColors);
  const look = [icon.outerHTML, ...colors, ...parents.map(describeItem)].join('"');
  const marks = known.get(look);
  if (marks) return { shapes: [], marks: new Map(parts.map((part, i) => [part, marks[i]!])) };
  const found = await find();
  known.set(
    look,
    parts.map((part) => found.marks.get(part) ?? ''),
  );
  return found;
}

/** Rules can tell items apart by anything, such as their number. */
const describeItem = onceALook(
  (element: Element) => getLook(element) + getComputedStyle(element).backgroundColor,
);
