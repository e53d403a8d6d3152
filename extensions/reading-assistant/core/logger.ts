/*
 * Keeps the assistant's log in memory, in the value store, in the console and, on request, in a
 * file. The methods info, warn and error lead to _record, which drops what lies below the
 * threshold, sanitizes message and data, appends the entry, announces it and sets a timer for
 * saveNow. Two limits apply, both through _prune: 2000 entries in memory and 500 in the store. The
 * reasoning of an entry stays in memory: the store never gets it, and an exported file shows a
 * mask instead.
 */
import { CUSTOM_EVENTS, raiseEvent } from './custom-events.ts';
import type { LogEntry, LogLevel, LogModule } from './log-entry.ts';
import { sanitizeLogData, sanitizeText } from './log-sanitizer.ts';
import { PageNotes } from './page-notes.ts';
import { saveFile } from './save-file.ts';
import { Setting } from './setting.ts';
import { formatShanghaiTime, getShanghaiTimeString } from './shanghai-time.ts';
import { amount, oneOf } from './value-guards.ts';

const HISTORY_KEY = 'ao3_log_history';
const SAVE_DELAY_MS = 2000;
const DAY_MS = 24 * 60 * 60 * 1000;

/** ALL and OFF serve as thresholds only. */
const levels: Record<string, number> = { ALL: 0, INFO: 1, WARN: 2, ERROR: 3, OFF: 99 };

/**
 * Logger takes its defaults from these settings, so they have to come first. Their callbacks refer
 * to Logger, which is defined below, and may therefore run only once this module is evaluated.
 */
export const logSettings = {
  logLevel: new Setting('ao3_log_level', 'INFO', oneOf(...Object.keys(levels)), (level) => {
    Logger.config.level = level;
  }),
  logRetention: new Setting('ao3_log_auto_clear', 3, amount, (days) => {
    Logger.config.autoClearDays = days;
  }),
};

const CONSOLE_COLORS: Record<LogLevel, string> = {
  INFO: '#2196F3',
  WARN: '#FF9800',
  ERROR: '#F44336',
};

/**
 * The one log of the page script. Every page keeps its own history; the last page to save decides
 * what is stored. Nothing here ever throws to the caller.
 */
