import { findLastUsedSite, withActiveSite } from '../last-used-site.ts';
import { startPage } from '../start-page.ts';
import { m } from '../tessaline/index.ts';
import { Body } from './body.ts';

void startPage(
  ({ data, actions, lastUsedSite }) =>
    m(Body, { data: withActiveSite(data, lastUsedSite), actions }),
  async () => ({ lastUsedSite: await findLastUsedSite() }),
);
