import { getUILanguage } from '../../shared/platform.ts';
import { getLocalMessage } from '../services/local-message.ts';

/**
 * Tells screen readers which voice to take, and lays the page out from right to left where texts run
 * so. Languages without a catalogue get English texts, as the document says.
 */
export function setPageLanguage(): void {
  if (getLocalMessage('loading_please_wait') === 'Loading, please wait') return;
  const root = document.documentElement;
  root.lang = getUILanguage();
  root.dir = getLocalMessage('@@bidi_dir');
}
