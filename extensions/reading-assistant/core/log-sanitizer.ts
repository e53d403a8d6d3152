/** Makes what is logged fit to be shown to others: no credentials, no texts, no private addresses. */
import { REQUEST_HOSTS } from './request-hosts.ts';

/** What follows it in a message are a service's own words, which may repeat the text that it was sent. */
export const SERVICE_MESSAGE_HEADING = '原始错误信息：\n';

const MASKED = '[MASKED]';
const LONGEST_TEXT = 150;
const DEEPEST_LEVEL = 5;

const CREDENTIAL_FRAGMENTS = [
  'apikey',
  'api_key',
  'api-key',
  'token',
  'auth',
  'authorization',
  'x-api-key',
  'password',
  'cookie',
  'email',
];

const TEXT_FIELDS = new Set([
  'text',
  'content',
  'originalhtml',
  'translatedtext',
  'paragraphs',
  'messages',
  'prompt',
  'source',
  'target',
  'system_prompt',
  'user_prompt',
  'textsnippet',
  'responsetextsnippet',
]);

/** Paths and queries of readers' own services, which repeat them in headers. */
const privateParts = new Set<string>();

export function sanitizeLogData(data: unknown): unknown {
  if (!data) return data;
  if (typeof data === 'string') return shorten(sanitizeText(data), '... [TRUNCATED]');
  if (typeof data !== 'object') return data;
  try {
    const copy: unknown = JSON.parse(JSON.stringify(data));
    return isContainer(copy) ? sanitizeFields(copy, 0) : copy;
  } catch {
    // Cycles and the like: a log entry must never stop what it reports on.
    return '[Data Sanitization Failed]';
  }
}

/** Masks keys in a text, and what a service said. */
export function sanitizeText(text: string): string {
  const [own = '', serviceMessage] = text.split(SERVICE_MESSAGE_HEADING, 2);
  return maskKeys(own) + (serviceMessage === undefined ? '' : SERVICE_MESSAGE_HEADING + MASKED);
}

/**
 * Masks what an address can hold of a key: the credentials in one of a built-in service, all but the
 * host in any other. Other texts lose only what they repeat of such an address. Blanks don't end one: the
 * browser sends them along, or leaves them out at both ends.
 */
export function maskKeys(text: string): string {
  if (!/^\s*https?:\/\//i.test(text)) return maskPrivateParts(text);
  if (!URL.canParse(text)) return MASKED;
  if (!isPublicService(text)) {
    const { protocol, host, pathname, search } = new URL(text);
    for (const part of [pathname, search]) if (part.length > 1) privateParts.add(part);
    return `${protocol}//${host}/${MASKED}`;
  }
  return text
    .replace(/^(\s*https?:\/\/)[^/?#]*@/i, `$1${MASKED}@`)
    .replace(/([?&])([^=&#]*)=[^&#]*/g, (parameter, separator: string, name: string) =>
      name.toLowerCase() === 'key' || isCredentialName(name)
        ? `${separator}${name}=${MASKED}`
        : parameter,
    );
}

function maskPrivateParts(text: string): string {
  // One can begin another.
  const parts = [...privateParts].toSorted((a, b) => b.length - a.length);
  return parts.reduce((result, part) => result.replaceAll(part, MASKED), text);
}

function sanitizeFields(container: Record<string, unknown>, level: number): unknown {
  for (const [name, value] of Object.entries(container)) {
    container[name] = sanitizeField(name, value, level);
  }
  return container;
}

function sanitizeField(name: string, value: unknown, level: number): unknown {
  if (isCredentialName(name)) return MASKED;
  if (isContainer(value)) return level < DEEPEST_LEVEL ? sanitizeFields(value, level + 1) : MASKED;
  if (TEXT_FIELDS.has(name.toLowerCase())) return '[TEXT_CONTENT_MASKED]';
  if (typeof value !== 'string') return value;
  if (name === 'url') return isPublicService(value) ? maskKeys(value) : `Custom URL ${MASKED}`;
  return shorten(sanitizeText(value), '[TRUNCATED]');
}

function isCredentialName(name: string): boolean {
  const lowerCased = name.toLowerCase();
  return CREDENTIAL_FRAGMENTS.some((fragment) => lowerCased.includes(fragment));
}

function isContainer(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

function isPublicService(address: string): boolean {
  return URL.canParse(address) && REQUEST_HOSTS.includes(new URL(address).hostname);
}

function shorten(text: string, ending: string): string {
  return text.length > LONGEST_TEXT ? text.slice(0, LONGEST_TEXT) + ending : text;
}
