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
  type: TranslationErrorType;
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

/** A failure of the server says nothing against the key. */
function getUnknownError(status: number): ErrorRow {
  const type = status >= 500 ? 'server_overloaded' : 'auth_error';
  return { type, message: '发生未知 API 错误 (代码: {status})。' };
}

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
  const { type, message } = row ?? getUnknownError(status);
  const text = message
    .replaceAll('{name}', () => name)
    .replaceAll('{status}', String(status))
    .replaceAll('{code}', () => code);
  return { type, message: `${text}\n\n原始错误信息：\n${serviceMessage}` };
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
