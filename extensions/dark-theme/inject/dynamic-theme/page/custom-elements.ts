// A custom element mostly gets its shadow tree when its definition arrives, often long after itself.
import { IterableWeakSet } from '../../dom/iterable-weak-set.ts';

type DefinitionCallback = (elements: Iterable<Element>) => void;

let onDefinition: DefinitionCallback | null = null;

/** By name. Many pages use names that are never defined, so nothing here keeps elements alive. */
const undefinedElements = new Map<string, IterableWeakSet<Element>>();

/** Calls back with the recorded elements of a name once it is defined. */
export function watchWhenCustomElementsDefined(callback: DefinitionCallback): void {
  onDefinition = callback;
}

export function unsubscribeFromDefineCustomElements(): void {
  onDefinition = null;
  undefinedElements.clear();
}

export function collectUndefinedElements(root: ParentNode): void {
  root.querySelectorAll(':not(:defined)').forEach(recordUndefinedElement);
}

export function recordUndefinedElement(element: Element): void {
  const name = getCustomElementName(element);
  if (!name) return;
  let group = undefinedElements.get(name);
  if (!group) {
    group = new IterableWeakSet();
    undefinedElements.set(name, group);
    void reportDefinition(name);
  }
  group.add(element);
}

export function isCustomElement(element: Element): boolean {
  return getCustomElementName(element) !== null;
}

/** Built-in elements that are customised tell their name in an attribute. */
function getCustomElementName(element: Element): string | null {
  return element.localName.includes('-') ? element.localName : element.getAttribute('is') || null;
}

async function reportDefinition(name: string): Promise<void> {
  try {
    await customElements.whenDefined(name);
  } catch {
    // Some names, such as "font-face", can't be defined.
    return;
  }
  const elements = undefinedElements.get(name);
  undefinedElements.delete(name);
  if (elements) onDefinition?.(elements);
}
