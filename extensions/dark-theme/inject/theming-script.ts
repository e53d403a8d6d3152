// Most of what a theme needs is a script of its own, which frames do without while there are no themes.
// It meets the small one that runs everywhere in the common global of content scripts.
import type { ThemeMessage } from '../shared/messages.ts';

export interface ThemingScript {
  /** Calls back if the page turns out to have a dark theme of its own; ours is gone then. */
  showTheme(message: ThemeMessage, onDarkTheme: () => void): void;
  removeTheme(): void;
  /** Gives the dynamic theme's CSS of this page as one text. */
  collectCSS(): Promise<string>;
  /** Ends all work and leaves the page as it looks. */
  stop(): void;
}

/** Private to the extension: pages don't see the globals of content scripts. */
interface ContentScriptGlobal {
  noctilumenTheming?: ThemingScript;
}

const contentGlobal: ContentScriptGlobal & typeof globalThis = globalThis;

export function getThemingScript(): ThemingScript | undefined {
  return contentGlobal.noctilumenTheming;
}

/** Where it comes a second time, the first one stays: it knows what it has written. */
export function offerThemingScript(script: ThemingScript): void {
  contentGlobal.noctilumenTheming ??= script;
}

/**
 * For a page that has ended: what nobody can reach any more, the browser clears away several times
 * faster.
 */
export function forgetThemingScript(): void {
  delete contentGlobal.noctilumenTheming;
}
