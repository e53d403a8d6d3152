type Around<Target> = (
  target: Target,
  callNative: (...args: unknown[]) => unknown,
  args: unknown[],
) => unknown;

/**
 * Runs `around` in place of a method, getter or setter of one of the page's interfaces. Whatever the
 * browser's own member throws is for the page's caller.
 */
export function wrapMember<Target extends object>(
  prototype: Target,
  name: keyof Target,
  kind: 'value' | 'get' | 'set',
  around: Around<Target>,
): void {
  const descriptor = Object.getOwnPropertyDescriptor(prototype, name);
  const native = descriptor?.[kind] as ((this: Target, ...args: unknown[]) => unknown) | undefined;
  if (!native) return;
  Object.defineProperty(prototype, name, {
    ...descriptor,
    [kind](this: Target, ...args: unknown[]): unknown {
      return around(this, (...nativeArgs) => native.apply(this, nativeArgs), args);
    },
  });
}
