import { Logger } from '../../core/logger.ts';
import { sendRequest } from '../service-request.ts';
import { getFallbackUrl } from './addresses.ts';

const TIMEOUT_MS = 5000;

export interface DownloadOptions {
  /** Milliseconds for each attempt. */
  timeout?: number;
  method?: string;
  headers?: Record<string, string>;
}

export interface Download {
  responseText: string;
  status: 200;
  usedUrl: string;
  /** Whether the mirror answered. */
  isFallback: boolean;
}

/**
 * Loads a file from its address or else from the mirror. Fails with "HTTP " and the status,
 * "Network Error" or "Timeout".
 */
export async function fetchWithFallback(
  address: string,
  options: DownloadOptions = {},
): Promise<Download> {
  try {
    return { ...(await download(address, options)), isFallback: false };
  } catch (error) {
    const mirror = getFallbackUrl(address);
    if (!mirror) throw error;
    const reason = (error as Error).message;
    Logger.warn('Network', `请求失败 (${reason}): ${address}，正在尝试备用链接: ${mirror}`);
    return { ...(await download(mirror, options)), isFallback: true };
  }
}

/** The same file, but not as a host has cached it. */
export function passByCaches(address: string): string {
  return `${address}${address.includes('?') ? '&' : '?'}t=${Date.now()}`;
}

async function download(
  url: string,
  { timeout = TIMEOUT_MS, method = 'GET', headers }: DownloadOptions,
): Promise<Omit<Download, 'isFallback'>> {
  const answer = await sendRequest({ url, timeout, method, headers });
  if (answer === 'network') throw new Error('Network Error');
  if (answer === 'timeout') throw new Error('Timeout');
  if (answer.status !== 200) throw new Error(`HTTP ${answer.status}`);
  return { responseText: answer.responseText, status: 200, usedUrl: url };
}
