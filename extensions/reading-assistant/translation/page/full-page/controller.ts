import { generalSettings } from '../../../core/general-settings.ts';
import { Logger } from '../../../core/logger.ts';
import { recall, remember } from '../../../core/page-memory.ts';
import { clearPage } from '../clear-page.ts';
import { FullPageRun } from './page-run.ts';
import type { FabStatusLight } from './status-light.ts';
import { TranslationTaskManager } from './task-arbiter.ts';

const MEMORY = 'isTranslated';

export interface FullPageController {
  /** Starts the translation of the page, or ends and clears it. */
  handleFabClick(): void;
  /** Starts it if readers want that of every page, or had started it before the page was loaded again. */
  checkAutoTranslate(): void;
  clearAllTranslations(): void;
  /** Follows what the site adds or changes. */
  handleNewNodes(root?: Element): void;
  /** Readers have stopped the translation of this page. */
  isPseudoOff: boolean;
}

interface FullPageOptions {
  statusLightController?: FabStatusLight | undefined;
}

/** Translates whole pages as they are read, without buttons in them. */
export function createFullPageTranslationController({
  statusLightController,
}: FullPageOptions): FullPageController {
  const taskManager = new TranslationTaskManager((state) => statusLightController?.setState(state));
  let run: FullPageRun | undefined;
  let isPaused = false;

  function start(): void {
    if (run) return;
    isPaused = false;
    remember(MEMORY, true);
    taskManager.clearAll();
    run = new FullPageRun(taskManager);
  }

  return {
    handleFabClick() {
      if (!run) {
        start();
        return;
      }
      this.clearAllTranslations();
      isPaused = true;
      const consequence = isAutomatic() ? '，当前页面已暂停自动翻译。' : '。';
      Logger.info('Translation', `用户主动中断翻译或清除译文${consequence}`);
    },

    checkAutoTranslate() {
      if (!isPaused && (isAutomatic() || recall(MEMORY) === true)) start();
    },

    clearAllTranslations() {
      run?.stop();
      run = undefined;
      isPaused = false;
      remember(MEMORY, false);
      taskManager.clearAll();
      clearPage();
    },

    handleNewNodes(root = document.body) {
      run?.takeNewNodes(root);
    },

    get isPseudoOff() {
      return isPaused;
    },
    set isPseudoOff(value) {
      isPaused = value;
    },
  };
}

function isAutomatic(): boolean {
  return generalSettings.translatesAtOnce.read();
}
