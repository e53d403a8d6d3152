import { lineShorthands, textLineShorthands } from '../values/property-roles.ts';

const borderColors = ['top', 'right', 'bottom', 'left'].map((side) => `border-${side}-color`);

/** What the theme may change of each shorthand. */
const longhandsOfShorthands = new Map<string, readonly string[]>([
  [
    'background',
    [
      'background-color',
      'background-image',
      'background-repeat',
      'background-size',
      'background-clip',
    ],
  ],
  ...lineShorthands.map((line): [string, string[]] => [
    line,
    [`${line}-width`, `${line}-style`, `${line}-color`],
  ]),
  ['border', ['border-width', 'border-style', 'border-color', 'border-image-source']],
  ['border-color', borderColors],
  ['border-block-color', ['border-block-start-color', 'border-block-end-color']],
  ['border-inline-color', ['border-inline-start-color', 'border-inline-end-color']],
  ['list-style', ['list-style-image']],
]);

/** Whatever they hold is themed, or copied, as a whole. */
const wholeShorthands = new Set([
  ...textLineShorthands,
  'background-position',
  'border-image',
  ...['border', 'border-block', 'border-inline'].flatMap((line) => [
    `${line}-width`,
    `${line}-style`,
  ]),
]);

/** What a `background` sets besides, which nobody sees unless it has an image. */
const imageLonghands = ['background-attachment', 'background-origin', 'background-position'];

/** Nothing for a property that is no shorthand, or stays whole. */
export function getLonghands(property: string, value: string): readonly string[] | undefined {
  const longhands = longhandsOfShorthands.get(property);
  const hasImage = property === 'background' && /url\(|gradient\(/.test(value);
  return longhands && hasImage ? [...longhands, ...imageLonghands] : longhands;
}

/** The same down to the single sides of a border. */
export function getAllLonghands(property: string, value: string): readonly string[] {
  const longhands = getLonghands(property, value) ?? [];
  return longhands.flatMap((longhand) => getLonghands(longhand, value) ?? [longhand]);
}

export function getShorthands(): string[] {
  return [...longhandsOfShorthands.keys(), ...wholeShorthands];
}

export function isShorthand(property: string): boolean {
  return longhandsOfShorthands.has(property) || wholeShorthands.has(property);
}
