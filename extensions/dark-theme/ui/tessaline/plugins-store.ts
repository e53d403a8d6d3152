/** Gives a value, or null to leave the case to others. */
export type Plugin<Props, Answer> = (props: Props) => Answer | null | undefined;

export interface PluginsStore<Props, Answer> {
  add(plugin: Plugin<Props, Answer>): this;
  /** The first answer, asking the newest plug-in first and each only once. */
  apply(props: Props): Answer | null;
  /** Withdraws the newest registration of the plug-in. */
  delete(plugin: Plugin<Props, Answer>): this;
  empty(): boolean;
  /** Gives a function that withdraws whatever is registered from now on. */
  checkpoint(): () => void;
}

export function createPluginsStore<Props, Answer>(): PluginsStore<Props, Answer> {
  const plugins: Plugin<Props, Answer>[] = [];
  return {
    add(plugin) {
      plugins.push(plugin);
      return this;
    },
    apply(props) {
      for (let i = plugins.length - 1; i >= 0; i--) {
        const plugin = plugins[i]!;
        if (plugins.indexOf(plugin, i + 1) >= 0) continue;
        const answer = plugin(props);
        if (answer != null) return answer;
      }
      return null;
    },
    delete(plugin) {
      const index = plugins.lastIndexOf(plugin);
      if (index >= 0) plugins.splice(index, 1);
      return this;
    },
    empty: () => plugins.length === 0,
    checkpoint() {
      const count = plugins.length;
      return () => void plugins.splice(count);
    },
  };
}
