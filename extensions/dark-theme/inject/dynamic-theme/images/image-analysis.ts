import { getSRGBLightness } from '../../../shared/colors/parse.ts';
import { getFragment, readDataURL, writeSVGDataURL } from '../resources/data-urls.ts';
import { AsyncQueue } from '../timing/frame-budget-queue.ts';
import {
  type LoadedImage,
  loadImage,
  loadImageData,
  tryCreateImageBitmap,
} from '../resources/resource-loader.ts';
import type { ImageDetails } from '../types.ts';
import { canBeIcon } from './image-treatment.ts';

type ImageAnalysis = Pick<
  ImageDetails,
  'isDark' | 'isLight' | 'isTransparent' | 'isLarge' | 'solidColor'
>;

const imageManager = new AsyncQueue();

/** Takes an absolute address or a data URL. Stays pending when the work is given up meanwhile. */
export async function getImageDetails(url: string): Promise<ImageDetails> {
  const { dataURL: loadedURL, isOwn } = await getImageData(url);
  const { dataURL, image, ...shape } = await readImage(loadedURL);
  const analysis = await runInQueue(() => analyzeImage(image));
  const { width, height } = getImageSize(image);
  if ('close' in image) image.close();
  const details = { src: url, width, height, ...shape, ...analysis };
  return { ...details, dataURL: isOwn && canBeIcon(details) ? dataURL : '' };
}

async function getImageData(url: string): Promise<LoadedImage> {
  if (url.startsWith('data:')) {
    // Asked for in an animation frame, which can be the page's first and should not wait for it.
    await new Promise((resolve) => setTimeout(resolve));
    return { dataURL: url, isOwn: true };
  }
  const { dataURL, isOwn } = await loadImageData(url);
  // The fragment can name the one icon of many that shows.
  return { dataURL: dataURL + getFragment(url), isOwn };
}

function runInQueue<Result>(task: () => Result): Promise<Result> {
  return new Promise((resolve, reject) => {
    imageManager.addTask(() => {
      try {
        resolve(task());
      } catch (error) {
        reject(error);
      }
    });
  });
}

interface ReadImage extends Pick<ImageDetails, 'dataURL' | 'useViewBox' | 'isStretched'> {
  image: HTMLImageElement | ImageBitmap;
}

async function readImage(dataURL: string): Promise<ReadImage> {
  const { mimeType, bytes } = readDataURL(dataURL);
  if (mimeType === 'image/svg+xml') {
    const sizedSVG = setSizeFromViewBox(new TextDecoder().decode(bytes));
    const sizedURL = sizedSVG ? writeSVGDataURL(sizedSVG) + getFragment(dataURL) : dataURL;
    return {
      dataURL: sizedURL,
      useViewBox: sizedSVG !== null,
      isStretched: sizedSVG !== null && isStretched(sizedSVG),
      image: await loadImage(sizedURL),
    };
  }
  const image = await tryCreateImageBitmap(new Blob([bytes], { type: mimeType }));
  return {
    dataURL,
    useViewBox: false,
    isStretched: false,
    image: image ?? (await loadImage(dataURL)),
  };
}

function isStretched(svg: string): boolean {
  const tag = /<svg\s[^>]*/i.exec(svg)?.[0] ?? '';
  return /\spreserveAspectRatio\s*=\s*["']none/i.test(tag);
}

const percentSizes = /\s(?:width|height)\s*=\s*(?:"[\d.]+%"|'[\d.]+%')/gi;

/** Gives a size to an SVG that has none but its viewBox: the browser would draw it at any size. */
function setSizeFromViewBox(svg: string): string | null {
  const found = /<svg(?=[\s>])[^>]*/i.exec(svg);
  if (!found) return null;
  const tag = found[0].replace(percentSizes, '');
  if (/\s(?:width|height)\s*=/i.test(tag)) return null;
  const viewBox = /\sviewBox\s*=\s*(?:"([^"]*)"|'([^']*)')/i.exec(tag);
  const numbers = (viewBox?.[1] ?? viewBox?.[2] ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width, height] = numbers;
  if (numbers.length !== 4 || !(width! > 0) || !(height! > 0)) return null;
  const sizedTag = `<svg width="${width}" height="${height}"${tag.slice('<svg'.length)}`;
  return svg.slice(0, found.index) + sizedTag + svg.slice(found.index + found[0].length);
}

