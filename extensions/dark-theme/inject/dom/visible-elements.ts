const SAMPLE_CELL_SIZE = 256;
const MAX_CELLS_IN_ROW = 4;

/** Gives the elements on top at points spread over the viewport, photos aside. */
export function getVisibleElements(
  rows = countCells(innerHeight),
  findElement = (x: number, y: number): Element | null => document.elementFromPoint(x, y),
): Set<Element> {
  const elements = new Set<Element>();
  for (const y of getSamplePositions(innerHeight, rows)) {
    for (const x of getSamplePositions(innerWidth, countCells(innerWidth))) {
      const element = findElement(x, y);
      if (element && !(element instanceof HTMLImageElement)) elements.add(element);
    }
  }
  return elements;
}

function countCells(length: number): number {
  return Math.min(MAX_CELLS_IN_ROW, Math.ceil(length / SAMPLE_CELL_SIZE));
}

/** Gives the middles of equal parts of a length. */
function getSamplePositions(length: number, parts: number): number[] {
  const step = Math.floor(length / parts);
  const positions = [];
  for (let position = Math.floor(step / 2); position < length; position += step) {
    positions.push(position);
  }
  return positions;
}
