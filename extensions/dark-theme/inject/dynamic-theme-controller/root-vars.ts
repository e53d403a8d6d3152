import { getActiveTheme } from './active-theme.ts';
import { variablesStore } from '../dynamic-theme/variables/custom-properties.ts';
import { StyleClass } from '../dynamic-theme/marks.ts';
import { createOrUpdateOverrideStyle } from './static-styles.ts';

/** Writes the themed forms of the custom properties that the page sets on its root element. */
export function writeRootVars(): void {
  const active = getActiveTheme();
  if (!active) return;
  variablesStore.putRootVars(createOrUpdateOverrideStyle(StyleClass.rootVars), active.theme);
}
