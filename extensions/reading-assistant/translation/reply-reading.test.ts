/*
 * Checks how replies become one text per unit, from finding the JSON in a model's chatter to the
 * refusal of the whole batch. Most cases go through `readTranslations` with an expected count of
 * two, so they also cover the removal of characters without a width and the matching of ids.
 */
import { beforeEach, expect, test } from 'vitest';
import { Logger } from '../core/logger.ts';
import { PlaceholderManager } from './placeholders.ts';
import { extractJson, readThresholds, readTranslations } from './reply-reading.ts';

beforeEach(() => {
  Logger.config.level = 'OFF';
});

// The plain cut from the first to the last brace fails for several of these. In the second reply
// it starts at "{as asked}", so the second attempt starts at the last brace that is followed by
// "translations". Joiners are dropped between strings but kept inside them.
test.each([
  { reply: '```json\n{"translations": []}\n```', json: { translations: [] } },
  { reply: 'Here {as asked}: {"translations": []}', json: { translations: [] } },
  {
    reply: '<think>{"translations": [1]} "</think>{"translations": [2]}',
    json: { translations: [2] },
  },
  { reply: '{"translations": [1]}\nI kept {names}.', json: { translations: [1] } },
  { reply: '{\u200D"translations":\u200C["\u200C\\" a"]}', json: { translations: ['\u200C" a'] } },
  { reply: '{"translations": [', json: null },
  { reply: '} {', json: null },
  { reply: '', json: null },
  { reply: undefined, json: null },
])('reads $json out of the reply $reply', ({ reply, json }) => {
  expect(extractJson(reply)).toEqual(json);
});

const read = (content: string) =>
  readTranslations(
    { content, reasoning: '', meta: { durationMs: 0, model: null } },
    2,
    new PlaceholderManager(),
  );

// Ids decide the order, not positions, and "0" counts as 0. When an id comes twice the later text
// wins, so "x" gives way.
test.each([
  {
    trans: [
      { id: 1, trans: '乙 ' },
      { id: '0', trans: '\u200B甲' },
    ],
    texts: ['甲', '乙'],
  },
  {
    trans: [
      { id: 0, trans: 'x' },
      { id: 0, trans: '甲' },
      { id: 1, trans: 2 },
    ],
    texts: ['甲', '2'],
  },
])('reads $trans', ({ trans, texts }) => {
  expect(read(JSON.stringify({ translations: trans }))).toEqual(texts);
});

// The third reply has two entries, but the one without `trans` is skipped, which leaves 1 of 2.
// The last has the right count and fails only because ids 1 and 2 leave 0 open.
test.each([
  { reply: 'Sorry, no.', message: 'AI 未返回有效的 JSON 格式数据' },
  { reply: '{"translations":{}}', message: 'AI 未返回有效的 JSON 格式数据' },
  {
    reply: '{"translations":[{"id":0,"trans":"甲"},{"id":1}]}',
    message: 'AI 返回的 JSON 数组长度与输入不一致 (预期: 2, 实际: 1)',
  },
  {
    reply: '{"translations":[{"id":1,"trans":"甲"},{"id":2,"trans":"乙"}]}',
    message: 'AI 返回的 JSON 编号与输入不一致 (缺少: 0)',
  },
])('refuses $reply', ({ reply, message }) => {
  expect(() => read(reply)).toThrow(
    expect.objectContaining({ type: 'validation_failed', message }),
  );
});

test('refuses a list of another length', () => {
  const reply = { contentArray: ['甲'], reasoning: '' as const, meta: { durationMs: 0 } };
  expect(() => readTranslations(reply, 2, new PlaceholderManager())).toThrow(
    '传统翻译引擎返回的数组长度不匹配 (预期: 2, 实际: 1)',
  );
});

test.each([
  { text: '6, 0.5，7,3', thresholds: [6, 0.5, 7, 3] },
  { text: '6, 0.5, 7, 3, 9', thresholds: [6, 0.5, 7, 3] },
  { text: '6, 0.5, 7', thresholds: null },
  { text: '6, 0.5, 7, x', thresholds: null },
])('reads the thresholds "$text" as $thresholds', ({ text, thresholds }) => {
  const read = readThresholds(text);
  // `Object.values` follows the order in which `readThresholds` writes its fields, so this also
  // checks which number goes to which field.
  expect(read && Object.values(read)).toEqual(thresholds);
});
