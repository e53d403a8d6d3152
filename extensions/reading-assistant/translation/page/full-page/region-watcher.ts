import { TranslationAttribute } from '../../../core/translation-marks.ts';
import { pageConfig } from '../../../localisation/page-config.ts';
import { findTargetRegions, setTargetRule } from '../target-rules.ts';

/** Finds the regions to translate, and tells when the reader comes near one that has no state. */
export class RegionWatcher {
  readonly #observer: IntersectionObserver;
  readonly #nearRegions = new Set<Element>();

  /** @param margin around the screen, as `IntersectionObserver` takes it: what counts as near */
  constructor(margin: string, onNear: (region: Element) => void) {
    this.#observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting } of entries) {
          if (!isIntersecting) {
            this.#nearRegions.delete(target);
            continue;
          }
          this.#nearRegions.add(target);
          if (!target.hasAttribute(TranslationAttribute.state)) onNear(target);
        }
      },
      { rootMargin: margin },
    );
  }

  scan(root: Document | Element): void {
    for (const { region, rule } of findTargetRegions(root, pageConfig.currentPageType ?? null)) {
      if (region.hasAttribute(TranslationAttribute.state)) continue;
      setTargetRule(region, rule);
      this.#observer.observe(region);
    }
  }

  isNear(region: Element): boolean {
    return this.#nearRegions.has(region);
  }

  stop(): void {
    this.#observer.disconnect();
  }
}
