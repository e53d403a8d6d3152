import { visibleArea } from './visible-area.ts';

const GAP = 4;
/** Free of menus, on every side of the screen. */
const MARGIN = 10;

/**
 * Puts a menu below its select, or above where there is more room. It never gets higher than the
 * room, so that all its entries can be reached.
 */
export function placeMenu(menu: HTMLElement, list: HTMLElement, select: HTMLElement): void {
  const area = visibleArea();
  const { left, top, bottom, width } = select.getBoundingClientRect();
  const roomBelow = area.top + area.height - MARGIN - (bottom + GAP);
  const roomAbove = top - GAP - (area.top + MARGIN);

  list.style.maxHeight = '';
  menu.style.width = `${width}px`;
  const opensUpward = menu.offsetHeight > roomBelow && roomAbove > roomBelow;
  const room = opensUpward ? roomAbove : roomBelow;
  if (menu.offsetHeight > room) {
    const frame = menu.offsetHeight - list.offsetHeight;
    list.style.maxHeight = `${room - frame}px`;
  }

  const rightmost = area.left + area.width - MARGIN - width;
  menu.style.left = `${Math.min(left, rightmost)}px`;
  menu.style.top = `${opensUpward ? top - GAP - menu.offsetHeight : bottom + GAP}px`;
  menu.style.transformOrigin = opensUpward ? 'bottom center' : 'top center';
}
