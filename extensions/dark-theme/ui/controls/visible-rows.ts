interface RowsInView {
  count: number;
  rowHeight: number;
  scrollOffset: number;
  visibleHeight: number;
  /** Stays, wherever it is: taken out of the page, it would lose what is being typed. */
  focusedRow: number | null;
}

/** Which of a list's equally tall rows to draw, in their order. A row counts if only its edge shows. */
export function getVisibleRows(list: RowsInView): number[] {
  const { count, rowHeight, scrollOffset, visibleHeight, focusedRow } = list;
  const first = Math.max(0, Math.ceil(scrollOffset / rowHeight) - 1);
  const last = Math.min(count - 1, Math.floor((scrollOffset + visibleHeight) / rowHeight));
  const rows = Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => first + i);
  if (focusedRow === null || focusedRow >= count) return rows;
  if (focusedRow < first) return [focusedRow, ...rows];
  return focusedRow > last ? [...rows, focusedRow] : rows;
}
