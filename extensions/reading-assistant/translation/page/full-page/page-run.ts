/*
 * Drives one translation of the page, from construction until stop. The region watcher reports
 * regions; their language is detected, and then they are skipped, sent as tags, or handed as
 * titles or text units to one engine shared by the whole run. Progress is kept in state marks on
 * the elements, which also decide whether text added later belongs to a region already under way.
 * Work goes on across awaits, so the code asks after them whether the run has ended before it
 * touches the page.
 */
import { Logger } from '../../../core/logger.ts';
import {
  ORIGINALS,
  TranslationAttribute,
  TranslationState,
} from '../../../core/translation-marks.ts';
import { LanguageDetectionManager } from '../../language-detection.ts';
import { unwrapUnit } from '../clean-up.ts';
import { UniversalEngine } from '../engine.ts';
import type { UnitRenderer } from '../renderer.ts';
import { runTagsTranslationEngine } from '../tag-lists.ts';
import { getTargetRule } from '../target-rules.ts';
import { TitleTranslationManager } from '../titles.ts';
import { getState, removeState, setState } from '../translation-state.ts';
import { RegionWatcher } from './region-watcher.ts';
import type { TranslationTaskManager } from './task-arbiter.ts';

const TITLE_OWNER = 'full_page';
/** Units that reach the engine together, while the text is still being cut. */
const GROUP_SIZE = 50;

/** Regions, the units that an engine follows by itself, and originals, which have their translation. */
const TAKEN = `[${TranslationAttribute.state}], [${TranslationAttribute.domIndex}], ${ORIGINALS}`;

/** Translates the whole page while the reader goes through it, until it is stopped. */
export class FullPageRun {
  readonly #taskManager: TranslationTaskManager;
  readonly #end = new AbortController();
  /**
   * Starting and ending a task must use the same symbol, so the engine and its retries keep one
   * each for the whole run.
   */
  readonly #engineTask = Symbol('engine');
  readonly #retryTask = Symbol('retry');
  /**
   * The engine holds this same map, so a title's renderer has to be entered before its unit is
   * added.
   */
  readonly #customRenderers = new Map<Element, UnitRenderer>();
  readonly #engine: UniversalEngine;
  readonly #regionWatcher: RegionWatcher;

