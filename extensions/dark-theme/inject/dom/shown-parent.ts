/** Gives the element within which the browser shows another, be it in the shadow tree of its parent. */
export function getShownParent(element: Element): Element | null {
  const { assignedSlot, parentElement } = element;
  if (assignedSlot || parentElement) return assignedSlot ?? parentElement;
  return (element.getRootNode() as Partial<ShadowRoot>).host ?? null;
}
