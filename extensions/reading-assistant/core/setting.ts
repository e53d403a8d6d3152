import type { Guard } from './value-guards.ts';

/** A stored value that readers can set, with all that has to be known of it. */
export class Setting<Value = unknown> {
  readonly key: string;
  readonly fallback: Value;
  readonly accept: Guard;
  /** Takes a `Value`; said so here, settings of several types would not fit into one list. */
  readonly follow: ((value: never) => void) | undefined;

  /**
   * @param fallback stands for a value that is not stored, or damaged
   * @param accept gives what is usable of a value, from the store or from a backup file
   * @param follow shows the value in the page. Every open page runs it, whoever has changed the
   * value, so it stores nothing.
   */
  constructor(key: string, fallback: Value, accept: Guard, follow?: (value: Value) => void) {
    this.key = key;
    this.fallback = fallback;
    this.accept = accept;
    this.follow = follow;
  }

  read(): Value {
    return (this.accept(GM_getValue(this.key)) as Value | undefined) ?? this.fallback;
  }

  save(value: Value): void {
    GM_setValue(this.key, value);
    this.follow?.(value as never);
  }

  apply(): void {
    this.follow?.(this.read() as never);
  }
}
