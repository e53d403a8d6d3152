const SAMPLE_CELL_SIZE = 256;
const MAX_CELLS_IN_ROW = 4;

/** Gives the elements on top at points spread over the viewport, photos aside. */
export function getVisibleElements(): Set<Element> {
  const elements = new Set<Element>();
  for (const y of getSamplePositions(innerHeight)) {
    for (const x of getSamplePositions(innerWidth)) {
      const element = document.elementFromPoint(x, y);
      if (element && !(element instanceof HTMLImageElement)) elements.add(element);
    }
  }
  return elements;
}

/** Gives the middles of at most four equal parts of a length. */
function getSamplePositions(length: number): number[] {
  const parts = Math.min(MAX_CELLS_IN_ROW, Math.ceil(length / SAMPLE_CELL_SIZE));
  const step = Math.floor(length / parts);
  const positions = [];
  for (let position = Math.floor(step / 2); position < length; position += step) {
    positions.push(position);
  }
  return positions;
}
