import { startPage } from '../start-page.ts';
import { m } from '../tessaline/index.ts';
import { Body } from './body.ts';

void start();

async function start(): Promise<void> {
  // The popup has named the sites: here the active tab may be another one, or this page's own.
  const redraw = await startPage(({ data, actions }) =>
    m(Body, { data, actions, sites: decodeURIComponent(location.hash.slice(1)) }),
  );
  if (redraw) addEventListener('hashchange', redraw);
}
