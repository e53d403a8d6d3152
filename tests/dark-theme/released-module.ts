import type { Page } from 'puppeteer-core';
import { bundleToText } from '../../tools/bundles.mjs';

/** The maker's hosts as `loadReleasedModule` sets them. */
export const homepage = 'noctilumen.example.com';
export const configFolder = 'noctilumen-config.example.com/config';

/**
 * Like `loadModule`, with addresses for the maker's hosts as a release has them: from the
 * placeholders nothing is ever requested.
 */
export async function loadReleasedModule(page: Page, file: string): Promise<void> {
  const { text } = await bundleToText(file, 'globalThis.module');
  await page.evaluate(text.replaceAll('.example.org', '.example.com'));
}
