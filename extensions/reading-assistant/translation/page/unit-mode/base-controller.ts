import { waitForPage } from '../../../core/arriving-page.ts';
import { keepInPlace, keepReadingPlace } from '../../../core/reading-place.ts';
import { sleep } from '../../../core/timing.ts';
import { TranslationClass } from '../../../core/translation-marks.ts';
import type { CancellationCheck } from '../../types.ts';
import { createErrorDisplay } from '../error-display.ts';
import { rememberRuns } from './kept-runs.ts';

/** Lets the button say that work begins before it does. */
const START_DELAY_MS = 10;

const CLEAR_LABEL = '清除译文';

/** What a translate button does; each press leads to the next state. */
export interface UnitTranslationController {
  readonly state: 'idle' | 'running' | 'paused' | 'complete';
  /** Changes with every start, pause and clearing, which ends the run before it. */
  readonly currentRunId: number;
  handleClick(): void;
  start(): Promise<void>;
  pause(): void;
  resume(): Promise<void>;
  clear(): void;
  /** Lets a finished run go on, for a text that is tried again. */
  revive(): void;
  updateButtonState(text: string, stateClass?: string): void;
  getCancelChecker(runId: number): CancellationCheck;
}

export interface TranslateButton {
  buttonWrapper: Element;
  originalButtonText: string;
}

interface ControllerConfig extends TranslateButton {
  /** The reader is told of a failure, and can try again. */
  onStart(isCancelled: CancellationCheck, onDone: () => void): Promise<void>;
  onPause?(): void;
  onClear(): void;
}

/** Those that may have left something in the page. */
const started = new Set<UnitTranslationController>();

/** Ends every run, and takes from the page what all of them have brought. */
export function clearAllUnits(): void {
  for (const controller of started) controller.clear();
}

export function createBaseController(config: ControllerConfig): UnitTranslationController {
  const { buttonWrapper, originalButtonText } = config;
  let state: UnitTranslationController['state'] = 'idle';
  let currentRunId = 0;
  let errorDisplay: Element | undefined;

  const controller: UnitTranslationController = {
    get state() {
      return state;
    },
    get currentRunId() {
      return currentRunId;
    },

    handleClick() {
      if (state === 'idle') void this.start();
      else if (state === 'running') this.pause();
      else if (state === 'paused') void this.resume();
      else keepInPlace(buttonWrapper, () => this.clear());
    },

    async start() {
      errorDisplay?.remove();
      if (state === 'running') return;
      const isCancelled = this.getCancelChecker(++currentRunId);
      started.add(this);
      showRunning();
      await sleep(START_DELAY_MS);
      // The button may have come before the end of its text.
      await waitForPage();
      if (isCancelled()) return;
      const onDone = () => {
        if (isCancelled()) return;
        state = 'complete';
        this.updateButtonState(CLEAR_LABEL, 'state-complete');
      };
      try {
        await config.onStart(isCancelled, onDone);
      } catch (error) {
        if (isCancelled()) return;
        onDone();
        showError(error);
      }
    },

    pause() {
      if (state !== 'running') return;
      state = 'paused';
      currentRunId++;
      config.onPause?.();
      this.updateButtonState('暂停中…', 'state-paused');
    },

    async resume() {
      if (state === 'paused') await this.start();
    },

    clear() {
      state = 'idle';
      currentRunId++;
      started.delete(this);
      config.onPause?.();
      config.onClear();
      errorDisplay?.remove();
      this.updateButtonState(originalButtonText, 'state-idle');
    },

    revive() {
      if (state === 'complete') showRunning();
    },

    updateButtonState(text, stateClass = '') {
      const button = buttonWrapper.querySelector('div');
      if (button) button.textContent = text;
      buttonWrapper.className = `${TranslationClass.translateButton} ${stateClass}`;
      rememberRuns();
    },

    /** The site may also take the button away with its region. */
    getCancelChecker(runId) {
      return () => state !== 'running' || runId !== currentRunId || !buttonWrapper.isConnected;
    },
  };

  function showRunning(): void {
    state = 'running';
    controller.updateButtonState('翻译中…', 'state-running');
  }

  function showError(error: unknown): void {
    const message = error instanceof Error ? error.message : String(error);
    const display = createErrorDisplay(message, () => void controller.start());
    errorDisplay = display;
    keepReadingPlace(() => buttonWrapper.before(display));
  }

  return controller;
}
