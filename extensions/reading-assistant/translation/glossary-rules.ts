import { Logger } from '../core/logger.ts';

interface GlossaryRuleBase {
  /** What takes the match's place: plain text, or a replacement template of a "regex" term. */
  replacement: string;
  /** Position of the rule's glossary, 0 being the most important. */
  glossaryIndex: number;
  /** The glossary's name. */
  source: string;
  originalTerm: string;
  sortLength: number;
  isSensitive: boolean;
}

/** Found by an expression, within one text node. */
export interface PatternRule extends GlossaryRuleBase {
  type: 'term' | 'forbidden' | 'regex';
  matchStrategy: 'regex';
  /** Always global. */
  regex: RegExp;
}

/** Found by the written forms of its words, which may be spread over inline tags. */
export interface WordFormRule extends GlossaryRuleBase {
  type: 'term' | 'forbidden';
  matchStrategy: 'dom';
  /** The accepted forms of each word. */
  parts: string[][];
  /** Ignores case. */
  isGeneral: boolean;
  /** The words may come in any order. */
  isUnordered: boolean;
}

export type GlossaryRule = PatternRule | WordFormRule;

export type ExecutionPlanItem =
  /** The n-th capture group of `regex` belongs to the n-th rule. */
  { type: 'combined'; regex: RegExp; rules: PatternRule[] } | { type: 'single'; rule: PatternRule };

/** The rules of all enabled glossaries, the most important first. */
export interface PreparedGlossaryRules {
  domRules: WordFormRule[];
  executionPlan: ExecutionPlanItem[];
}

const RULES_CACHE_KEY = 'ao3_glossary_rules_cache';
const STATE_VERSION_KEY = 'ao3_glossary_state_version';
/** Changes with the form of the compiled rules. */
const GLOSSARY_ENGINE_VERSION = 3;

/** Compiled rules in the value store, where an expression is its source and flags. */
interface GlossaryRulesCache {
  /** The glossary state that they were compiled from. */
  version: number;
  engineVersion: number;
  rules: StoredRule[];
}

type StoredRule =
  | Exclude<GlossaryRule, PatternRule>
  | (Omit<PatternRule, 'regex'> & { regex: { source: string; flags: string } });

let runtimePreparedGlossaryCache:
  | { version: number; preparedRules: PreparedGlossaryRules }
  | undefined;

/** The rules of all enabled glossaries, compiled once for each state of the glossaries. */
export async function getPreparedGlossaryRules(): Promise<PreparedGlossaryRules> {
  const version = GM_getValue(STATE_VERSION_KEY, 0);
  if (runtimePreparedGlossaryCache?.version !== version) {
    Logger.info('Data', '二级缓存未命中，正在构建术语匹配策略');
    runtimePreparedGlossaryCache = { version, preparedRules: prepare(readRules(version)) };
  }
  return runtimePreparedGlossaryCache.preparedRules;
}

function readRules(version: number): GlossaryRule[] {
  const cache = GM_getValue<GlossaryRulesCache | null>(RULES_CACHE_KEY, null);
  const isValid = cache?.version === version && cache.engineVersion === GLOSSARY_ENGINE_VERSION;
  return isValid && Array.isArray(cache.rules) ? cache.rules.flatMap(compileRule) : [];
}

function compileRule(rule: StoredRule): GlossaryRule[] {
  if (rule.matchStrategy === 'dom') return [rule];
  try {
    return [{ ...rule, regex: new RegExp(rule.regex.source, rule.regex.flags) }];
  } catch {
    // Another browser's expression syntax may know more; the other rules still hold.
    return [];
  }
}

/** Joins runs of literal rules into one expression each, so that a text is searched less often. */
function prepare(rules: GlossaryRule[]): PreparedGlossaryRules {
  const runs: PatternRule[][] = [];
  for (const rule of rules) {
    if (rule.matchStrategy === 'dom') continue;
    const run = runs.at(-1);
    if (run?.[0] && canJoin(run[0], rule)) run.push(rule);
    else runs.push([rule]);
  }
  return {
    domRules: rules.filter((rule) => rule.matchStrategy === 'dom'),
    executionPlan: runs.flatMap(planRun),
  };
}

/** An expression of the user's own may hold groups, which would shift those of its neighbours. */
function canJoin(first: PatternRule, next: PatternRule): boolean {
  return first.type !== 'regex' && next.type !== 'regex' && first.regex.flags === next.regex.flags;
}

function planRun(rules: PatternRule[]): ExecutionPlanItem[] {
  const [first] = rules;
  if (!first) return [];
  if (first.type === 'regex') return [{ type: 'single', rule: first }];
  try {
    const source = rules.map(({ regex }) => `(${regex.source})`).join('|');
    return [{ type: 'combined', regex: new RegExp(source, first.regex.flags), rules }];
  } catch (error) {
    Logger.error('Data', `合并正则失败: ${(error as Error).message}`);
    return [];
  }
}
