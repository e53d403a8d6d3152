// A logo is known by its colours, so it is judged like an image: shown as it is, or inverted as a
// whole where it would vanish in the dark.
import type { ThemeRecord } from '../../../shared/settings.ts';
import { addDOMReadyListener, isDOMReady } from '../../dom/document-readiness.ts';
import { isInEditor } from '../../dom/editors.ts';
import { writeSVGDataURL } from '../resources/data-urls.ts';
import { getImageDetails } from '../images/image-analysis.ts';
import { INLINE_INVERT_ATTRIBUTE, OWN_CLASS } from '../marks.ts';
import type { ImageDetails } from '../types.ts';

/** Says of each root whether it is one. */
let logos = new WeakMap<SVGElement, boolean>();

/** Logos are judged again in the next pass. */
export function clearSVGCaches(): void {
  logos = new WeakMap();
}

/** Whether an element keeps its colours as part of a logo, which is then judged. */
export function isPartOfLogo(element: SVGElement, theme: ThemeRecord): boolean {
  const root = getSVGRoot(element);
  if (!root) return false;
  if (theme.mode !== 1) {
    root.removeAttribute(INLINE_INVERT_ATTRIBUTE);
    return false;
  }
  const isKnownLogo = logos.get(root);
  if (isKnownLogo !== undefined) return isKnownLogo;
  const isJudged = isLogo(root) && !isInEditor(element);
  logos.set(root, isJudged);
  if (!isJudged) return false;
  void judgeLogo(root);
  // Shapes can be missing while the page still loads.
  if (!isDOMReady()) addDOMReadyListener(() => void judgeLogo(root));
  return true;
}

function getSVGRoot(element: SVGElement): SVGElement | null {
  return element.ownerSVGElement ?? (element.localName === 'svg' ? element : null);
}

function isLogo(root: SVGElement): boolean {
  return [root, root.parentElement].some((element) =>
    element?.getAttribute('class')?.includes('logo'),
  );
}

async function judgeLogo(root: SVGElement): Promise<void> {
  const currentLogos = logos;
  try {
    const details = await getImageDetails(getDataURL(root));
    if (currentLogos === logos)
      root.toggleAttribute(INLINE_INVERT_ATTRIBUTE, needsInversion(details));
  } catch {
    // What can't be drawn can't be judged; it stays as it is.
  }
}

function needsInversion({ isDark, isLight, isLarge, isTransparent }: ImageDetails): boolean {
  return (isDark && isTransparent) || (isLarge && isLight && !isTransparent);
}

function getDataURL(root: SVGElement): string {
  const copy = root.cloneNode(true) as SVGElement;
  copy.querySelectorAll(`.${OWN_CLASS}`).forEach((element) => element.remove());
  // Parts in the colour of the text around it are themed already.
  copy.style.color = getComputedStyle(root).color;
  // Unlike `outerHTML` it names the name space, without which this is no image.
  return writeSVGDataURL(new XMLSerializer().serializeToString(copy));
}