/** Of the longer side. */
const MAX_SAMPLE_SIDE = 1024;
const MAX_ANALYSIS_PIXELS_COUNT = 32 * 32;
const LARGE_IMAGE_PIXELS_COUNT = 512 * 512;

const TRANSPARENT_ALPHA_THRESHOLD = 0.05;
const DARK_LIGHTNESS_THRESHOLD = 0.4;
const LIGHT_LIGHTNESS_THRESHOLD = 0.7;
/** The share of opaque pixels that makes an image dark or light. */
const MAIN_SHARE = 0.7;
const TRANSPARENT_SHARE = 0.1;
const SOLID_LIGHTNESS_RANGE = 0.1;

/** Looks at a small sample, whatever the size of the image. */
export function analyzeImage(image: HTMLImageElement | ImageBitmap): ImageAnalysis {
  const { width, height } = getImageSize(image);
  if (width === 0 || height === 0) {
    return {
      isDark: false,
      isLight: false,
      isTransparent: false,
      isLarge: false,
      solidColor: null,
    };
  }
  const scale = Math.min(1, Math.sqrt(MAX_ANALYSIS_PIXELS_COUNT / (width * height)));
  const sampleWidth = Math.min(MAX_SAMPLE_SIDE, Math.ceil(width * scale));
  const sampleHeight = Math.min(MAX_SAMPLE_SIDE, Math.ceil(height * scale));
  const canvas = new OffscreenCanvas(sampleWidth, sampleHeight);
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  context.imageSmoothingEnabled = false;
  context.drawImage(image, 0, 0, width, height, 0, 0, sampleWidth, sampleHeight);
  const { data } = context.getImageData(0, 0, sampleWidth, sampleHeight);
  return {
    // The page owns the pixels: each look at them from here is slow, so one copy is made.
    ...analyzePixels(new Uint8ClampedArray(data)),
    isLarge: width * height > LARGE_IMAGE_PIXELS_COUNT,
  };
}

function getImageSize(image: HTMLImageElement | ImageBitmap): { width: number; height: number } {
  if (!('naturalWidth' in image)) return image;
  return { width: image.naturalWidth, height: image.naturalHeight };
}

/** Takes the red, green, blue and alpha of one pixel after the other. */
function analyzePixels(pixels: Uint8ClampedArray): Omit<ImageAnalysis, 'isLarge'> {
  const total = pixels.length / 4;
  const sum = { r: 0, g: 0, b: 0, a: 0 };
  let transparent = 0;
  let dark = 0;
  let light = 0;
  let minLightness = 1;
  let maxLightness = 0;
  for (let i = 0; i < pixels.length; i += 4) {
    const r = pixels[i]!;
    const g = pixels[i + 1]!;
    const b = pixels[i + 2]!;
    const a = pixels[i + 3]!;
    sum.r += r;
    sum.g += g;
    sum.b += b;
    sum.a += a;
    if (a / 255 < TRANSPARENT_ALPHA_THRESHOLD) {
      transparent++;
      continue;
    }
    const lightness = getSRGBLightness(r, g, b);
    if (lightness < DARK_LIGHTNESS_THRESHOLD) dark++;
    if (lightness > LIGHT_LIGHTNESS_THRESHOLD) light++;
    minLightness = Math.min(minLightness, lightness);
    maxLightness = Math.max(maxLightness, lightness);
  }

  const opaque = total - transparent;
  const isSolid = sum.a === total * 255 && maxLightness - minLightness < SOLID_LIGHTNESS_RANGE;
  const getMean = (channelSum: number): number => Math.round(channelSum / total);
  return {
    isDark: opaque > 0 && dark / opaque >= MAIN_SHARE,
    isLight: opaque > 0 && light / opaque >= MAIN_SHARE,
    isTransparent: transparent / total >= TRANSPARENT_SHARE,
    solidColor: isSolid ? { r: getMean(sum.r), g: getMean(sum.g), b: getMean(sum.b), a: 1 } : null,
  };
}

/** For the table of caches: on removal. */
export function cleanImageProcessingCache(): void {
  imageManager.stop();
}
