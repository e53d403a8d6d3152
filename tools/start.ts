// Shows both extensions at work in a real Firefox: on the stand-in site, or on the real network at
// the address given.
import { watch } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'puppeteer-core';
import { addTranslationServices } from '../tests/stand-in-services/index.ts';
import { buildExtensions, root } from './bundles.mjs';
import { extensions, installExtensions, startFirefox } from './firefox.ts';
import { StandInServer } from './stand-in-server.ts';

const articlePage = 'https://lighthouse.example/';
const workPage = 'https://archiveofourown.org/works/1002/chapters/2002';

const [address] = process.argv.slice(2);
const buildFolder = join(root, 'dist');
/**
 * Only Linux is checked for a display, X11 or Wayland. Without one Firefox runs headless and
 * pictures replace the window.
 */
const hasDisplay =
  process.platform !== 'linux' || !!process.env.DISPLAY || !!process.env.WAYLAND_DISPLAY;

await buildExtensions(buildFolder);
const server = new StandInServer();
addTranslationServices((host, answer) => server.answer(host, answer));
/**
 * With an address the server never listens and the port stays undefined, so the answers added
 * above go unused and `stop` below has nothing to close.
 */
const standInPort = address ? undefined : await server.start();
const browser = await startFirefox({ buildFolder, headless: !hasDisplay, standInPort });
await (hasDisplay ? show(browser) : takePictures(browser));
server.stop();

async function show(firefox: Browser): Promise<void> {
  const [page] = await firefox.pages();
  await page?.goto(address ?? articlePage);
  if (!address) await (await firefox.newPage()).goto(workPage);
  reinstallOnChange(firefox);
  console.log(
    'Both extensions are in Firefox. They follow `npm run watch`; reload a page to see it.',
  );
  // Holds the script until Firefox is closed. The folder watcher would still keep the process
  // alive then, hence the explicit exit, and the `stop` after `show` is not reached.
  await new Promise((resolve) => firefox.once('disconnected', resolve));
  process.exit();
}

function reinstallOnChange(firefox: Browser): void {
  let timer: NodeJS.Timeout | undefined;
  // A build can write several files, so each event restarts the timer: changes at 0, 50 and 120 ms
  // give a single reinstall at about 320 ms.
  watch(buildFolder, { recursive: true }, () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      installExtensions(firefox, buildFolder).catch((error: unknown) => console.error(error));
    }, 200);
  });
}

async function takePictures(firefox: Browser): Promise<void> {
  if (address) {
    await takePicture(firefox, address, 'page.png');
  } else {
    await takePicture(firefox, articlePage, 'noctilumen.png');
    // Leaves only the other extension to act on the work page. The picture of a given address is
    // taken with both.
    await firefox.uninstallExtension(extensions.noctilumen.id);
    await takePicture(firefox, workPage, 'yarrowen.png');
  }
  await firefox.close();
}

async function takePicture(firefox: Browser, url: string, name: string): Promise<void> {
  const page = await firefox.newPage();
  await page.setViewport({ width: 1000, height: 1400 });
  await page.goto(url);
  // Nothing tells from outside when an extension has finished with a page.
  await sleep(2000);
  // The cast is for the type of `screenshot`, which wants a path with an image extension, while
  // `join` gives a plain string.
  const path = join(buildFolder, name) as `${string}.png`;
  await page.screenshot({ path });
  console.log(`${url} is shown in ${path}`);
}
