export interface DataURLContent {
  mimeType: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** Reads a data URL without a request, which a page's policy could forbid. */
export function readDataURL(dataURL: string): DataURLContent {
  const content = dataURL.slice(0, dataURL.length - getFragment(dataURL).length);
  const comma = content.indexOf(',');
  if (!content.startsWith('data:') || comma < 0) throw new Error('Not a data URL');
  const [mimeType = '', ...parameters] = content.slice('data:'.length, comma).split(';');
  const isBase64 = parameters.at(-1)?.trim().toLowerCase() === 'base64';
  const data = content.slice(comma + 1);
  return {
    mimeType: mimeType.trim().toLowerCase(),
    bytes: isBase64 ? readBase64(data) : decodePercents(data),
  };
}

/** Most are without percent signs, and photos are long. */
function readBase64(data: string): Uint8Array<ArrayBuffer> {
  const base64 = data.includes('%') ? new TextDecoder().decode(decodePercents(data)) : data;
  return Uint8Array.fromBase64(base64);
}

/** With its number sign, which ends a data URL's content too. */
export function getFragment(url: string): string {
  const start = url.indexOf('#');
  return start < 0 ? '' : url.slice(start);
}

const encoder = new TextEncoder();

/** The page owns what the encoder gives: each look at it from here is slow, so one copy is made. */
function encode(text: string): Uint8Array<ArrayBuffer> {
  return new Uint8Array(encoder.encode(text));
}

/** A percent sign that begins no code stands for itself. */
function decodePercents(text: string): Uint8Array<ArrayBuffer> {
  const bytes = encode(text);
  let length = 0;
  for (let i = 0; i < bytes.length; i++) {
    const high = bytes[i] === 0x25 ? readHexDigit(bytes[i + 1]) : -1;
    const low = high < 0 ? -1 : readHexDigit(bytes[i + 2]);
    if (low >= 0) i += 2;
    bytes[length++] = low < 0 ? bytes[i]! : high * 16 + low;
  }
  return bytes.subarray(0, length);
}

function readHexDigit(code = 0): number {
  const digit = code >= 0x30 && code <= 0x39 ? code - 0x30 : (code | 0x20) - 0x61 + 10;
  return digit >= 0 && digit < 16 ? digit : -1;
}

export function writeSVGDataURL(svg: string): string {
  return `data:image/svg+xml;base64,${encode(svg).toBase64()}`;
}
