// What the makers of the language models document: how they are asked, and what they answer.
import type { Reply, StandInRequest } from '../../tools/stand-in-server.ts';
import type { Failure } from './failures.ts';
import { translate } from './pseudo-translation.ts';

type ErrorKind = 'bad-request' | 'wrong-key' | 'no-credit' | 'rate-limit' | 'overload';
type ErrorReplies = Record<ErrorKind, [status: number, body: unknown]>;

interface Protocol {
  getKey: (request: StandInRequest) => string;
  /** Gives null when the request lacks something that the service insists on. */
  getPrompt: (request: StandInRequest) => string | null;
  getReply: (content: string) => object;
  refusal: object;
}

export interface LanguageModelService {
  name: string;
  addresses: string[];
  protocol: Protocol;
  errors: ErrorReplies;
  /** Where a refusal is an error. */
  refusal?: [status: number, body: unknown];
}

const openAIProtocol: Protocol = {
  getKey: ({ headers }) => headers.authorization?.replace(/^Bearer /, '') ?? '',
  getPrompt({ body }) {
    const { model, messages, stream } = JSON.parse(body);
    const roles = messages?.map(({ role }: { role: string }) => role).join();
    return model && !stream && roles === 'system,user' ? messages[1].content : null;
  },
  getReply: (content) => ({
    object: 'chat.completion',
    choices: [{ index: 0, message: { role: 'assistant', content }, finish_reason: 'stop' }],
    usage: { prompt_tokens: 900, completion_tokens: 100, total_tokens: 1000 },
  }),
  refusal: {
    choices: [{ index: 0, message: { role: 'assistant', content: null, refusal: 'Sorry, no.' } }],
  },
};

const anthropicProtocol: Protocol = {
  getKey: ({ headers }) => String(headers['x-api-key'] ?? ''),
  getPrompt({ headers, body }) {
    const { model, messages, max_tokens } = JSON.parse(body);
    const isComplete = model && max_tokens > 0 && headers['anthropic-version'] === '2023-06-01';
    return isComplete && messages?.[0]?.role === 'user' ? messages[0].content : null;
  },
  getReply: (text) => ({
    type: 'message',
    role: 'assistant',
    content: [{ type: 'text', text }],
    stop_reason: 'end_turn',
    usage: { input_tokens: 900, output_tokens: 100 },
  }),
  refusal: { type: 'message', role: 'assistant', content: [], stop_reason: 'refusal' },
};

const googleProtocol: Protocol = {
  getKey: ({ url }) => url.searchParams.get('key') ?? '',
  getPrompt: ({ body }) => JSON.parse(body).contents?.[0]?.parts?.[0]?.text ?? null,
  getReply: (text) => ({
    candidates: [{ content: { role: 'model', parts: [{ text }] }, finishReason: 'STOP', index: 0 }],
    usageMetadata: { promptTokenCount: 900, candidatesTokenCount: 100 },
  }),
  refusal: { candidates: [{ finishReason: 'SAFETY', index: 0 }] },
};

const openAIErrors: ErrorReplies = {
  'bad-request': [400, openAIError('Invalid request', 'invalid_request_error', null)],
  'wrong-key': [401, openAIError('Incorrect API key', 'invalid_request_error', 'invalid_api_key')],
  'no-credit': [429, openAIError('You exceeded your current quota', '', 'insufficient_quota')],
  'rate-limit': [429, openAIError('Rate limit reached', 'tokens', 'rate_limit_exceeded')],
  'overload': [503, openAIError('The engine is currently overloaded', 'server_error', null)],
};

function openAIError(message: string, type: string, code: string | null) {
  return { error: { message, type, param: null, code } };
}

function anthropicError(type: string, message: string) {
  return { type: 'error', error: { type, message } };
}

function googleError(code: number, status: string, message: string): [number, unknown] {
  return [code, { error: { code, message, status } }];
}

function openAICompatible(
  name: string,
  address: string,
  differences: Partial<ErrorReplies> = {},
): LanguageModelService {
  const errors = { ...openAIErrors, ...differences };
  return { name, addresses: [address], protocol: openAIProtocol, errors };
}

/** A service that a reader may add, without keys if they like. */
const ownService = openAICompatible('Own', 'models.example/v1/chat/completions');

const googleModels = ['gemini-3.5-flash', 'gemini-2.5-pro', 'gemini-2.5-flash'];

