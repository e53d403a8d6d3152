import { wrapMember } from './wrapped-member.ts';

/**
 * Leaves sheets out of the page's lists of its style sheets. Scripts that walk them, to find or to copy
 * rules, would take ours for the page's.
 */
export function hideFromStyleSheetList(isHidden: (sheet: CSSStyleSheet) => boolean): void {
  const proxies = new WeakMap<StyleSheetList, StyleSheetList>();
  for (const prototype of [Document.prototype, ShadowRoot.prototype]) {
    wrapMember<DocumentOrShadowRoot>(prototype, 'styleSheets', 'get', (_root, getList) => {
      const list = getList() as StyleSheetList;
      const proxy = proxies.get(list) ?? createFilteredList(list, isHidden);
      proxies.set(list, proxy);
      return proxy;
    });
  }
}

function createFilteredList(
  list: StyleSheetList,
  isHidden: (sheet: CSSStyleSheet) => boolean,
): StyleSheetList {
  /** The list is a live one, so nothing of it is kept. */
  const getVisible = (): CSSStyleSheet[] => Array.from(list).filter((sheet) => !isHidden(sheet));

  const methods = new Map<string | symbol, unknown>([
    ['item', (index: number) => getVisible()[index] ?? null],
    [Symbol.iterator, () => getVisible().values()],
  ]);

  return new Proxy(list, {
    get(target, property) {
      if (property === 'length') return getVisible().length;
      if (isIndex(property)) return getVisible()[Number(property)];
      return methods.get(property) ?? Reflect.get(target, property, target);
    },
    has(target, property) {
      return isIndex(property) ? Number(property) < getVisible().length : property in target;
    },
    ownKeys: () => Object.keys(getVisible()),
    getOwnPropertyDescriptor(target, property) {
      if (!isIndex(property)) return Reflect.getOwnPropertyDescriptor(target, property);
      const value = getVisible()[Number(property)];
      return value && { value, configurable: true, enumerable: true, writable: false };
    },
  });
}

function isIndex(property: string | symbol): property is string {
  return typeof property === 'string' && /^\d+$/.test(property);
}
