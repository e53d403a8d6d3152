/*
 * Checks for each engine that a page, a frame from its own site and a sandboxed frame get dark
 * while a photo inside them keeps its colours. The same content is served to all three places
 * under two content policies, and the colours are read from what is really on the screen.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';
import { visibleColor } from './visible-color.ts';

const photo = `<svg xmlns="http://www.w3.org/2000/svg" width="50" height="50">
  <rect width="50" height="50" fill="#f0d0a0"/></svg>`;
/**
 * The photo's #f0d0a0 is 240, 208, 160. The bounds leave room for small shifts, while an inverted
 * photo would fail by its low red.
 */
const isPhoto = ([red = 0, , blue = 0]: number[]) => red > 200 && blue > 120 && blue < 180;
const isDark = (color: number[]) => Math.max(...color) < 60;

const engines = ['cssFilter', 'svgFilter', 'staticTheme', 'dynamicTheme'] as const;
const policies = ["default-src * data: 'unsafe-inline'", "default-src 'self'; img-src *"];

test.each(engines.flatMap((engine) => policies.map((policy) => ({ engine, policy }))))(
  '$engine darkens the page and its frames but no photo under $policy',
  async ({ engine, policy }) => {
    const headers = { 'content-security-policy': policy };
    const content = '<!doctype html><p><img src=https://photo.example/light.svg></p>';
    const frames = `<iframe src="/frame"></iframe><iframe sandbox srcdoc="${content}"></iframe>`;
    answer('photo.example/light.svg', { body: photo });
    answer('plain.example/', { body: content + frames, headers });
    answer('plain.example/frame', { body: content, headers });
    await setTheme({ engine });
    const page = await openPage('plain.example');
    const corners = await page.$$eval('html, iframe', (elements) =>
      elements.map((element) => {
        const { x, y } = element.getBoundingClientRect();
        return { x, y };
      }),
    );
    // The page itself and its two frames; a missing frame would otherwise go unchecked.
    expect(corners).toHaveLength(3);
    for (const { x, y } of corners) {
      // With the default margins the photo covers about 8 to 58 across and 16 to 66 down from each
      // corner. So 90, 40 is bare background next to it and 30, 40 lies within it.
      await expect.poll(() => visibleColor(page, x + 90, y + 40)).toSatisfy(isDark);
      await expect.poll(() => visibleColor(page, x + 30, y + 40)).toSatisfy(isPhoto);
    }
  },
);
