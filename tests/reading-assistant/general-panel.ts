/** The general settings, with a page translation that only notes what it is asked. */
import { CUSTOM_EVENTS } from '../../extensions/reading-assistant/core/custom-events.ts';
import { createSettingsPanelUI } from '../../extensions/reading-assistant/panel/frame.ts';
import { pageTranslation } from '../../extensions/reading-assistant/panel/page-translation.ts';
import { initializeSettingsPanelLogic } from '../../extensions/reading-assistant/panel/panel-logic.ts';
import { GeneralSettingsModule } from '../../extensions/reading-assistant/panel/settings/general.ts';
import { initShadowDOM } from '../../extensions/reading-assistant/panel/shadow-layer.ts';

/**
 * Builds the panel with the general settings as its one module and returns the function that opens
 * and closes it. A test reads window.calls, which is the very array filled here, in the order of
 * the calls.
 */
export function startPanel() {
  const calls: string[] = [];
  Object.assign(window, { calls });
  pageTranslation.placeButtons = () => calls.push('placeButtons');
  pageTranslation.clear = () => calls.push('clear');
  for (const name of [CUSTOM_EVENTS.MODE_CHANGED, CUSTOM_EVENTS.AUTO_TRANSLATE_CHANGED]) {
    // A detail of { enabled: false } is noted as the event's name, a space and {"enabled":false}.
    document.addEventListener(name, ({ detail }) => {
      calls.push(`${name} ${JSON.stringify(detail)}`);
    });
  }
  // Comes after the replacements and listeners, so that what the panel asks for while it is set up
  // is noted too.
  initShadowDOM();
  const modules = [{ id: 'global-general', Module: GeneralSettingsModule }];
  return initializeSettingsPanelLogic(createSettingsPanelUI(), undefined, undefined, modules)
    .togglePanel;
}
