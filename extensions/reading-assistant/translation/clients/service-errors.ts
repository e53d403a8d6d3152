import { SERVICE_MESSAGE_HEADING } from '../../core/log-sanitizer.ts';
import { getNestedProperty } from '../../core/nested-property.ts';
import type { TranslationError, TranslationErrorType } from '../translation-error.ts';

interface ErrorFacts {
  status: number;
  /** The service's own code for the failure; empty when it names none. */
  code: string;
  /** What the service says about it. */
  serviceMessage: string;
}

interface ErrorRow {
  /** Absent: any status. */
  status?: number | number[];
  /** Absent: any code, or none. */
  code?: string | string[];
  condition?: (facts: ErrorFacts) => boolean;
  /** Absent: what the status says. */
  type?: TranslationErrorType;
  /** {name} is the service, {status} the HTTP status and {code} the service's own code. */
  message: string;
}

export interface ErrorTable {
  /** Where replies carry the service's own message; the first one present counts. */
  messagePaths: string[];
  codePath?: string;
  /** The first row that fits holds. */
  rows: ErrorRow[];
  /** For replies that no row fits. */
  otherwise?: ErrorTable;
}

const UNKNOWN_ERROR: ErrorRow = { message: '发生未知 API 错误 (代码: {status})。' };

const TYPE_OF_STATUS: Record<number, TranslationErrorType> = {
  400: 'content_error',
  401: 'auth_error',
  402: 'auth_error',
  403: 'auth_error',
  408: 'timeout',
  413: 'content_error',
  422: 'content_error',
  429: 'rate_limit',
};

export function describeServiceError(
  table: ErrorTable,
  name: string,
  { status, statusText }: { status: number; statusText: string },
  reply: unknown,
): Pick<TranslationError, 'type' | 'message'> {
  const read = (path: string) => toText(getNestedProperty(reply, path));
  const serviceMessage = table.messagePaths.map(read).find(Boolean) ?? statusText;
  const code = table.codePath ? read(table.codePath) : '';
  const facts = { status, code, serviceMessage };
  const row = table.rows.find((candidate) => fits(candidate, facts));
  if (!row && table.otherwise) {
    return describeServiceError(table.otherwise, name, { status, statusText }, reply);
  }
  const { type = getType(status), message } = row ?? UNKNOWN_ERROR;
  const text = message
    .replaceAll('{name}', () => name)
    .replaceAll('{status}', String(status))
    .replaceAll('{code}', () => code);
  return { type, message: addServiceMessage(text, serviceMessage) };
}

export function addServiceMessage(text: string, serviceMessage: string): string {
  return `${text}\n\n${SERVICE_MESSAGE_HEADING}${serviceMessage}`;
}

function getType(status: number): TranslationErrorType {
  return TYPE_OF_STATUS[status] ?? (status >= 500 ? 'server_overloaded' : 'fatal_error');
}

function fits({ status, code, condition }: ErrorRow, facts: ErrorFacts): boolean {
  return (
    (status === undefined || [status].flat().includes(facts.status)) &&
    (code === undefined || [code].flat().includes(facts.code)) &&
    (condition === undefined || condition(facts))
  );
}

function toText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
