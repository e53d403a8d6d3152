import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('../../extensions/reading-assistant/translation/page/full-page/status-light.ts');

test('the status light keeps its state while hidden, and faces the middle of the screen', async () => {
  answer('light.example/', {
    body: `<!doctype html><body class="ao3-full-page-mode">
      <div id="button" style="position: fixed; width: 40px; height: 40px">
      <span id="light" class="fab-status-light status-idle">`,
  });
  const page = await openPage('light.example');
  await addValueStore(page, { show_status_light: false });
  await loadModule(page, 'extensions/reading-assistant/translation/page/full-page/status-light.ts');
  const seen = await page.evaluate(() => {
    const button = document.getElementById('button')!;
    const element = document.getElementById('light')!;
    const light = new module.FabStatusLight(button, element);
    light.setState('error');
    const hidden = element.className;
    document.dispatchEvent(new CustomEvent('ao3-status-light-toggled', { detail: { show: true } }));
    const places = ['right: 0; top: calc(50% - 20px)', 'bottom: 0; left: calc(50% - 20px)'];
    const angles = places.map((place) => {
      button.style.cssText = `position: fixed; width: 40px; height: 40px; ${place}`;
      light.updateDirection();
      return Math.round(Number.parseFloat(element.style.getPropertyValue('--light-angle')));
    });
    return { hidden, shown: element.className, angles };
  });
  expect(seen).toEqual({
    hidden: 'fab-status-light status-error hide-status-light',
    shown: 'fab-status-light status-error',
    angles: [270, 0],
  });
});
