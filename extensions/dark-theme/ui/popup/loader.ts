/*
 * Draws the cover with its waiting message, which turns into an error if `complete` has not come
 * in time.
 */
import { getLocalMessage } from '../services/local-message.ts';
import { getComponentContext, m, useState, withState } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

/** Milliseconds without data after which something must be wrong. */
const PATIENCE = 3000;

interface LoaderProps {
  complete?: boolean;
  /** No data will come. */
  hasFailed?: boolean;
}

/** Covers the popup until there is something to show. */
export const Loader = withState(({ complete = false, hasFailed = false }: LoaderProps): Child => {
  // `hasFailed` only sets the state at the start. From then on the timer alone can switch to the
  // error.
  const { state, setState } = useState({ finished: false, errorOccured: hasFailed });
  const context = getComponentContext()!;
  const store = context.getStore<{ timer?: ReturnType<typeof setTimeout> }>();
  context.onRemove(() => clearTimeout(store.timer));
  // Completion stops the clock, so that no error comes up late. Until then `??=` keeps the first
  // timer through further renders, and the wait counts from the first one. After a known failure
  // none is started.
  if (complete) clearTimeout(store.timer);
  else if (!state.errorOccured) {
    store.timer ??= setTimeout(() => setState({ errorOccured: true }), PATIENCE);
  }

  // The cover goes in two steps: `complete` sets the first class, and the end of a transition
  // after that sets the second. Checking `finished` keeps further transitions from setting the
  // state again.
  return m(
    'div',
    {
      'class': [
        'loader',
        { 'loader--complete': complete, 'loader--transition-end': state.finished },
      ],
      'aria-hidden': complete && 'true',
      'ontransitionend': () => complete && !state.finished && setState({ finished: true }),
    },
    m(
      'label',
      {
        class: ['loader__message', { loader__error: state.errorOccured }],
        role: state.errorOccured && 'alert',
      },
      state.errorOccured
        ? "A unknown error has occured, the UI couldn't be loaded"
        : getLocalMessage('loading_please_wait'),
    ),
  );
});
