/**
 * Runs an action while nothing on the page starts to change its colours slowly. What moves already goes
 * on: pages wait for its end, to take away their loading screens for one.
 */
export function withoutTransitions<Result>(action: () => Result): Result {
  const stillness = new CSSStyleSheet();
  // In a layer it wins over what the page marks as important, too.
  stillness.replaceSync(`@layer { *, ::before, ::after {
    transition-duration: 0s !important;
    transition-delay: 0s !important;
  } }`);
  document.adoptedStyleSheets.push(stillness);
  try {
    return action();
  } finally {
    // Makes the browser take in all changes before colours can move again.
    getComputedStyle(document.documentElement).getPropertyValue('color');
    const sheets = document.adoptedStyleSheets;
    sheets.splice(sheets.indexOf(stillness), 1);
  }
}

/** Shows the colours at once to which elements are on their way. */
export function endTransitions(): void {
  withoutTransitions(() => {});
}

/**
 * The same where few elements are on their way: the rest of the page is not restyled. Says whether some
 * still are: an element that inherits its colour sets out only when the other has arrived.
 */
export function endColorTransitions(): boolean {
  for (const transition of getColorTransitions()) transition.cancel();
  return getColorTransitions().length > 0;
}

function getColorTransitions(): CSSTransition[] {
  return document
    .getAnimations()
    .filter((animation) => animation instanceof CSSTransition)
    .filter(({ transitionProperty }) => /color|fill|stroke|shadow|image/.test(transitionProperty));
}
