import type { RGBAColor } from './parse.ts';

let surface: OffscreenCanvasRenderingContext2D | null = null;

/** Lets the browser read the colour; null when it knows none, or when there is no browser. */
export function domParseColor(text: string): RGBAColor | null {
  // The surface has no text, and would take black for the colour that only the page knows.
  if (/currentcolor/i.test(text)) return null;
  if (!surface) {
    if (typeof OffscreenCanvas === 'undefined') return null;
    surface = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
    if (!surface) return null;
  }
  if (!setFillColor(surface, text)) return null;
  surface.clearRect(0, 0, 1, 1);
  surface.fillRect(0, 0, 1, 1);
  const [r = 0, g = 0, b = 0, alpha = 0] = surface.getImageData(0, 0, 1, 1).data;
  return { r, g, b, a: Math.round((alpha / 255) * 100) / 100 };
}

/**
 * A surface keeps its fill colour when it can't read the new one. Only a text that it can read
 * replaces two different colours by the same.
 */
function setFillColor(context: OffscreenCanvasRenderingContext2D, text: string): boolean {
  context.fillStyle = '#000';
  context.fillStyle = text;
  const replacedBlack = context.fillStyle;
  context.fillStyle = '#fff';
  context.fillStyle = text;
  return context.fillStyle === replacedBlack;
}
