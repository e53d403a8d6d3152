/**
 * Google's web translation leaves the text inside these tags alone, so they travel under other
 * names.
 */
const OPENING_OR_CLOSING = /(<\/?)(code|pre|kbd)\b/gi;
const MASKED = /(<\/?)y-tr-(code|pre|kbd)\b/gi;

export function maskProtectedTags(html: string): string {
  return html.replace(OPENING_OR_CLOSING, (_tag, start: string, name: string) => {
    return `${start}y-tr-${name.toLowerCase()}`;
  });
}

export function unmaskProtectedTags(html: string): string {
  return html.replace(MASKED, (_tag, start: string, name: string) => start + name.toLowerCase());
}
