/** The keys to the site's symbols, of which every text is replaced by itself. */
import { parseMarkup } from '../../../core/markup.ts';
import { genExplained, multiExplained } from './category-terms.ts';

/**
 * One block of the key: its heading and the explanations below it. Both arrays of texts are
 * matched to the page by position alone, so their order is part of the data.
 */
interface Section {
  /**
   * Plain text, unlike the definitions: it goes through `setText`, where tags would show up as
   * characters.
   */
  heading: string;
  /** Markup. */
  definitions: string[];
}

/**
 * The order has to be that of the `dd` blocks on the page, and within a section that of its
 * symbols. The lists hold 5, 7, 4 and 3 definitions; adding or dropping one makes `writeEach` skip
 * that section. The wording for two of the categories comes from category-terms.ts, which the help
 * on the work form uses as well, so a change there shows in both.
 */
const sections: Section[] = [
  {
    heading: '内容分级',
    definitions: [
      '全年龄',
      '青少年及以上',
      '成人向',
      '限制级：仅适合成年人',
      '该作品未设定任何分级',
    ],
  },
  {
    heading: '关系、配对与性向',
    definitions: [
      '女/女：女性/女性配对',
      '女/男：女性/男性配对',
      `无CP：${genExplained}`,
      '男/男：男性/男性配对',
      `多配对：${multiExplained}`,
      '其她关系',
      '该作品未被归入任何分类',
    ],
  },
  {
    heading: '内容预警',
    definitions: [
      '创作者选择不使用 Archive 预警，或者<em>可能</em>有适用的 Archive 预警，但创作者没有注明。',
      '至少有一项 Archive 预警适用：暴力场景描写、主要角色死亡、<acronym title="强暴/非自愿性行为">强暴/非自愿性行为</acronym>、未成年性行为。具体内容请查看作品的预警标签。',
      '没有适用的 Archive 预警。创作者可能在附加标签中提供了其她信息。',
      '这是外部作品，请在作品所在的页面查看预警。',
    ],
  },
  {
    heading: '作品是否完结或同人梗是否实现？',
    definitions: [
      '该作品正在连载或尚未完成/同人梗尚未实现。',
      '该作品已完结/该同人梗已实现！',
      '该作品状态未知。',
    ],
  },
];

/** What the pictures show. */
const pictures = new Map([
  ['First Square', '第一格'],
  ['Second Square', '第二格'],
  ['Third Square', '第三格'],
  ['Fourth Square', '第四格'],
  ['blank square', '空白方格'],
  ['questioned exclamation mark', '带问号的感叹号'],
  ['exclamation mark', '感叹号'],
  ['globe', '地球'],
  ['stop sign', '停止标志'],
  ['ticky', '对勾'],
  ['Rec', '推荐'],
  ['Public Bookmark', '公开书签'],
  ['Private Bookmark', '私人书签'],
  ['Bookmark Hidden by Admin', '已被管理员隐藏的书签'],
]);

/**
 * In the order of the symbols on the page. `writeEach` parses these as markup too, so a literal
 * `<` or `&` would have to be escaped.
 */
const bookmarkSymbols = ['推荐', '公开书签', '私人书签', '此书签已被管理员隐藏'];

/**
 * Works on the site's own elements instead of replacing the body, so that the pictures stay where
 * they are and only the words around them change.
 */
export function writeSymbolsKey(body: Element): void {
  describePictures(body);
  setText(body.querySelector(':scope > h4'), '在 AO3 上使用的图标');
  // The child selector counts the outer blocks only; the definitions inside them are `dd` elements
  // too and would spoil the comparison of lengths.
  const parts = [...body.querySelectorAll('#symbols-key > dd')];
  // With five blocks on the page and four sections here, no block can be matched with confidence,
  // so all stay in English. The picture texts and the main heading are already written by then, as
  // they don't depend on position.
  if (parts.length !== sections.length) return;
  for (const [index, { heading, definitions }] of sections.entries()) {
    // The equal lengths checked above guarantee an element at this index.
    const part = parts[index]!;
    setText(part.querySelector('h4'), heading);
    // Checked section by section: if only one block has gained a symbol, its definitions stay in
    // English while the other blocks are still translated.
    writeEach(part.querySelectorAll('dl > dd'), definitions);
  }
}

/**
 * Like `writeSymbolsKey`, but the list is flat: the symbols' explanations are direct children of
 * the key, without sections or inner headings.
 */
export function writeBookmarkSymbolsKey(body: Element): void {
  describePictures(body);
  setText(body.querySelector(':scope > h4'), '书签图标');
  writeEach(body.querySelectorAll('#bookmark-symbols-key > dd'), bookmarkSymbols);
}

/**
 * Goes by the English `alt` text and not by position, so it still works when pictures are added or
 * moved.
 */
function describePictures(body: Element): void {
  for (const picture of body.querySelectorAll('img')) {
    // The match is exact, including case. A text that isn't in the map, such as one already in
    // Chinese, is written back as it was, so a second run changes nothing.
    picture.alt = pictures.get(picture.alt) ?? picture.alt;
  }
}

/** Leaves a list alone that the site has made longer or shorter: nobody knows what stands where. */
function writeEach(elements: NodeListOf<Element>, markups: string[]): void {
  // Runs before the first write, so a list is translated completely or not at all.
  if (elements.length !== markups.length) return;
  for (const [index, markup] of markups.entries()) {
    // Replaces the content of the `dd` but keeps the element itself, and with it the attributes
    // the site has given it.
    elements[index]!.replaceChildren(parseMarkup(markup).content);
  }
}

/**
 * Accepts null so that callers can pass the result of `querySelector` directly; a heading that
 * isn't found is skipped.
 */
function setText(element: Element | null, text: string): void {
  if (element) element.textContent = text;
}
