/** The page script: runs in the page's own world and holds nearly all of the assistant. */
import { allSettings } from './all-settings.ts';
import { waitForPage } from './core/arriving-page.ts';
import { removeCopiedMarks } from './core/copied-marks.ts';
import { CrossTabSyncManager } from './core/cross-tab-sync.ts';
import { readFeatureSwitches } from './core/feature-switches.ts';
import { generalSettings } from './core/general-settings.ts';
import { initImageProxy } from './core/image-proxy.ts';
import { Logger } from './core/logger.ts';
import { main } from './core/main.ts';
import { publishMonthMap } from './core/month-map.ts';
import { initGlobalStyles } from './core/page-styles.ts';
import { followScrolling } from './core/reading-place.ts';
import { returnToReadingPlace } from './core/return-to-place.ts';
import { runEach } from './core/run-each.ts';
import { rescueGoogleKeys, runDataMigration } from './core/storage-migrations.ts';
import { TranslationCacheDB } from './core/translation-cache.ts';
import { watchUpdate } from './localisation/document-watcher.ts';
import { startEarlyPass } from './localisation/early-pass.ts';
import { localisation, localisePage } from './localisation/localise.ts';
import { showPage } from './page-curtain.ts';
import { createFabUI } from './panel/floating-button/elements.ts';
import { initializeFabInteraction, type FabLogic } from './panel/floating-button/interaction.ts';
import { createSettingsPanelUI } from './panel/frame.ts';
import { setupMenuCommands } from './panel/menu-commands.ts';
import { initializeSettingsPanelLogic } from './panel/panel-logic.ts';
import { initShadowDOM } from './panel/shadow-layer.ts';
import { updateBlockerCache } from './tools/blocker/compiled-rules.ts';
import { blocker, scanAllWorks, startEarlyBlocking } from './tools/blocker/page-blocking.ts';
import { initQuickBlockFeature } from './tools/blocker/quick-blocking.ts';
import { restoreDefaultTemplates } from './tools/export/template-store.ts';
import { normalizeAllApiKeys } from './tools/normalize-api-keys.ts';
import { applyFormatting, readingFormat } from './tools/reading-format/apply.ts';
import { FormattingManager } from './tools/reading-format/profiles.ts';
import { checkForGlossaryUpdates } from './translation/glossary/update-check.ts';
import { FabStatusLight } from './translation/page/full-page/status-light.ts';
import {
  startEarlyButtons,
  startTranslation,
  translation,
} from './translation/page/translation-mode.ts';
import { BASE_AI_PARAMS, ProfileManager } from './translation/parameter-profiles.ts';
import { listOwnServiceSettings } from './translation/service-settings.ts';

/**
 * Stays undefined until startInterface has run. startTranslation comes later in startUp and is
 * wrapped in an arrow function, so the variable is read when that step runs, not when the list is
 * built.
 */
let statusLight: FabStatusLight | undefined;
let fabLogic: FabLogic | undefined;

/** The order matters: later parts read what earlier ones prepared. */
const startUp: (() => void)[] = [
  startLog,
  rescueGoogleKeys,
  normalizeAllApiKeys,
  initShadowDOM,
  () => ProfileManager.init(),
  () => FormattingManager.init(),
  openTranslationCache,
  () => runDataMigration(BASE_AI_PARAMS),
  updateBlockerCache,
  initGlobalStyles,
  removeCopiedMarks,
  applyFormatting,
  () => void checkForGlossaryUpdates(),
  restoreDefaultTemplates,
  initImageProxy,
  followSettings,
  startInterface,
  initQuickBlockFeature,
  localisePage,
  scanAllWorks,
  () => startTranslation(statusLight),
  () => watchUpdate([readingFormat, localisation, blocker, translation]),
];

publishMonthMap();
// Comes before the early parts below: transText consults FeatureSet.enable_RegExp and remembers
// its answers, so a text looked up under other switches could keep its old answer.
readFeatureSwitches();
Logger.readConfig();
// Before the reader can go elsewhere.
runEach([returnToReadingPlace, followScrolling]);
// The script is imported dynamically, so the parser may be done by now. While it is still at work,
// the early parts run first and start follows once waitForPage resolves. At "interactive" or
// "complete" they are skipped and start runs at once.
if (document.readyState === 'loading') {
  runEach([startEarlyPass, startEarlyBlocking, startEarlyButtons]);
  void waitForPage().then(start);
} else {
  start();
}

function start(): void {
  try {
    main(startUp);
  } finally {
    // Runs even when main throws, and the error still goes on to the caller. The curtain is a
    // style on the root element, so it does not matter which script drew it, and a later showPage
    // by the timer finds nothing left to remove.
    showPage();
  }
}

function startLog(): void {
  Logger.init();
  Logger.info('System', `插件初始化开始，版本：v${GM_info?.script.version}`);
}

/** Only look-ups wait for it. */
function openTranslationCache(): void {
  // Start-up does not wait here, so the steps that follow cannot count on an open cache. The
  // cleanup begins only once init has resolved.
  void TranslationCacheDB.init().then(() => TranslationCacheDB.autoCleanup());
}

function followSettings(): void {
  // Each apply is called on its setting; handed over bare, it would lose its "this".
  runEach(Object.values(generalSettings).map((setting) => () => setting.apply()));
  CrossTabSyncManager.init([...allSettings, ...listOwnServiceSettings()]);
}

function startInterface(): void {
  const fabElements = createFabUI();
  statusLight = new FabStatusLight(fabElements.fabContainer, fabElements.statusLight);
  // Panel, button and menu need each other, so the panel gets functions instead of values.
  // renderMenu is a const set further down: calling the first callback before that would throw,
  // whereas the second does nothing while fabLogic is undefined.
  const panelLogic = initializeSettingsPanelLogic(
    createSettingsPanelUI(),
    () => renderMenu(),
    () => fabLogic?.retractFab(),
  );
  fabLogic = initializeFabInteraction(fabElements, panelLogic, statusLight);
  fabLogic.toggleFabVisibility();
  const renderMenu = setupMenuCommands(fabLogic, panelLogic);
  renderMenu();
}
