/*
 * Works out calc() calls in a text by plain arithmetic. The text is walked once: each call is cut
 * out by its parentheses, reckoned with a stack of values and one of waiting operators, and put
 * back as a number. NaN marks what can't be read and spreads to the result, which leaves the call
 * as written.
 */
import { getParenthesesRange } from '../text-search.ts';

interface Operator {
  precedence: number;
  exec(left: number, right: number): number;
}

const operators: ReadonlyMap<string, Operator> = new Map([
  ['+', { precedence: 1, exec: (left, right) => left + right }],
  ['-', { precedence: 1, exec: (left, right) => left - right }],
  ['*', { precedence: 2, exec: (left, right) => left * right }],
  ['/', { precedence: 2, exec: (left, right) => left / right }],
]);

/**
 * Replaces every calc() by its value; one that can't be worked out here stays as it is. Units are
 * dropped, save the percent sign.
 */
export function lowerCalcExpression(text: string): string {
  let lowered = '';
  let position = 0;
  let start = text.indexOf('calc(');
  while (start >= 0) {
    const range = getParenthesesRange(text, start);
    // A call that is never closed ends the walk; the rest is kept unchanged.
    if (!range) break;
    const call = text.slice(start, range.end);
    lowered += text.slice(position, start) + (evaluateCalc(call) ?? call);
    position = range.end;
    start = text.indexOf('calc(', position);
  }
  return lowered + text.slice(position);
}

function evaluateCalc(call: string): string | null {
  const expression = call.slice('calc('.length, -1);
  // Without its unit, 0.5turn would pass for 0.5.
  if (/[()]|turn|rad/.test(expression)) return null;
  const value = evalMath(expression.replaceAll('%', ''));
  if (!Number.isFinite(value)) return null;
  return expression.includes('%') ? `${value}%` : String(value);
}

/** NaN for what it doesn't know: parentheses and signed operands. */
function evalMath(expression: string): number {
  const values: number[] = [];
  const pending: Operator[] = [];
  const applyLast = (): void => {
    // In "3 * -2" the minus makes the multiplication run with 3 alone, so the result is NaN.
    const right = values.pop() ?? NaN;
    const left = values.pop() ?? NaN;
    values.push(pending.pop()!.exec(left, right));
  };
  for (const token of expression.replaceAll(' ', '').match(/[+\-*/]|[^+\-*/]+/g) ?? []) {
    const operator = operators.get(token);
    if (!operator) {
      values.push(parseFloat(token));
      continue;
    }
    // Equal precedence is applied at once, from left to right: 10 - 4 - 3 gives 3, not 9. In 2 + 3
    // * 4 the plus waits.
    while (pending.length > 0 && operator.precedence <= pending.at(-1)!.precedence) applyLast();
    pending.push(operator);
  }
  while (pending.length > 0) applyLast();
  return values.length === 1 ? values[0]! : NaN;
}
