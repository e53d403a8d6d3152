import { maskKeys } from './log-sanitizer.ts';
import { Logger } from './logger.ts';
import type { GmRequestDetails, GmResponse } from './userscript-interface.ts';

/** Sends a cross-origin request and logs it and its outcome under one trace id. */
export function safeRequest(
  options: GmRequestDetails,
  traceId: string = Logger.generateTraceId(),
): unknown {
  const start = performance.now();
  const duration = () => `(${Math.round(performance.now() - start)}ms)`;

  const line = `[REQ] ${options.method ?? 'GET'} ${maskKeys(options.url)}`;
  const data = {
    requestHeaders: options.headers,
    requestBody: options.data ? '[PAYLOAD_MASKED]' : null,
  };
  Logger.info('Network', line, data, traceId);

  const reportTimeout = (response?: GmResponse) => {
    Logger.error('Network', `[TIMEOUT] Request Timeout ${duration()}`, null, traceId);
    options.ontimeout?.(response);
  };

  return GM_xmlhttpRequest({
    ...options,
    onload(response) {
      const { status, statusText, responseHeaders, responseText } = response;
      const answer = {
        responseHeaders: parseHeaders(responseHeaders),
        responseBody: responseText ? '[PAYLOAD_MASKED]' : null,
      };
      Logger.info('Network', `[RES] ${status} ${statusText} ${duration()}`, answer, traceId);
      options.onload?.(response);
    },
    onerror(response) {
      Logger.error('Network', `[ERR] Network Error ${duration()}`, response, traceId);
      options.onerror?.(response);
    },
    // Without a callback of its own a time-out goes to `onerror`.
    ontimeout: options.ontimeout && reportTimeout,
  });
}

/** Shows the user a notification and logs its text. */
export function notifyAndLog(
  message: string,
  title = 'Yarrowen',
  logType: 'info' | 'error' = 'info',
): void {
  GM_notification(message, title);
  if (logType === 'error') Logger.error('System', message);
  else Logger.info('System', message);
}

function parseHeaders(text: string | undefined): Record<string, string> {
  const lines = (text ?? '').split(/[\r\n]+/).filter((line) => line.indexOf(':') > 0);
  return Object.fromEntries(
    lines.map((line) => {
      const colon = line.indexOf(':');
      return [line.slice(0, colon).trim().toLowerCase(), line.slice(colon + 1).trim()];
    }),
  );
}
