import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, requestsTo, styleOf } from '../../harness/index.ts';
import { switchExtension } from '../ask-background.ts';
import { findMarks } from '../page-marks.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

const tracker = (name: string) => `https://tracker.example/${name}`;

/** Each way to name an image is in a rule of its own, for an element of that class. */
const rules: Record<string, string> = {
  'plain': `background: url(${tracker('plain')})`,
  'own': 'background: url(/own)',
  'beside': `background: url(${tracker('beside')}) var(--place)`,
  'set': `background-image: image-set("${tracker('set')}" var(--size))`,
  'escape': String.raw`--a: u\72l(${tracker('escape')}); background: var(--a)`,
  'capitals': `--a: URL(${tracker('capitals')}); background: var(--a) !important`,
  'parts': `--a: "${tracker('parts')}"; --b: image-set(var(--a) 1x); background: var(--b)`,
  'fallback': `background: var(--missing, url(${tracker('fallback')}))`,
  'registered': 'background: var(--registered)',
  'border': `border: 9px solid; border-image: url(${tracker('border')}) 30`,
  'border-source': `--a: url(${tracker('border-source')}); border: 9px solid; border-image-source: var(--a)`,
  'list': `--a: url(${tracker('list')}); display: list-item; list-style: inside var(--a)`,
  'content': `--a: url(${tracker('content')}); content: var(--a)`,
  'companion': `--a: red; --noctilumen-bg--a: url(${tracker('companion')}); background: var(--a)`,
};

/** The same in the styles of elements; some take the image from a rule. */
const styles: Record<string, string> = {
  // They are written anew with the themed colour in them.
  'style-plain': `color: #222; border: 9px solid; border-image: url(${tracker('style-plain')}) 30`,
  'style-plain-set': `color: #222; background: image-set('${tracker('style-plain-set')}' 1x)`,
  'style-escape': String.raw`color: #222; background: u\72l(${tracker('style-escape')})`,
  'style-beside': `background: url(${tracker('style-beside')}) var(--place)`,
  'style-variable': `--a: url(${tracker('style-variable')}); background: var(--a)`,
  'style-set': `background: image-set('${tracker('style-set')}' var(--size))`,
  'style-border': `--a: url(${tracker('style-border')}); border: 9px solid; border-image: var(--a) 30`,
  'style-for-rule': `--from-style: url(${tracker('style-for-rule')})`,
  'rule-for-style': 'color: #222; border: 9px solid; border-image: var(--border-from-rule) 30',
  'important': 'color: #222; background: var(--ground-from-rule) !important',
};

const policies = [
  'img-src data:',
  // Our own style elements may not show there.
  "img-src data:; style-src-elem 'nonce-own'",
  // Only scripts may give elements a style.
  "img-src data:; style-src-attr 'none'",
];

test.each(policies)('loads no picture that "%s" forbids, however hidden', async (policy) => {
  const icon = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path d="M2 0h4v9z"/></svg>')}`;
  const css = [
    `@property --registered { syntax: "*"; inherits: false; initial-value: url(${tracker('registered')}) }`,
    ':root { --place: 0 0; --size: 1x }',
    ...Object.entries(rules).map(([name, text]) => `.${name}, .${name}::before { ${text} }`),
    '.style-for-rule { background: var(--from-style) }',
    `.rule-for-style { --border-from-rule: url(${tracker('rule-for-style')}) }`,
    `.important { --ground-from-rule: url(${tracker('important')}) }`,
    `.icon { background: url("${icon}") no-repeat }`,
  ].join('\n');
  const elements = [
    ...Object.keys(rules).map((name) => `<p class="${name}">Text`),
    ...Object.entries(styles).map(([name, style]) => `<p class="${name}" style="${style}">Text`),
  ].join('\n');
  const page = await openLivePage(
    `<style nonce="own">${css}</style>${elements}<p class="icon">Text`,
    { 'content-security-policy': policy },
  );
  const image = () => styleOf(page, '.icon', 'background-image');
  await expect.poll(image).not.toContain(encodeURIComponent('<svg'));
  await page.evaluate((texts) => {
    for (const text of texts) {
      const element = document.createElement('b');
      element.textContent = 'Text';
      element.style.cssText = text;
      document.body.append(element);
    }
  }, Object.values(styles));
  await expect.poll(() => styleOf(page, 'b:last-child', 'color')).toBe(themed('text', '#222'));
  await expectNoPictures(page);
});

/** Also while the theme goes. */
async function expectNoPictures(page: Page): Promise<void> {
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
  // Whatever the browser wants to load for this frame is asked for before this.
  answer('live.example/last', { body: '' });
  await page.evaluate(async () => {
    await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    await fetch('/last');
  });
  const asked = [...requestsTo('tracker.example'), ...requestsTo('live.example/own')];
  expect(asked.map(({ url }) => url.pathname)).toEqual([]);
}
