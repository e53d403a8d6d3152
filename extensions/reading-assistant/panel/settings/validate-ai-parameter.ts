import type { AiParameter } from './ai-parameter-table.ts';

export type Validation = { value: string | number } | { message: string };

const STEP_TOLERANCE = 0.00001;

/** Gives the value to store, or what is wrong with the text. */
export function validateAiParam(
  text: string,
  { value, label, editor }: Pick<AiParameter, 'value' | 'label' | 'editor'>,
): Validation {
  if (value === 'lazy_load_margin' && !isRootMargin(text)) {
    return { message: `${label} 必须是有效的边距。` };
  }
  if (typeof editor === 'string') return { value: text };

  const { min, max = Infinity, step } = editor;
  const number = Number.parseFloat(text);
  if (Number.isNaN(number)) return { message: `${label} 必须是有效的数字。` };
  if (number < min) return { message: `${label} 不能小于 ${min}。` };
  if (number > max) return { message: `${label} 不能大于 ${max}。` };
  const remainder = (number - min) % step;
  if (Math.min(remainder, step - remainder) > STEP_TOLERANCE) {
    return { message: `${label} 的步长必须是 ${step}。` };
  }
  return { value: number };
}

/** Only the browser knows which it takes, and a translation would stop at any other. */
function isRootMargin(text: string): boolean {
  try {
    new IntersectionObserver(() => {}, { rootMargin: text });
    return true;
  } catch {
    return false;
  }
}
