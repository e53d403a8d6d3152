// One manager stands for each style element and linked sheet of the page:
//
//   source ── StyleSource ──▶ rules ── StyleSheetModifier ──▶ themed rules in the SyncStyle
//      └─ changes of its text, rules, medium or place ask for another pass
//
// Where the site's last page has left themed rules, those cover the SyncStyle's until all are there.
import { addReadyStateCompleteListener } from '../../dom/document-readiness.ts';
import { createPacedUpdate } from '../timing/paced-update.ts';
import { createStyleSheetModifier } from './sheet-modifier.ts';
import { watchSheets } from './sheet-watcher.ts';
import { countRules, Cover } from './kept-sheets.ts';
import { StyleSource } from './style-source.ts';
import { SyncStyle } from './sync-style.ts';
import type { StyleElement, StyleManager, StyleManagerCallbacks } from '../types.ts';

export function manageStyle(element: StyleElement, callbacks: StyleManagerCallbacks): StyleManager {
  const source = new StyleSource(element);
  const modifier = createStyleSheetModifier();
  const syncStyle = new SyncStyle(element, () => {
    mustRebuild = true;
    update();
  });
  const update = createPacedUpdate(() => {
    if (!activity.signal.aborted) callbacks.update();
  });
  const elementObserver = new MutationObserver(onSourceChange);
  /** Ends the work that is under way when the manager pauses. */
  let activity = new AbortController();
  let isLoading = false;
  let mustRebuild = false;
  const cover = new Cover(element, syncStyle, onSourceChange);

  function onSourceChange(): void {
    // Nothing is kept of what has just changed.
    cover.remove(modifier);
    readSource();
  }

  function readSource(): void {
    if (source.read()) update();
    else void load();
  }

  async function load(): Promise<void> {
    if (isLoading || !source.canLoad()) return;
    const { signal } = activity;
    isLoading = true;
    callbacks.loadingStart();
    await source.load(signal, () => callbacks.fetchingStart());
    isLoading = false;
    callbacks.loadingEnd();
    if (!signal.aborted && source.read()) update();
    if (source.lacksRules) addEventListener('online', onOnline, { once: true, signal });
  }

  /** On a line that is back, what broke off may be had. */
  function onOnline(): void {
    source.forgetFailures();
    onSourceChange();
  }

  function onNewRules(): void {
    source.forgetCopy();
    onSourceChange();
  }

  function pause(): void {
    activity.abort();
    update.cancel();
    elementObserver.disconnect();
    syncStyle.pause();
  }

  return {
    details({ secondRound }) {
      if (cover.isUnread) return null;
      const rules = source.read();
      // An update that loaded anew would end in another update.
      if (!rules && !secondRound) void load();
      return rules && { rules };
    },

    render(theme, ignoreImageSelectors) {
      const sourceCSSRules = cover.isUnread ? null : source.read();
      if (!sourceCSSRules) return;
      if (activity.signal.aborted) activity = new AbortController();
      const { signal } = activity;
      const force = mustRebuild;
      mustRebuild = false;
      modifier.modifySheet({
        sourceCSSRules,
        theme,
        ignoreImageSelectors,
        force,
        isCancelled: () => signal.aborted,
        prepareSheet: cover.prepareSheet,
      });
      syncStyle.followSource();
      if (modifier.shouldRebuildStyle()) addReadyStateCompleteListener(update);
    },

    watch() {
      elementObserver.observe(element, {
        attributeFilter: ['media', 'type'],
        childList: true,
        subtree: true,
        characterData: true,
      });
      const getState = (): readonly unknown[] => [
        element.sheet?.disabled,
        element.sheet && countRules(element.sheet),
      ];
      watchSheets(element, { getState, onChange: onNewRules }, activity.signal);
    },

    check() {
      if (!cover.isUnread) return false;
      cover.isUnread = false;
      readSource();
      const css = modifier.getText();
      if (css !== null && !cover.isMissedIn(css)) cover.remove(modifier);
      return true;
    },

    uncover: () => cover.remove(modifier),
    lacksRules: () => source.lacksRules,
    getText: () => modifier.getText(),
    pause,
    restore: () => syncStyle.restore(),

    destroy() {
      pause();
      modifier.stop();
      syncStyle.remove();
      callbacks.loadingEnd();
    },
  };
}
