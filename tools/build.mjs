// Builds both extensions into dist/, or into the folder that BUILD_FOLDER names.
import { join, resolve } from 'node:path';
import { buildExtensions, root, watchExtensions } from './bundles.mjs';

const outputFolder = resolve(process.env.BUILD_FOLDER ?? join(root, 'dist'));

if (process.argv.includes('--watch')) {
  await watchExtensions(outputFolder);
  console.log('watching extensions/');
} else {
  await buildExtensions(outputFolder);
}
