/** Presses an element that only plays a button when Enter or Space is pressed on it. */
export function pressByKey(event: KeyboardEvent): void {
  if (event.key !== 'Enter' && event.key !== ' ') return;
  event.preventDefault();
  (event.target as HTMLElement).click();
}

const steps: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };
const stepsFromRightToLeft: typeof steps = { ...steps, ArrowRight: -1, ArrowLeft: 1 };

/** Arrow keys choose the next or previous of a group's radios or tabs, round and round. */
export function chooseByArrows(event: KeyboardEvent & { currentTarget: Element }): void {
  const isFromRight = event.currentTarget.matches(':dir(rtl)');
  const step = (isFromRight ? stepsFromRightToLeft : steps)[event.key];
  const choices = [
    ...event.currentTarget.querySelectorAll<HTMLElement>('[role=radio], [role=tab]'),
  ];
  const current = choices.indexOf(event.target as HTMLElement);
  if (!step || current < 0) return;
  event.preventDefault();
  const next = choices.at((current + step) % choices.length)!;
  next.click();
  // What it shows may have taken the focus, and the next arrow is meant for the choices.
  next.focus();
}