export const languageModels: LanguageModelService[] = [
  ownService,
  openAICompatible('OpenAI', 'api.openai.com/v1/chat/completions'),
  openAICompatible('Groq', 'api.groq.com/openai/v1/chat/completions'),
  openAICompatible('Together', 'api.together.ai/v1/chat/completions'),
  openAICompatible('ModelScope', 'api-inference.modelscope.cn/v1/chat/completions'),
  {
    ...openAICompatible('DeepSeek', 'api.deepseek.com/chat/completions', {
      'no-credit': [402, openAIError('Insufficient Balance', 'unknown_error', null)],
    }),
    refusal: [400, openAIError('Content Exists Risk', 'invalid_request_error', null)],
  },
  openAICompatible('Cerebras', 'api.cerebras.ai/v1/chat/completions', {
    'wrong-key': [401, { message: 'Wrong API Key', param: 'api_key', code: 'wrong_api_key' }],
  }),
  openAICompatible('SiliconFlow', 'api.siliconflow.cn/v1/chat/completions', {
    'bad-request': [400, { code: 20015, message: 'The parameter is invalid.', data: null }],
    'wrong-key': [401, 'Invalid token'],
    'rate-limit': [429, { message: 'Request was rejected due to rate limiting.', data: null }],
    'overload': [503, { code: 50505, message: 'Model service overloaded.', data: null }],
  }),
  {
    ...openAICompatible('Zhipu', 'open.bigmodel.cn/api/paas/v4/chat/completions', {
      'bad-request': [400, { error: { code: '1210', message: 'API 调用参数有误' } }],
      'wrong-key': [401, { error: { code: '1002', message: 'Authorization Token 非法' } }],
      'no-credit': [429, { error: { code: '1113', message: '您的账户已欠费，请充值后重试' } }],
      'rate-limit': [429, { error: { code: '1302', message: '您当前使用该 API 的并发数过高' } }],
    }),
    refusal: [
      400,
      { error: { code: '1301', message: '系统检测到输入或生成内容可能包含敏感内容' } },
    ],
  },
  {
    name: 'Anthropic',
    addresses: ['api.anthropic.com/v1/messages'],
    protocol: anthropicProtocol,
    errors: {
      'bad-request': [400, anthropicError('invalid_request_error', 'max_tokens: Field required')],
      'wrong-key': [401, anthropicError('authentication_error', 'invalid x-api-key')],
      'no-credit': [400, anthropicError('invalid_request_error', 'Your credit balance is too low')],
      'rate-limit': [429, anthropicError('rate_limit_error', 'This would exceed your rate limit')],
      'overload': [529, anthropicError('overloaded_error', 'Overloaded')],
    },
  },
  {
    name: 'Google AI',
    addresses: googleModels.map(
      (model) => `generativelanguage.googleapis.com/v1beta/models/${model}:generateContent`,
    ),
    protocol: googleProtocol,
    errors: {
      'bad-request': googleError(400, 'INVALID_ARGUMENT', 'contents is not specified'),
      'wrong-key': googleError(400, 'INVALID_ARGUMENT', 'API key not valid.'),
      'no-credit': googleError(400, 'FAILED_PRECONDITION', 'Please enable billing.'),
      'rate-limit': googleError(429, 'RESOURCE_EXHAUSTED', 'You exceeded your current quota.'),
      'overload': googleError(503, 'UNAVAILABLE', 'The model is overloaded.'),
    },
  },
];

/** The units of a batch stand in the prompt as a JSON list. */
export function readBatch(prompt: string): { id: number; text: string }[] {
  return JSON.parse(prompt.slice(prompt.indexOf('['), prompt.lastIndexOf(']') + 1));
}

export function replyAsLanguageModel(
  { name, protocol, errors, refusal }: LanguageModelService,
  request: StandInRequest,
  failure: Failure | undefined,
): Reply {
  const prompt = protocol.getPrompt(request);
  if (prompt === null) return toReply(errors['bad-request']);
  if (!protocol.getKey(request) && name !== ownService.name) return toReply(errors['wrong-key']);
  if (failure === 'refusal') return toReply(refusal ?? [200, protocol.refusal]);
  if (isErrorKind(failure)) return toReply(errors[failure]);
  return toReply([200, protocol.getReply(writeContent(prompt, name, failure))]);
}

function isErrorKind(failure: string | undefined): failure is ErrorKind {
  return failure !== undefined && failure in openAIErrors;
}

function toReply([status, body]: [number, unknown]): Reply {
  return { status, type: 'application/json', body: JSON.stringify(body) };
}

function writeContent(prompt: string, service: string, failure: Failure | undefined): string {
  const translations = readBatch(prompt).map(({ id, text }) => ({
    id: failure === 'ids-from-one' ? id + 1 : id,
    trans: translate(text, service, failure),
  }));
  if (failure === 'ids-out-of-order') translations.reverse();
  const content = JSON.stringify({ translations }, null, 2);
  if (failure === 'cut-off-json') return content.slice(0, -20);
  return failure === 'code-fence' ? `Here you are:\n\`\`\`json\n${content}\n\`\`\`` : content;
}
