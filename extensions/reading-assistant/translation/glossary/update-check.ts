import { Logger } from '../../core/logger.ts';
import { isPageInPrivateWindow } from '../../core/page-notes.ts';
import { settleStoredValues } from '../../core/settle-stored-values.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { getGlossaryName, parseGlossaryUrl } from './addresses.ts';
import { fetchWithFallback, passByCaches } from './download.ts';
import { parseCustomGlossaryFormat, readGlossaryHeader } from './glossary-file.ts';
import { storeOnlineGlossary } from './online-glossaries.ts';
import { readMetadata } from './stores.ts';

/** Replaces the online glossaries that have a newer version. Never fails. */
export async function checkForGlossaryUpdates(): Promise<void> {
  // A restored backup may name any address.
  const addresses = Object.keys(readMetadata()).filter((address) => parseGlossaryUrl(address));
  await Promise.all(addresses.map(updateGlossary));
}

async function updateGlossary(address: string): Promise<void> {
  try {
    const { responseText } = await fetchWithFallback(passByCaches(address));
    const { version } = readGlossaryHeader(responseText);
    if (isNewer(version, readMetadata()[address]?.version)) await settleStoredValues();
    const known = readMetadata()[address];
    // Deleted while the file was on its way.
    if (!known) return;
    const name = getGlossaryName(address);
    // So it is at nearly every start of a page, which has better to do than to read all terms.
    if (!isNewer(version, known.version)) {
      Logger.info('Data', `术语表 ${name} 已是最新版本 (v${known.version})`);
      return;
    }
    const glossary = parseCustomGlossaryFormat(responseText);
    // It would tell when a private page was open.
    const facts = isPageInPrivateWindow() ? {} : { last_updated: getShanghaiTimeString() };
    if (!(await storeOnlineGlossary(address, responseText, glossary, facts))) return;
    Logger.info('Data', `术语表 ${name} 更新成功: v${known.version || '未知'} -> v${version}`);
    GM_notification(`检测到术语表 ${name} 新版本，已自动更新至 v${version} 。`, 'Yarrowen');
  } catch (error) {
    Logger.warn('Data', `检查术语表更新失败 (${address})`, (error as Error).message);
  }
}

function isNewer(version: string | undefined, known: string | undefined): boolean {
  return !version || !known || compareVersions(version, known) > 0;
}

/** Numerically, part by part: 1 when `a` is the higher version, -1 when it is the lower one. */
export function compareVersions(a: string, b: string): 1 | 0 | -1 {
  const [first, second] = [readParts(a), readParts(b)];
  for (let i = 0; i < Math.max(first.length, second.length); i++) {
    const difference = (first[i] ?? 0) - (second[i] ?? 0);
    if (difference !== 0) return difference > 0 ? 1 : -1;
  }
  return 0;
}

function readParts(version: string): number[] {
  return version
    .replace(/[^\d.]/g, '')
    .split('.')
    .map(Number);
}
