// What the page's own policy lets it show. It holds for what our styles load (see `sheets/style-text.ts`),
// but not for what we load ourselves, to look at it.
import { loadImage } from '../resources/resource-loader.ts';
import { preloadImage } from './painting-gallery.ts';

export async function mayPageShowImage(url: string): Promise<boolean> {
  await preloadImage(url);
  return canPageLoad(url);
}

async function canPageLoad(url: string): Promise<boolean> {
  try {
    await loadImage(url, { withPageRights: true });
    return true;
  } catch {
    return false;
  }
}

let generatedImagesAllowed: Promise<boolean> | null = null;

/** Takes the browser a few milliseconds, where the first SVG takes it fifty. */
const SMALLEST_IMAGE =
  'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** Whether data URLs show in the page. */
export function mayPageShowGeneratedImages(): Promise<boolean> {
  generatedImagesAllowed ??= canPageLoad(SMALLEST_IMAGE);
  return generatedImagesAllowed;
}
