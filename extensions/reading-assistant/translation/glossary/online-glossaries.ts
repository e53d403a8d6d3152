/*
 * Brings a glossary from a web address into the stored values that rules are compiled from. An
 * import checks the address, downloads the text, parses it and only then stores it, so a bad link
 * or file leaves the older copy as it was. Storing writes entries and raw text first and the
 * metadata last, once the values have settled. The compiled rules are invalidated only if the
 * entries differ from those known before. Failures come back as a result with a message, not as an
 * exception.
 */
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { settleStoredValues } from '../../core/settle-stored-values.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { parseGlossaryUrl } from './addresses.ts';
import { type Download, fetchWithFallback } from './download.ts';
import {
  type GlossaryEntries,
  type ParsedGlossary,
  parseCustomGlossaryFormat,
} from './glossary-file.ts';
import { GitHubStatusManager } from './issue-page-status.ts';
import { invalidateGlossaryCache } from './rule-cache.ts';
import {
  GLOSSARY_METADATA_KEY,
  GLOSSARY_RAW_TEXT_CACHE_KEY,
  type GlossaryMetadata,
  IMPORTED_GLOSSARY_KEY,
  LAST_SELECTED_GLOSSARY_KEY,
  readMetadata,
  storeForAddress,
} from './stores.ts';

export interface ImportResult {
  success: boolean;
  name: string;
  /** For the user. */
  message: string;
}

/** Loads a glossary and stores it, also over an older copy. Never fails. */
export async function importOnlineGlossary(
  address: string,
  { silent = false } = {},
): Promise<ImportResult> {
  if (address.trim() === '') return { success: false, name: '未知', message: 'URL 不能为空。' };
  const location = parseGlossaryUrl(address);
  if (!location) {
    const message = '链接格式不正确。请输入一个有效的 GitHub Raw 或 jsDelivr 链接。';
    if (!silent) alert(message);
    return { success: false, name: address, message };
  }

  const name = location.glossaryName;
  // Silent only suppresses the notice: the caller gets the same message in the result either way.
  const fail = (title: string, message: string): ImportResult => {
    if (!silent) notifyAndLog(message, title, 'error');
    return { success: false, name, message };
  };

  // Download and parsing have a try block each, so that the user learns whether the connection or
  // the file is at fault.
  let download: Download;
  try {
    download = await fetchWithFallback(address);
  } catch (error) {
    const reason = (error as Error).message;
    return fail('网络错误', `下载 ${name} 术语表失败！请检查网络连接或链接。(${reason})`);
  }
  let glossary: ParsedGlossary;
  try {
    glossary = parseCustomGlossaryFormat(download.responseText);
  } catch (error) {
    return fail('处理错误', `导入 ${name} 术语表失败：${(error as Error).message}`);
  }

  await settleStoredValues();
  // A glossary that the user turned off stays off when it is imported again; a new one starts out
  // on.
  const enabled = readMetadata()[address]?.enabled ?? true;
  const last_imported = getShanghaiTimeString();
  const facts = { last_imported, enabled };
  if (!(await storeOnlineGlossary(address, download.responseText, glossary, facts))) {
    return { success: false, name, message: `保存 ${name} 术语表失败！` };
  }
  // Not awaited, so the import doesn't wait for this request. The answer is noted for later calls
  // of getSync.
  void GitHubStatusManager.check(location.owner, location.repo);
  GM_setValue(LAST_SELECTED_GLOSSARY_KEY, address);
  raiseEvent(CUSTOM_EVENTS.GLOSSARY_IMPORTED);
  const message = describeImport(name, glossary, download.isFallback);
  if (!silent) notifyAndLog(message, '导入成功');
  return { success: true, name, message };
}

/**
 * What was known of the glossary and is not in its file stays, such as whether it is on. False when
 * there is no room for it.
 */
export async function storeOnlineGlossary(
  address: string,
  text: string,
  { metadata, ...entries }: ParsedGlossary,
  facts: GlossaryMetadata,
): Promise<boolean> {
  type Stored = Record<string, GlossaryEntries> | null;
  // Read before the entries are overwritten: it is needed to put them back and to tell whether
  // anything changed.
  const known = GM_getValue<Stored>(IMPORTED_GLOSSARY_KEY, null)?.[address];
  storeForAddress(IMPORTED_GLOSSARY_KEY, address, entries);
  storeForAddress(GLOSSARY_RAW_TEXT_CACHE_KEY, address, text);
  // A version without its terms would count as up to date for ever.
  if (!(await settleStoredValues())) {
    storeForAddress(IMPORTED_GLOSSARY_KEY, address, known);
    return false;
  }
  const knownFacts = readMetadata()[address];
  // Later spreads win: the file's header replaces older values, and the facts of this import
  // replace both. A field that the new file leaves out keeps its known value.
  storeForAddress(GLOSSARY_METADATA_KEY, address, { ...knownFacts, ...metadata, ...facts });
  // Invalidating advances the state version, which costs all cached translations, so an import of
  // equal entries must not do it. The comparison is of text: entries in another order count as
  // changed, and so does an address without known entries.
  if (JSON.stringify(known) !== JSON.stringify(entries)) invalidateGlossaryCache();
  return true;
}

function describeImport(name: string, glossary: ParsedGlossary, isFallback: boolean): string {
  const { version, maintainer } = glossary.metadata;
  return (
    `已成功导入 ${name} 术语表，共 ${countTranslations(glossary)} 个词条。` +
    `版本号：v${version}，维护者：${maintainer || '未知'}。${isFallback ? ' (通过备用链接下载)' : ''}`
  );
}

/**
 * Forbidden terms have no translation and are left out: three terms and two forbidden ones count
 * as 3. Object.keys also works for the regexTerms array, where it gives the indices.
 */
function countTranslations(entries: GlossaryEntries): number {
  const { terms, generalTerms, multiPartTerms, multiPartGeneralTerms, regexTerms } = entries;
  return [terms, generalTerms, multiPartTerms, multiPartGeneralTerms, regexTerms]
    .map((collection) => Object.keys(collection).length)
    .reduce((sum, count) => sum + count);
}
