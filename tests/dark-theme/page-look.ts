// Measures from a page's pixels how well its text can be read and how dark it is.
import type { Page } from 'puppeteer-core';
import { evaluateInBrowserWindow } from '../harness/session.ts';

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface TextLine extends Box {
  text: string;
}

export interface PageBoxes {
  /** Of the part that is looked at. */
  width: number;
  height: number;
  lines: TextLine[];
  photos: Box[];
}

export interface Look {
  /** Of each line's text to what lies under it, from 1 to 21; 1 for text that can't be seen. */
  contrasts: number[];
  /** Shares of the area without text and photos. */
  dark: number;
  bright: number;
}

/** Longer pages repeat themselves. */
const maxHeight = 2500;

/** A theme leaves all boxes where they are, so one list serves every look at a page. */
export function findBoxes(page: Page): Promise<PageBoxes> {
  return page.evaluate((heightLimit) => {
    const lines: TextLine[] = [];
    const photos: Box[] = [];
    const toBox = ({ x, y, width, height }: DOMRect): Box => ({
      x: x + scrollX,
      y: y + scrollY,
      width,
      height,
    });
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent!.trim();
      if (!text) continue;
      const range = document.createRange();
      range.selectNodeContents(node);
      for (const box of range.getClientRects()) lines.push({ ...toBox(box), text });
    }
    for (const element of document.querySelectorAll('body, body *')) {
      const { backgroundClip, backgroundImage } = getComputedStyle(element);
      element.toggleAttribute('data-gradient-text', backgroundClip === 'text');
      const isPhoto = element.matches('img, video') || /\.jpe?g/.test(backgroundImage);
      if (isPhoto) photos.push(toBox(element.getBoundingClientRect()));
    }
    const { clientWidth, scrollHeight } = document.documentElement;
    return { width: clientWidth, height: Math.min(scrollHeight, heightLimit), lines, photos };
  }, maxHeight);
}

/**
 * The page must be the one that is shown. Its pictures stay in the browser's own window: on their way
 * through a test they would take several times as long.
 */
export async function lookAt(page: Page, boxes: PageBoxes): Promise<Look> {
  const takePicture = (name: string) =>
    evaluateInBrowserWindow(`(${String(drawPage)})(${boxes.width}, ${boxes.height})
      .then((picture) => { window.${name} = picture; })`);
  await takePicture('pageWithText');
  const style = await page.addStyleTag({ content: hideText });
  await takePicture('pageWithoutText');
  await style.evaluate((element) => (element as Element).remove());
  const look = await evaluateInBrowserWindow(
    `JSON.stringify((${String(comparePictures)})(pageWithText, pageWithoutText, ${JSON.stringify(boxes)}))`,
  );
  return JSON.parse(look as string) as Look;
}

const hideText = `*, ::before, ::after, ::placeholder {
  -webkit-text-fill-color: transparent !important;
  text-shadow: none !important;
  transition: none !important;
}
text:not(#_), tspan:not(#_) { fill: transparent !important }
[data-gradient-text] { background-image: none !important }`;

/** What the browser's own window offers for a tab. */
declare const gBrowser: {
  selectedBrowser: {
    browsingContext: {
      currentWindowGlobal: {
        drawSnapshot(box: DOMRect, scale: number, ground: string): Promise<ImageBitmap>;
      };
    };
  };
};

async function drawPage(width: number, height: number): Promise<ImageData> {
  const { currentWindowGlobal } = gBrowser.selectedBrowser.browsingContext;
  const image = await currentWindowGlobal.drawSnapshot(
    new DOMRect(0, 0, width, height),
    1,
    'white',
  );
  const context = new OffscreenCanvas(width, height).getContext('2d')!;
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, width, height);
}

function comparePictures(
  withText: ImageData,
  withoutText: ImageData,
  { width, height, lines, photos }: PageBoxes,
): Look {
  // Plain loops: a picture has millions of pixels.
  const linear = Float32Array.from({ length: 256 }, (_, value) => {
    const share = value / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  const getLuminances = ({ data }: ImageData) => {
    const luminances = new Float32Array(width * height);
    for (let i = 0; i < luminances.length; i++) {
      luminances[i] =
        0.2126 * linear[data[4 * i]!]! +
        0.7152 * linear[data[4 * i + 1]!]! +
        0.0722 * linear[data[4 * i + 2]!]!;
    }
    return luminances;
  };
  const inks = getLuminances(withText);
  const grounds = getLuminances(withoutText);

  const visitPixels = (box: Box, visit: (index: number) => void) => {
    const right = Math.min(width, box.x + box.width);
    const bottom = Math.min(height, box.y + box.height);
    for (let y = Math.max(0, Math.floor(box.y)); y < bottom; y++) {
      for (let x = Math.max(0, Math.floor(box.x)); x < right; x++) visit(y * width + x);
    }
  };
  const contrasts = lines.map((line) => {
    let contrast = 1;
    visitPixels(line, (i) => {
      const [ink, ground] = [inks[i]!, grounds[i]!];
      const ratio = (Math.max(ink, ground) + 0.05) / (Math.min(ink, ground) + 0.05);
      if (ratio > contrast) contrast = ratio;
    });
    return contrast;
  });

  for (const photo of photos) visitPixels(photo, (i) => (grounds[i] = NaN));
  let [area, dark, bright] = [0, 0, 0];
  for (const luminance of grounds) {
    if (Number.isNaN(luminance)) continue;
    area++;
    // White text can be read on the one, black text asks for the other.
    if (luminance < 0.18) dark++;
    if (luminance > 0.4) bright++;
  }
  return { contrasts, dark: dark / area, bright: bright / area };
}
