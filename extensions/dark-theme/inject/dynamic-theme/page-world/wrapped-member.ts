type Around<Target> = (
  target: Target,
  callNative: (...args: unknown[]) => unknown,
  args: unknown[],
) => unknown;

/**
 * Runs `around` in place of a method, getter or setter of one of the page's interfaces. Whatever the
 * browser's own member throws is for the page's caller; of what goes wrong in `around` it sees nothing.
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
      const call = { isMade: false, isOver: false, result: undefined as unknown };
      const callNative = (...nativeArgs: unknown[]): unknown => {
        call.isMade = true;
        call.result = native.apply(this, nativeArgs);
        call.isOver = true;
        return call.result;
      };
      try {
        return around(this, callNative, args);
      } catch (error) {
        if (call.isMade && !call.isOver) throw error;
        console.error('Noctilumen missed a change of the page', error);
        return call.isMade ? call.result : native.apply(this, args);
      }
    },
  });
}
