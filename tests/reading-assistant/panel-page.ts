// A page with the sample panel on a phone's screen, and a finger to use it.
import type { BoundingBox, Page } from 'puppeteer-core';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { tap, useMetaViewport } from '../harness/phone-screen.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('./sample-panel.ts');

const address = 'untouched.example/panel';

interface PanelPageOptions {
  values?: Record<string, unknown>;
  /** The page's own content. */
  body?: string;
  isOpen?: boolean;
}

export async function openPanelPage({
  values = {},
  body = '<p>A line of the page</p>'.repeat(60),
  isOpen = true,
}: PanelPageOptions = {}): Promise<Page> {
  answer(address, {
    body: `<!doctype html><html lang="en"><title>Page</title>
      <meta name="viewport" content="width=device-width, initial-scale=1"><body>${body}`,
  });
  const page = await openPage(address, { phone: true });
  await useMetaViewport(page);
  // Before the test's own time is up, so that it says what was missing.
  page.setDefaultTimeout(5000);
  await addValueStore(page, values);
  await loadModule(page, 'tests/reading-assistant/sample-panel.ts');
  await page.evaluate((opensNow) => {
    Object.assign(window, { GM_info: { script: { version: '1.9.0-2026-05-25' } } });
    const togglePanel = module.startPanel();
    Object.assign(window, { togglePanel });
    if (opensNow) togglePanel();
  }, isOpen);
  return page;
}

/** A selector for an element of the assistant's own layer. */
export const inLayer = (selector: string) => `#yarrowen-host >>> ${selector}`;

export async function tapOn(page: Page, selector: string): Promise<void> {
  const { x, y, width, height } = await getBox(page, selector);
  await tap(page, { x: x + width / 2, y: y + height / 2 });
}

/** Waits until the element is shown. (Without `visible`, a wait overlooks changes in the layer.) */
export async function getBox(page: Page, selector: string): Promise<BoundingBox> {
  const element = await page.waitForSelector(inLayer(selector), { visible: true });
  return (await element!.boundingBox())!;
}

export function isShown(page: Page, selector: string): Promise<boolean> {
  return page.$eval(inLayer(selector), (element) => element.checkVisibility());
}

export function textOf(page: Page, selector: string): Promise<string> {
  return page.$eval(inLayer(selector), (element) => element.textContent);
}

export function valueOf(page: Page, selector: string): Promise<string> {
  return page.$eval(inLayer(selector), (control) => (control as HTMLInputElement).value);
}

/** The texts of a select's entries. */
export function optionsOf(page: Page, select: string): Promise<string[]> {
  return page.$eval(inLayer(select), (control) =>
    Array.from((control as HTMLSelectElement).options, ({ text }) => text),
  );
}

export function readStored(page: Page, key: string): Promise<unknown> {
  return page.evaluate((name) => GM_getValue(name), key);
}
