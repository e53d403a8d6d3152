import type { Page } from 'puppeteer-core';
import { styleOf } from '../harness/index.ts';

/** The strongest channel of an element's background, 0 to 255. */
export async function lightness(page: Page, selector = 'body'): Promise<number> {
  const color = await styleOf(page, selector, 'background-color');
  return Math.max(...color.match(/\d+/g)!.map(Number));
}
