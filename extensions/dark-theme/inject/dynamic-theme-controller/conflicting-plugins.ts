/*
 * Turns off a dark mode that the page brings along, if its root element carries the preset
 * attribute. An event is sent for listeners to act on, while the class and the attribute are
 * removed directly; an observer repeats both when either mark returns.
 */
import { limitRounds } from '../dom/limited-rounds.ts';
import { PageEvent } from '../dynamic-theme/marks.ts';

const PRESET_ATTRIBUTE = 'data-wp-dark-mode-preset';
const ACTIVE_ATTRIBUTE = 'data-wp-dark-mode-active';
const ACTIVE_CLASS = 'wp-dark-mode-active';

let isWatching = false;

/** A widespread WordPress plug-in darkens its site once more; it stays off as long as the page lives. */
export function disableConflictingPlugins(): void {
  const root = document.documentElement;
  if (!root.hasAttribute(PRESET_ATTRIBUTE) || isWatching) return;
  isWatching = true;
  disableDarkModePlugin();
  const observer = new MutationObserver(
    limitRounds(() => {
      // Removing the marks is itself an observed change; the check then finds neither, so the
      // rounds end.
      if (root.classList.contains(ACTIVE_CLASS) || root.hasAttribute(ACTIVE_ATTRIBUTE)) {
        disableDarkModePlugin();
      }
    }),
  );
  observer.observe(root, { attributes: true, attributeFilter: ['class', ACTIVE_ATTRIBUTE] });
}

function disableDarkModePlugin(): void {
  document.dispatchEvent(new CustomEvent(PageEvent.disableConflictingPlugins));
  document.documentElement.classList.remove(ACTIVE_CLASS);
  document.documentElement.removeAttribute(ACTIVE_ATTRIBUTE);
}
