// Long lists and tables repeat an icon hundreds of times. Far from the view, those in alike items take over what was
// found for the first of them. Each gets a look of its own once it comes near.
import { isNearView } from './appearances.ts';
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
  const look = [icon.outerHTML, ...parents.map(getLook)].join('"');
  const parts = Array.from(icon.querySelectorAll(SHAPE_SELECTOR));
  const marks = known.get(look);
  if (marks) return { shapes: [], marks: new Map(parts.map((part, i) => [part, marks[i]!])) };
  const found = await find();
  known.set(
    look,
    parts.map((part) => found.marks.get(part) ?? ''),
  );
  return found;
}
