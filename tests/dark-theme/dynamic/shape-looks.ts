import type { Page } from 'puppeteer-core';

/** Says "bright" or "dark" of what is marked with `class="?"`, in the order of the page. */
export function readLooks(page: Page, selector = '.\\?'): Promise<string[]> {
  return page.$$eval(selector, (shapes) =>
    shapes.map((shape) => {
      const { fill, stroke } = getComputedStyle(shape);
      const color = shape.matches('.line') ? stroke : fill;
      const [r = 0, g = 0, b = 0] = color.match(/[\d.]+/g)!.map(Number);
      return 0.2 * r + 0.7 * g + 0.1 * b > 115 ? 'bright' : 'dark';
    }),
  );
}
