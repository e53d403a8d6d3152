// Where our style elements go: beside what they belong to or, on sites that break when there are more
// styles among their own, into a hidden container that stays at the end of the body.
import { removeNode } from '../../dom/nodes.ts';
import { OWN_CLASS, STYLE_CONTAINER_CLASS } from '../marks.ts';
import { type PacedCalls, paceCalls } from '../timing/paced-calls.ts';

export type StyleInjectionMode = 'next' | 'away';
type OwnStyle = HTMLStyleElement | SVGStyleElement;

/** Sites that count on the places of their style elements. None is known at present. */
const hostsBreakingOnStylePosition: readonly string[] = [];

const MAX_MOVES = 10;

const mode = hostsBreakingOnStylePosition.includes(location.hostname) ? 'away' : 'next';

export function getStyleInjectionMode(): StyleInjectionMode {
  return mode;
}

const stylesWaitingForBody = new Set<OwnStyle>();
const bodyObserver = new MutationObserver(() => {
  if (!document.body) return;
  bodyObserver.disconnect();
  stylesWaitingForBody.forEach(injectStyleAway);
  stylesWaitingForBody.clear();
});

/** Puts a style into the container, once there is a body to hold it. */
export function injectStyleAway(style: OwnStyle): void {
  if (!document.body) {
    stylesWaitingForBody.add(style);
    bodyObserver.observe(document, { childList: true, subtree: true });
    return;
  }
  const container =
    document.body.querySelector(`.${STYLE_CONTAINER_CLASS}`) ?? createContainer(document.body);
  container.append(style);
}

export function removeStyleContainer(): void {
  bodyObserver.disconnect();
  stylesWaitingForBody.clear();
  endObserver.disconnect();
  moveToEnd?.stop();
  removeNode(document.querySelector(`.${STYLE_CONTAINER_CLASS}`));
}

let moveToEnd: PacedCalls | null = null;
const endObserver = new MutationObserver(() => moveToEnd?.());

function createContainer(body: HTMLElement): HTMLElement {
  const container = document.createElement('div');
  container.classList.add(OWN_CLASS, STYLE_CONTAINER_CLASS);
  container.style.display = 'none';
  body.append(container);
  moveToEnd?.stop();
  moveToEnd = paceCalls(() => {
    if (!container.nextElementSibling) return;
    container.querySelectorAll<OwnStyle>('style').forEach(keepRules);
    body.append(container);
  }, MAX_MOVES);
  endObserver.disconnect();
  endObserver.observe(body, { childList: true });
  return container;
}

/** A style element that is moved gets a new sheet, made from its text alone. */
function keepRules(style: OwnStyle): void {
  const rules = Array.from(style.sheet?.cssRules ?? []);
  if (rules.length > 0) style.textContent = rules.map(({ cssText }) => cssText).join('');
}
