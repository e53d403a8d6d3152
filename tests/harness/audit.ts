// What a tool can tell about whether a page serves everybody.
import type * as Axe from 'axe-core';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { Page } from 'puppeteer-core';

declare const axe: typeof Axe;

const auditor = readFile(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/**
 * Gives the faults of the page, or of the elements that match with their open shadow roots, one text
 * for each, such as "label: input.textbox".
 */
export async function auditPage(page: Page, selector = ':root'): Promise<string[]> {
  await page.evaluate(await auditor);
  return page.evaluate(async (scope) => {
    // While a part fades in, its texts are pale.
    const fades = document
      .getAnimations()
      .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
    await Promise.allSettled(fades.map(({ finished }) => finished));
    const { violations } = await axe.run(scope);
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary}`),
    );
  }, selector);
}
