import { generalSettings } from '../../../core/general-settings.ts';
import { Logger } from '../../../core/logger.ts';
import { recall, remember } from '../../../core/page-memory.ts';
import { clearPage } from '../clear-page.ts';
import { FullPageRun } from './page-run.ts';
import type { FabStatusLight } from './status-light.ts';
import { TranslationTaskManager } from './task-arbiter.ts';

/** What readers have chosen for this page, "started" or "stopped"; else their settings decide. */
const MEMORY = 'fullPageTranslation';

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

  function start(): void {
    if (run) return;
    taskManager.clearAll();
    run = new FullPageRun(taskManager);
  }

  return {
    handleFabClick() {
      if (!run) {
        remember(MEMORY, 'started');
        start();
        return;
      }
      this.clearAllTranslations();
      this.isPseudoOff = true;
      const consequence = isAutomatic() ? '，当前页面已暂停自动翻译。' : '。';
      Logger.info('Translation', `用户主动中断翻译或清除译文${consequence}`);
    },

    checkAutoTranslate() {
      const choice = recall(MEMORY);
      if (choice === 'started' || (choice === undefined && isAutomatic())) start();
    },

    clearAllTranslations() {
      run?.stop();
      run = undefined;
      remember(MEMORY, undefined);
      taskManager.clearAll();
      clearPage();
    },

    handleNewNodes(root = document.body) {
      run?.takeNewNodes(root);
    },

    get isPseudoOff() {
      return recall(MEMORY) === 'stopped';
    },
    set isPseudoOff(value) {
      if (value !== this.isPseudoOff) remember(MEMORY, value ? 'stopped' : undefined);
    },
  };
}

function isAutomatic(): boolean {
  return generalSettings.translatesAtOnce.read();
}
