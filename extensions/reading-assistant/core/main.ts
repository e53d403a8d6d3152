import { Logger } from './logger.ts';

declare global {
  var yarrowen_running: boolean | undefined;
}

/**
 * Starts the page script's parts in their order, once in a page. A part that throws ends the
 * start-up there: the ones after it build on it.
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
  for (const start of startUp) start();
}

/** Sees the errors of the site's own scripts too. */
function logUncaughtErrors(): void {
  window.addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    const stack = error?.stack ?? null;
    Logger.error('System', '未捕获的全局异常', { message, filename, lineno, colno, stack });
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    const description = reason?.stack || reason?.message || reason || 'Unknown';
    Logger.error('System', '未处理的 Promise 拒绝', { reason: description });
  });
}
