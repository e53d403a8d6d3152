/*
 * Runs validateAiParam against the real parameter table, so changing a label, limit or step there
 * can fail these cases too.
 */
import { expect, test } from 'vitest';
import { AI_PARAMETERS } from './ai-parameter-table.ts';
import { validateAiParam } from './validate-ai-parameter.ts';

// For chunk_size, 150 lies 50 above the minimum of 100, which is no multiple of the step. "8 段"
// passes because parseFloat stops after the digits, while a text parameter keeps even its outer
// spaces.
test.each([
  { name: 'temperature', text: '0.3', result: { value: 0.3 } },
  { name: 'temperature', text: '0.35', result: { message: 'Temperature 的步长必须是 0.1。' } },
  { name: 'temperature', text: '2.1', result: { message: 'Temperature 不能大于 2。' } },
  { name: 'request_rate', text: '0.25', result: { message: '平均每秒请求数 的步长必须是 0.1。' } },
  { name: 'chunk_size', text: '150', result: { message: '每次翻译文本量 的步长必须是 100。' } },
  { name: 'chunk_size', text: '99', result: { message: '每次翻译文本量 不能小于 100。' } },
  { name: 'para_limit', text: '', result: { message: '每次翻译段落数 必须是有效的数字。' } },
  { name: 'para_limit', text: '8 段', result: { value: 8 } },
  { name: 'system_prompt', text: ' {x} ', result: { value: ' {x} ' } },
])('judges $name "$text"', ({ name, text, result }) => {
  // A name missing from the table gives undefined, and its case then fails with a TypeError.
  const parameter = AI_PARAMETERS.find(({ value }) => value === name)!;
  expect(validateAiParam(text, parameter)).toEqual(result);
});
