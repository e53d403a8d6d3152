import { getComponentContext } from './component-context.ts';
import type { Component, ComponentContext } from './types.ts';

interface StateHandle<State> {
  state: State;
  /** Changes the given fields and draws the component again at once. */
  setState: (changes: Partial<State>) => void;
}

type UseState = (initialState: object) => StateHandle<object>;

/** Of the component with state whose function is running. */
let currentUseStateFn: UseState | null = null;

/** Lets a component keep a state of its own, which it reads with `useState`. */
export function withState<Props>(type: Component<Props>): Component<Props> {
  return function Stateful(props, ...children) {
    const outer = currentUseStateFn;
    const drawing = { isRunning: true };
    currentUseStateFn = createUseState(getComponentContext(), drawing);
    try {
      return type(props, ...children);
    } finally {
      currentUseStateFn = outer;
      drawing.isRunning = false;
    }
  };
}

/** Every call in a component gives the same state; the first one's initial state counts. */
export function useState<State extends object>(initialState: State): StateHandle<State> {
  if (!currentUseStateFn) throw new Error('`useState()` should be called inside a component');
  return currentUseStateFn(initialState) as StateHandle<State>;
}

function createUseState(
  context: ComponentContext | null,
  drawing: { isRunning: boolean },
): UseState {
  return (initialState) => {
    // Called as a plain function outside of any drawing: nothing could be drawn again.
    if (!context) return { state: initialState, setState: undefined as never };
    const { store, refresh } = context;
    store.state ||= initialState;
    const setState = (changes: object) => {
      if (drawing.isRunning) throw new Error('Setting state during unboxing causes infinite loop');
      store.state = { ...(store.state as object), ...changes };
      refresh();
    };
    return { state: store.state as object, setState };
  };
}
