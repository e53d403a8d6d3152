/** Writes the text of the first element that matches, if there is any. */
export function setText(root: ParentNode, selector: string, text: string): void {
  const element = root.querySelector(selector);
  if (element) element.textContent = text;
}

/** Where the page has the link, it goes into the Chinese sentence as it is, with a Chinese text. */
export function relabel(link: Element, text: string): Element {
  link.textContent = text;
  return link;
}
