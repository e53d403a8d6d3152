import type { ClassValue } from '../tessaline/index.ts';

/** What most controls take beside their own. */
export interface ControlProps {
  class?: ClassValue;
  /** Names the control to screen readers. */
  label?: string;
}
