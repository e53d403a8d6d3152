import { expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';

declare global {
  /** How the reading of all sheets has ended, at the first script and in every frame since. */
  var readings: string[];
}

const readSheets = `
  globalThis.readings = [];
  (function read() {
    const roots = [document, document.querySelector('x-part')?.shadowRoot].filter(Boolean);
    const sheets = roots.flatMap((root) => [...root.styleSheets, ...root.adoptedStyleSheets]);
    try {
      sheets.forEach(({ cssRules }) => cssRules.length);
      readings.push('done');
    } catch (error) {
      readings.push(error.name);
    }
    requestAnimationFrame(read);
  })();`;

test.each([
  { engine: 'cssFilter', scheme: 'light', enabled: true },
  { engine: 'staticTheme', scheme: 'dark', enabled: true },
  { engine: 'dynamicTheme', scheme: 'dark', enabled: true },
  { engine: 'dynamicTheme', scheme: 'dark', enabled: false },
] as const)(
  'a page can read all its style sheets: $engine in a $scheme system, switched on: $enabled',
  async ({ engine, scheme, enabled }) => {
    answer('plain.example/', {
      body: `<style>p { color: black }</style><script>${readSheets}</script>
        <x-part><template shadowrootmode="open"><style>b { color: red }</style><b>Text</b></template></x-part>`,
    });
    await setSystemColorScheme(scheme);
    await switchExtension(enabled);
    await setTheme({ engine });
    const page = await openPage('plain.example');
    if (enabled) await page.waitForSelector('[data-noctilumen-mode]');
    await page.waitForFunction('readings.length > 30');
    expect(await page.evaluate(() => new Set(readings).size === 1 && readings[0])).toBe('done');
  },
);
