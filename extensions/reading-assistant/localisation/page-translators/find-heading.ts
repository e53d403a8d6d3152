/**
 * The translators run at every change of the page. The browser keeps the list of headings from one to
 * the next, while a search of a long page would take several times as long.
 */
export function findHeading(selector: string): Element | undefined {
  const headings = [...document.getElementsByClassName('heading')];
  return headings.find((heading) => heading.matches(selector));
}
