/*
 * Fills a single override style with themed custom properties of the root element, and does
 * nothing while no theme is active. The function hands itself over when it injects the style, so
 * it must be fit to run repeatedly.
 */
import { getActiveTheme } from './active-theme.ts';
import { variablesStore } from '../dynamic-theme/variables/custom-properties.ts';
import { definesVariables } from '../dynamic-theme/page/inline-styles.ts';
import { StyleClass } from '../dynamic-theme/marks.ts';
import {
  createOrUpdateOverrideStyle,
  findOverrideStyle,
  injectStaticStyle,
} from './static-styles.ts';

/** Writes the themed forms of the custom properties that the page sets on its root element. */
export function writeRootVars(): void {
  const active = getActiveTheme();
  if (!active) return;
  // An existing style is rewritten even if the root no longer defines variables, or its old values
  // would stay.
  const isNeeded =
    definesVariables(document.documentElement) || findOverrideStyle(StyleClass.rootVars);
  if (!isNeeded) return;
  const style = createOrUpdateOverrideStyle(StyleClass.rootVars);
  if (!style.isConnected) injectStaticStyle(style, StyleClass.rootVars, writeRootVars);
  variablesStore.putRootVars(style, active.theme);
}
