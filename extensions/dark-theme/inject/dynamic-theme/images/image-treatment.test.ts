import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../../shared/settings.ts';
import { getImageTreatment } from './image-treatment.ts';
import type { ImageUse } from './image-treatment.ts';
import type { ImageDetails } from '../types.ts';

const image: ImageDetails = {
  src: 'https://example.com/a.png',
  dataURL: 'data:image/png;base64,',
  width: 20,
  height: 20,
  useViewBox: false,
  isStretched: false,
  isDark: false,
  isLight: false,
  isTransparent: false,
  isLarge: false,
  solidColor: null,
};
const icon = { isDark: true, isTransparent: true };
const paper = { isLight: true };
const large = { isLarge: true, dataURL: '' };
const white = { r: 255, g: 255, b: 255, a: 1 };

interface Case {
  name: string;
  details: Partial<ImageDetails>;
  use?: Partial<ImageUse>;
  dark: unknown;
  light?: unknown;
}

const filtered = { type: 'filter' };
const painted = { type: 'paint' };
const kept = { type: 'keep', request: null };
const request = (type: string): unknown => ({ type: 'keep', request: type });

test.each<Case>([
  { name: 'a dark icon', details: icon, dark: filtered, light: kept },
  { name: 'a large icon', details: { ...icon, ...large }, dark: request('invert') },
  { name: 'a thin line', details: { ...icon, width: 1 }, dark: kept },
  { name: 'a light picture', details: paper, dark: filtered, light: filtered },
  { name: 'a light photo', details: { ...paper, ...large }, dark: { type: 'hide' }, light: kept },
  {
    name: 'white',
    details: { ...paper, solidColor: white },
    dark: { type: 'fill', color: '#181a1b' },
  },
  { name: 'a colourful picture', details: {}, dark: kept, light: kept },
  {
    name: "another origin's icon",
    details: icon,
    use: { isOwn: false },
    dark: painted,
    light: kept,
  },
  {
    name: 'the same where none can be painted',
    details: icon,
    use: { isOwn: false, canPaint: () => false },
    dark: request('invert'),
    light: kept,
  },
  {
    name: "another origin's light picture",
    details: paper,
    use: { isOwn: false },
    dark: painted,
    light: painted,
  },
  {
    name: "another origin's colourful picture",
    details: {},
    use: { isOwn: false },
    dark: request('none'),
    light: kept,
  },
  {
    name: 'white on a page that shows no images of ours',
    details: { ...paper, solidColor: white },
    use: { canReplace: false },
    dark: { type: 'hide' },
  },
])('$name', ({ details, use, dark, light }) => {
  const treat = (mode: 0 | 1): unknown =>
    getImageTreatment(
      { ...image, ...details },
      { ...DEFAULT_THEME, mode },
      { isOwn: true, canReplace: true, canPaint: () => true, ...use },
    );
  expect(treat(1)).toMatchObject(dark as object);
  if (light) expect(treat(0)).toMatchObject(light as object);
});
