/*
 * Exercises the language-model clients through ApiClientFactory, with a stubbed value store and
 * stubbed requests in place of the network. The translate helper stores the keys, looks up the
 * provider, runs one attempt and hands back the request, its parsed body and either the reply or
 * the error. The tests first cover what is sent and how answers are read, then how failures are
 * classed and worded, and last what may appear in messages and logs. The store is shared state: a
 * test changes it before calling the helper, and it is rebuilt before each test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Logger } from '../../core/logger.ts';
import { stubValueStore } from '../../core/stub-value-store.ts';
import type { GmRequestDetails } from '../../core/userscript-interface.ts';
import { KeyBlacklistManager } from '../api-keys.ts';
import { getProviderById } from '../services.ts';
import { type StubReply, stubRequests } from '../stub-request.ts';
import type { TranslationError } from '../translation-error.ts';
import type { PromptPayload } from '../types.ts';
import { ApiClientFactory } from './factory.ts';

/**
 * The address has no version segment at its end, so the client sends to it unchanged. The empty
 * model list leaves the service without a selected model.
 */
const own = { id: 'custom_1', name: 'Own', url: 'https://own.example/chat', models: [] };
/**
 * The 'default' effort matters here: OpenAI-style clients then send the temperature and leave out
 * reasoning_effort. Tests override single fields through the helper's last argument.
 */
const payload: PromptPayload = {
  systemPrompt: 'system',
  userPrompt: 'user',
  temperature: 0.5,
  reasoningEffort: 'default',
};

let store: Record<string, unknown>;

beforeEach(() => {
  // One test below raises the level to 'ALL', and this puts it back for the next.
  Logger.config.level = 'OFF';
  // Bans are kept on the manager itself, so a fresh store alone would not drop them.
  KeyBlacklistManager.bannedUntil.clear();
  store = stubValueStore({ custom_services_list: [own] });
});

/** Has a service translate and gives what was sent and what came back. */
async function translate(
  service: string,
  reply: StubReply | ((details: GmRequestDetails) => StubReply),
  { keys = ['key/1', 'key/2'], ...change }: Partial<PromptPayload> & { keys?: string[] } = {},
) {
  // The slash in the default keys is deliberate input: it shows whether a key is encoded where it
  // goes into an address. Two keys also keep an auth_error from turning into a fatal_error.
  store[`${service}_keys_array`] = keys;
  const requests = stubRequests(typeof reply === 'function' ? reply : () => reply);
  const client = ApiClientFactory.create(getProviderById(service)!);
  // A rejection becomes an ordinary result, so success and failure can be checked the same way. A
  // test that expects an answer then fails on its comparison and shows the error.
  const result = await client
    .translate({ ...payload, ...change })
    .catch((error: TranslationError) => error);
  // Parsing the sent text drops fields that were undefined, so the tests see what really goes over
  // the wire. Without a request the body is undefined.
  const body: unknown = requests[0]?.data && JSON.parse(requests[0].data);
  return { result, body, requests };
}

/**
 * The least that counts as an answer, for tests that look only at the request.
 */
const openAIReply = { body: { choices: [{ message: { content: 'text' } }] } };

