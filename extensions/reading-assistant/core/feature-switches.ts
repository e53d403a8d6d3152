import { DEFAULT_CONFIG } from './defaults.ts';

const { enable_RegExp, enable_transDesc, enable_ui_trans } = DEFAULT_CONFIG.GENERAL;

/** The page's copy of three switches. A change stored elsewhere shows only when it is read again. */
export const FeatureSet = { enable_RegExp, enable_transDesc, enable_ui_trans };

export function readFeatureSwitches(): void {
  FeatureSet.enable_RegExp = GM_getValue('enable_RegExp', enable_RegExp);
  FeatureSet.enable_ui_trans = GM_getValue('enable_ui_trans', enable_ui_trans);
  readTranslateButtonSwitch();
}

export function readTranslateButtonSwitch(): void {
  FeatureSet.enable_transDesc = GM_getValue('enable_transDesc', enable_transDesc);
}