  constructor(taskManager: TranslationTaskManager) {
    this.#taskManager = taskManager;
    // Its start method is not called here: the engine does not cut the body itself and gets its
    // units through addUnits alone.
    this.#engine = new UniversalEngine({
      containerElement: document.body,
      isCancelled: this.#isStopped,
      customRenderers: this.#customRenderers,
      onActiveStateChange: (isBusy) => {
        if (this.#isStopped()) return;
        if (isBusy) {
          taskManager.startTask(this.#engineTask);
        } else {
          taskManager.endTask(this.#engineTask);
          taskManager.endRetry(this.#retryTask);
        }
      },
      onComplete: () => taskManager.endRetry(this.#retryTask),
      onError: () => taskManager.addError(this.#engineTask),
      onRetry: (unit) => {
        // Takes the unit's error state away, without which addUnits would pass over it. The unit
        // keeps its index and so its place in the page order.
        unwrapUnit(unit);
        this.#retry(unit);
      },
    });
    const margin = this.#engine._getRootMargin();
    this.#regionWatcher = new RegionWatcher(margin, (region) => void this.#takeRegion(region));
    this.#regionWatcher.scan(document);
  }

  stop(): void {
    // First, so that work which resumes after an await finds the run stopped and adds nothing
    // more.
    this.#end.abort();
    this.#engine.disconnect();
    this.#regionWatcher.stop();
  }

  /** Follows what the site adds: new regions, and more text in those that are known. */
  takeNewNodes(root: Element): void {
    this.#regionWatcher.scan(root);
    // Looks from the parent upwards, as root may carry marks of its own. The nearest marked
    // ancestor decides: inside a queued paragraph that is the unit itself, which isTextRegion
    // refuses, so its text is not cut out a second time.
    const region = root.parentElement?.closest(TAKEN);
    if (!region || root.matches(TAKEN) || !isTextRegion(region)) return;
    if (this.#engine.normalizer._isHidden(root)) return;
    // Added text takes over the region's language; it is not detected again.
    const language = region.getAttribute(TranslationAttribute.detectedLanguage) ?? 'auto';
    this.#takeUnits(root, language).catch((error: unknown) => {
      Logger.error('Translation', '动态追加翻译单元失败', error);
    });
  }

  readonly #isStopped = () => this.#end.signal.aborted;

  async #takeRegion(region: Element): Promise<void> {
    // Set before the first await. While detection runs, takeNewNodes leaves text added here alone,
    // and the cutting that follows reads the region as it is by then.
    setState(region, TranslationState.processing);
    const rule = getTargetRule(region);
    const { detectedLang, shouldSkip } = await this.#track(() =>
      LanguageDetectionManager.processContainer(region, rule, 'full_page'),
    );
    if (this.#isStopped()) return;
    region.setAttribute(TranslationAttribute.detectedLanguage, detectedLang);
    if (shouldSkip) {
      setState(region, TranslationState.skipped);
      Logger.info('Translation', `容器语言检测为 ${detectedLang}，跳过翻译。`);
    } else if (rule.isTags) {
      await this.#processTags(region, detectedLang);
    } else if (rule.isTitle) {
      this.#processTitle(region, detectedLang);
    } else {
      await this.#processContent(region, detectedLang);
    }
  }

  async #processTags(region: Element, knownFromLang: string): Promise<void> {
    // Else the tags of all works that the reader has passed in a list would go before those in view.
    const isCancelled = () => this.#isStopped() || !this.#regionWatcher.isNear(region);
    const options = { containerElement: region, isCancelled, knownFromLang };
    try {
      const isDone = await this.#track(() => runTagsTranslationEngine(options));
      if (this.#isStopped()) return;
      // A run that ends without being done leaves the region without a state, neither translated
      // nor failed.
      if (isDone) setState(region, TranslationState.translated);
      else removeState(region);
    } catch {
      // The request has been logged.
      if (this.#isStopped()) return;
      setState(region, TranslationState.error);
      // A new symbol for each failure keeps failed tag regions apart from each other and from the
      // engine's errors.
      this.#taskManager.addError(Symbol('tags'));
    }
  }

  #processTitle(region: Element, language: string): void {
    const title = TitleTranslationManager.getOrPrepareTitle(region, TITLE_OWNER);
    if (!title) {
      setState(region, TranslationState.skipped);
      return;
    }
    const { tempDiv } = title;
    // The engine puts only units of equal language into a batch, so the mark must be there before
    // the unit is queued.
    tempDiv.setAttribute(TranslationAttribute.detectedLanguage, language);
    const renderer = TitleTranslationManager.createRenderer(title, (unit) => this.#retry(unit));
    this.#customRenderers.set(tempDiv, renderer);
    setState(region, TranslationState.queued);
    this.#engine.addUnits([tempDiv]);
  }

  async #processContent(region: Element, language: string): Promise<void> {
    // Before its units: a region of plain text is one itself.
    setState(region, TranslationState.queued);
    try {
      await this.#takeUnits(region, language);
    } catch (error) {
      Logger.error('Translation', '提取翻译单元失败', error);
      setState(region, TranslationState.error);
    }
  }

  /**
   * Hands units over in groups while cutting goes on: 120 units arrive as 50, 50 and a last 20.
   * The language is set on each before it is handed over, because batches are divided by it.
   */
  async #takeUnits(root: Element, language: string): Promise<void> {
    let units: Element[] = [];
    for await (const unit of this.#engine.normalizer.generateUnits(root)) {
      if (this.#isStopped()) return;
      unit.setAttribute(TranslationAttribute.detectedLanguage, language);
      units.push(unit);
      if (units.length < GROUP_SIZE) continue;
      this.#engine.addUnits(units);
      units = [];
    }
    if (!this.#isStopped()) this.#engine.addUnits(units);
  }

  /**
   * The retry ends when the engine falls idle or reports completion, so several units retried
   * together share one task.
   */
  #retry(unit: Element): void {
    this.#taskManager.startRetry(this.#retryTask);
    this.#engine.addUnits([unit]);
  }

  /** Counts as a task of the page while it lasts. */
  async #track<Result>(work: () => Promise<Result>): Promise<Result> {
    // Regions may be detected at the same time, so each call gets its own symbol; the finally
    // block ends the task even when the work throws.
    const task = Symbol('region');
    this.#taskManager.startTask(task);
    try {
      return await work();
    } finally {
      this.#taskManager.endTask(task);
    }
  }
}

/**
 * Tells whether new text inside an element should be cut into further units. A queued region
 * without an index qualifies, while a queued one with an index is a unit and does not. Regions
 * still processing, skipped or failed are refused too.
 */
function isTextRegion(element: Element): boolean {
  const { selector, isTags, isTitle } = getTargetRule(element);
  const state = getState(element);
  // One without paragraphs is a unit itself, and is sent with all that it holds by then.
  const isUnit = element.hasAttribute(TranslationAttribute.domIndex);
  const isTaken =
    state === TranslationState.translated || (state === TranslationState.queued && !isUnit);
  return selector !== undefined && !isTags && !isTitle && isTaken;
}
