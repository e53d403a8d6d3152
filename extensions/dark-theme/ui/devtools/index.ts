/*
 * Starts the devtools page. Its data and the address of the last used site are fetched together,
 * and that address then replaces the page's own in the active tab.
 */
import type { Connector } from '../connector.ts';
import { startPage } from '../start-page.ts';
import { m } from '../tessaline/index.ts';
import { Body } from './body.ts';
import { findLastUsedSite, withActiveSite } from './last-used-site.ts';

void startPage(
  ({ data, actions, devtools, lastUsedSite }) =>
    m(Body, { data: withActiveSite(data, lastUsedSite), actions, devtools }),
  async (actions: Connector) => {
    const [devtools, lastUsedSite] = await Promise.all([
      actions.getDevToolsData(),
      findLastUsedSite(),
    ]);
    return { devtools, lastUsedSite };
  },
);
