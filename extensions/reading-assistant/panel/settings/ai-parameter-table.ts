/*
 * Describes the translation parameters as data, so that AiSettingsModule can build both its list
 * of choices and the fitting control from one table. The editor of an entry selects the control,
 * and the entry goes on to validateAiParam when a typed value is saved.
 */
import type { TranslationParams } from '../../translation/types.ts';
import type { Choice } from '../controls.ts';

/**
 * Become the attributes of a number field. Without max the field has no upper bound.
 */
export interface NumberLimits {
  min: number;
  max?: number;
  step: number;
}

export interface AiParameter {
  /**
   * The key under which the value lies in a profile's params, and also the value of its choice in
   * the list.
   */
  value: keyof TranslationParams;
  label: string;
  /** Follows the label at the field. */
  hint?: string;
  /**
   * An object instead of a word means a number field with these limits.
   */
  editor: 'long-text' | 'text' | 'select' | NumberLimits;
  /** Machine translation has no use for it. */
  isForModels?: boolean;
}

/** In the order of the list. */
export const AI_PARAMETERS: AiParameter[] = [
  { value: 'system_prompt', label: 'System Prompt', editor: 'long-text', isForModels: true },
  { value: 'user_prompt', label: 'User Prompt', editor: 'long-text', isForModels: true },
  {
    value: 'temperature',
    label: 'Temperature',
    hint: ' (0-2)',
    editor: { min: 0, max: 2, step: 0.1 },
    isForModels: true,
  },
  { value: 'reasoning_effort', label: '推理深度', editor: 'select', isForModels: true },
  { value: 'chunk_size', label: '每次翻译文本量', editor: { min: 100, step: 100 } },
  { value: 'para_limit', label: '每次翻译段落数', editor: { min: 1, step: 1 } },
  {
    value: 'request_rate',
    label: '平均每秒请求数',
    hint: ' (req/s)',
    editor: { min: 0.1, step: 0.1 },
  },
  {
    value: 'request_capacity',
    label: '最大突发请求数',
    hint: ' (burst)',
    editor: { min: 1, step: 1 },
  },
  { value: 'lazy_load_margin', label: '懒加载参数设置', hint: ' (px)', editor: 'text' },
  {
    value: 'validation_thresholds',
    label: '占位符校验阈值',
    hint: ' (Abs, Ratio, Base, Zero)',
    editor: 'text',
  },
];

/**
 * The value is what is stored, the text what the reader sees.
 */
export const REASONING_EFFORTS: Choice[] = [
  { value: 'default', text: 'Default' },
  { value: 'low', text: 'Low' },
  { value: 'medium', text: 'Medium' },
  { value: 'high', text: 'High' },
];
