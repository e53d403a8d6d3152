/*
 * Checks the pure placement functions against a 412 by 915 phone, without any page. Positions are
 * the button's top left corner, so negative values and those beyond `right` or `bottom` lie partly
 * off the screen. The results depend on the size and margins kept in the placement module.
 */
import { expect, test } from 'vitest';
import { comeOut, findRest, followEdges, getFirstPosition } from './placement.ts';

const phone = { width: 412, height: 915 };
const right = 412 - 42;
const bottom = 915 - 42;

// The limit is exclusive: 40 pixels from an edge stays, 39 snaps. Being near on both axes counts
// as a corner, which is left by 16 pixels each way.
test.each([
  { what: 'stays where it is in nobody’s way', from: [40, 40], state: '', to: [40, 40] },
  { what: 'goes behind the left edge', from: [39, 400], state: 'snapped', to: [-21, 400] },
  { what: 'goes behind the right edge', from: [right - 39, 400], state: 'snapped', to: [391, 400] },
  { what: 'goes behind the top edge', from: [200, 39], state: 'snapped', to: [200, -21] },
  { what: 'goes behind the bottom edge', from: [200, bottom], state: 'snapped', to: [200, 894] },
  { what: 'leaves a corner', from: [39, 39], state: 'is-active', to: [16, 16] },
  { what: 'leaves the last corner', from: [right, bottom], state: 'is-active', to: [354, 857] },
  { what: 'returns from far outside', from: [1900, 400], state: 'snapped', to: [391, 400] },
])('a button that is left alone $what', ({ from: [x = 0, y = 0], state, to }) => {
  const rest = findRest({ x, y }, phone);
  expect(rest).toEqual({ state, position: { x: to[0], y: to[1] } });
});

// A near edge shifts the start by the change in length: 391 + 915 - 412 = 894. At exactly 40
// pixels nothing shifts.
test.each([
  { what: 'keeps its distance from the right edge', place: { x: 391, y: 200 }, to: [894, 200] },
  { what: 'keeps its distance from both edges', place: { x: 354, y: 857 }, to: [857, 354] },
  { what: 'stays in its place elsewhere', place: { x: right - 40, y: 200 }, to: [right - 40, 200] },
])('a button on a turned phone $what', ({ place, to: [x, y] }) => {
  expect(followEdges({ ...place, ...phone }, { width: 915, height: 412 })).toEqual({ x, y });
});

test('a new reader finds the button half behind the right edge, to be pulled out', () => {
  const first = getFirstPosition(phone);
  expect(first).toEqual({ x: 391, y: 665.25 });
  // Resting must leave the first position unchanged, or the button would jump.
  expect(findRest(first, phone)).toEqual({ state: 'snapped', position: first });
  expect(comeOut(first, phone)).toEqual({ x: right - 10, y: 665.25 });
  expect(comeOut({ x: 200, y: -21 }, phone)).toEqual({ x: 200, y: 10 });
});
