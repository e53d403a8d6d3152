/*
 * Measures two preparing functions against the browser's first layout of the same 10,000
 * paragraphs. In each round the page copies the text out of a template, lays it out and prepares
 * it twice. The layout time goes straight to `measure`, while the two others wait in arrays for
 * calls of their own.
 */
import { test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from '../reading-assistant/value-store.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('../reading-assistant/reading-format-module.ts');

const address = 'untouched.example/long-work';
const sentence = '\u3000\u3000The lamps went out one by one, and nobody on the quay said a word.';
const paragraphs = `<p>${sentence.repeat(5)}</p><p>${`${sentence}<br>`.repeat(5)}</p>`;

test('preparing 10,000 paragraphs for a reading format', async () => {
  // Content in a template is not rendered, so none of it is laid out before the copy.
  const template = `<template>${paragraphs.repeat(5000)}</template>`;
  answer(address, {
    body: `<!doctype html>${template}<div id="chapters"><div class="userstuff">`,
  });
  const page = await openPage(address);
  const params = { indent: 'force_indent', indentElements: ['work_text'] };
  await addValueStore(page, { ao3_formatting_profiles: [{ id: 'fmt_default', params }] });
  await loadModule(page, 'tests/reading-assistant/reading-format-module.ts');

  const passes: number[] = [];
  const secondPasses: number[] = [];
  const layout = await measure(async () => {
    const times = await page.evaluate(() => {
      const time = (action: () => unknown) => {
        const start = performance.now();
        action();
        return performance.now() - start;
      };
      const prepare = () => {
        module.splitBrParagraphs();
        module.cleanManualIndents();
      };
      const work = document.querySelector<HTMLElement>('.userstuff')!;
      // A fresh copy undoes what the previous round's preparation changed.
      work.replaceChildren(document.querySelector('template')!.content.cloneNode(true));
      // The order matters: the layout comes first, then a pass over untouched paragraphs, then one
      // over prepared ones.
      return [time(() => work.offsetHeight), time(prepare), time(prepare)] as const;
    });
    passes.push(times[1]);
    secondPasses.push(times[2]);
    return times[0];
  });
  // Each call takes out one stored time, the last first.
  const pass = await measure(async () => passes.pop());
  const secondPass = await measure(async () => secondPasses.pop());
  printRatio('the first layout of the paragraphs, preparing them', pass, layout);
  printRatio('the first layout of the paragraphs, a second pass', secondPass, layout);
});
