/**
 * Keeps compilation off the way of a translation: the compiled rules are stored for all pages, and
 * each page keeps them ready for use. The stored state version tells whether they still hold.
 */
import { Logger } from '../../core/logger.ts';
import { type PreparedGlossaryRules, prepareRules } from './execution-plan.ts';
import type { GlossaryRule } from './glossary-rules.ts';
import { buildPrioritizedGlossaryMaps } from './rule-compiler.ts';
import { packRules, unpackRules } from './stored-rules.ts';
import { GLOSSARY_RULES_CACHE_KEY, GLOSSARY_STATE_VERSION_KEY } from './stores.ts';

/** Changes with what the compiler makes of an entry. */
const GLOSSARY_ENGINE_VERSION = 3;

interface GlossaryRulesCache {
  /** The glossary state that they were compiled from. */
  version: number;
  engineVersion: number;
  /** Packed. */
  rules: string;
}

let runtimePreparedGlossaryCache:
  | { version: number; preparedRules: PreparedGlossaryRules }
  | undefined;

/** The state whose rules are known to be stored. */
let settledVersion: number | undefined;

/**
 * Has the state version hold for the glossaries as they are: compiling changed ones may advance it.
 * Rules that are stored already stay packed, since to unpack a large glossary takes long.
 */
export async function settleGlossaryVersion(): Promise<void> {
  if (settledVersion === readStateVersion()) return;
  if (readRulesCache()?.version !== readStateVersion()) await getPreparedGlossaryRules();
  settledVersion = readStateVersion();
}

/** The rules of all enabled glossaries, compiled once for each state of the glossaries. */
export async function getPreparedGlossaryRules(): Promise<PreparedGlossaryRules> {
  if (runtimePreparedGlossaryCache?.version !== readStateVersion()) {
    Logger.info('Data', '二级缓存未命中，正在构建术语匹配策略');
    const preparedRules = prepareRules(getGlossaryRules());
    // Compiling may have advanced the version.
    runtimePreparedGlossaryCache = { version: readStateVersion(), preparedRules };
  }
  return runtimePreparedGlossaryCache.preparedRules;
}

export function getGlossaryRules(): GlossaryRule[] {
  const cache = readRulesCache();
  if (cache?.version === readStateVersion()) return unpackRules(cache.rules);

  Logger.info('Data', '缓存未命中、已失效或术语表引擎已更新，正在重建规则');
  const rules = buildPrioritizedGlossaryMaps();
  // Each new version loses all cached translations. Rules that are merely older than the version
  // were left by another page that compiled at the same time.
  const version = cache ? readStateVersion() : generateGlossaryStateVersion();
  const newCache = { version, engineVersion: GLOSSARY_ENGINE_VERSION, rules: packRules(rules) };
  GM_setValue(GLOSSARY_RULES_CACHE_KEY, newCache satisfies GlossaryRulesCache);
  Logger.info('Data', `术语表规则重建完成，当前版本: v${version}`);
  return rules;
}

function readRulesCache(): GlossaryRulesCache | null {
  const cache = GM_getValue<GlossaryRulesCache | null>(GLOSSARY_RULES_CACHE_KEY, null);
  const isReadable =
    cache?.engineVersion === GLOSSARY_ENGINE_VERSION && typeof cache.rules === 'string';
  return isReadable ? cache : null;
}

/** To be called once after every change of a glossary or a replacement rule, where it is made. */
export function invalidateGlossaryCache(): void {
  GM_deleteValue(GLOSSARY_RULES_CACHE_KEY);
  generateGlossaryStateVersion();
  runtimePreparedGlossaryCache = undefined;
  Logger.info('Data', '术语表规则缓存已失效');
}

function generateGlossaryStateVersion(): number {
  const version = readStateVersion() + 1;
  GM_setValue(GLOSSARY_STATE_VERSION_KEY, version);
  return version;
}

function readStateVersion(): number {
  return GM_getValue(GLOSSARY_STATE_VERSION_KEY, 0);
}
