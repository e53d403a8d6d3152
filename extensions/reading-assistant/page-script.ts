/** The page script: runs in the page's own world and holds nearly all of the assistant. */
import { CrossTabSyncManager } from './core/cross-tab-sync.ts';
import { FORMATTING_PROFILES_KEY, FORMATTING_SELECTED_ID_KEY } from './core/defaults.ts';
import { readFeatureSwitches } from './core/feature-switches.ts';
import { initImageProxy } from './core/image-proxy.ts';
import { Logger } from './core/logger.ts';
import { main } from './core/main.ts';
import { publishMonthMap } from './core/month-map.ts';
import { runEach } from './core/run-each.ts';
import { rescueGoogleKeys, runDataMigration } from './core/storage-migrations.ts';
import { TranslationCacheDB } from './core/translation-cache.ts';
import { watchUpdate, type PageFollower } from './localisation/document-watcher.ts';
import { startEarlyPass } from './localisation/early-pass.ts';
import { localisation, localisePage } from './localisation/localise.ts';
import { showPage } from './page-curtain.ts';
import { createFabUI } from './panel/floating-button/elements.ts';
import { initializeFabInteraction, type FabLogic } from './panel/floating-button/interaction.ts';
import { createSettingsPanelUI } from './panel/frame.ts';
import { setupMenuCommands } from './panel/menu-commands.ts';
import { initGlobalStyles } from './core/page-styles.ts';
import { initializeSettingsPanelLogic } from './panel/panel-logic.ts';
import { applyFormatting, readingFormat } from './tools/reading-format/apply.ts';
import { FormattingManager } from './tools/reading-format/profiles.ts';
import { listServiceKeys } from './panel/settings/custom-services.ts';
import { initShadowDOM } from './panel/shadow-layer.ts';
import { CACHE_KEYS, TEMPLATE_KEYS } from './tools/backup/backup-file.ts';
import { updateBlockerCache } from './tools/blocker/compiled-rules.ts';
import {
  blocker,
  refreshBlocker,
  scanAllWorks,
  startEarlyBlocking,
} from './tools/blocker/page-blocking.ts';
import { initQuickBlockFeature } from './tools/blocker/quick-blocking.ts';
import { BLOCKER_KEYS } from './tools/blocker/stored-settings.ts';
import { ExportTemplateStore } from './tools/export/template-store.ts';
import { normalizeAllApiKeys } from './tools/normalize-api-keys.ts';
import { glossarySettings } from './translation/glossary/stores.ts';
import { checkForGlossaryUpdates } from './translation/glossary/update-check.ts';
import { FabStatusLight } from './translation/page/full-page/status-light.ts';
import { startTranslation, translation } from './translation/page/translation-mode.ts';
import { BASE_AI_PARAMS, ProfileManager } from './translation/parameter-profiles.ts';

let statusLight: FabStatusLight | undefined;
let fabLogic: FabLogic | undefined;

/** Another page may have hidden the button, or a backup file. */
const floatingButton: PageFollower = {
  onNavigation: () => fabLogic?.toggleFabVisibility(),
  onChange: () => fabLogic?.toggleFabVisibility(),
};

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
  applyFormatting,
  () => void checkForGlossaryUpdates(),
  () => ExportTemplateStore.init(),
  initImageProxy,
  followOtherPages,
  startInterface,
  initQuickBlockFeature,
  localisePage,
  scanAllWorks,
  () => startTranslation(statusLight),
  () => watchUpdate([readingFormat, localisation, blocker, translation, floatingButton]),
];

publishMonthMap();
readFeatureSwitches();
Logger.readConfig();
if (document.readyState === 'loading') {
  runEach([startEarlyPass, startEarlyBlocking]);
  document.addEventListener('DOMContentLoaded', start, { once: true });
} else {
  start();
}

function start(): void {
  try {
    main(startUp);
  } finally {
    showPage();
  }
}

function startLog(): void {
  Logger.init();
  Logger.info('System', `插件初始化开始，版本：v${GM_info?.script.version}`);
}

/** The page does not wait for it: until it is open, look-ups find nothing. */
function openTranslationCache(): void {
  void TranslationCacheDB.init().then(() => TranslationCacheDB.autoCleanup());
}

function followOtherPages(): void {
  const formattingKeys = [FORMATTING_PROFILES_KEY, FORMATTING_SELECTED_ID_KEY];
  CrossTabSyncManager.init([
    { keys: formattingKeys, apply: applyFormatting },
    { keys: BLOCKER_KEYS, apply: () => refreshBlocker() },
    glossarySettings,
    // Only an open panel shows these.
    { keys: [...listServiceKeys(), ...Object.values({ ...TEMPLATE_KEYS, ...CACHE_KEYS })] },
  ]);
}

function startInterface(): void {
  const fabElements = createFabUI();
  statusLight = new FabStatusLight(fabElements.fabContainer, fabElements.statusLight);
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
