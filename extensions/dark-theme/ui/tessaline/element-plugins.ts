import { createPluginsStore, type PluginsStore } from './plugins-store.ts';
import type { NodeSpec } from './types.ts';

export interface CreateElementPluginProps {
  spec: NodeSpec;
  /** What will hold the element. */
  parent: Node;
}

export interface SetAttributePluginProps {
  element: Element;
  attr: string;
  /** Null or absent to remove the attribute. */
  value: unknown;
  /** What the attribute was drawn with before. */
  readonly prev: unknown;
}

/** Under these keys a component carries the plug-ins that act on what is drawn inside it. */
export const PLUGINS_CREATE_ELEMENT = Symbol('create-element plug-ins');
export const PLUGINS_SET_ATTRIBUTE = Symbol('set-attribute plug-ins');

/** Their answer is the element to use. */
export const pluginsCreateElement = createPluginsStore<CreateElementPluginProps, Element>();

/** Any answer, false too, says that the attribute is dealt with. */
export const pluginsSetAttribute = createPluginsStore<SetAttributePluginProps, unknown>();

export type PluginsKey = typeof PLUGINS_CREATE_ELEMENT | typeof PLUGINS_SET_ATTRIBUTE;

// Each key leads to plug-ins of its store's own kind.
export const domPlugins = [
  [PLUGINS_CREATE_ELEMENT, pluginsCreateElement],
  [PLUGINS_SET_ATTRIBUTE, pluginsSetAttribute],
] as [PluginsKey, PluginsStore<never, unknown>][];
