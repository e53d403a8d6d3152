/*
 * Gathers the CSS that the dynamic theme has put into the page into one text that can stand
 * without it. Most sections are the text of a style element, while the modified rules are read
 * from the live sheets, stripped of painted images and formatted. Blob addresses in them are then
 * swapped for data URLs, which is why the result comes as a promise.
 */
import { HOMEPAGE_URL } from '../shared/build-constants.ts';
import { formatCSS } from '../shared/css-text.ts';
import { unpaintImages } from './dynamic-theme/images/painted-images.ts';
import { StyleClass } from './dynamic-theme/marks.ts';
import { loadAsDataURL } from './dynamic-theme/resources/resource-loader.ts';

/**
 * String.raw keeps the backslashes of the drawing, while the address is still filled in.
 */
const banner = String.raw`/*
                    _.--""-.
                 .-'   .-'
               .'    .'         *
              /     /
             |     |
             |     |       .
             |     |
              \     \             .
               '.    '-.
                 '-._   ''--..-'
                     ''--...-'

  _   _            _   _ _
 | \ | | ___   ___| |_(_) |_   _ _ __ ___   ___ _ __
 |  \| |/ _ \ / __| __| | | | | | '_ ' _ \ / _ \ '_ \
 | |\  | (_) | (__| |_| | | |_| | | | | | |  __/ | | |
 |_| \_|\___/ \___|\__|_|_|\__,_|_| |_| |_|\___|_| |_|
${HOMEPAGE_URL}
*/

/*! Noctilumen generated CSS | ${HOMEPAGE_URL} */
`;

/** Gives the dynamic theme's CSS of this page as one text. */
export async function collectCSS(): Promise<string> {
  const pieces = [banner];

  // A style that is absent or empty leaves no label behind.
  function addSection(label: string, css: string | null | undefined): void {
    if (css) pieces.push(`/* ${label} */`, css, '');
  }

  addSection('Fallback Style', getStyleText(StyleClass.fallback));
  addSection('User-Agent Style', getStyleText(StyleClass.userAgent));
  addSection('Text Style', getStyleText(StyleClass.text));
  addSection('Invert Style', getStyleText(StyleClass.invert));
  addSection('Variables Style', getStyleText(StyleClass.variables));
  // Awaited before the next section is added, so the override style stays last, where it wins over
  // equal rules before it.
  addSection('Modified CSS', await replaceBlobs(formatCSS(getModifiedCSS())));
  addSection('Override Style', getStyleText(StyleClass.override));
  return pieces.join('\n');
}

function getStyleText(className: string): string | null | undefined {
  return document.querySelector(`.${className}`)?.textContent;
}

/** The modified rules are written through the sheets, so the elements hold no text. */
function getModifiedCSS(): string {
  return Array.from(document.querySelectorAll<HTMLStyleElement>(`.${StyleClass.sync}`))
    .flatMap(({ sheet }) => Array.from(sheet?.cssRules ?? []))
    .map((rule) => unpaintImages(rule.cssText))
    .filter(Boolean)
    .join('\n');
}

/**
 * Relies on the double quotes with which browsers write addresses in cssText.
 */
const blobRegex = /url\("(blob:[^"]*)"\)/g;

/** Blob addresses die with the page; the exported text carries their content instead. */
async function replaceBlobs(text: string): Promise<string> {
  // An address that occurs twice is loaded twice, so there is one result for each match, in the
  // same order.
  const urls = Array.from(text.matchAll(blobRegex), ([, url]) => url!);
  const dataURLs = await Promise.all(urls.map((url) => loadAsDataURL(url)));
  // Each match takes the next result from the front. A function is used because "$" has a meaning
  // in a replacement string.
  return text.replace(blobRegex, () => `url("${dataURLs.shift()}")`);
}
