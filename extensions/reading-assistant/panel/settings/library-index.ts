/** The public list of glossaries, which their maintainers keep in the project's repository. */
import { Logger } from '../../core/logger.ts';
import { PageNotes } from '../../core/page-notes.ts';
import { RAW_FILES_URL, REPOSITORY_URL } from '../../core/project-addresses.ts';
import { fetchWithFallback, passByCaches } from '../../translation/glossary/download.ts';

export interface GlossaryLibraryEntry {
  name: string;
  /** Other names of the work, by which readers look for it. */
  tags: string[];
  url: string;
  maintainer: string;
  /** An address of any kind, or free text. */
  feedback: string;
}

const GLOSSARY_LIBRARY_INDEX_URL = `${RAW_FILES_URL}/glossaries/glossary-index.json`;
export const GLOSSARY_LIBRARY_PAGE_URL = `${REPOSITORY_URL}/blob/main/glossaries/README.md`;

const TEXT_KEY = 'ao3_online_library_cache_data';
const TIME_KEY = 'ao3_online_library_cache_time';
const LIFETIME_MS = 24 * 60 * 60 * 1000;

/**
 * Gives the list of the last 24 hours unless it has to be new, and an older one when no other can be
 * had. Fails with a message for the reader.
 */
export async function loadLibraryIndex(hasToBeNew: boolean): Promise<GlossaryLibraryEntry[]> {
  if (!hasToBeNew && Date.now() - PageNotes.read(TIME_KEY, 0) < LIFETIME_MS) {
    try {
      const entries = readStoredIndex();
      if (entries) return entries;
    } catch {
      Logger.warn('System', '在线术语库缓存解析失败，将重新获取');
    }
  }
  try {
    return await downloadIndex(hasToBeNew);
  } catch (error) {
    const entries = tryToReadStoredIndex();
    if (!entries) throw error;
    Logger.warn('System', `${(error as Error).message}，已回退使用本地缓存`);
    return entries;
  }
}

/** The list as it came last, if it ever did. Fails when it cannot be read. */
export function readStoredIndex(): GlossaryLibraryEntry[] | undefined {
  const text = PageNotes.read(TEXT_KEY, '');
  return text ? parseIndex(text) : undefined;
}

function tryToReadStoredIndex(): GlossaryLibraryEntry[] | undefined {
  try {
    return readStoredIndex();
  } catch {
    return undefined;
  }
}

async function downloadIndex(hasToBeNew: boolean): Promise<GlossaryLibraryEntry[]> {
  const startTime = Date.now();
  const address = GLOSSARY_LIBRARY_INDEX_URL;
  let text: string;
  try {
    const download = await fetchWithFallback(hasToBeNew ? passByCaches(address) : address);
    text = download.responseText.trim();
  } catch (error) {
    const isTimeout = (error as Error).message === 'Timeout';
    throw new Error(isTimeout ? '请求超时' : '网络请求失败', { cause: error });
  }
  try {
    const entries = parseIndex(text);
    PageNotes.write(TEXT_KEY, text);
    PageNotes.write(TIME_KEY, startTime);
    return entries;
  } catch (error) {
    throw new Error('解析术语库数据失败', { cause: error });
  }
}

/** The file is written by hand: what is missing in an entry is left empty. */
function parseIndex(text: string): GlossaryLibraryEntry[] {
  const list: unknown = JSON.parse(text);
  if (!Array.isArray(list)) throw new TypeError('The library index is no list.');
  const asText = (value: unknown) => (typeof value === 'string' ? value : '');
  return list
    .filter((entry) => typeof entry === 'object' && entry !== null)
    .map(({ name, tags, url, maintainer, feedback }: Record<string, unknown>) => ({
      name: asText(name),
      tags: Array.isArray(tags) ? tags.map(asText) : [],
      url: asText(url),
      maintainer: asText(maintainer),
      feedback: asText(feedback),
    }));
}