describe('asks', () => {
  test('a service that speaks OpenAI’s protocol', async () => {
    // The spaces around the content have to survive: the base client trims only to find out
    // whether the text is blank.
    const { requests, body, result } = await translate('groq_ai', {
      body: {
        choices: [{ message: { content: ' text ', reasoning_content: 'thought' } }],
        usage: { prompt_tokens: 5, completion_tokens: 7 },
      },
    });
    expect(requests[0]).toMatchObject({
      method: 'POST',
      url: 'https://api.groq.com/openai/v1/chat/completions',
      headers: { 'Content-Type': 'application/json', 'Authorization': 'Bearer key/1' },
      timeout: 180_000,
    });
    // No model was stored by this test, so this is the one the service falls back on.
    const model = 'meta-llama/llama-4-scout-17b-16e-instruct';
    expect(body).toEqual({
      model,
      messages: [
        { role: 'system', content: 'system' },
        { role: 'user', content: 'user' },
      ],
      stream: false,
      temperature: 0.5,
    });
    expect(result).toEqual({
      content: ' text ',
      reasoning: 'thought',
      meta: { durationMs: expect.any(Number), model, promptTokens: 5, completionTokens: 7 },
    });
  });

  // A base address gets the protocol's path, and a slash at its end is replaced, not doubled. In
  // the third address the version is not the last segment, so nothing is added.
  test.each([
    ['https://own.example/v1', 'https://own.example/v1/chat/completions'],
    ['https://own.example/api/v1beta/', 'https://own.example/api/v1beta/chat/completions'],
    ['https://own.example/v1/generate', 'https://own.example/v1/generate'],
  ])('the reader’s own service at %s by %s', async (url, asked) => {
    store.custom_services_list = [{ ...own, url }];
    const { requests } = await translate('custom_1', openAIReply);
    expect(requests[0]?.url).toBe(asked);
  });

  // Without a key there must be no Authorization header at all, not one with an empty token.
  test('the reader’s own service, which needs neither key nor model', async () => {
    const { requests, body } = await translate('custom_1', openAIReply, { keys: [] });
    expect(requests[0]).toMatchObject({ url: own.url });
    expect(requests[0]?.headers).not.toHaveProperty('Authorization');
    expect(body).not.toHaveProperty('model');
  });

  // The pair in sent is the temperature and the reasoning effort, with undefined for a field left
  // out. o3-mini refuses a temperature and o4-mini takes one, while any effort but 'default'
  // replaces the temperature for gpt-5.5.
  test.each([
    { model: 'o3-mini', reasoningEffort: 'default' as const, sent: [undefined, undefined] },
    { model: 'o4-mini', reasoningEffort: 'default' as const, sent: [0.5, undefined] },
    { model: 'gpt-5.5', reasoningEffort: 'low' as const, sent: [undefined, 'low'] },
  ])('$model with effort $reasoningEffort', async ({ model, reasoningEffort, sent }) => {
    store.openai_model = model;
    const { body } = await translate('openai', openAIReply, { reasoningEffort });
    const { temperature, reasoning_effort } = body as Record<string, unknown>;
    expect([temperature, reasoning_effort]).toEqual(sent);
  });

  test('Anthropic', async () => {
    // Text blocks are joined without a separator, thinking goes to the reasoning, and the tool_use
    // block adds nothing to either.
    const { requests, body, result } = await translate(
      'anthropic',
      {
        body: {
          content: [
            { type: 'thinking', thinking: 'thought' },
            { type: 'text', text: 'one ' },
            { type: 'tool_use' },
            { type: 'text', text: 'two' },
          ],
        },
      },
      { reasoningEffort: 'high' },
    );
    expect(requests[0]?.headers).toMatchObject({
      'x-api-key': 'key/1',
      'anthropic-version': '2023-06-01',
    });
    // max_tokens has to exceed the thinking budget, as it covers both: 12288 less 8192 leaves 4096
    // for the answer. No temperature is sent along with thinking.
    expect(body).toEqual({
      model: 'claude-opus-4-7',
      system: 'system',
      messages: [{ role: 'user', content: 'user' }],
      thinking: { type: 'enabled', budget_tokens: 8192 },
      max_tokens: 12_288,
    });
    expect(result).toMatchObject({ content: 'one two', reasoning: 'thought' });
  });

  test('Google AI', async () => {
    // A lone part marked as a thought serves as both answer and reasoning, which is why the two
    // match below.
    const parts = [{ text: 'all of it', thought: true }];
    const { requests, body, result } = await translate(
      'google_ai',
      { body: { candidates: [{ content: { parts } }] } },
      { reasoningEffort: 'medium' },
    );
    // The key travels in the address here, so "key/1" must arrive as "key%2F1".
    expect(requests[0]?.url).toBe(
      'https://generativelanguage.googleapis.com/v1beta/models/gemini-3.5-flash:generateContent?key=key%2F1',
    );
    expect(body).toEqual({
      systemInstruction: { role: 'user', parts: [{ text: 'system' }] },
      contents: [{ role: 'user', parts: [{ text: 'user' }] }],
      generationConfig: {
        temperature: 0.5,
        candidateCount: 1,
        thinkingConfig: { includeThoughts: true, thinkingBudget: 4096 },
      },
    });
    expect(result).toMatchObject({ content: 'all of it', reasoning: 'all of it' });
  });
});

