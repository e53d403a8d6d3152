// Renders the icons from their SVG files, and the QR code. Run it with `npx tsx`; it needs
// `rsvg-convert` (Debian: librsvg2-bin).
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { renderSVG } from 'uqr';
import { MOBILE_URL } from '../extensions/dark-theme/shared/build-constants.ts';
import { root } from './bundles.mjs';

const pictures = [
  { folder: 'dark-theme/icons', drawing: 'nx', sizes: [16, 48, 128] },
  { folder: 'dark-theme/icons', drawing: 'nx_active', sizes: [19, 38] },
  { folder: 'dark-theme/icons', drawing: 'nx_active_light', sizes: [19, 38] },
  { folder: 'reading-assistant/assets', drawing: 'badge', sizes: [48, 128] },
];

/** Pictures that the code names without their size. */
const unsized = [
  { folder: 'reading-assistant/assets', drawing: 'icon', size: 128 },
  { folder: 'reading-assistant/assets', drawing: 'santa hat', size: 96 },
];

for (const { folder, drawing, sizes } of pictures) {
  for (const size of sizes) render(folder, drawing, `${drawing}_${size}`, size);
}
for (const { folder, drawing, size } of unsized) render(folder, drawing, drawing, size);
render('dark-theme', 'icons/nx', 'ui/assets/images/noctilumen-icon-256x256', 256);
const code = join(root, 'extensions/dark-theme/ui/assets/images/mobile-qr-code-firefox.png');
execFileSync('rsvg-convert', ['--width=264', `--output=${code}`], { input: renderSVG(MOBILE_URL) });

/**
 * @param {string} folder
 * @param {string} drawing
 * @param {string} picture
 * @param {number} size
 */
function render(folder, drawing, picture, size) {
  const path = join(root, 'extensions', folder);
  const target = join(path, `${picture}.png`);
  const options = [`--width=${size}`, `--height=${size}`, `--output=${target}`];
  execFileSync('rsvg-convert', [...options, join(path, `${drawing}.svg`)]);
}
