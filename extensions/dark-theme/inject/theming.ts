// Comes only into frames that may get a theme; the script that runs everywhere makes use of it.
//
// What its modules do at their top level is done in every frame. The browser counts the rounds of loops
// there, and of lists that are spread: after a hundred in all, it compiles the whole script in each
// frame, which takes nearly as long as its start.
import { stopDarkThemeDetector } from './dark-theme-detector.ts';
import { cleanDynamicThemeCache } from './dynamic-theme-controller/dynamic-theme.ts';
import { collectCSS } from './export-css.ts';
import { leaveStyle } from './filter-style.ts';
import { removeTheme, showTheme } from './shown-theme.ts';
import { offerThemingScript } from './theming-script.ts';

offerThemingScript({
  showTheme,
  removeTheme,
  collectCSS,
  stop() {
    leaveStyle();
    cleanDynamicThemeCache();
    stopDarkThemeDetector();
  },
});
