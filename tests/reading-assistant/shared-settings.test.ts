import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('../../extensions/reading-assistant/core/image-proxy.ts');

const site = 'https://settings.example/works/1';
const body = `<!doctype html><div id="main"><div class="userstuff">
  <img src="../art.png"><img src="data:,"></div><img src="/logo.png"></div>`;

test('images of works move to the reader’s proxy and back', async () => {
  answer(site, { body });
  const page = await openPage(site);
  const prefix = 'https://proxy.example/?url=';
  const values = { enable_img_proxy: true, img_proxy_mode: 'custom', img_proxy_prefix: prefix };
  await addValueStore(page, values);
  await loadModule(page, 'extensions/reading-assistant/core/image-proxy.ts');
  const getAddresses = () =>
    page.$$eval('img', (images) => images.map((image) => image.getAttribute('src')));

  await page.evaluate(() => module.initImageProxy());
  const proxied = [`${prefix}https://settings.example/art.png`, 'data:,', '/logo.png'];
  expect(await getAddresses()).toEqual(proxied);

  await page.$eval('.userstuff', (region) => region.append(new Image()));
  await page.$eval('.userstuff > :last-child', (image) => image.setAttribute('src', '//a.b/c'));
  await expect.poll(getAddresses).toContain(`${prefix}https://a.b/c`);

  // Another page has chosen another proxy meanwhile.
  const otherPrefix = 'https://other.example/?url=';
  await page.evaluate((chosen) => {
    GM_setValue('img_proxy_prefix', chosen);
    module.applyImageProxy(true);
  }, otherPrefix);
  expect((await getAddresses())[0]).toBe(`${otherPrefix}https://settings.example/art.png`);

  await page.evaluate(() => {
    GM_setValue('enable_img_proxy', false);
    module.applyImageProxy(false);
  });
  expect(await getAddresses()).toEqual(['../art.png', 'data:,', '//a.b/c', '/logo.png']);
  expect(await page.$$('[data-ao3-original-src]')).toEqual([]);
});
