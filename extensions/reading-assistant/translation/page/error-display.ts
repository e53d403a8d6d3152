import { createIcon } from '../../core/icons.ts';
import { TranslationClass } from '../../core/translation-marks.ts';
import { giveNewChance } from '../failure-streak.ts';

const PREFIX = '翻译失败：';

/** The failure of a whole region or title; the caller places it. */
export function createErrorDisplay(message: string, onRetry: () => void): HTMLElement {
  const display = document.createElement('div');
  display.className = TranslationClass.regionError;
  display.style.margin = '15px 0';
  display.append(describeFailure(message), createRetryButton(onRetry));
  return display;
}

/** Some messages say themselves that they are about a failed translation. */
export function describeFailure(message: string): string {
  return PREFIX + message.replace(PREFIX, '');
}

export function createRetryButton(onRetry: () => void): HTMLElement {
  const button = document.createElement('span');
  button.className = TranslationClass.retryButton;
  button.title = '重试';
  button.append(createIcon('retry'));
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    giveNewChance();
    onRetry();
  });
  return button;
}
