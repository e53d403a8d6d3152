import { notifyAndLog } from '../../core/logged-request.ts';
import { Logger } from '../../core/logger.ts';
import { sleep } from '../../core/timing.ts';

const FRAME_STYLE = 'position: fixed; right: 0; bottom: 0; width: 0; height: 0; border: 0';
const LONGEST_LOAD_MS = 10_000;
/** Fonts and layout are not ready when the document has loaded. */
const LAYOUT_DELAY_MS = 500;
const REMOVAL_DELAY_MS = 500;
const LONGEST_PRINT_MS = 300_000;

/** The page's own title, and how many prints keep it from showing. */
let pageTitle = '';
let openPrints = 0;

/**
 * Opens the browser's print dialog on a document, and waits until it is done with. The page has the
 * name meanwhile, from which the browser takes that of the file.
 */
export async function printDocument(markup: string, name: string): Promise<void> {
  const frame = document.createElement('iframe');
  frame.style.cssText = FRAME_STYLE;
  // No script runs in it, whatever the work and its template hold.
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
  document.body.append(frame);
  if (openPrints === 0) pageTitle = document.title;
  openPrints++;
  document.title = name;
  await fill(frame, markup);
  await sleep(LAYOUT_DELAY_MS);
  await print(frame.contentWindow!);

  openPrints--;
  if (openPrints === 0) document.title = pageTitle;
  // Firefox reports the end while its dialog still reads the document.
  setTimeout(() => frame.remove(), REMOVAL_DELAY_MS);
}

async function fill(frame: HTMLIFrameElement, markup: string): Promise<void> {
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  const target = frame.contentDocument!;
  // Gives it the page's address, which is printed above the text.
  target.open();
  target.write('<!doctype html>');
  target.close();
  const { documentElement } = new DOMParser().parseFromString(markup, 'text/html');
  target.documentElement.replaceWith(documentElement);
  await Promise.race([loaded, sleep(LONGEST_LOAD_MS)]);
  // The browser prints nothing while a picture is under way, and some never come.
  for (const picture of target.images) if (!picture.complete) picture.removeAttribute('src');
}

/** Settles at the first sign that printing has ended. */
function print(view: Window): Promise<void> {
  return new Promise((resolve) => {
    const finish = () => resolve();
    try {
      view.focus();
      view.addEventListener('afterprint', finish, { once: true });
      view.matchMedia('print').addEventListener('change', ({ matches }) => {
        if (!matches) finish();
      });
      // The page's timers stand still while the dialog is open.
      if (Logger.saveTimer !== undefined) Logger.saveNow();
      view.print();
    } catch (error) {
      Logger.error('Export', 'PDF 打印调用失败', error);
      notifyAndLog('PDF 打印调用失败，请检查浏览器权限。', '错误', 'error');
      finish();
    }
    setTimeout(finish, LONGEST_PRINT_MS);
  });
}
