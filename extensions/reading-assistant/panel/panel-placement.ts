/*
 * Decides where the settings panel stands and lets a mouse move it. Positions are viewport
 * coordinates, read from the panel's rectangle and written back as its left and top. The stored
 * position is shared by both exported functions: a drop writes it, and the next placement reads it
 * and clamps it to the area visible at that time.
 */
import { clamp, visibleArea } from './visible-area.ts';

const POSITION_KEY = 'ao3_panel_position';
const OPENED_ONCE_KEY = 'panel_has_been_opened_once';
const MARGIN = 10;
/** The style sheet keeps the panel in the middle of such a screen. */
const narrowScreen = matchMedia('(max-width: 767px)');

interface Position {
  x: number;
  y: number;
}

/** Puts the open panel where the reader left it, but whole into the visible area. */
export function placePanel(panel: HTMLElement): void {
  const area = visibleArea();
  const { offsetWidth: width, offsetHeight: height } = panel;
  const { x, y } = choosePosition(panel, {
    x: area.left + (area.width - width) / 2,
    y: area.top + (area.height - height) / 2,
  });
  // The clamp changes only what is shown and not what is stored. With an area from 0 to 1000 and a
  // panel 400 wide, x stays between 10 and 590, so a stored 700 is shown at 590 and counts again
  // in a wider window.
  move(panel, {
    x: clamp(x, area.left + MARGIN, area.left + area.width - width - MARGIN),
    y: clamp(y, area.top + MARGIN, area.top + area.height - height - MARGIN),
  });
}

/**
 * The first opening stores and takes the center. Later the stored position counts, except during a
 * drag or when none is stored; then the panel stays where it is.
 */
function choosePosition(panel: HTMLElement, center: Position): Position {
  if (!GM_getValue(OPENED_ONCE_KEY, false)) {
    GM_setValue(POSITION_KEY, center);
    GM_setValue(OPENED_ONCE_KEY, true);
    return center;
  }
  const stored = GM_getValue<Position | undefined>(POSITION_KEY, undefined);
  const isDragged = panel.classList.contains('dragging');
  return stored && !isDragged ? stored : getPosition(panel);
}

/** With a mouse, the header is the panel's handle. */
export function dragByHeader(header: HTMLElement, panel: HTMLElement): void {
  header.addEventListener('mousedown', (press) => {
    const isOnControl = (press.target as Element).closest('button, a');
    // Only the main button drags, and a press on a button or link in the header stays a plain
    // click.
    if (press.button !== 0 || narrowScreen.matches || isOnControl) return;
    const start = getPosition(panel);
    const drag = new AbortController();
    const { signal } = drag;
    panel.classList.add('dragging');

    // Measured from the press and not from the last event, so errors do not add up: a panel at
    // 200, pressed at 300 with the pointer now at 350, stands at 250.
    const follow = ({ clientX, clientY }: MouseEvent) =>
      move(panel, {
        x: start.x + clientX - press.clientX,
        y: start.y + clientY - press.clientY,
      });
    // The order matters. The class has to go and the new position has to be stored before
    // placePanel runs, which would otherwise skip the clamped stored value or put the panel back
    // at the old one.
    const drop = () => {
      drag.abort();
      panel.classList.remove('dragging');
      GM_setValue(POSITION_KEY, getPosition(panel));
      placePanel(panel);
    };
    // On the document, since a quick pointer leaves the header. One abort removes both listeners.
    document.addEventListener('mousemove', follow, { signal });
    document.addEventListener('mouseup', drop, { signal });
  });
}

function getPosition(panel: HTMLElement): Position {
  const { left, top } = panel.getBoundingClientRect();
  return { x: left, y: top };
}

function move(panel: HTMLElement, { x, y }: Position): void {
  panel.style.left = `${x}px`;
  panel.style.top = `${y}px`;
}
