import type { CancellationCheck } from '../types.ts';
import type { UnitRenderer } from './renderer.ts';

/** What a controller gives an engine. */
export interface EngineOptions {
  /** The region that `start` cuts into units. */
  containerElement: Element;
  /** True once the caller's run was paused, cleared or replaced. The engine keeps no state of it. */
  isCancelled: CancellationCheck;
  /** Everything given to the engine is done; comes again after more units were added. */
  onComplete?: (hasError: boolean) => void;
  /** The reader wants a failed unit translated again. */
  onRetry: (unit: Element) => void;
  onActiveStateChange?: (isBusy: boolean) => void;
  /** A whole batch failed for good. */
  onError?: (failure: unknown) => void;
  /** For a region that does not say its language itself; "auto" without it. */
  containerLang?: string;
  /** Translates units only as the reader comes near them, which is the default. */
  useObserver?: boolean;
  /** Renderers of particular units. The map may grow while the engine runs. */
  customRenderers?: Map<Element, UnitRenderer>;
  /** Translated ahead of the region's own units: the hidden span of its title. */
  prependNodes?: Element[];
}

/** What a controller keeps of a running engine. */
export interface EngineHandle {
  /** Takes units without a state, or "queued" ones. */
  addUnits(units: Element[]): void;
  scheduleProcessing(): void;
  /** Ends the engine and takes its marks from the units that it has not finished. */
  disconnect(): void;
}
