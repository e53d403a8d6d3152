/*
 * Works the settings panel the way a reader does, by typing, choosing and tapping, and then
 * compares the page and the extension's storage with what was entered. The value
 * ao3_glossary_last_action that goes to openSettings names the part of the panel that a test
 * needs.
 */
import { expect, test } from 'vitest';
import { readStorage } from './extension-storage.ts';
import { getBox, tapOn, textOf } from './panel-page.ts';
import { choose, fill, openSettings } from './settings-page.ts';

test('a rule that was entered takes effect at once', async () => {
  const listing = 'archiveofourown.org/tags/The%20Lantern%20Coast%20(TV)/works';
  const page = await openSettings({ ao3_glossary_last_action: 'blocker_manage' }, listing);
  await fill(page, '#input-blocker-val', "'Major Character Death'");
  await page.keyboard.press('Enter');
  await page.waitForSelector('.ao3-blocker-work');
  await tapOn(page, '#btn-toggle-blocker');
  // The label names what the next tap would do, so "启用" (enable) means that the blocker is off
  // now. The folds have to go without a reload.
  expect(await textOf(page, '#btn-toggle-blocker')).toBe('启用作品屏蔽');
  expect(await page.$('.ao3-blocker-work')).toBeNull();

  await choose(page, '#blocker-dimension-select', 'stats');
  // A range written with a full-width tilde. Its upper end, 3000, is stored as the maximum.
  await fill(page, '#input-blocker-val', '1000～3000');
  await page.keyboard.press('Enter');
  await expect.poll(() => readStorage('ao3_blocker_stats_max_words')).toBe('3000');
  // No Enter follows, so moving on to the next choice has to be enough to store the entry. A
  // full-width minus with nothing before it sets an upper limit alone: 5000 replaces 3000, and no
  // minimum is left in storage.
  await fill(page, '#input-blocker-val', '－5000');
  await choose(page, '#blocker-dimension-select', 'advanced');
  await choose(page, '#blocker-sub-dimension-select', 'scope');
  // Left without Enter too. The 10 has to reach both the storage and the label of the pairing
  // field.
  await fill(page, '#input-blocker-val-0', '10');
  await choose(page, '#blocker-sub-dimension-select', 'pairing');
  expect(await textOf(page, '#blocker-input-area label')).toBe('前 10 个关系标签');
  expect(await readStorage('ao3_blocker_tags_black')).toBe("'Major Character Death'");
  expect(await readStorage('ao3_blocker_stats_min_words')).toBeUndefined();
  expect(await readStorage('ao3_blocker_stats_max_words')).toBe('5000');
  expect(await readStorage('ao3_blocker_adv_scope_rel')).toBe('10');
});

test('limits of the cache are numbers, and a page without translations says so', async () => {
  const values = { ao3_glossary_last_action: 'cache_manage' };
  const page = await openSettings(values, 'archiveofourown.org/works/1001');
  await tapOn(page, '#btn-clear-current-page-cache');
  // The button reports the result in its own label and later returns to its usual text. The two
  // polls have to meet these states in this order.
  await expect.poll(() => textOf(page, '#btn-clear-current-page-cache')).toBe('无缓存可清理');
  const clearText = () => textOf(page, '#btn-clear-current-page-cache');
  await expect.poll(clearText).toBe('当前页面缓存');
  expect(await textOf(page, '#cache-count-display')).toBe('已缓存：0 项，上次清理：从未');
  await choose(page, '#cache-manage-mode-select', 'auto');
  await getBox(page, '#setting-input-cache-max-days');
  // "1,045" loses its comma and is stored as the number 1045. Because "-5" comes after it, the
  // final read also shows that a negative entry does not replace the limit.
  for (const days of ['0', '1,045', '-5']) {
    await fill(page, '#setting-input-cache-max-days', days);
    await page.keyboard.press('Enter');
  }
  expect(await readStorage('ao3_cache_max_days')).toBe(1045);
});
