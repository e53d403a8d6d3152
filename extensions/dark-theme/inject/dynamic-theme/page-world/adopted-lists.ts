// Runs in the page's own world: knows which roots have adopted a sheet, and sees every change of their
// lists, which a page can replace as well as change in place.
import { isSameList } from '../../../shared/same-list.ts';
import { IterableWeakSet } from '../../dom/iterable-weak-set.ts';
import { isOwnAdoptedSheet } from '../sheets/own-sheets.ts';
import { wrapMember } from './wrapped-member.ts';

export type Adopter = Document | ShadowRoot;

/** A component's sheet outlives most of the shadow trees that have it. */
const adopters = new WeakMap<CSSStyleSheet, IterableWeakSet<Adopter>>();
const lastSheets = new WeakMap<Adopter, readonly CSSStyleSheet[]>();

export function getAdopters(sheet: CSSStyleSheet): Iterable<Adopter> {
  return adopters.get(sheet) ?? [];
}

/** Says whether the page's sheets in the root's list have changed since the last call, or ours are gone. */
export function recordAdoptedSheets(adopter: Adopter): boolean {
  const list = Array.from(adopter.adoptedStyleSheets);
  const sheets = list.filter((item) => !isOwnAdoptedSheet(item));
  const hasOurs = sheets.length < list.length;
  if (hasOurs && isSameList(sheets, lastSheets.get(adopter) ?? [])) return false;
  lastSheets.set(adopter, sheets);
  for (const sheet of sheets) {
    const known = adopters.get(sheet) ?? new IterableWeakSet();
    known.add(adopter);
    adopters.set(sheet, known);
  }
  return true;
}

/** Calls back after whatever can have changed a list. */
export function watchAdoptedLists(onChange: (adopter: Adopter) => void): void {
  /** What the page reads instead of a list, and the other way round. */
  const proxies = new WeakMap<object, CSSStyleSheet[]>();
  const lists = new WeakMap<object, CSSStyleSheet[]>();

  function createProxy(list: CSSStyleSheet[], adopter: Adopter): CSSStyleSheet[] {
    const proxy = new Proxy(list, {
      set(target, property, value) {
        const isSet = Reflect.set(target, property, value);
        // All methods that add or remove something set the length in the end.
        if (property === 'length') onChange(adopter);
        return isSet;
      },
    });
    proxies.set(list, proxy);
    lists.set(proxy, list);
    return proxy;
  }

  for (const prototype of [Document.prototype, ShadowRoot.prototype]) {
    wrapMember<Adopter>(prototype, 'adoptedStyleSheets', 'get', (adopter, getList) => {
      const list = getList() as CSSStyleSheet[];
      return proxies.get(list) ?? createProxy(list, adopter);
    });
    wrapMember<Adopter>(prototype, 'adoptedStyleSheets', 'set', (adopter, setList, [sheets]) => {
      setList(lists.get(sheets as object) ?? sheets);
      onChange(adopter);
    });
  }
}
