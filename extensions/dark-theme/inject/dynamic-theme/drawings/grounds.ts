// Tells which shapes of a drawing are grounds, which turn dark, and which are ink, which turns bright. What
// can be told apart in the page's own colours can be then, too:
//
// - what holds a text or a picture is a ground, since all text is bright, as are plain signs
// - so is scenery, such as the wave between two sections of a page
// - a light or dark shape is as bright as what lies below if that has its tone, such as a faint grid, and
//   else the opposite, such as a letter of a name
// - colours can be seen either way: large shapes are grounds, unless they are letters of a name, or a style or
//   sheet says otherwise, and stay grounds while they shrink
import { PaintStack } from './paint-stack.ts';
import { isFlag, isName, isPicture, isScenery } from './scenery.ts';
import { type Box, type Drawing, isWithin, type Shape, type Surface } from './shape.ts';
import type { Tone } from './tones.ts';

export interface Grounds<Item> {
  fills: ReadonlySet<Item>;
  strokes: ReadonlySet<Item>;
}

/** On which white stays bright, and black dark. */
const DARK_SURFACE: Surface = { tone: 'dark', isBright: false };

export function findGrounds<Item extends Shape>(drawing: Drawing<Item>): Grounds<Item> {
  const { shapes } = drawing;
  const surface = isFlag(drawing) ? DARK_SURFACE : drawing.surface;
  const { lowerShapes, holders } = layShapes(drawing);
  const isOfName = isName(drawing);
  const isKnownByColors = isPicture(drawing);
  const isLargeGround = (shape: Item): boolean => {
    if (!shape.isLarge || !shape.isFillFromAttribute) return false;
    const below = lowerShapes.get(shape);
    const isOnColor = (below?.fill ?? surface.tone) === 'vivid';
    return (
      shape.fill === 'vivid' ||
      isKnownByColors ||
      (shape.fill === 'light' && isOnColor && isRegion(shape, below?.box ?? drawing.box))
    );
  };
  const isGround = (shape: Item): boolean =>
    holders.has(shape) ||
    shape.isKnownGround ||
    isScenery(shape, drawing.box) ||
    (!isOfName && isLargeGround(shape));
  const grounds = new Set(shapes.filter(isGround));
  const groundKinds = findKinds(drawing, grounds);
  const fills = new Set<Item>();
  const strokes = new Set<Item>();
  for (const shape of shapes) {
    const below = lowerShapes.get(shape);
    const isBelowBright = below ? !fills.has(below) : surface.isBright;
    const toneBelow = below?.fill ?? surface.tone;
    const turnsDark = (tone: Tone | null): boolean =>
      (tone === 'light' || tone === 'dark') &&
      (toneBelow === 'plain' || (tone === toneBelow) !== isBelowBright);
    if (shape.isContent) {
      // An outline parts a text from what is around it.
      if (shape.stroke && !shape.isBold) strokes.add(shape);
      continue;
    }
    if (turnsDark(shape.stroke)) strokes.add(shape);
    if (!shape.fill || shape.fill === 'plain') continue;
    const isAlike = groundKinds.has(shape.kind) && !isSign(shape, below);
    if (isAlike || grounds.has(shape) || turnsDark(shape.fill)) fills.add(shape);
  }
  return { fills, strokes };
}

interface Layers<Item> {
  /** For each shape the uppermost of those below it. */
  lowerShapes: ReadonlyMap<Item, Item>;
  /** On which something stands that could not be seen on bright ink. */
  holders: ReadonlySet<Item>;
}

function layShapes<Item extends Shape>({ shapes, pageTexts }: Drawing<Item>): Layers<Item> {
  const stack = new PaintStack<Item>(shapes);
  const lowerShapes = new Map<Item, Item>();
  const holders = new Set<Item>();
  const addHolders = (box: Box): void => {
    let upper: Item | undefined;
    for (const holder of stack.find(box)) {
      // A note that lies across a bar holds its own text alone.
      if (upper && !isWithin(upper.box, holder.box)) return;
      holders.add(holder);
      upper = holder;
    }
  };
  for (const shape of shapes) {
    const below = stack.findGround(shape.box);
    if (below) lowerShapes.set(shape, below);
    if (shape.isContent) {
      addHolders(shape.box);
      continue;
    }
    if (below && needsGround(shape, below)) holders.add(below);
    if (shape.fill && shape.isSolid) stack.add(shape);
  }
  for (const box of pageTexts) {
    const ends = [box.left, box.right].map((x) => ({ ...box, left: x, right: x }));
    [box, ...ends].forEach(addHolders);
  }
  return { lowerShapes, holders };
}

/** An outline can be a little larger than what it is drawn around. */
const OUTLINE = 3;

function needsGround(shape: Shape, below: Shape): boolean {
  const tone = shape.fill ?? shape.stroke;
  if (tone === below.fill) return false;
  if (!shape.fill && isWithin(below.box, shape.box)) return true;
  const isWeak = tone === 'plain' || (below.fill === 'vivid' && tone !== 'vivid');
  return isWeak && isWithin(shape.box, below.box, OUTLINE);
}

/** Countries have borders, and the areas of a chart end at one line, but white letters do neither. */
function isRegion(shape: Shape, ground: Box): boolean {
  return shape.stroke === 'vivid' || isScenery(shape, ground);
}

/** The arrowheads of a diagram can be as black as a box, and the sign on a disc as white as a shirt. */
function isSign({ fill, isWhite, isLarge, box }: Shape, below: Shape | undefined): boolean {
  if (isLarge) return false;
  return fill === 'dark' || (isWhite && !!below && isWithin(box, below.box, -OUTLINE));
}

/** Enough shapes for a map. */
const MANY_SHAPES = 30;

/** The bars of a chart, or the countries of a map, are all grounds once one of them is. */
function findKinds<Item extends Shape>(
  { shapes }: Drawing<Item>,
  grounds: ReadonlySet<Item>,
): ReadonlySet<string> {
  const hasKinds = shapes.length > MANY_SHAPES || shapes.some(({ isContent }) => isContent);
  return new Set(hasKinds ? Array.from(grounds, ({ kind }) => kind) : undefined);
}
