/*
 * Adds font names and the installation record to the props that pages share.
 */
import type { PageBodyProps } from '../page-props.ts';
import type { InstallationData } from './installation.ts';

export interface PopupProps extends PageBodyProps {
  fonts: string[];
  installation: InstallationData;
}
