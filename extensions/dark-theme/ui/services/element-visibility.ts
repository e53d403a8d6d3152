/** Whether the element or one around it is not displayed. */
export function isElementHidden(element: Element): boolean {
  return !element.checkVisibility();
}
