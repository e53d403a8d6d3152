/*
 * Uses the dialogs, menus and panel of the assistant's layer as a reader would, by finger, mouse
 * and keyboard, and checks answers, focus and legibility. `ask` starts a dialog without waiting
 * for it, the test then presses something, and `getAnswer` collects the result. The pending answer
 * lives in one variable on the page's window, so a new question replaces the one before.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { auditPage } from '../harness/audit.ts';
import { styleOf } from '../harness/index.ts';
import { enlargeTexts, resizeScreen, tap } from '../harness/phone-screen.ts';
import {
  getBox,
  inLayer,
  isShown,
  openPanelPage,
  readStored,
  tapOn,
  textOf,
} from './panel-page.ts';

declare const module: typeof import('./sample-panel.ts');

/** Starts a dialog and keeps what becomes of it. */
const ask = (page: Page, question: string) =>
  page.evaluate(`answer = ${question}.then(JSON.stringify, ({ message }) => message); undefined`);
/**
 * `evaluate` waits for a promise that it returns, so this gives the text only once the dialog is
 * answered. A resolved value arrives as JSON, with quotes around a string, a rejection as its bare
 * message.
 */
const getAnswer = (page: Page) => page.evaluate(() => Reflect.get(window, 'answer') as string);

test('a question shows its text as it is, and tells how it was answered', async () => {
  const page = await openPanelPage();
  // The backslashes are doubled because this is source text for the page, where `\n` then becomes
  // a line break. The two breaks make three paragraphs, the middle one empty, and the tags must
  // show as text.
  const question = `module.showCustomConfirm('<b>A</b>\\n\\n  B', '提示', { showNeverAgain: true })`;
  const answers = [
    ['.confirm', 'true'],
    ['.never-again', '"never_again"'],
    ['.cancel', 'User cancelled.'],
  ] as const;
  for (const [button, answer] of answers) {
    await ask(page, question);
    await tapOn(page, `.ao3-modal-btn${button}`);
    expect(await getAnswer(page)).toBe(answer);
  }
  await ask(page, question);
  const paragraphs = await page.$$eval(inLayer('.ao3-custom-confirm-body p'), (lines) =>
    lines.map((line) => line.textContent),
  );
  expect(paragraphs).toEqual(['<b>A</b>', '', '  B']);
  // While one question is open, a second is answered with false at once and does not disturb the
  // first, which the tap beside it then cancels.
  expect(await page.evaluate(() => module.askToConfirm('Another question'))).toBe(false);
  // The press beside the dialog must end there and not go on to close the panel underneath.
  await tap(page, { x: 20, y: 20 });
  expect(await getAnswer(page)).toBe('User cancelled by clicking overlay.');
  expect(await isShown(page, '#ao3-trans-settings-panel')).toBe(true);
});

test('a checklist starts with what was ticked last', async () => {
  // What was remembered outweighs the list's own defaults: "b" is ticked despite `checked: false`,
  // "a" is not, and "gone" is dropped because no entry has that id.
  const page = await openPanelPage({ values: { memory: ['b', 'gone'] } });
  const list = `module.createSelectionModal('数据导出', [
    { id: 'a', label: 'A' },
    { id: 'b', label: 'B', checked: false },
    { id: 'c', label: 'C', disabled: true },
  ], 'export', 'memory')`;
  await ask(page, list);
  await tapOn(page, '.confirm');
  expect(await getAnswer(page)).toBe('{"ids":["b"],"mode":"export"}');

  await ask(page, list);
  // The disabled "c" does not count: with "a" and "b" ticked the label already offers to untick
  // all, and "c" is not stored.
  await tapOn(page, '.data-select-all-wrapper');
  expect(await textOf(page, '.data-select-all-wrapper')).toBe('取消全选');
  await tapOn(page, '.confirm');
  await getAnswer(page);
  expect(await readStored(page, 'memory')).toEqual(['a', 'b']);

  await ask(page, list);
  // Cancelling rejects and must not touch the remembered choice.
  await page.keyboard.press('Escape');
  expect(await getAnswer(page)).toBe('User cancelled');
  expect(await readStored(page, 'memory')).toEqual(['a', 'b']);
});

test('Escape closes what was opened last, and the focus goes back', async () => {
  const page = await openPanelPage();
  // Inside a shadow root the document names only the host as focused, so the root itself has to be
  // asked.
  const getFocused = () =>
    page.$eval('#yarrowen-host', (host) => host.shadowRoot!.activeElement?.id);
  await page.focus(inLayer('#setting-master-switch'));
  await ask(page, `module.askToConfirm('Really?')`);
  expect(await getFocused()).toBe('ao3-custom-confirm-modal');
  // The focus cannot get behind the dialog.
  for (const _ of ['first button', 'second button', 'first button'])
    await page.keyboard.press('Tab');
  await page.keyboard.press('Escape');
  // This kind of question resolves with false on Escape, where the others reject.
  expect(await getAnswer(page)).toBe('false');
  expect(await getFocused()).toBe('setting-master-switch');
  const panel = '#ao3-trans-settings-panel';
  expect(await isShown(page, panel)).toBe(true);
  await page.keyboard.press('Escape');
  await page.waitForSelector(inLayer(panel), { hidden: true });
});

