/** All that books need of the library: an import on demand bundles everything a module exports. */
export { strToU8, zipSync } from 'fflate';
