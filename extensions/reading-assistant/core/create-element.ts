type Properties<Name extends keyof HTMLElementTagNameMap> = Partial<HTMLElementTagNameMap[Name]>;

/** Texts among the children stay texts, whatever markup they hold. */
export function createElement<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  properties: Properties<Name> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const element = Object.assign(document.createElement(name), properties);
  element.append(...children);
  return element;
}

export function createButton(
  properties: Properties<'button'>,
  ...children: (Node | string)[]
): HTMLButtonElement {
  return createElement('button', { type: 'button', ...properties }, ...children);
}
