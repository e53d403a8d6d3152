const CODE_SPACE = 32;
const CODE_PERCENT = 37;
const CODE_COMMA = 44;
const CODE_POINT = 46;
const CODE_SLASH = 47;
const CODE_0 = 48;
const CODE_9 = 57;

const MAX_INTEGER_DIGITS = 3;

/**
 * Reads the channels that a custom property holds for use inside rgb(): "255, 128, 0" or
 * "255 128 0 / 50%". It sees every custom property of a page, nearly all of which are something
 * else, so it goes through the character codes and leaves at the first that doesn't fit.
 */
export function getRGBValues(text: string): [number, number, number, number] | null {
  const values: [number, number, number, number] = [0, 0, 0, 1];
  let channel = -1;
  let isInNumber = false;
  let hasDigit = false;
  let integerDigits = 0;
  /** -1 before the point. */
  let decimals = -1;
  let separator = CODE_SPACE;

  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    const isDigit = code >= CODE_0 && code <= CODE_9;

    if (isDigit || code === CODE_POINT) {
      if (!isInNumber) {
        channel++;
        if (channel > 3) return null;
        values[channel] = 0;
        isInNumber = true;
        integerDigits = 0;
        decimals = -1;
      }
      if (!isDigit) {
        if (decimals > 0) return null;
        decimals = 0;
      } else if (decimals < 0) {
        integerDigits++;
        if (integerDigits > MAX_INTEGER_DIGITS) return null;
        values[channel] = values[channel]! * 10 + code - CODE_0;
      } else {
        decimals++;
        values[channel]! += (code - CODE_0) / 10 ** decimals;
      }
      hasDigit ||= isDigit;
      continue;
    }

    switch (code) {
      case CODE_PERCENT:
        if (!isInNumber || !hasDigit || separator === CODE_COMMA) return null;
        values[channel] =
          channel < 3 ? Math.round((values[channel]! * 255) / 100) : values[channel]! / 100;
        break;
      case CODE_SPACE:
        if (channel === 0) separator = CODE_SPACE;
        break;
      case CODE_COMMA:
        if (channel < 0) return null;
        separator = CODE_COMMA;
        break;
      case CODE_SLASH:
        if (channel !== 2 || separator !== CODE_SPACE) return null;
        break;
      default:
        return null;
    }
    isInNumber = false;
  }

  return channel >= 2 && hasDigit ? values : null;
}
