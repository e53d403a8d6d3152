// Gives grounds their colour in what a user edits. A mark would be saved there, but an animation leaves
// nothing in the markup. It ends at once, and its end stays, but not on paper.
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import { GROUND_ATTRIBUTE, PROPERTY_PREFIX } from '../marks.ts';
import { getGroundName, isPaint, type Paint } from './paints.ts';

/** Important rules win over animations, so ours refer to this property. */
export function getShownName(paint: Paint): string {
  return `${PROPERTY_PREFIX}shown-${paint}`;
}

const animations = new WeakMap<Element, Animation>();
let hasAnimations = false;

/** Takes the paints that turn dark, such as "fill stroke". */
export function showEditorGround(element: Element, mark: string): void {
  const id = `${GROUND_ATTRIBUTE} ${mark}`;
  const shown = animations.get(element);
  if (shown?.id === id && shown.playState !== 'idle') return;
  shown?.cancel();
  if (!mark) return;
  const keyframe: PropertyIndexedKeyframes = {};
  for (const paint of mark.split(' ').filter(isPaint)) {
    keyframe[paint] = keyframe[getShownName(paint)] = `var(${getGroundName(paint)})`;
  }
  hasAnimations = true;
  addEventListener('beforeprint', delayEditorGrounds);
  animations.set(element, element.animate(keyframe, { id, fill: 'forwards' }));
}

/** To ask for animations has the browser work out all styles, so most pages are spared it. */
export function clearEditorGrounds(): void {
  if (hasAnimations) removeEditorGrounds();
  hasAnimations = false;
  removeEventListener('beforeprint', delayEditorGrounds);
}

/** Also those of an earlier copy of this script. */
export function removeEditorGrounds(): void {
  getGroundAnimations().forEach((animation) => animation.cancel());
}

/** What is printed is a copy of the page as it is right after the event. */
const PRINT_MS = 500;

function delayEditorGrounds(): void {
  for (const animation of getGroundAnimations()) animation.currentTime = -PRINT_MS;
}

function getGroundAnimations(): Animation[] {
  const roots: DocumentOrShadowRoot[] = [document];
  iterateShadowHosts(document, ({ shadowRoot }) => roots.push(shadowRoot));
  return roots
    .flatMap((root) => root.getAnimations())
    .filter(({ id }) => id.startsWith(GROUND_ATTRIBUTE));
}
