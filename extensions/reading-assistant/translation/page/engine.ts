import { CUSTOM_EVENTS } from '../../core/custom-events.ts';
import { Logger } from '../../core/logger.ts';
import { keepReadingPlace } from '../../core/reading-place.ts';
import {
  TranslationAttribute,
  TranslationClass,
  TranslationState,
} from '../../core/translation-marks.ts';
import { giveNewChance } from '../failure-streak.ts';
import { MISSING_RESULT, translateParagraphs } from '../paragraph-pipeline.ts';
import { BASE_AI_PARAMS, ProfileManager } from '../parameter-profiles.ts';
import { isWordless } from '../separators.ts';
import { getValidEngineName } from '../services.ts';
import { ResourceManager } from '../token-bucket.ts';
import { mayOneTextBeToBlame, TranslationError } from '../translation-error.ts';
import type { UnitResult } from '../types.ts';
import { BatchStrategy } from './batch-builder.ts';
import type { EngineHandle, EngineOptions } from './engine-options.ts';
import { findKnownTranslations } from './known-translations.ts';
import { PASS_DELAY_MS, PassTimer } from './pass-timer.ts';
import { RenderDelegate } from './renderer.ts';
import { getState, isFree, removeState, setState } from './translation-state.ts';
import { DWELL_MS } from './unit-dwell.ts';
import { DomOrderedQueueManager, type Priority, type QueueNode } from './unit-queue.ts';
import { UnitWatcher } from './unit-watcher.ts';
import { DOMNormalizer } from './units.ts';

/** While too few tokens are left for what is not in view. */
const BACKGROUND_DELAY_MS = 1000;
/** Share of the tokens that is kept for what is in view. */
const RESERVED_TOKENS = 0.3;
/** Units whose cached translations are looked up and shown in one go: each lays the page out anew. */
const LOOK_UP_LIMIT = 50;

/** Makes an engine for a region and starts it. */
export function runUniversalTranslationEngine(options: EngineOptions): EngineHandle {
  const engine = new UniversalEngine(options);
  void engine.start();
  return engine;
}

/**
 * Translates units in the page:
 *
 *   given ─→ watched ── near for a while ──→ queue ── cached ───────────────→ shown
 *               └──────── left again ──────────┤                                ↑
 *                                              └─ token ─→ batch ─→ service ────┤
 *                                                   ↑                           │
 *                                                   └── halves of a failed batch┘
 *
 * The loop never waits for the service, so several batches may be under way.
 */
export class UniversalEngine implements EngineHandle {
  readonly normalizer = new DOMNormalizer();
  readonly #options: EngineOptions;
  /** Keeps its limits and tokens, even when the reader chooses another service meanwhile. */
  readonly #service = getValidEngineName();
  readonly #resourceManager = new ResourceManager(this.#service);
  readonly #queueManager = new DomOrderedQueueManager();
  readonly #batchStrategy = new BatchStrategy({ getLimits: () => this.#getLimits() });
  readonly #renderer: RenderDelegate;
  readonly #watcher: UnitWatcher | undefined;
  /** Given to the engine and not yet finished. */
  readonly #pendingNodes = new Set<Element>();
  readonly #passes = new PassTimer(() => this.#runPass());
  readonly #end = new AbortController();
  #currentRootMargin = this._getRootMargin();
  #currentDomIndex = 0;
  #inFlightBatches = 0;
  #isEngineActive = false;
  #hasError = false;
  #hasToken = false;
  #isCutting = false;