// Each row gives a service, its reply and the expected error, whose message need only contain the
// given fragment. The strings 'network' and 'timeout' stand for failures without any response. A
// page instead of JSON is invalid_json at 403, but at 502 it counts as an overloaded server.
test.each<[string, StubReply, { type?: string; message: string }]>([
  ['openai', 'network', { type: 'network', message: '网络请求错误' }],
  ['openai', 'timeout', { type: 'timeout', message: '请求超时' }],
  ['openai', { status: 403, body: '<h1>Bad' }, { type: 'invalid_json', message: 'API 响应不是' }],
  ['openai', { status: 502, body: '<h1>Bad' }, overload('(代码: 502)。\n\n原始错误信息：\nStatus')],
  ['openai', { body: { choices: [] } }, { message: 'API 未返回有效文本。' }],
  ['openai', { body: { choices: [{ message: { refusal: 'Sorry, no.' } }] } }, text('Sorry, no.')],
  ['anthropic', { body: { content: [], stop_reason: 'refusal' } }, text('API 未返回有效文本。')],
  ['google_ai', { body: { promptFeedback: { blockReason: 'OTHER' } } }, text('OTHER')],
  [
    'google_ai',
    { body: { candidates: [{ finishReason: 'SAFETY' }] } },
    text('解析响应失败: 内容触发了 Google Gemini 的安全策略 (SAFETY) 被拦截。'),
  ],
  ['openai', error(429, { code: 'insufficient_quota' }), auth('账户余额不足 (429)：您的 OpenAI')],
  ['openai', error(429), { type: 'rate_limit', message: '请求频率过高 (429)' }],
  ['openai', error(503, { message: 'Slow Down!' }), overload('服务暂时过载 (503 - Slow Down)')],
  ['openai', error(400, { message: 'Context too long' }), text('Context too long')],
  ['openai', error(400, { code: 'model_not_found' }), fatal('模型不存在 (400)')],
  ['openai', error(400, { code: 'unsupported_value' }), fatal('错误的请求 (400)')],
  ['openai', error(418), fatal('发生未知 API 错误 (代码: 418)。')],
  ['anthropic', error(529, { type: 'overloaded_error' }), overload('服务器过载 (529)：Anthropic')],
  ['anthropic', error(404, { type: 'not_found_error' }), fatal('资源未找到 (404)')],
  [
    'anthropic',
    error(400, { type: 'invalid_request_error', message: 'Your credit balance is too low' }),
    auth('账户余额不足 (400)'),
  ],
  ['anthropic', { status: 413, body: {} }, text('请求内容过长 (413)')],
  [
    'google_ai',
    error(400, { message: 'API key not valid.' }),
    auth('API Key 无效或权限不足 (400)'),
  ],
  ['google_ai', error(400, { status: 'INVALID_ARGUMENT' }), text('请求格式错误 (400)')],
  ['google_ai', error(503), overload('发生未知 API 错误 (代码: 503)。')],
  ['zhipu_ai', error(400, { code: '1301' }), text('内容安全策略阻止 (1301)')],
  ['zhipu_ai', error(429, { code: '1113' }), auth('账户余额不足 (1113)')],
  ['zhipu_ai', error(429, { code: 1302 }), { type: 'rate_limit', message: '请求频率过高 (1302)' }],
  ['zhipu_ai', error(400, { code: '9' }), text('发生未知的业务错误 (代码: 9)。')],
  ['zhipu_ai', error(500, { code: '9' }), overload('服务器内部错误 (500)：Zhipu AI')],
  ['zhipu_ai', error(429), { type: 'rate_limit', message: '请求频率过高 (429)' }],
  ['deepseek_ai', error(402), auth('账户余额不足 (402)')],
  ['deepseek_ai', error(404), fatal('资源未找到 (404)：请求的 API 端点不存在。')],
  ['siliconflow', { status: 400, body: { code: 20012 } }, fatal('模型不存在 (400)')],
  ['groq_ai', error(498), overload('Flex Tier 容量超限 (498)')],
  ['cerebras_ai', error(408), { type: 'timeout', message: '请求超时 (408)' }],
  ['cerebras_ai', error(504), overload('服务器内部错误 (504)：Cerebras')],
  ['modelscope_ai', error(403), text('请求内容过长 (403)')],
])('%s answering %j fails with %j', async (service, reply, { type, message }) => {
  const { result } = await translate(service, reply);
  expect(result).toMatchObject({ type, message: expect.stringContaining(message) });
});