export const Logger = {
  config: {
    level: logSettings.logLevel.fallback,
    autoClearDays: logSettings.logRetention.fallback,
    maxHistory: 2000,
    maxPersist: 500,
  },
  levels,
  /** Oldest first. */
  history: [] as LogEntry[],
  saveTimer: undefined as ReturnType<typeof setTimeout> | undefined,

  /** Reads the stored threshold and retention, once, when the page script is evaluated. */
  readConfig(): void {
    this.config.level = logSettings.logLevel.read();
    this.config.autoClearDays = logSettings.logRetention.read();
  },

  /** Loads the stored history. */
  init(): void {
    // Call readConfig before this: the clean-up goes by autoClearDays, which holds the default
    // until then. A stored value that is no list counts as an empty history.
    const stored = GM_getValue<LogEntry[]>(HISTORY_KEY, []);
    this.history = Array.isArray(stored) ? stored : [];
    this.cleanOldLogs();
  },

  info(
    module: LogModule,
    message: string,
    data: unknown = null,
    traceId: string | null = null,
    reasoning: string | null = null,
  ): void {
    this._record({ level: 'INFO', module, message, data, traceId, reasoning });
  },

  warn(
    module: LogModule,
    message: string,
    data: unknown = null,
    traceId: string | null = null,
    reasoning: string | null = null,
  ): void {
    this._record({ level: 'WARN', module, message, data, traceId, reasoning });
  },

  error(
    module: LogModule,
    message: string,
    error: unknown = null,
    traceId: string | null = null,
    reasoning: string | null = null,
  ): void {
    // The message and stack of an Error are not enumerable, so JSON would write it as {}. Other
    // values pass as they are.
    const data = error instanceof Error ? describeError(error) : error;
    this._record({ level: 'ERROR', module, message, data, traceId, reasoning });
  },

  generateTraceId(): string {
    // Skips the "0." and takes up to eight characters. A short fraction gives fewer: 0.5 is "0.i"
    // in base 36 and becomes "I". Nothing checks that an id is unique.
    return Math.random().toString(36).slice(2, 10).toUpperCase();
  },

  setLevel(level: string): void {
    logSettings.logLevel.save(level);
  },

  setAutoClear(days: number): void {
    logSettings.logRetention.save(days);
    this.cleanOldLogs();
  },

  cleanOldLogs(): void {
    const oldest = Date.now() - this.config.autoClearDays * DAY_MS;
    // A damaged store may hold entries that are none.
    const recent = this.history.filter((entry) => entry?.timestampMs >= oldest);
    // Cuts to the limit of the store, not to that of the memory, so a change of the retention can
    // also shorten a long history to 500 entries.
    const kept = this._prune(recent, this.config.maxPersist);
    // Both steps only remove entries, so an equal length means that nothing changed and no write
    // is needed.
    if (kept.length === this.history.length) return;
    this.history = kept;
    this.saveNow();
  },

  clear(): void {
    this.history = [];
    GM_setValue(HISTORY_KEY, []);
  },

  async export(): Promise<void> {
    // Copies the entries that carry reasoning, so the history itself keeps the text.
    const entries = this.history.map((entry) =>
      entry.reasoning ? { ...entry, reasoning: '[REASONING_CONTENT_MASKED]' } : entry,
    );
    const time = getShanghaiTimeString().replace(' ', '_').replaceAll(':', '-');
    await saveFile(
      JSON.stringify(entries, null, 2),
      `Yarrowen-Log-${time}.log`,
      'application/json;charset=utf-8',
    );
  },

  /** Saves without waiting for a pause, for callers that may leave the page. */
  saveNow(): void {
    // Cancels the pending save, which would only write the same history again.
    clearTimeout(this.saveTimer);
    this.saveTimer = undefined;
    PageNotes.write(
      HISTORY_KEY,
      this._prune(this.history, this.config.maxPersist).map(withoutReasoning),
    );
  },

  /** Cuts a list to `size`: first the earliest entries below WARN go, then the earliest of any level. */
  _prune(entries: LogEntry[], size: number): LogEntry[] {
    // With size 2, the levels INFO, WARN, INFO, ERROR, WARN have a surplus of 3. The filter drops
    // both INFO entries, which leaves WARN, ERROR, WARN; the slice then drops the first WARN. The
    // surplus falls only at entries below WARN, because the || skips the count for the others. The
    // order of the entries never changes.
    let surplus = entries.length - size;
    if (surplus <= 0) return entries;
    const important = entries.filter((entry) => weigh(entry) >= levels.WARN! || surplus-- <= 0);
    return important.slice(Math.max(0, important.length - size));
  },

  _record(event: Omit<LogEntry, 'timestampMs' | 'timestamp'>): void {
    // A threshold that is no known level counts as WARN.
    if (weigh(event) < (levels[this.config.level] ?? levels.WARN!)) return;
    const timestampMs = Date.now();
    const entry: LogEntry = {
      timestampMs,
      timestamp: formatShanghaiTime(timestampMs),
      level: event.level,
      module: event.module,
      traceId: event.traceId,
      message: sanitizeText(event.message),
      data: sanitizeLogData(event.data),
      reasoning: event.reasoning,
    };
    this.history.push(entry);
    this.history = this._prune(this.history, this.config.maxHistory);
    // Each entry restarts the wait, so a burst is saved by one write. While entries keep coming
    // less than two seconds apart, the timer saves nothing.
    clearTimeout(this.saveTimer);
    this.saveTimer = setTimeout(() => this.saveNow(), SAVE_DELAY_MS);
    // Comes after the push, so listeners already find the entry in the history. They receive it
    // with its reasoning.
    raiseEvent(CUSTOM_EVENTS.LOG_ADDED, entry);
    echo(entry);
  },
};

function withoutReasoning(entry: LogEntry): LogEntry {
  const copy = { ...entry };
  delete copy.reasoning;
  return copy;
}

/**
 * An entry from the store may lack a known level; it weighs as much as INFO and is among the first
 * to go.
 */
function weigh({ level }: { level: string }): number {
  return levels[level] ?? levels.INFO!;
}

function describeError(error: Error): { message: string; stack?: string; type?: unknown } {
  return {
    message: error.message,
    stack: error.stack,
    type: 'type' in error ? error.type : undefined,
  };
}

function echo({ timestamp, level, module, traceId, message, data, reasoning }: LogEntry): void {
  const trace = traceId ? `[${traceId}] ` : '';
  // The first %c takes the style and the second an empty one, so that only the module name is
  // coloured.
  const line = `[${timestamp}] %c[${module}]%c ${trace}`;
  const style = `color: ${CONSOLE_COLORS[level]}; font-weight: bold`;
  // The message follows as an argument of its own: in the format text a "%" would be read.
  console.log(line, style, '', message, ...(data ? [data] : []));
  if (reasoning) console.log('%c[Reasoning]\n%s', 'color: #9c27b0', reasoning);
}
