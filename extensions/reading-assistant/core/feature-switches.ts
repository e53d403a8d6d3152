import { Setting } from './setting.ts';
import { flag } from './value-guards.ts';

export const featureSettings = {
  /** The dictionary's pattern rules. */
  patterns: new Setting('enable_RegExp', true, flag),
  translateButtons: new Setting('enable_transDesc', false, flag),
  localisation: new Setting('enable_ui_trans', true, flag),
};

/** The page's copy of three switches. A change stored elsewhere shows only when it is read again. */
export const FeatureSet = {
  enable_RegExp: featureSettings.patterns.fallback,
  enable_transDesc: featureSettings.translateButtons.fallback,
  enable_ui_trans: featureSettings.localisation.fallback,
};

export function readFeatureSwitches(): void {
  FeatureSet.enable_RegExp = featureSettings.patterns.read();
  FeatureSet.enable_ui_trans = featureSettings.localisation.read();
  readTranslateButtonSwitch();
}

export function readTranslateButtonSwitch(): void {
  FeatureSet.enable_transDesc = featureSettings.translateButtons.read();
}
