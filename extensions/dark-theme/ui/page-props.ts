import type { UIDataRecord } from '../shared/ui-data.ts';
import type { Connector } from './connector.ts';

/** What every page and its larger parts are drawn from. */
export interface PageBodyProps {
  data: UIDataRecord;
  actions: Connector;
}
