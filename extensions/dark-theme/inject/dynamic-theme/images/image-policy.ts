// What the page's own policy lets it show. Our style elements are not bound by it, so they would make
// the browser ask for images that the page may not load.
import { writeSVGDataURL } from '../resources/data-urls.ts';
import { loadImage } from '../resources/resource-loader.ts';

export async function mayPageShowImage(url: string): Promise<boolean> {
  try {
    await loadImage(url, { withPageRights: true });
    return true;
  } catch {
    return false;
  }
}

let generatedImagesAllowed: Promise<boolean> | null = null;

/** Whether data URLs show in the page. Some of our sheets are bound by its policy after all. */
export function mayPageShowGeneratedImages(): Promise<boolean> {
  generatedImagesAllowed ??= mayPageShowImage(
    writeSVGDataURL('<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>'),
  );
  return generatedImagesAllowed;
}
