/**
 * How the content script gets at the page script, which the browser puts into the page's own world.
 * Either may come first; both come before any script of the site.
 */
import type { Handover } from './bridge-messages.ts';

export type StartPageScript = (handover: Handover) => void;

/** Its detail is what starts the page script. Whoever takes it cancels the event. */
export const OFFER_EVENT = 'yarrowen-page-script';
/** Asks for an offer, in case it came before anybody listened. */
const REQUEST_EVENT = 'yarrowen-page-script-request';

export function offerPageScript(start: StartPageScript): void {
  const offer = (): boolean =>
    document.dispatchEvent(new CustomEvent(OFFER_EVENT, { detail: start, cancelable: true }));
  const isTaken = !offer();
  if (!isTaken) document.addEventListener(REQUEST_EVENT, offer, { once: true });
}

export function waitForPageScript(): Promise<StartPageScript> {
  return new Promise((resolve) => {
    const take = (event: Event & CustomEventInit<StartPageScript>): void => {
      event.preventDefault();
      resolve(event.detail!);
    };
    document.addEventListener(OFFER_EVENT, take, { once: true });
    document.dispatchEvent(new Event(REQUEST_EVENT));
  });
}