  constructor(options: EngineOptions) {
    this.#options = options;
    giveNewChance();
    this.#renderer = new RenderDelegate(options.customRenderers);
    if (options.useObserver !== false) {
      this.#watcher = new UnitWatcher(this.#currentRootMargin, {
        onNear: (unit) => this.#enqueue(unit),
        onLeft: (unit) => this.#drop(unit),
        onViewChange: (unit) => this.#updatePriority(unit),
      });
    }
    const titles = options.prependNodes ?? [];
    for (const [index, title] of titles.entries()) {
      if (isFree(title)) this.#take(title, index - titles.length);
    }
    document.addEventListener(
      CUSTOM_EVENTS.LAZY_LOAD_MARGIN_CHANGED,
      () => this.#handleMarginChange(),
      { signal: this.#end.signal },
    );
  }

  /** Cuts the region into units, which are translated while it still goes on. */
  async start(): Promise<void> {
    const { containerElement, containerLang } = this.#options;
    const regionLanguage = containerElement.getAttribute(TranslationAttribute.detectedLanguage);
    const language = regionLanguage || containerLang || 'auto';
    this.#isCutting = true;
    try {
      for await (const unit of this.normalizer.generateUnits(containerElement)) {
        if (this.#isStopped()) return;
        if (!isFree(unit)) continue;
        unit.setAttribute(TranslationAttribute.detectedLanguage, language);
        this.#take(unit, this.#currentDomIndex++);
        this.#scheduleFirstPass();
      }
    } catch (error) {
      Logger.error('Translation', '通用引擎启动失败', error);
      this.#finish();
      return;
    } finally {
      this.#isCutting = false;
    }
    this.#scheduleFirstPass();
    void this.#showKnownAbove([...this.#pendingNodes]);
    if (this.#pendingNodes.size === 0) this.#finish();
  }

  addUnits(units: Element[]): void {
    for (const unit of units) {
      if (!isFree(unit)) continue;
      const isNumbered = unit.hasAttribute(TranslationAttribute.domIndex);
      this.#take(unit, isNumbered ? undefined : this.#currentDomIndex++);
    }
    this.#scheduleFirstPass();
    void this.#showKnownAbove(units);
  }

  scheduleProcessing(): void {
    this.#schedule();
  }

  disconnect(): void {
    this.#end.abort();
    this.#passes.stop();
    this.#watcher?.stop();
    for (const unit of this.#pendingNodes) {
      if (isFree(unit) || isTranslating(unit)) removeState(unit);
    }
    this.#pendingNodes.clear();
  }

  /** The chosen service's margin for lazy loading; without a valid one, the given one. */
  _getRootMargin(fallback = BASE_AI_PARAMS.lazy_load_margin): string {
    const margin = ProfileManager.getParamsByEngine(getValidEngineName()).lazy_load_margin;
    try {
      new IntersectionObserver(() => {}, { rootMargin: margin });
      return margin;
    } catch {
      return fallback;
    }
  }

  #getLimits() {
    const { chunk_size, para_limit } = ProfileManager.getParamsByEngine(this.#service);
    return { chunkSize: chunk_size, paragraphLimit: para_limit };
  }

  #isStopped(): boolean {
    return this.#end.signal.aborted || this.#options.isCancelled();
  }

  #take(unit: Element, domIndex?: number): void {
    if (domIndex !== undefined) unit.setAttribute(TranslationAttribute.domIndex, `${domIndex}`);
    this.#pendingNodes.add(unit);
    if (this.#watcher && !isTitle(unit)) this.#watcher.watch(unit);
    else this.#queueManager.add(unit, 0, false, 0);
  }

  #enqueue(unit: Element): void {
    if (this.#isStopped()) return;
    this.#queueManager.add(unit, 0, false, this.#getPriority(unit));
    this.#schedule();
  }

  #drop(unit: Element): void {
    if (this.#isStopped() || !this.#queueManager.unitMap.has(unit)) return;
    this.#queueManager.remove(unit);
    removeState(unit);
    this.#schedule();
  }

  #updatePriority(unit: Element): void {
    if (this.#isStopped() || !this.#queueManager.unitMap.has(unit)) return;
    this.#queueManager.updatePriority(unit, this.#getPriority(unit));
    this.#schedule();
  }

  #getPriority(unit: Element): Priority {
    return this.#watcher?.isInView(unit) ? 0 : 1;
  }

  #handleMarginChange(): void {
    if (!this.#watcher || this.#isStopped()) return;
    const margin = this._getRootMargin(this.#currentRootMargin);
    if (margin === this.#currentRootMargin) return;
    Logger.info('Translation', `懒加载范围已动态更新: ${this.#currentRootMargin} -> ${margin}`);
    this.#currentRootMargin = margin;
    this.#watcher.setMargin(margin);
    this.#schedule();
  }

  /** A title is queued at once; it waits for the first paragraphs to share their request. */
  #scheduleFirstPass(): void {
    this.#schedule(this.#watcher ? DWELL_MS + PASS_DELAY_MS : PASS_DELAY_MS);
  }

  #schedule(delay = PASS_DELAY_MS): void {
    if (!this.#isStopped()) this.#passes.schedule(delay);
  }

  async #runPass(): Promise<void> {
    if (this.#isStopped()) return;
    this.#updateActiveState();
    while (await this.#showKnown());
    if (this.#isStopped()) return;
    const head = this.#queueManager.peek();
    if (!head) {
      this.#updateActiveState();
      if (this.#isDone()) this.#finish();
      return;
    }
    const delay = this.#getDelay(head) || (await this.#takeToken());
    if (delay > 0) {
      this.#schedule(delay);
      return;
    }
    if (this.#isStopped()) return;
    const { batchNodes, batchLang } = this.#batchStrategy.createBatch(this.#queueManager);
    if (batchNodes.length > 0) void this.#executeBatch(batchNodes, batchLang);
    if (this.#queueManager.size > 0) this.#schedule();
  }

  /**
   * Shows units that have no words or a cached translation, which need no token. False when there
   * are none among the next in the queue.
   */
  async #showKnown(): Promise<boolean> {
    const nodes = this.#queueManager.nodes
      .filter(({ needsService }) => !needsService)
      .slice(0, LOOK_UP_LIMIT);
    for (const node of nodes) node.needsService = true;
    return this.#showKnownOf(nodes.map(({ unit }) => unit));
  }

  /**
   * Readers who come back into the middle of a text find what they have read before it as they
   * left it.
   */
  async #showKnownAbove(units: Element[]): Promise<void> {
    if (!this.#watcher) return;
    const above = units.filter((unit) => unit.getBoundingClientRect().bottom < 0).toReversed();
    for (let start = 0; start < above.length; start += LOOK_UP_LIMIT) {
      if (this.#isStopped()) return;
      await this.#showKnownOf(above.slice(start, start + LOOK_UP_LIMIT));
    }
    // They may have been all there was to do.
    if (above.length > 0) this.#schedule();
  }

  async #showKnownOf(units: Element[]): Promise<boolean> {
    const contents = await findKnownTranslations(units);
    // Some may be under way meanwhile.
    const known = [...contents.keys()].filter(
      (unit) => this.#pendingNodes.has(unit) && isFree(unit),
    );
    if (this.#isStopped() || known.length === 0) return false;
    for (const unit of known) {
      this.#queueManager.remove(unit);
      setState(unit, TranslationState.translating);
    }
    this.#showResults(known, (unit) => ({
      status: 'success',
      content: contents.get(unit) ?? '',
    }));
    return true;
  }

  /** Milliseconds until the next unit's turn. */
  #getDelay({ priority }: QueueNode): number {
    const isOnlyTitle =
      this.#watcher?.isDwelling && this.#queueManager.nodes.every(({ unit }) => isTitle(unit));
    if (isOnlyTitle) return PASS_DELAY_MS;
    if (priority === 0 || this.#hasToken) return 0;
    const reserved = Math.max(1, RESERVED_TOKENS * this.#resourceManager.getCapacity());
    return this.#resourceManager.getAvailableTokens() < reserved ? BACKGROUND_DELAY_MS : 0;
  }

  /** Milliseconds until asking again makes sense, or 0. A token is kept until a request uses it. */
  async #takeToken(): Promise<number> {
    if (this.#hasToken) return 0;
    const { success, waitTime } = await this.#resourceManager.acquireToken();
    this.#hasToken = success;
    return success ? 0 : waitTime + PASS_DELAY_MS;
  }

  async #executeBatch(nodes: QueueNode[], language: string): Promise<void> {
    this.#inFlightBatches++;
    this.#updateActiveState();
    const units = nodes.map(({ unit }) => unit);
    for (const unit of units) setState(unit, TranslationState.translating);
    const results = await this.#request(units, language).catch((error: unknown) => {
      this.#handleFailure(nodes, error);
    });
    if (results) this.#showResults(units, (unit) => results.get(unit) ?? MISSING_RESULT);
    this.#inFlightBatches--;
    this.#updateActiveState();
    this.#schedule();
  }

  async #request(units: Element[], knownFromLang: string): Promise<Map<Element, UnitResult>> {
    const texts = units.filter((unit) => !isWordless(unit));
    if (texts.length === 0) return new Map();
    this.#hasToken = false;
    return translateParagraphs(texts, {
      isCancelled: () => this.#isStopped(),
      knownFromLang,
      reqId: `Batch-${Logger.generateTraceId().slice(0, 4)}`,
      skipRateLimit: true,
    });
  }

  #showResults(units: Element[], getResult: (unit: Element) => UnitResult): void {
    keepReadingPlace(() => {
      for (const unit of units) this.#showResult(unit, getResult(unit));
    });
  }

  /** The unit's run may have been paused or cleared meanwhile. */
  #showResult(unit: Element, result: UnitResult): void {
    if (this.#isStopped() || !isTranslating(unit)) return;
    this.#watcher?.unwatch(unit);
    this.#pendingNodes.delete(unit);
    if (isWordless(unit)) {
      setState(unit, TranslationState.translated);
      return;
    }
    if (result.status !== 'success') this.#hasError = true;
    this.#renderer.applyResult(unit, result, this.#options.onRetry);
  }

  #handleFailure(nodes: QueueNode[], error: unknown): void {
    const type = error instanceof TranslationError ? error.type : undefined;
    if (this.#isStopped() || type === 'user_cancelled') return;
    if (nodes.length > 1 && mayOneTextBeToBlame(error)) {
      this.#split(nodes);
      return;
    }
    const message = error instanceof Error ? error.message : String(error);
    Logger.error('Translation', `重试与降级耗尽，任务彻底失败: ${message}`);
    this.#hasError = true;
    this.#options.onError?.(error);
    for (const { unit } of nodes) this.#showResult(unit, { status: 'error', content: message });
  }

  /** A single unit may have spoilt the batch: each half gets a request of its own. */
  #split(nodes: QueueNode[]): void {
    const data = { batchSize: nodes.length };
    Logger.warn('Translation', '批次重试耗尽或校验失败，触发二分降级策略', data);
    const middle = Math.ceil(nodes.length / 2);
    // What comes last to the front of the queue is sent first.
    for (const half of [nodes.slice(middle), nodes.slice(0, middle)]) {
      const group = Logger.generateTraceId();
      for (const { unit, retryCount, priority } of half.toReversed()) {
        if (!isTranslating(unit)) continue;
        setState(unit, TranslationState.queued);
        this.#queueManager.add(unit, retryCount + 1, true, priority, group);
      }
    }
  }

  /** Text in a closed `details` does not count: the reader may never open it. */
  #isDone(): boolean {
    if (this.#isCutting || this.#inFlightBatches > 0) return false;
    return [...this.#pendingNodes].every((unit) => !unit.checkVisibility());
  }

  #finish(): void {
    if (this.#pendingNodes.size === 0) this.#watcher?.stop();
    this.#options.onComplete?.(this.#hasError);
  }

  #updateActiveState(): void {
    const isActive = this.#queueManager.size > 0 || this.#inFlightBatches > 0;
    if (isActive === this.#isEngineActive) return;
    this.#isEngineActive = isActive;
    this.#options.onActiveStateChange?.(isActive);
  }
}

function isTranslating(unit: Element): boolean {
  return getState(unit) === TranslationState.translating;
}

function isTitle(unit: Element): boolean {
  return unit.classList.contains(TranslationClass.titleUnit);
}
