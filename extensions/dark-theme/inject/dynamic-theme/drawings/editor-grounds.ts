// Gives grounds their colour in what a user edits. A mark would be saved there, but an animation leaves
// nothing in the markup. It ends at once, and its end stays.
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
  animations.set(element, element.animate(keyframe, { id, fill: 'forwards' }));
}

/** To ask for animations has the browser work out all styles, so most pages are spared it. */
export function clearEditorGrounds(): void {
  if (hasAnimations) removeEditorGrounds();
  hasAnimations = false;
}

/** Also those of an earlier copy of this script. */
export function removeEditorGrounds(): void {
  cancelWithin(document);
  iterateShadowHosts(document, ({ shadowRoot }) => cancelWithin(shadowRoot));
}

function cancelWithin(root: DocumentOrShadowRoot): void {
  for (const animation of root.getAnimations()) {
    if (animation.id.startsWith(GROUND_ATTRIBUTE)) animation.cancel();
  }
}
