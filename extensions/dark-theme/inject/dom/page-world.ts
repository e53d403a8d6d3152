/**
 * Asks our script in the page's own world, which answers at once by an event. Gives nothing when nobody
 * answers. The page's own scripts can answer too, so the caller has to look at what comes.
 */
export function askPageWorld(question: string, answer: string, subject: unknown): unknown {
  let detail: unknown = null;
  const onAnswer = (event: Event): void => {
    detail = (event as CustomEvent<unknown>).detail;
  };
  document.addEventListener(answer, onAnswer);
  document.dispatchEvent(new CustomEvent(question, { detail: subject }));
  document.removeEventListener(answer, onAnswer);
  return detail;
}

/** Gives a node as the page's scripts have it. What is set through it can do no more than they could. */
export function getPageNode<PageNode extends Node>(
  node: PageNode & { wrappedJSObject?: PageNode },
): PageNode {
  return node.wrappedJSObject ?? node;
}
