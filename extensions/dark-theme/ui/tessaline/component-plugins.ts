import {
  domPlugins,
  PLUGINS_SET_ATTRIBUTE,
  type PluginsKey,
  type SetAttributePluginProps,
} from './element-plugins.ts';
import type { Plugin, PluginsStore } from './plugins-store.ts';
import type { Component } from './types.ts';

type AnyPlugin = Plugin<never, unknown>;
type PluginsHolder = Component<never> & Partial<Record<PluginsKey, AnyPlugin[]>>;

interface PluginsAPI<Props> {
  /** Lets the plug-in act on all that is drawn inside the component, wherever it is used. */
  add(type: Component<never>, plugin: Plugin<Props, unknown>): this;
}

export const plugins = {
  setAttribute: createPluginsAPI<SetAttributePluginProps>(PLUGINS_SET_ATTRIBUTE),
};

function createPluginsAPI<Props>(key: PluginsKey): PluginsAPI<Props> {
  return {
    add(type: PluginsHolder, plugin) {
      (type[key] ??= []).push(plugin);
      return this;
    },
  };
}

/** Lets the plug-ins that a component carries act from now on. */
export function addComponentPlugins(type: Component<never>): void {
  iterateComponentPlugins(type, (store, plugin) => store.add(plugin));
}

export function deleteComponentPlugins(type: Component<never>): void {
  iterateComponentPlugins(type, (store, plugin) => store.delete(plugin));
}

function iterateComponentPlugins(
  type: PluginsHolder,
  step: (store: PluginsStore<never, unknown>, plugin: AnyPlugin) => void,
): void {
  for (const [key, store] of domPlugins) for (const plugin of type[key] ?? []) step(store, plugin);
}
