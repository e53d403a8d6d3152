import { findNamedFrame } from '../../../core/named-frame.ts';
import { recall, remember } from '../../../core/page-memory.ts';
import { toSelector, TranslationClass } from '../../../core/translation-marks.ts';

const MEMORY = 'translatedRegions';
const BUTTONS = toSelector(TranslationClass.translateButton);
const STARTED = `${BUTTONS}:is(.state-running, .state-complete)`;

/** Of a button: the id of an element around it, and its number in there. */
type ButtonPlace = [id: string, index: number];

/** From before the page was loaded again: a press on a button while it arrives notes others. */
const places = recall(MEMORY);

/** Notes which regions the reader has had translated. */
export function rememberRuns(): void {
  remember(MEMORY, [...document.querySelectorAll(STARTED)].flatMap(getPlace));
}

/** Starts them again in a page that is loaded again. */
export function resumeRuns(): void {
  if (!Array.isArray(places)) return;
  for (const [id, index] of places as ButtonPlace[]) {
    const button = document.getElementById(id)?.querySelectorAll(BUTTONS)[index];
    if (button?.matches('.state-idle')) button.querySelector('div')?.click();
  }
}

function getPlace(button: Element): ButtonPlace[] {
  const frame = findNamedFrame(button);
  return frame ? [[frame.id, [...frame.querySelectorAll(BUTTONS)].indexOf(button)]] : [];
}
