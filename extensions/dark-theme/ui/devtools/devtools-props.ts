import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import type { DevToolsConfigType, DevToolsDataRecord } from '../../shared/ui-data.ts';
import type { PageBodyProps } from '../page-props.ts';

export interface DevToolsProps extends PageBodyProps {
  devtools: DevToolsDataRecord;
}

/** A data file and its format. */
export interface FixFile<Fix extends SiteFixRecord> {
  type: DevToolsConfigType;
  parse: (text: string) => Fix[];
  format: (fixes: readonly Fix[]) => string;
  /** Gives what a developer starts from. */
  create: (site: string) => Fix;
}
