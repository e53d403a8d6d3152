export type LogLevel = 'INFO' | 'WARN' | 'ERROR';
export type LogModule = 'System' | 'Network' | 'Translation' | 'Data' | 'Export' | 'Config';

export interface LogEntry {
  timestampMs: number;
  /** The same instant in the Asia/Shanghai zone, "YYYY-MM-DD HH:MM:SS.mmm". */
  timestamp: string;
  level: LogLevel;
  module: LogModule;
  /** Ties together the entries of one request or batch. */
  traceId: string | null;
  message: string;
  /** Sanitised; of the message only keys and what services said are masked. */
  data: unknown;
  /** A language model's reasoning text. It stays in memory: never saved or exported. */
  reasoning?: string | null;
}
