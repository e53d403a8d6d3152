import type { Page } from 'puppeteer-core';
import {
  CONFIG_URL_BASE,
  HOMEPAGE_URL,
} from '../../extensions/dark-theme/shared/build-constants.ts';
import { bundleToText } from '../../tools/bundles.mjs';

/** The maker's addresses as `loadReleasedModule` sets them. */
export const homepage = setHost(HOMEPAGE_URL);
export const configFolder = setHost(CONFIG_URL_BASE);

/**
 * Like `loadModule`, with addresses for the maker's hosts as a release has them: from the
 * placeholders nothing is ever requested.
 */
export async function loadReleasedModule(page: Page, file: string): Promise<void> {
  const { text } = await bundleToText(file, 'globalThis.module');
  await page.evaluate(setHost(text));
}

function setHost(text: string): string {
  return text.replaceAll('.example.org', '.example.com');
}
