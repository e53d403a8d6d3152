/** What the blocker's section edits, and how it asks for it. */
import type { BlockerField } from '../../tools/blocker/stored-settings.ts';

/**
 * One input and the stored setting behind it. The placeholder is an example of what to type and
 * not a default value.
 */
interface ViewField {
  field: BlockerField;
  label?: string;
  placeholder: string;
  isNumber?: boolean;
}

/**
 * One choice within a dimension, with the inputs that it shows. Most have one field; the search
 * depth has two separate ones, and a range has two that share one text.
 */
export interface BlockerView {
  id: string;
  text: string;
  fields: ViewField[];
  /** The fields are the two ends of one range, typed as one text. */
  isRange?: boolean;
}

/**
 * The upper level of the choice: a group of views under one heading.
 */
export interface BlockerDimension {
  id: string;
  text: string;
  views: BlockerView[];
}

/**
 * Built while the module loads, with helpers that stand further down. This works because function
 * declarations are hoisted; as constants they would not be ready yet.
 */
export const blockerDimensions: BlockerDimension[] = [
  {
    id: 'tags',
    text: '标签过滤',
    views: [
      single('black', '标签黑名单', 'tags_black', "'*标签 1*', '标签 2'-'标签 3'"),
      single('white', '标签白名单', 'tags_white', "'*标签 1*', '标签 2'+'标签 3'"),
    ],
  },
  {
    id: 'content',
    text: '内容过滤',
    views: [
      single('author', '作者黑名单', 'content_author', '作者名 1, 作者名 2, 作者名 3'),
      single('id', '作品黑名单', 'content_id', '作品 ID 1, 作品 ID 2, 作品 ID 3'),
      single('title', '标题黑名单', 'content_title', '关键词 1, 关键词 2, 关键词 3'),
      single('summary', '简介黑名单', 'content_summary', '关键词 1, 关键词 2, 关键词 3'),
    ],
  },
  {
    id: 'stats',
    text: '统计过滤',
    views: [
      range('words', '字数范围', '1000-10000'),
      range('chapters', '章节范围', '2-50'),
      {
        id: 'update',
        text: '更新时间',
        fields: [number('stats_update', '6', 'n 月内未更新 (连载)')],
      },
      {
        id: 'crossover',
        text: '同人圈数',
        fields: [number('stats_crossover', '5', '最大数量限制')],
      },
      single('lang', '语言筛选', 'adv_lang', '中文-普通话 國語, English', '仅显示的语言'),
    ],
  },
  {
    id: 'advanced',
    text: '高级筛选',
    views: [
      single('pairing', '主要关系筛选', 'adv_pairing', "'关系 1', '关系 2', '关系 3'"),
      single('char', '主要角色筛选', 'adv_char', "'角色 1', '角色 2', '角色 3'"),
      {
        id: 'scope',
        text: '调整检索深度',
        fields: [
          number('adv_scope_rel', '1', '主要关系检索深度'),
          number('adv_scope_char', '5', '主要角色检索深度'),
        ],
      },
    ],
  },
];

/**
 * For a view with one text field. Without a label the field's label is undefined, and the view's
 * own text remains to name it.
 */
function single(
  id: string,
  text: string,
  field: BlockerField,
  placeholder: string,
  label?: string,
): BlockerView {
  return { id, text, fields: [{ field, placeholder, label }] };
}

/**
 * Makes only the field and not a view, so that several can stand in one view, as in "scope".
 */
function number(field: BlockerField, placeholder: string, label: string): ViewField {
  return { field, label, placeholder, isNumber: true };
}

function range(id: 'words' | 'chapters', text: string, placeholder: string): BlockerView {
  // Lower end first, then upper: "words" gives stats_min_words and stats_max_words. The const
  // assertion keeps these as literal types, so the compiler checks them against BlockerField.
  const fields = [`stats_min_${id}`, `stats_max_${id}`] as const;
  // Both ends carry the same placeholder, such as "1000-10000", because it describes the one text
  // that stands for the pair.
  return { id, text, fields: fields.map((field) => ({ field, placeholder })), isRange: true };
}
