/** What each service's error replies mean, and what the reader is told about them. */
import type { ErrorTable } from './service-errors.ts';

/**
 * Shared by two rows that differ in type: an unsupported parameter or value is fatal, while any
 * other 400 falls under the status and ends as a content_error.
 */
const OPENAI_BAD_REQUEST = '错误的请求 (400)：请求的格式或参数有误。';

/**
 * Also the fallback for the Zhipu, DeepSeek and Together tables, so a change here reaches their
 * services too. Rows with a code or a condition stand ahead of the plain row for the same status;
 * keep that order when adding one. For example, a 429 with insufficient_quota is an auth_error,
 * but a bare 429 is a rate_limit. Rows without a type get theirs from the status.
 */
export const OPENAI_ERRORS: ErrorTable = {
  messagePaths: ['error.message'],
  codePath: 'error.code',
  rows: [
    {
      status: 400,
      code: 'model_not_found',
      type: 'fatal_error',
      message: '模型不存在 (400)：您选择的模型当前不可用或您无权访问。请在设置中更换模型。',
    },
    {
      status: 400,
      code: ['unsupported_parameter', 'unsupported_value'],
      type: 'fatal_error',
      message: OPENAI_BAD_REQUEST,
    },
    { status: 400, message: OPENAI_BAD_REQUEST },
    {
      status: 401,
      message: 'API Key 无效或认证失败 (401)：请在设置面板中检查您的 {name} API Key。',
    },
    {
      status: 403,
      message: '权限被拒绝 (403)：您的 API Key 无权访问所请求的资源，或您所在的地区不受支持。',
    },
    {
      status: 404,
      message: '资源未找到 (404)：请求的 API 端点不存在。',
    },
    {
      status: 429,
      code: 'insufficient_quota',
      type: 'auth_error',
      message:
        '账户余额不足 (429)：您的 {name} 账户已用尽信用点数或达到支出上限。请前往服务官网检查您的账单详情。',
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
    {
      status: 500,
      message: '服务器内部错误 (500)：{name} 的服务器遇到问题。',
    },
    {
      status: 503,
      // Both 503 rows mean overload and differ only in what the reader is told. The match is
      // case-sensitive, so "Slow Down!" fits and "slow down" does not.
      condition: ({ serviceMessage }) => serviceMessage.includes('Slow Down'),
      message: '服务暂时过载 (503 - Slow Down)：由于您的请求速率突然增加，服务暂时受到影响。',
    },
    {
      status: 503,
      message: '服务器当前过载 (503)：{name} 的服务器正经历高流量。',
    },
  ],
};

/** Here the code is the error's kind. */
export const ANTHROPIC_ERRORS: ErrorTable = {
  messagePaths: ['error.message'],
  codePath: 'error.type',
  rows: [
    {
      code: 'invalid_request_error',
      // An empty balance arrives under the same code as a malformed request, so only the message
      // tells them apart. "Your credit balance is too low" makes it an auth_error, which lets
      // another key be tried; this row has to stay ahead of the general one for that code.
      condition: ({ serviceMessage }) => serviceMessage.includes('credit balance'),
      type: 'auth_error',
      message: '账户余额不足 ({status})：您的 {name} 账户余额不足。',
    },
    {
      code: 'invalid_request_error',
      message:
        '无效请求 ({status})：请求的格式或参数有误。如果问题持续，可能是模型名称不受支持或已更新。',
    },
    {
      code: 'authentication_error',
      type: 'auth_error',
      message: 'API Key 无效或认证失败 (401)：请在设置面板中检查您的 {name} API Key。',
    },
    {
      code: 'permission_error',
      type: 'auth_error',
      message: '权限被拒绝 (403)：您的 API Key 无权访问所请求的资源。',
    },
    {
      code: 'not_found_error',
      type: 'fatal_error',
      message: '资源未找到 (404)：请求的 API 端点或模型不存在。',
    },
    {
      code: 'request_too_large',
      type: 'content_error',
      message: '请求内容过长 (413)：发送的文本量超过了 API 的单次请求上限。',
    },
    {
      code: 'rate_limit_error',
      type: 'rate_limit',
      message: '请求频率过高 (429)：已超出 API 的速率限制。',
    },
    {
      code: 'api_error',
      type: 'server_overloaded',
      message: '服务器内部错误 (500)：{name} 的服务器遇到问题。',
    },
    {
      code: 'overloaded_error',
      type: 'server_overloaded',
      message: '服务器过载 (529)：{name} 的服务器当前负载过高。',
    },
    {
      status: 413,
      message: '请求内容过长 (413)：发送的文本量超过了 API 的单次请求上限。',
    },
  ],
};

/**
 * Used for a 400 as well as for 401 and 403, hence the placeholder for the status.
 */
const GOOGLE_AI_WRONG_KEY = 'API Key 无效或权限不足 ({status})：请在设置面板中检查您的 API Key。';
/**
 * Serves two rows: with FAILED_PRECONDITION it comes as an auth_error, while a 400 such as
 * INVALID_ARGUMENT shows the same words as a content_error.
 */
const GOOGLE_AI_BAD_REQUEST =
  '请求格式错误 (400)：您的国家/地区可能不支持 Gemini API 的免费套餐，请在 Google AI Studio 中启用结算。';

/**
 * The code is read from error.status, a word such as INVALID_ARGUMENT, and is not the HTTP status
 * that the rows call status. There is no fallback table, so a 503 gets the general message for
 * unknown errors, though still typed as server_overloaded.
 */
export const GOOGLE_AI_ERRORS: ErrorTable = {
  messagePaths: ['error.message'],
  codePath: 'error.status',
  rows: [
    {
      status: 400,
      // A wrong key is answered with 400, not 401, so the message has to give it away. "API key
      // not valid." becomes an auth_error; without this row it would read as a badly formed
      // request.
      condition: ({ serviceMessage }) => serviceMessage.includes('API key'),
      type: 'auth_error',
      message: GOOGLE_AI_WRONG_KEY,
    },
    {
      status: 400,
      code: 'FAILED_PRECONDITION',
      type: 'auth_error',
      message: GOOGLE_AI_BAD_REQUEST,
    },
    { status: 400, message: GOOGLE_AI_BAD_REQUEST },
    {
      status: [401, 403],
      message: GOOGLE_AI_WRONG_KEY,
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
  ],
};

/**
 * The business code decides here, whatever the HTTP status: 1113 is an empty account even when
 * sent with 429. Codes are written as strings but also match numbers, so a reply with 1302 as a
 * number finds its row. Replies without a code go on to the OpenAI table.
 */
export const ZHIPU_ERRORS: ErrorTable = {
  messagePaths: ['error.message'],
  codePath: 'error.code',
  rows: [
    {
      code: ['1001', '1002', '1003', '1004'],
      type: 'auth_error',
      message:
        'API Key 无效或认证失败 ({code})：请在设置面板中检查您的 {name} API Key 是否正确填写。',
    },
    {
      code: '1112',
      type: 'auth_error',
      message: '账户异常 ({code})：您的 {name} 账户已被锁定，请联系平台客服。',
    },
    {
      code: '1113',
      type: 'auth_error',
      message: '账户余额不足 ({code})：您的 {name} 账户已欠费，请前往 Zhipu AI 官网充值。',
    },
    {
      code: '1301',
      type: 'content_error',
      message: '内容安全策略阻止 ({code})：因含有敏感内容，请求被 Zhipu AI 安全策略阻止。',
    },
    {
      code: ['1302', '1303'],
      type: 'rate_limit',
      message: '请求频率过高 ({code})：已超出 API 的速率限制。',
    },
    {
      code: '1304',
      type: 'auth_error',
      message: '调用次数超限 ({code})：已达到当日调用次数限额，请联系 Zhipu AI 客服。',
    },
    {
      // Catches codes that no row above lists, so it must stay last. Code "9" with status 400 ends
      // here, but with status 500 it is left to the fallback, which reports a server error. The
      // check for an empty code lets a bare 429 through to the fallback's rate limit row.
      condition: ({ code, status }) => code !== '' && status < 500,
      message: '发生未知的业务错误 (代码: {code})。',
    },
  ],
  otherwise: OPENAI_ERRORS,
};

/**
 * No codePath, so the rows go by status alone. The message may sit under error or at the top
 * level. A status not listed here, such as 404, takes its text from the OpenAI table.
 */
export const DEEPSEEK_ERRORS: ErrorTable = {
  messagePaths: ['error.message', 'message'],
  rows: [
    {
      status: [400, 422],
      message:
        '请求格式或参数错误 ({status})：请检插件是否为最新版本。如果问题持续，可能是 API 服务端出现问题。',
    },
    {
      status: 401,
      message: 'API Key 无效或认证失败 (401)：请在设置面板中检查您的 {name} API Key 是否正确填写。',
    },
    {
      status: 402,
      message: '账户余额不足 (402)：您的 {name} 账户余额不足。请前往 DeepSeek 官网充值。',
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
    {
      status: 500,
      message: '服务器内部故障 (500)：{name} 的服务器遇到未知问题。',
    },
    {
      status: 503,
      message: '服务器繁忙 (503)：{name} 的服务器当前负载过高。',
    },
  ],
  otherwise: OPENAI_ERRORS,
};

/**
 * Message and code sit at the top level of the reply, not under error. The code 20012 arrives as a
 * number and still matches the string in the first row, which must stay ahead of the plain 400.
 * There is no fallback table.
 */
export const SILICONFLOW_ERRORS: ErrorTable = {
  messagePaths: ['message'],
  codePath: 'code',
  rows: [
    {
      status: 400,
      code: '20012',
      type: 'fatal_error',
      message: '模型不存在 (400)：您选择的模型名称无效或已下线。请在设置中更换模型。',
    },
    { status: 400, message: '请求参数错误 (400)：请检查插件版本或配置。' },
    {
      status: 401,
      message: 'API Key 无效 (401)：请在设置面板中检查您的 {name} API Key。',
    },
    {
      status: 403,
      message:
        '权限不足或余额不足 (403)：可能是账户余额不足，或该模型需要实名认证。请前往 SiliconFlow 官网检查账户状态。',
    },
    {
      status: 429,
      message: '请求频率过高 (429)：触发了速率限制 (RPM/TPM)。',
    },
    {
      status: [503, 504],
      message: '服务系统负载高 ({status})：SiliconFlow 服务器暂时繁忙。',
    },
    {
      status: 500,
      message: '服务器内部错误 (500)：服务发生了未知错误。',
    },
  ],
};

/**
 * Goes by status alone and has no fallback table, so a status has to be listed here to get a text
 * of its own. The row for 498 names its type itself, because that is not a standard HTTP status.
 */
export const GROQ_ERRORS: ErrorTable = {
  messagePaths: ['error.message', 'message'],
  rows: [
    { status: 400, message: '请求无效 (400)：请求语法错误。请检查请求格式。' },
    {
      status: 401,
      message: 'API Key 无效或认证失败 (401)：请在设置面板中检查您的 {name} API Key。',
    },
    {
      status: 403,
      message: '权限被拒绝 (403)：您的网络或 API Key 无权访问所请求的资源。',
    },
    {
      status: 404,
      message: '资源未找到 (404)：请求的模型或端点不存在。请检查模型名称或接口地址。',
    },
    {
      status: 413,
      message: '请求内容过长 (413)：发送的文本量超过了限制。请尝试减少单次翻译的文本量。',
    },
    {
      status: 422,
      message: '无法处理的实体 (422)：请求格式正确但包含语义错误。',
    },
    {
      status: 424,
      message: '依赖失败 (424)：依赖请求失败（可能是 Remote MCP 认证问题）。',
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
    {
      status: 498,
      type: 'server_overloaded',
      message: 'Flex Tier 容量超限 (498)：当前 Flex Tier 已满。',
    },
    {
      status: 500,
      message: '服务器内部错误 (500)：{name} 服务器发生通用错误。',
    },
    { status: 502, message: '网关错误 (502)：上游服务器响应无效。' },
    {
      status: 503,
      message: '服务不可用 (503)：服务器正在维护或过载。',
    },
  ],
};

/**
 * Client errors are listed one by one, and the last row takes all server errors. The 409 is given
 * the type server_overloaded, so a conflict is handled like a busy server.
 */
export const CEREBRAS_ERRORS: ErrorTable = {
  messagePaths: ['error.message', 'message'],
  rows: [
    {
      status: 400,
      message: '请求无效 (400)：请求参数有误。请检查模型名称或输入格式。',
    },
    {
      status: 401,
      message: '认证失败 (401)：API Key 无效或缺失。请在设置面板中检查您的 {name} API Key。',
    },
    { status: 402, message: '需要付款 (402)：账户余额不足或需要充值。' },
    { status: 403, message: '权限被拒绝 (403)：无权访问该资源。' },
    { status: 404, message: '资源未找到 (404)：请求的模型或端点不存在。' },
    { status: 408, message: '请求超时 (408)：服务器处理请求超时。' },
    { status: 409, type: 'server_overloaded', message: '请求冲突 (409)：资源状态冲突。' },
    {
      status: 422,
      message: '无法处理的实体 (422)：请求格式正确但包含语义错误（如无效的模型参数）。',
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
    {
      // Covers statuses that are not listed singly: a 504 gives "(504)" in the message through the
      // placeholder.
      condition: ({ status }) => status >= 500,
      message: '服务器内部错误 ({status})：{name} 服务器发生错误。',
    },
  ],
};

/** Also ModelScope's. */
export const TOGETHER_ERRORS: ErrorTable = {
  messagePaths: ['error.message', 'message'],
  rows: [
    {
      status: [400, 422],
      message:
        '请求格式或参数错误 ({status})：请检查插件是否为最新版本。如果问题持续，可能是 API 服务端出现问题。',
    },
    {
      status: 401,
      message: 'API Key 无效或认证失败 (401)：请在设置面板中检查您的 {name} API Key 是否正确填写。',
    },
    {
      status: 402,
      message: '需要付费 (402)：您的 {name} 账户已达到消费上限或需要充值。请检查您的账户账单设置。',
    },
    {
      status: [403, 413],
      type: 'content_error',
      message:
        '请求内容过长 ({status})：发送的文本量超过了模型的上下文长度限制。请尝试翻译更短的文本段落。',
    },
    {
      status: 404,
      message:
        '模型或接口地址不存在 (404)：您选择的模型名称可能已失效，或接口地址不正确。请尝试在设置面板中切换至其她模型或检查接口地址。',
    },
    { status: 429, message: '请求频率过高 (429)：已超出 API 的速率限制。' },
    {
      status: 500,
      message: '服务器内部错误 (500)：{name} 的服务器遇到问题。',
    },
    {
      status: 502,
      message: '网关错误 (502)：上游服务器响应无效。这通常是临时问题。',
    },
    {
      status: 503,
      message: '服务过载 (503)：{name} 的服务器当前流量过高。',
    },
  ],
  otherwise: OPENAI_ERRORS,
};
