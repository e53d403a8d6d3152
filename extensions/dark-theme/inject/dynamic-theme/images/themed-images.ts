// Images that stand in for those of the page, as SVG documents. They are data URLs: the browser never
// shows a blob URL in a style element whose text we have set.
import type { ThemeRecord } from '../../../shared/settings.ts';
import { getSVGFilterMatrixValue } from '../../../shared/style-sheets/filter-values.ts';
import { writeSVGDataURL } from '../resources/data-urls.ts';
import type { ImageDetails } from '../types.ts';

type ImageSize = Pick<ImageDetails, 'width' | 'height' | 'useViewBox' | 'isStretched'>;

const FILTER_ID = 'noctilumen-image-filter';

/** Gives the image as it looks through the theme's colour matrix. */
export function getFilteredImageURL(
  image: Pick<ImageDetails, 'dataURL'> & ImageSize,
  theme: ThemeRecord,
): string {
  const { width, height, dataURL } = image;
  const matrix = getSVGFilterMatrixValue(theme);
  return createSVG(
    image,
    '<defs>',
    `<filter id="${FILTER_ID}" color-interpolation-filters="sRGB">`,
    `<feColorMatrix type="matrix" values="${matrix}" />`,
    '</filter>',
    '</defs>',
    `<image width="${width}" height="${height}" filter="url(#${FILTER_ID})" `,
    `xlink:href="${escapeXML(dataURL)}" />`,
  );
}

export function getSolidColorImageURL(size: ImageSize, color: string): string {
  return createSVG(size, `<rect width="100%" height="100%" fill="${escapeXML(color)}" />`);
}

function createSVG(
  { width, height, useViewBox, isStretched }: ImageSize,
  ...content: string[]
): string {
  const size = useViewBox
    ? `viewBox="0 0 ${width} ${height}"${isStretched ? ' preserveAspectRatio="none"' : ''}`
    : `width="${width}" height="${height}"`;
  const nameSpaces =
    'xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"';
  return writeSVGDataURL([`<svg ${nameSpaces} ${size}>`, ...content, '</svg>'].join(''));
}

const xmlEscapeChars: Record<string, string> = {
  '<': '&lt;',
  '>': '&gt;',
  '&': '&amp;',
  "'": '&apos;',
  '"': '&quot;',
};

export function escapeXML(text: string): string {
  return text.replace(/[<>&'"]/g, (character) => xmlEscapeChars[character]!);
}
