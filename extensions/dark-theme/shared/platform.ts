interface UserAgentData {
  brands?: { brand: string; version: string }[];
  platform?: string;
  mobile?: boolean;
}

const browserInfo: (Navigator & { userAgentData?: UserAgentData }) | undefined =
  typeof navigator === 'undefined' ? undefined : navigator;
const clientHints = browserInfo?.userAgentData;

function getUserAgent(): string {
  if (clientHints?.brands) {
    return clientHints.brands
      .map(({ brand, version }) => `${brand.toLowerCase()} ${version}`)
      .join(' ');
  }
  return browserInfo?.userAgent.toLowerCase() ?? 'some useragent';
}

function getPlatform(): string {
  const platform = clientHints?.platform || browserInfo?.platform;
  return platform?.toLowerCase() ?? 'some platform';
}

const userAgent = getUserAgent();
const platform = getPlatform();

export const isWindows = platform.startsWith('win');
export const isMacOS = platform.startsWith('mac');
// On tablets Firefox says "Tablet" in place of "Mobile".
export const isMobile = clientHints
  ? Boolean(clientHints.mobile)
  : /mobile|android/.test(userAgent);

/** Empty when the user agent names no version, which `compareChromeVersions` takes as newer. */
export const firefoxVersion = /(?:firefox|librewolf)[/ ]([^ ]+)/.exec(userAgent)?.[1] ?? '';

export const isLayerRuleSupported = typeof CSSLayerBlockRule === 'function';
/** An element's own style would tell it too, but takes a millisecond to get at. */
export const isCSSColorSchemePropSupported =
  typeof CSS !== 'undefined' && CSS.supports('color-scheme', 'dark');

/**
 * Compares dotted versions by the parts of the first: 102 equals 102.0, 102.0.1 is newer. A part
 * that is no number counts as newer, so an unknown version gets the behaviour of new browsers.
 */
export function compareChromeVersions(a: string, b: string): -1 | 0 | 1 {
  const otherParts = b.split('.').map((part) => parseInt(part, 10));
  for (const [index, text] of a.split('.').entries()) {
    const part = parseInt(text, 10);
    const other = otherParts[index] ?? NaN;
    if (part !== other) return part < other ? -1 : 1;
  }
  return 0;
}

/** A code such as "en-US" or "zh-CN". */
export function getUILanguage(): string {
  const code =
    typeof browser !== 'undefined' && typeof browser.i18n?.getUILanguage === 'function'
      ? browser.i18n.getUILanguage()
      : (browserInfo?.language.split('-')[0] ?? 'en');
  return code.endsWith('-mac') ? code.slice(0, -'-mac'.length) : code;
}
