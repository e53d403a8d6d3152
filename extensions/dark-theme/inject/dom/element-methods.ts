/**
 * To look up a method on a page's element takes a content script ten times as long as to call it. Work
 * on thousands of elements takes it from here, as in `getAttribute.call(element, 'style')`.
 */
// oxlint-disable-next-line typescript/unbound-method -- they are called on an element
export const { getAttribute, getAttributeNames, matches, setAttribute } = Element.prototype;
