/** The part of the page that the screen shows, in pixels of fixed elements. */
export interface VisibleArea {
  left: number;
  top: number;
  width: number;
  height: number;
}

const area: VisibleArea = { left: 0, top: 0, width: 0, height: 0 };

/**
 * Everything in the layer is placed by this area. The window's own size and the edges of fixed
 * elements don't do: both grow with a page that is wider than the screen, and neither knows of the
 * on-screen keyboard. Who follows the area listens to `visualViewport`, too.
 */
export function visibleArea(): Readonly<VisibleArea> {
  return area;
}

/** Keeps the area, and hands it to the style sheet as properties of the host. */
export function trackVisibleArea(host: HTMLElement): void {
  const viewport = window.visualViewport!;
  // The scale doesn't tell: on a phone, that of a desktop site is below 1 from the start.
  const isEnlarged = () => viewport.width < document.documentElement.clientWidth * 0.99;
  const update = () => {
    // While the reader looks closer, the layer grows with the page.
    if (area.width > 0 && isEnlarged()) return;
    area.width = viewport.width;
    area.height = viewport.height;
    // While the page scrolls, the offsets run ahead of it.
    area.left = clamp(Math.round(viewport.offsetLeft), 0, innerWidth - area.width);
    area.top = clamp(Math.round(viewport.offsetTop), 0, innerHeight - area.height);
    for (const [name, length] of Object.entries(area)) {
      host.style.setProperty(`--${name}`, `${length}px`);
    }
  };
  update();
  viewport.addEventListener('resize', update);
  viewport.addEventListener('scroll', update);
}

export function clamp(value: number, least: number, most: number): number {
  return Math.max(least, Math.min(value, most));
}
