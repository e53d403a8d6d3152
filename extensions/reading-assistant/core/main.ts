import { Logger } from './logger.ts';
import { runEach } from './run-each.ts';

declare global {
  var yarrowen_running: boolean | undefined;
}

/**
 * Starts the page script's parts in their order, once in a page. A part that throws stops no other:
 * the settings panel is the only place where readers can mend the value that made it throw.
 */
export function main(startUp: (() => void)[]): void {
  if (window.top !== window.self) return;
  if (window.yarrowen_running) {
    // Else the warning alone would replace the stored log.
    Logger.init();
    Logger.warn('System', '检测到脚本重复执行，已拦截');
    return;
  }
  window.yarrowen_running = true;
  logUncaughtErrors();
  runEach(startUp);
}

/** Sees the errors of the site's own scripts too. */
function logUncaughtErrors(): void {
  window.addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    const stack = error?.stack ?? null;
    Logger.error('System', '未捕获的全局异常', { message, filename, lineno, colno, stack });
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    // The stack does not contain the message.
    const description = reason?.message || reason || 'Unknown';
    const stack = reason?.stack ?? null;
    Logger.error('System', '未处理的 Promise 拒绝', { reason: description, stack });
  });
}
