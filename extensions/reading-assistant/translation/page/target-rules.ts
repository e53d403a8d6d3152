import { findWithin } from '../../core/find-within.ts';
import { TranslationAttribute, TranslationClass } from '../../core/translation-marks.ts';
import type { PageType } from '../../localisation/page-type.ts';

/** Regions of the site's pages that hold what its users wrote, and how they are translated. */
export interface TranslationTargetRule {
  /** Every element that matches is a region. */
  selector: string;
  /** The label of the region's translate button. */
  text: string;
  /** The button stands in the region, before its content. */
  above?: boolean;
  /** The button stands in the region, after its content. Wins over `above`. */
  insertInside?: boolean;
  isTags?: boolean;
  /** Without a button of its own: translated with the text that it belongs to. */
  isTitle?: boolean;
  /** Translated as the reader comes near, rather than all at once. */
  isLazyLoad?: boolean;
  /** Without a translate button. */
  fullPageOnly?: boolean;
}

interface TargetRules {
  /** For every page. */
  universal: TranslationTargetRule[];
  /** For pages of a type, after the universal ones. */
  specific: Partial<Record<PageType, TranslationTargetRule[]>>;
}

const PLAIN_TAG_LIST = 'ul.tags.commas';
const PAGES_WITHOUT_PLAIN_TAG_LISTS: (PageType | null)[] = [
  'admin_posts_show',
  'admin_posts_index',
  'collections_dashboard_common',
];

const TAG_LIST = { text: '翻译标签', above: false, isTags: true };
const ARTICLE = { text: '翻译内容', above: true, isLazyLoad: true };

export const TRANSLATION_TARGET_RULES: TargetRules = {
  universal: [
    { selector: 'blockquote.userstuff.summary', text: '翻译简介' },
    { selector: '.summary > blockquote.userstuff', text: '翻译简介' },
    { selector: 'blockquote.userstuff.notes', text: '翻译注释' },
    { selector: '.notes > blockquote.userstuff', text: '翻译注释' },
    { selector: '.comment blockquote.userstuff', text: '翻译评论' },
    { selector: 'div.bio > div.userstuff, div.bio > blockquote.userstuff', text: '翻译简介' },
    { selector: '.pseud blockquote.userstuff', text: '翻译简介' },
    { selector: '.latest.news .post.group > blockquote.userstuff', text: '翻译概述' },
    { selector: 'dl.work.meta.group', ...TAG_LIST },
    { selector: PLAIN_TAG_LIST, ...TAG_LIST },
    { selector: 'ul.tags.cloud', ...TAG_LIST },
    { selector: 'ol.tags.index.group, ol.tag.index.group', ...TAG_LIST },
    { selector: 'ul.tags.index.group, ul.tag.index.group', ...TAG_LIST },
    {
      selector: '#admin-banner blockquote.userstuff, #admin-banner > div.userstuff',
      text: '翻译公告',
      insertInside: true,
    },
    { selector: '#chapters > .userstuff', text: '翻译正文', above: true, isLazyLoad: true },
    {
      selector: '#chapters > .chapter > .userstuff[role="article"]',
      text: '翻译正文',
      above: true,
      isLazyLoad: true,
    },
    { selector: '.preface.group h2.title.heading', text: '翻译标题', isTitle: true },
    { selector: '.chapter.preface.group h3.title', text: '翻译标题', isTitle: true },
  ],
  specific: {
    collections_dashboard_common: [
      { selector: '.primary.header.module blockquote.userstuff', text: '翻译概述' },
      { selector: '#intro blockquote.userstuff', text: '翻译简介' },
      { selector: '#rules blockquote.userstuff', text: '翻译规则' },
    ],
    admin_posts_show: [
      {
        selector: 'div[role="article"] > .userstuff',
        text: '翻译动态',
        above: true,
        isLazyLoad: true,
      },
      { selector: '.news.module .header h3.heading', text: '翻译标题', isTitle: true },
      { selector: 'dd.tags > ul.tags.commas', ...TAG_LIST, fullPageOnly: true },
    ],
    tos_page: [{ selector: '#tos.userstuff', ...ARTICLE }],
    content_policy_page: [{ selector: '#content.userstuff', ...ARTICLE }],
    privacy_policy_page: [{ selector: '#privacy.userstuff', ...ARTICLE }],
    dmca_policy_page: [{ selector: '#DMCA.userstuff, #takedown.userstuff', ...ARTICLE }],
    tos_faq_page: [{ selector: 'div.admin.userstuff', ...ARTICLE }],
    wrangling_guidelines_page: [{ selector: 'div.userstuff', ...ARTICLE }],
    faq_page: [{ selector: 'div.userstuff', ...ARTICLE }],
    known_issues_page: [{ selector: 'div.admin.userstuff', ...ARTICLE }],
    report_and_support_page: [{ selector: 'div.userstuff', ...ARTICLE }],
  },
};

/**
 * Gives every region with text in it, which `root` may be itself, rule by rule. Several rules may
 * match one region: translate buttons follow the first of them, full-page mode the last.
 */
export function* findTargetRegions(
  root: Document | Element,
  pageType: PageType | null,
): Generator<{ region: Element; rule: TranslationTargetRule }> {
  const { universal, specific } = TRANSLATION_TARGET_RULES;
  for (const rule of [...universal, ...((pageType && specific[pageType]) ?? [])]) {
    if (rule.selector === PLAIN_TAG_LIST && PAGES_WITHOUT_PLAIN_TAG_LISTS.includes(pageType))
      continue;
    for (const region of findWithin(root, rule.selector)) {
      const isOutput = region.closest(`.${TranslationClass.translatedTags}`);
      if (!isOutput && hasText(region)) yield { region, rule };
    }
  }
}

/** While a long work arrives, this is asked again and again: its whole text would take too long. */
function hasText(region: Element): boolean {
  const texts = document.createNodeIterator(region, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (/\S/.test(text.nodeValue ?? '')) return true;
  }
  return false;
}

export function setTargetRule(region: Element, rule: TranslationTargetRule): void {
  region.setAttribute(TranslationAttribute.rule, JSON.stringify(rule));
}

/** Without a rule, no flag is set. */
export function getTargetRule(region: Element): Partial<TranslationTargetRule> {
  return JSON.parse(region.getAttribute(TranslationAttribute.rule) ?? '{}');
}
