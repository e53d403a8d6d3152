/**
 * The page script for a userscript manager. The page translators and the dictionary come from the
 * translator file, which the manager runs before it in the same scope.
 */
import '../page-script.ts';
