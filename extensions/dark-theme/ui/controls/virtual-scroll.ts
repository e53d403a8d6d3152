import { getComponentContext, m, render } from '../tessaline/index.ts';
import type { Child, NodeSpec } from '../tessaline/index.ts';
import { getVisibleRows } from './visible-rows.ts';

export interface VirtualScrollProps {
  /** The scrolling element. Its own children show only while there are no items. */
  root: NodeSpec;
  /** Rows of one height. */
  items: Child[];
  /** The row to scroll to at this drawing; none when negative or no number. */
  scrollToIndex?: number | null;
}

interface RowList {
  items: Child[];
  container: HTMLElement | null;
  observer: ResizeObserver;
  rowHeight: number;
  /** Width and font size that the height was measured with. */
  measuredWith: string;
  drawnRows: number[];
  scrollTop: number;
}

/** Draws only those rows of a long list that are in view, and the one that has the focus. */
export function VirtualScroll({ root, items, scrollToIndex }: VirtualScrollProps): Child {
  const context = getComponentContext()!;
  const store = context.getStore<{ list?: RowList }>();
  const list = (store.list ??= createList());
  list.items = items;
  context.onRemove(() => list.observer.disconnect());
  if (items.length === 0) {
    if (list.container) render(list.container, null);
    return root;
  }

  const { props } = root;
  return {
    ...root,
    children: [],
    props: {
      ...props,
      onrender(container: HTMLElement) {
        if (container !== list.container) list.observer.observe(container);
        list.container = container;
        props.onrender?.(container);
        drawRows(list, scrollToIndex);
      },
      onscroll({ currentTarget }: Event & { currentTarget: Element }) {
        if (currentTarget.scrollTop !== list.scrollTop) drawRows(list);
      },
    },
  };
}

function createList(): RowList {
  const list: RowList = {
    items: [],
    container: null,
    observer: new ResizeObserver(() => drawRows(list)),
    rowHeight: 0,
    measuredWith: '',
    drawnRows: [],
    scrollTop: 0,
  };
  return list;
}

function drawRows(list: RowList, scrollToIndex?: number | null): void {
  const { container, items } = list;
  if (!container?.clientWidth || items.length === 0) return;

  const firstRow = measureRows(list, container);
  if (!list.rowHeight) return;
  const spacer = drawSpacer(container, list.rowHeight * items.length);
  const target = (scrollToIndex ?? -1) >= 0 ? scrollToIndex! : firstRow;
  if (target !== null) container.scrollTop = target * list.rowHeight;
  list.scrollTop = container.scrollTop;

  const rows = getVisibleRows({
    count: items.length,
    rowHeight: list.rowHeight,
    scrollOffset: list.scrollTop,
    // The page may scroll too and bring more of the list into the window.
    visibleHeight: innerHeight - Math.min(0, container.getBoundingClientRect().top),
    focusedRow: getFocusedRow(list, spacer),
  });
  drawInto(list, spacer, rows);
}

/**
 * Rows change their height with the list's width or font, as when a phone turns. Then this gives the
 * row that was on top, to scroll back to.
 */
function measureRows(list: RowList, container: HTMLElement): number | null {
  const conditions = `${container.clientWidth} ${getComputedStyle(container).fontSize}`;
  if (list.rowHeight && conditions === list.measuredWith) return null;
  const topRow = list.rowHeight ? list.scrollTop / list.rowHeight : null;
  const spacer = drawSpacer(container, list.rowHeight * list.items.length);
  if (!spacer.firstElementChild) drawInto(list, spacer, [0]);
  list.rowHeight = spacer.firstElementChild!.getBoundingClientRect().height;
  list.measuredWith = conditions;
  return topRow;
}

function drawSpacer(container: HTMLElement, height: number): Element {
  const style = { flex: 'none', height: `${height}px`, overflow: 'hidden', position: 'relative' };
  return render(container, m('div', { style })).firstElementChild!;
}

function drawInto(list: RowList, spacer: Element, rows: number[]): void {
  list.drawnRows = rows;
  render(
    spacer,
    rows.map((row) => {
      const top = `${row * list.rowHeight}px`;
      const style = { left: '0', position: 'absolute', top, width: '100%' };
      return m('div', { key: row, style }, list.items[row]);
    }),
  );
}

function getFocusedRow({ drawnRows }: RowList, spacer: Element): number | null {
  const position = [...spacer.children].findIndex((row) => row.contains(document.activeElement));
  return drawnRows[position] ?? null;
}
