/** What the site wrote where the page shows Chinese. */
const siteTexts = new WeakMap<Text, { shown: string; written: string }>();

export function showInChinese(node: Text, text: string): void {
  siteTexts.set(node, { shown: text, written: getSiteText(node) });
  node.data = text;
}

/** The text of a node as the site wrote it. */
export function getSiteText(node: Node): string {
  if (!(node instanceof Text)) return Array.from(node.childNodes, getSiteText).join('');
  const texts = siteTexts.get(node);
  // The site may have changed it since.
  return texts?.shown === node.data ? texts.written : node.data;
}
