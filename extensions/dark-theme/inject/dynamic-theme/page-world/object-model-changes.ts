// Runs in the page's own world: sees the changes of single declarations and of a sheet's media.
import { wrapMember } from './wrapped-member.ts';

type DeclarationCallback = (declaration: CSSStyleDeclaration) => void;

/**
 * Calls back after a change that can matter to colours. Most pages never get at the declarations of
 * their rules, so there is nothing to watch before; then elements' own styles are reported too.
 */
export function watchDeclarations(onChange: DeclarationCallback): void {
  let isWatching = false;
  for (const { prototype } of [CSSStyleRule, CSSNestedDeclarations]) {
    wrapMember<typeof prototype>(prototype, 'style', 'get', (_rule, getNative) => {
      const style = getNative() as CSSStyleDeclaration;
      if (!isWatching) wrapDeclarations(style, onChange);
      isWatching = true;
      return style;
    });
  }
}

function wrapDeclarations(example: CSSStyleDeclaration, onChange: DeclarationCallback): void {
  for (const name of ['setProperty', 'removeProperty'] as const) {
    wrapMember(CSSStyleDeclaration.prototype, name, 'value', (declaration, callNative, args) => {
      const result = callNative(...args);
      onChange(declaration);
      return result;
    });
  }
  // The interface that has the properties has changed its name over time.
  const properties = Object.getPrototypeOf(example) as CSSStyleDeclaration;
  const names = Object.getOwnPropertyNames(properties).filter((name) => colorProperty.test(name));
  const setters: [CSSStyleDeclaration, string[]][] = [
    [CSSStyleDeclaration.prototype, ['cssText']],
    [properties, names],
  ];
  for (const [prototype, propertyNames] of setters) {
    for (const name of propertyNames as (keyof CSSStyleDeclaration)[]) {
      wrapMember(prototype, name, 'set', (declaration, setNative, [value]) => {
        setNative(value);
        onChange(declaration);
      });
    }
  }
}

const colorProperty =
  /color$|^(?:background|background-?image|border|border-?(?:top|right|bottom|left)|box-?shadow|fill|stroke)$/i;

/** Calls back after a change of the media text that a page asks a sheet itself for. */
export function watchSheetMedia(onChange: (sheet: CSSStyleSheet) => void): void {
  const sheets = new WeakMap<MediaList, CSSStyleSheet>();
  wrapMember<StyleSheet>(StyleSheet.prototype, 'media', 'get', (sheet, getNative) => {
    const media = getNative() as MediaList;
    if (sheet instanceof CSSStyleSheet) sheets.set(media, sheet);
    return media;
  });
  wrapMember(MediaList.prototype, 'mediaText', 'set', (media, setNative, [text]) => {
    setNative(text);
    const sheet = sheets.get(media);
    if (sheet) onChange(sheet);
  });
}