/**
 * These helpers must stay function declarations: the table above calls them while the module
 * loads, and only hoisting makes them available by then. With no details, the status alone decides
 * the outcome.
 */
function error(status: number, details: object = {}): StubReply {
  return { status, body: { error: details } };
}
function auth(message: string) {
  return { type: 'auth_error', message };
}
/** Refused for the text alone. */
function text(message: string) {
  return { type: 'content_error', message };
}

function fatal(message: string) {
  return { type: 'fatal_error', message };
}

function overload(message: string) {
  return { type: 'server_overloaded', message };
}

test('a refused key is named for the next try, but never shown', async () => {
  // The service repeats the key in its own message. It must come out as "***" there, while usedKey
  // still carries the real value and the markup stays as it was.
  const reply = error(401, { message: 'Consumer key/1 is <b>suspended</b>' });
  const { result } = await translate('openai', reply);
  expect(result).toMatchObject({ type: 'auth_error', usedKey: 'key/1' });
  expect((result as TranslationError).message).toMatch(
    /检查您的 OpenAI API Key。\n\n原始错误信息：\nConsumer \*\*\* is <b>suspended<\/b>$/,
  );
});

// Three ways for the reader's text to come back: in an error's message, in a body that is not
// JSON, and in a refusal sent with status 200.
test.each<StubReply>([
  error(400, { message: 'Refused: her secret' }),
  { status: 403, body: 'Refused: her secret' },
  { body: { choices: [{ message: { refusal: 'I shall not translate her secret' } }] } },
])('what a service repeats as it refuses a text stays out of the log: %j', async (reply) => {
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Logging has to be on for this test, or the history would prove nothing.
  Logger.config.level = 'ALL';
  const { result } = await translate('openai', reply);
  const { message } = result as TranslationError;
  Logger.error('Translation', message, result);
  // What follows a full-width colon and a line break is the service's own wording and must be
  // masked. The message for the 403 page has no such part, so it is expected whole.
  expect(Logger.history.at(-1)?.message).toBe(message.replace(/(?<=：\n)[^]*/, '[MASKED]'));
  // Looks at the whole history, since the client itself logs the body when parsing fails.
  expect(JSON.stringify(Logger.history)).not.toContain('secret');
});

// With one key or none there is nothing to switch to, so the auth_error becomes fatal and survives
// only as originalType. With no keys, usedKey is undefined.
test.each([{ keys: ['only'] }, { keys: [] }])(
  'with the keys $keys a refusal is final',
  async ({ keys }) => {
    const { result } = await translate('custom_1', error(401), { keys });
    expect(result).toMatchObject({
      type: 'fatal_error',
      originalType: 'auth_error',
      usedKey: keys[0],
    });
  },
);

test('sends nothing without an address', async () => {
  store.custom_services_list = [{ ...own, url: '' }];
  const { result, requests } = await translate('custom_1', openAIReply);
  expect(result).toMatchObject({
    type: 'fatal_error',
    message: '服务 "Own" 未配置接口地址 (API Host)。',
  });
  // The address is built before anything is sent, so the failure leaves no request behind.
  expect(requests).toEqual([]);
});
