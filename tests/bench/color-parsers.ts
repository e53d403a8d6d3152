// One bundle for the page, so that both parsers run in the same engine.
export { parse as parseByColorBits } from 'color-bits';
export {
  clearColorCache,
  parse,
  parseColorWithCache,
} from '../../extensions/dark-theme/shared/colors/parse.ts';
