import type { Frame, Page } from 'puppeteer-core';

/** Names the elements that carry anything of ours, in shadow trees too. */
export function findMarks(page: Page | Frame): Promise<string[]> {
  return page.evaluate(() => {
    const findIn = (root: Document | ShadowRoot): string[] =>
      [...root.querySelectorAll('*')].flatMap((element) => {
        const isMarked = (element.cloneNode() as Element).outerHTML.includes('noctilumen');
        return [
          ...(isMarked ? [element.tagName] : []),
          ...(element.shadowRoot ? findIn(element.shadowRoot) : []),
        ];
      });
    return findIn(document);
  });
}