test('a double click hits nothing that its first press has brought under the pointer', async () => {
  // The page's button fills the window beneath the layer, so a press that falls through leaves
  // `wasHit` behind.
  const page = await openPanelPage({
    values: { ao3_glossary_last_action: 'local_manage' },
    body: '<button style="position: fixed; inset: 0" onclick="wasHit = true">Of the page</button>',
  });
  await page.$eval(inLayer('#import'), (button) => {
    button.addEventListener('click', () => void module.askToConfirm('Really?'));
  });
  const { x, y } = await getBox(page, '#import');
  // The first press opens the dialog, and the second lands on what now lies there. It must not
  // count as a press beside the dialog, which would cancel it.
  await page.mouse.click(x + 10, y + 10, { count: 2 });
  await getBox(page, '#ao3-custom-confirm-modal');
  // A separate press beside the dialog still closes it, so presses are ignored only for the double
  // click.
  await page.mouse.click(10, 10);
  expect(await page.$(inLayer('#ao3-custom-confirm-modal'))).toBeNull();

  await tapOn(page, '#setting-trans-engine');
  const bin = await getBox(page, '.visible [data-value="custom_1"] .delete-btn');
  // The first press makes the bin ask for confirmation. The second of the same double click must
  // not confirm it, so the bin is still asking afterwards.
  await page.mouse.click(bin.x + 10, bin.y + 10, { count: 2 });
  await getBox(page, '.delete-btn[data-confirming]');
  await page.keyboard.press('Escape');

  const closing = await getBox(page, '.settings-panel-close-btn');
  // Here the first press removes the panel, and the second would meet the page's button.
  await page.mouse.click(closing.x + 10, closing.y + 10, { count: 2 });
  await page.waitForSelector(inLayer('#ao3-trans-settings-panel'), { hidden: true });
  expect(await page.evaluate(() => Reflect.has(window, 'wasHit'))).toBe(false);
});

test('everybody can use panel, menu and dialogs', async () => {
  const page = await openPanelPage({ values: { ao3_glossary_last_action: 'local_manage' } });
  // The audit returns a list of problems, so an empty one is a pass and a failing test shows what
  // was found.
  const audit = () => auditPage(page, '#yarrowen-host');
  expect(await audit()).toEqual([]);
  await tapOn(page, '#setting-local-glossary-select');
  await getBox(page, '.custom-dropdown-menu.visible');
  // Half faded in, it lacks contrast.
  await expect.poll(audit).toEqual([]);
  await page.keyboard.press('Escape');
  await page.waitForSelector(inLayer('.custom-dropdown-menu'), { hidden: true });
  await ask(page, `module.createSelectionModal('数据导入', [{ id: 'a', label: 'A' }])`);
  expect(await audit()).toEqual([]);
});

test('larger texts stay within their buttons', async () => {
  const page = await openPanelPage();
  await ask(page, `module.createSelectionModal('数据导入', [{ id: 'a', label: 'A' }])`);
  await resizeScreen(page, 320, 568);
  await enlargeTexts(2);
  // The new text size does not apply at once. Measuring before it does would pass without having
  // tested anything.
  await expect.poll(() => styleOf(page, inLayer('.merge'), 'font-size')).toBe('30px');
  // Content taller than its box means a text that spills over. The texts are returned so that a
  // failure names the buttons.
  const tooLong = await page.$$eval(inLayer('.ao3-modal button'), (buttons) =>
    buttons
      .filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight)
      .map(({ textContent }) => textContent),
  );
  expect(tooLong).toEqual([]);
});

test('select all takes the page’s text or the layer’s, never both', async () => {
  const page = await openPanelPage({ body: '<p>Of the page</p>' });
  // The selection is read after two animation frames, so that a correction made after the key
  // press is included.
  const selectAll = async () => {
    await page.keyboard.down('Control');
    await page.keyboard.press('a');
    await page.keyboard.up('Control');
    return page.evaluate(
      () =>
        new Promise<string>((resolve) => {
          requestAnimationFrame(() => requestAnimationFrame(() => resolve(String(getSelection()))));
        }),
    );
  };
  // What is selected depends on where the pointer is: here it is away from the panel, further down
  // on a heading within the layer.
  await page.mouse.move(5, 900);
  expect((await selectAll()).trim()).toBe('Of the page');
  await page.hover(inLayer('h2'));
  expect(await selectAll()).not.toContain('Of the page');
});
