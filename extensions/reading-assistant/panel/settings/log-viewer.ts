/*
 * Opens a dialog with the page's log, filtered by a level that is remembered between openings. The
 * history is filtered for the first drawing and again after each change of the filter, while new
 * entries arrive as document events and pass the same test. A list object queues entries and draws
 * them in batches, one animation frame apart, and entries that arrive meanwhile join the queue.
 * Copying uses the current filter; exporting is left to the logger.
 */
import { createButton, createElement } from '../../core/create-element.ts';
import { CUSTOM_EVENTS } from '../../core/custom-events.ts';
import { createIcon } from '../../core/icons.ts';
import type { LogEntry } from '../../core/log-entry.ts';
import { Logger } from '../../core/logger.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import { createSelect, setValue, type Choice } from '../controls.ts';
import { openDialog } from '../dialog.ts';
import styles from './log-viewer.css';

const FILTER_KEY = 'ao3_log_modal_filter';
const ENTRIES_PER_FRAME = 50;
/** The list follows new entries while it is scrolled to its end, or nearly. */
const END_TOLERANCE = 50;
const FEEDBACK_MS = 1500;

export const LOG_LEVELS: Choice[] = ['ALL', 'INFO', 'WARN', 'ERROR', 'OFF'].map((level) => ({
  value: level,
  text: level,
}));

/** Shows the log of this page and follows it. */
export function openLogModal(): void {
  const clear = createButton(
    { id: 'log-btn-clear', className: 'ao3-icon-btn', title: '清空' },
    createIcon('delete'),
  );
  const { group, control: filter } = createSelect({
    id: 'log-filter-level',
    label: '日志级别',
    choices: LOG_LEVELS,
  });
  filter.classList.add('small-select');
  filter.ariaLabel = '日志级别';
  // Leaves just the select in the group, without its visible label, so the ariaLabel above names
  // it for screen readers.
  group.replaceChildren(filter);
  setValue(filter, GM_getValue(FILTER_KEY, Logger.config.level));

  // Reads the filter at the time of the call, so the list, new entries and the copy button agree
  // on the chosen level. With WARN chosen, an entry passes when its level weighs at least as much
  // as WARN.
  const passes = ({ level }: LogEntry) => weigh(level) >= weigh(filter.value);
  const dialog = openDialog({
    overlayId: 'ao3-log-modal-overlay',
    modalId: 'ao3-log-modal',
    title: '日志',
    header: [clear, createElement('h3', {}, '日志'), group],
    body: [],
    bodyId: 'log-container',
    styles,
    buttons: [
      { id: 'log-btn-cancel', text: '关闭', role: 'cancel', press: ({ close }) => close() },
      {
        id: 'log-btn-copy',
        text: '复制',
        role: 'confirm',
        press: (_dialog, button) => void copy(Logger.history.filter(passes), button),
      },
      { id: 'log-btn-export', text: '导出', role: 'confirm', press: () => void Logger.export() },
    ],
  });
  if (!dialog) return;

  const list = new LogList(dialog.body);
  list.show(Logger.history.filter(passes));
  filter.addEventListener('change', () => {
    GM_setValue(FILTER_KEY, filter.value);
    list.show(Logger.history.filter(passes));
  });
  clear.addEventListener('click', () => void clearLog(list));
  const add = ({ detail }: CustomEvent<LogEntry>) => {
    if (passes(detail)) list.add(detail);
  };
  // Bound to the dialog's signal, so that aborting it removes the listener from the document,
  // which outlives the dialog.
  document.addEventListener(CUSTOM_EVENTS.LOG_ADDED, add, { signal: dialog.signal });
}

async function clearLog(list: LogList): Promise<void> {
  const question = '您确定要清空所有本地日志吗？\n\n注意：此操作无法撤销。';
  if (!(await askToConfirm(question))) return;
  Logger.clear();
  list.show([]);
}

/**
 * A level that Logger.levels lacks counts as INFO.
 */
function weigh(level: string): number {
  return Logger.levels[level] ?? Logger.levels.INFO!;
}

/** Draws a long log in steps, so that the page stays responsive. */
class LogList {
  readonly #element: HTMLElement;
  #waiting: LogEntry[] = [];
  #nextFrame = 0;

  constructor(element: HTMLElement) {
    this.#element = element;
  }

  /** Replaces what is shown and what was still to be drawn. */
  show(entries: LogEntry[]): void {
    // A frame still pending from the last call would start a second drawing loop on the new
    // entries.
    cancelAnimationFrame(this.#nextFrame);
    this.#element.replaceChildren();
    // The array is kept and emptied by splice, so callers hand over one of their own, such as the
    // result of filter, and not Logger.history itself.
    this.#waiting = entries;
    this.#drawOn();
  }

  add(entry: LogEntry): void {
    // While older entries wait, a new one queues behind them; drawn at once it would stand before
    // them.
    if (this.#waiting.length > 0) {
      this.#waiting.push(entry);
      return;
    }
    const { scrollHeight, scrollTop, clientHeight } = this.#element;
    // Measured before the append, which raises scrollHeight. With heights 1000 and 400 and
    // scrollTop 560, 440 is left and up to 450 is allowed, so the list follows.
    const isAtEnd = scrollHeight - scrollTop <= clientHeight + END_TOLERANCE;
    this.#element.append(createEntry(entry));
    if (isAtEnd) this.#scrollToEnd();
  }

  #drawOn(): void {
    if (this.#waiting.length === 0) return;
    this.#nextFrame = requestAnimationFrame(() => {
      // 120 entries take three frames: 50, 50 and 20.
      this.#element.append(...this.#waiting.splice(0, ENTRIES_PER_FRAME).map(createEntry));
      if (this.#waiting.length === 0) this.#scrollToEnd();
      this.#drawOn();
    });
  }

  #scrollToEnd(): void {
    this.#element.scrollTop = this.#element.scrollHeight;
  }
}

function createEntry({ timestamp, level, module, traceId, message, data }: LogEntry): HTMLElement {
  const header = createElement(
    'div',
    { className: 'log-entry-header' },
    createElement('span', { className: 'log-time' }, `[${timestamp}]`),
    createElement('span', { className: `log-level-${level}` }, `[${level}]`),
    createElement('span', { className: 'log-module' }, `[${module}]`),
  );
  if (traceId) header.append(createElement('span', { className: 'log-trace' }, `[${traceId}]`));
  const entry = createElement(
    'div',
    { className: 'log-entry' },
    header,
    createElement('div', { className: 'log-entry-content' }, message),
  );
  if (data) {
    const text = JSON.stringify(data, null, 2);
    entry.append(createElement('pre', { className: 'log-entry-data' }, text));
  }
  return entry;
}

/**
 * Shows the outcome as the button's text for FEEDBACK_MS. A failed write goes to the console and
 * not to the caller, which ignores the promise.
 */
async function copy(entries: LogEntry[], button: HTMLButtonElement): Promise<void> {
  const text = button.textContent;
  // A second press would take the mark for the button's text.
  button.disabled = true;
  try {
    await navigator.clipboard.writeText(JSON.stringify(entries, null, 2));
    button.textContent = '✓';
  } catch (error) {
    console.error('复制日志失败:', error);
    button.textContent = '×';
  }
  setTimeout(() => {
    button.textContent = text;
    button.disabled = false;
  }, FEEDBACK_MS);
}
