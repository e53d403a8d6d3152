import type { RGBColor } from '../../shared/colors/parse.ts';
import { hsbToRGB } from './hsb-color.ts';

/** All hues from top to bottom. */
export function renderHue(canvas: HTMLCanvasElement): void {
  fillCanvas(canvas, (_x, y) => hsbToRGB({ h: (y / canvas.height) * 360, s: 1, b: 1 }));
}

/** One hue: white at the top left, pure at the top right, black along the bottom. */
export function renderSB(hue: number, canvas: HTMLCanvasElement): void {
  const { width, height } = canvas;
  fillCanvas(canvas, (x, y) => hsbToRGB({ h: hue, s: x / (width - 1), b: 1 - y / (height - 1) }));
}

function fillCanvas(canvas: HTMLCanvasElement, getColor: (x: number, y: number) => RGBColor): void {
  const { width, height } = canvas;
  const context = canvas.getContext('2d')!;
  const pixels = context.getImageData(0, 0, width, height);
  const { data } = pixels;
  let i = 0;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const { r, g, b } = getColor(x, y);
      data[i++] = r;
      data[i++] = g;
      data[i++] = b;
      data[i++] = 255;
    }
  }
  context.putImageData(pixels, 0, 0);
}
