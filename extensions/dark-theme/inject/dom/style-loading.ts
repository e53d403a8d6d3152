/**
 * Whether the page waits for style sheets before it shows itself. To ask for a computed style or a
 * size then would make the browser show it bare.
 */
export function isStyleLoading(): boolean {
  if (document.readyState === 'complete') return false;
  const links = document.querySelectorAll<HTMLLinkElement>('link[rel~="stylesheet" i]');
  return Array.from(links).some(
    ({ sheet, disabled, href, media }) => !sheet && !disabled && href && matchMedia(media).matches,
  );
}
