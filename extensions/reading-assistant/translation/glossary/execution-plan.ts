import type { GlossaryRule, PatternRule, WordFormRule } from './glossary-rules.ts';
import { RuleIndex } from './rule-index.ts';

export type ExecutionPlanItem =
  /** Literal terms, of which the one that stands first in a text has the place. */
  { type: 'combined'; rules: PatternRule[] } | { type: 'single'; rule: PatternRule };

export interface PlannedRule {
  rule: PatternRule;
  /** The place of its item in the plan. */
  step: number;
}

/** The rules of all enabled glossaries, the most important first. */
export interface PreparedGlossaryRules {
  domRules: WordFormRule[];
  executionPlan: ExecutionPlanItem[];
  /** Those of `domRules` that can match a text. */
  findWordFormRules: (text: string) => WordFormRule[];
  /** Those of `executionPlan` that can match a text. */
  findPatternRules: (text: string) => PlannedRule[];
}

export function prepareRules(rules: GlossaryRule[]): PreparedGlossaryRules {
  const domRules = rules.filter((rule) => rule.matchStrategy === 'dom');
  const executionPlan = createPlan(rules.filter((rule) => rule.matchStrategy === 'regex'));
  const wordFormIndex = new RuleIndex(domRules, ({ parts, isUnordered }) =>
    isUnordered ? parts.flat() : (parts[0] ?? []),
  );
  return {
    domRules,
    executionPlan,
    findWordFormRules: (text) => wordFormIndex.find(text),
    findPatternRules: createPatternSearch(executionPlan),
  };
}

function createPlan(rules: PatternRule[]): ExecutionPlanItem[] {
  const plan: ExecutionPlanItem[] = [];
  for (const rule of rules) {
    const last = plan.at(-1);
    if (rule.type === 'regex') plan.push({ type: 'single', rule });
    else if (last?.type === 'combined' && last.rules[0]?.isSensitive === rule.isSensitive) {
      last.rules.push(rule);
    } else plan.push({ type: 'combined', rules: [rule] });
  }
  return plan;
}

/** An expression of the user's own may match anything, so it is always among the rules found. */
function createPatternSearch(plan: ExecutionPlanItem[]): (text: string) => PlannedRule[] {
  const planned = plan.flatMap((item, step) =>
    (item.type === 'combined' ? item.rules : [item.rule]).map((rule) => ({ rule, step })),
  );
  const expressions = planned.filter(({ rule }) => rule.type === 'regex');
  const literals = planned.filter(({ rule }) => rule.type !== 'regex');
  const index = new RuleIndex(literals, ({ rule }) => [rule.originalTerm]);
  return (text) => [...index.find(text), ...expressions].toSorted((a, b) => a.step - b.step);
}
