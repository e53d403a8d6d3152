/** The stored values of the glossaries. All pages of the site share them. */
import { Setting } from '../../core/setting.ts';
import { flag, listOf, mapOf, record, text } from '../../core/value-guards.ts';
import type { GlossaryEntries, GlossaryFileHeader } from './glossary-file.ts';

/** A list of `LocalGlossary`, the most important first. */
export const CUSTOM_GLOSSARIES_KEY = 'ao3_custom_glossaries';
/** The `GlossaryEntries` of each online glossary, by address. */
export const IMPORTED_GLOSSARY_KEY = 'ao3_imported_glossary';
/** The `GlossaryMetadata` of each online glossary, by address. */
export const GLOSSARY_METADATA_KEY = 'ao3_glossary_metadata';
/** Addresses, the most important first. Glossaries that it does not name follow. */
export const ONLINE_GLOSSARY_ORDER_KEY = 'ao3_online_glossary_order';
export const LAST_SELECTED_GLOSSARY_KEY = 'ao3_last_selected_glossary_url';
/** The text of each online glossary's file, by address. */
export const GLOSSARY_RAW_TEXT_CACHE_KEY = 'ao3_glossary_raw_text_cache';
export const GLOSSARY_RULES_CACHE_KEY = 'ao3_glossary_rules_cache';
/** Grows with every change of a glossary or a replacement rule. Cached translations hold it. */
export const GLOSSARY_STATE_VERSION_KEY = 'ao3_glossary_state_version';
export const POST_REPLACE_RULES_KEY = 'ao3_post_replace_rules';
export const POST_REPLACE_SELECTED_ID_KEY = 'ao3_post_replace_selected_id';
export const POST_REPLACE_EDIT_MODE_KEY = 'ao3_post_replace_edit_mode';

/**
 * An open panel follows other pages' changes; the rules follow the state version, which is raised by
 * whoever changes a glossary or a replacement rule.
 */
export const glossarySettings = {
  customGlossaries: new Setting(
    CUSTOM_GLOSSARIES_KEY,
    [],
    listOf(
      record(
        { id: text },
        { name: text, sensitive: text, insensitive: text, forbidden: text, enabled: flag },
      ),
    ),
  ),
  metadata: new Setting(
    GLOSSARY_METADATA_KEY,
    {},
    mapOf(
      record(
        {},
        {
          maintainer: text,
          version: text,
          last_updated: text,
          last_imported: text,
          visibility: flag,
          feedback: text,
          enabled: flag,
        },
      ),
    ),
  ),
  onlineOrder: new Setting(ONLINE_GLOSSARY_ORDER_KEY, [], listOf(text)),
  lastSelected: new Setting(LAST_SELECTED_GLOSSARY_KEY, '', text),
};

export const replacementSetting = new Setting(
  POST_REPLACE_RULES_KEY,
  [],
  listOf(record({ id: text, content: text }, { name: text, enabled: flag })),
);

/** A glossary of the user's own. The lists are texts as they were typed. */
export interface LocalGlossary {
  id: string;
  name: string;
  /** Terms with their translations. */
  sensitive: string;
  /** The same, for terms that ignore case. */
  insensitive: string;
  /** Terms that stay untranslated. */
  forbidden: string;
  enabled?: boolean;
}

export interface GlossaryMetadata extends GlossaryFileHeader {
  /** Like `last_updated` after an update, "YYYY-MM-DD HH:MM:SS" in the Asia/Shanghai zone. */
  last_imported?: string;
  enabled?: boolean;
}

export function isGlossaryEnabled(glossary: { enabled?: boolean } | undefined): boolean {
  return glossary?.enabled !== false;
}

export function readMetadata(): Record<string, GlossaryMetadata> {
  return GM_getValue<Record<string, GlossaryMetadata> | null>(GLOSSARY_METADATA_KEY, null) ?? {};
}

interface OnlineGlossaryStores {
  [IMPORTED_GLOSSARY_KEY]: GlossaryEntries;
  [GLOSSARY_METADATA_KEY]: GlossaryMetadata;
  [GLOSSARY_RAW_TEXT_CACHE_KEY]: string;
}

/** Sets what one of the stores holds for an online glossary; undefined removes it. */
export function storeForAddress<Key extends keyof OnlineGlossaryStores>(
  key: Key,
  address: string,
  value: OnlineGlossaryStores[Key] | undefined,
): void {
  GM_setValue(key, { ...GM_getValue<object>(key, {}), [address]: value });
}
