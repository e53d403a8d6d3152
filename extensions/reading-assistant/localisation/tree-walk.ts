import { isGivenName, isLabel } from './given-names.ts';
import { isIgnored } from './matching-elements.ts';
import { pageConfig } from './page-config.ts';
import { showInChinese } from './site-texts.ts';
import { showOnButton } from './submitted-values.ts';
import { hasLetters, transText } from './text-lookup.ts';

/** The interface has no longer texts. */
const LONGEST_TEXT = 1000;
const SINGLE_MARK = /^\s*[.?!]\s*$/;

/** Attributes that readers see or hear, besides the labels of all elements. */
const shownAttributes: Record<string, string[]> = {
  A: ['data-confirm'],
  BUTTON: ['data-confirm', 'data-confirm-text', 'data-confirm-cancel-text', 'data-disable-with'],
  IMG: ['alt'],
  INPUT: ['placeholder'],
  OPTGROUP: ['label'],
  TEXTAREA: ['placeholder'],
};

const BUTTONS = 'input:is([type="button"], [type="submit"], [type="reset"])';

const LABELLED = [
  // A help dialog is known by its name, which it takes from the link that opens it.
  ':is([title], [aria-label]):not(a.help)',
  BUTTONS,
  ...Object.entries(shownAttributes).flatMap(([tag, names]) =>
    names.map((name) => `${tag}[${name}]`),
  ),
].join(', ');

/** What the walk leaves to those rules that look at more than one text. */
export interface LeftTexts {
  /** All that still holds English. */
  english: string;
  /** Single marks, as after a link at the end of a sentence. */
  marks: Text[];
}

/** Puts the texts and labels of elements and text nodes into Chinese. */
export function traverseNodes(roots: (Element | Text)[]): LeftTexts {
  const left: LeftTexts = { english: '', marks: [] };
  for (const root of roots) traverseNode(root, left);
  return left;
}

function traverseNode(root: Element | Text, left: LeftTexts): void {
  const { ignoreSelectors } = pageConfig;
  // A page may have thousands of texts between the elements of one list, and looks for nothing there.
  if (root instanceof Text) {
    const isOfInterest = hasLetters(root.data) || SINGLE_MARK.test(root.data);
    if (isOfInterest && !isIgnored(root.parentElement, ignoreSelectors)) localiseText(root, left);
    return;
  }
  if (isIgnored(root, ignoreSelectors)) return;
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  for (let node: Node | null = root; node;) {
    if (node instanceof Text) localiseText(node, left);
    else if ((node as Element).matches(LABELLED)) localiseLabels(node as Element);
    // The labels of an ignored element are the site's own, such as those of a text area.
    const isSkipped: boolean = node instanceof Element && node.matches(ignoreSelectors);
    // A title can have words of the site around it: "Chapter 3 of …".
    if (isSkipped && node instanceof HTMLAnchorElement) left.english += `${node.textContent}\n`;
    node = isSkipped ? leaveSubtree(walker) : walker.nextNode();
  }
}

function leaveSubtree(walker: TreeWalker): Node | null {
  let next = walker.nextSibling();
  while (!next && walker.parentNode()) next = walker.nextSibling();
  return next;
}

function localiseText(node: Text, left: LeftTexts): void {
  const { data, parentElement: parent } = node;
  if (!hasLetters(data)) {
    if (SINGLE_MARK.test(data)) left.marks.push(node);
    return;
  }
  const text = parent && data.length <= LONGEST_TEXT && transText(data, isLabel(parent));
  if (text && !isGivenName(parent, data)) showInChinese(node, text);
  if (hasLetters(node.data)) left.english += `${node.data}\n`;
}

function localiseLabels(element: Element): void {
  transElement(element, 'title');
  transElement(element, 'aria-label');
  if (element.matches(BUTTONS)) return localiseButton(element as HTMLInputElement);
  for (const attribute of shownAttributes[element.tagName] ?? []) transElement(element, attribute);
}

function localiseButton(button: HTMLInputElement): void {
  transElement(button, 'data-confirm');
  const text = hasLetters(button.value) && transText(button.value);
  if (text) showOnButton(button, text);
}

function transElement(element: Element, attribute: string): void {
  const value = element.getAttribute(attribute);
  const text = value && hasLetters(value) && transText(value);
  if (text) element.setAttribute(attribute, text);
}
