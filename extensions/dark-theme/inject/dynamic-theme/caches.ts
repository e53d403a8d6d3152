import { clearColorModificationCache } from '../../shared/colors/modify.ts';
import { clearColorCache } from '../../shared/colors/parse.ts';
import { cleanBackgroundImages } from './images/background-images.ts';
import { forgetPaintings } from './images/painting-gallery.ts';
import { clearPalette } from './values/color-palette.ts';
import { variablesStore } from './variables/custom-properties.ts';
import { cleanImageProcessingCache } from './images/image-analysis.ts';
import { clearInlineStyleCaches } from './page/inline-styles.ts';
import { forgetWrittenSheets } from './sheets/sheet-modifier.ts';

/**
 * - recolor: the theme's colours changed; written rules stay and take them from the palette
 * - apply: a theme is about to be written in full
 * - mode: that theme is dark after a light one, or light after a dark one
 * - remove: the theme leaves the page
 */
export type CacheEvent = 'recolor' | 'apply' | 'mode' | 'remove';

interface Cache {
  empty: () => void;
  /** All events after which something in the cache would be wrong, or of no use. */
  events: readonly CacheEvent[];
}

const caches: readonly Cache[] = [
  { empty: clearPalette, events: ['apply', 'remove'] },
  { empty: clearInlineStyleCaches, events: ['apply', 'remove'] },
  { empty: forgetWrittenSheets, events: ['apply', 'remove'] },
  { empty: () => variablesStore.clearFilterTypes(), events: ['mode'] },
  { empty: () => variablesStore.clear(), events: ['remove'] },
  { empty: clearColorModificationCache, events: ['recolor', 'apply', 'remove'] },
  { empty: clearColorCache, events: ['remove'] },
  { empty: cleanBackgroundImages, events: ['remove'] },
  { empty: forgetPaintings, events: ['remove'] },
  { empty: cleanImageProcessingCache, events: ['remove'] },
];

export function emptyCaches(event: CacheEvent): void {
  for (const { empty, events } of caches) {
    if (events.includes(event)) empty();
  }
}
