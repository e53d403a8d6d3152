// What the two extensions are built from, and how their code is bundled.
import { cpSync, statSync, watch } from 'node:fs';
import { cp, readdir, rm } from 'node:fs/promises';
import { dirname, extname, join, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build, context } from 'esbuild';
import { packedLanguageTables } from './packed-language-tables.mjs';
import { userscriptParts } from './userscript-parts.mjs';

export const root = resolve(dirname(fileURLToPath(import.meta.url)), '..');

/**
 * Classic scripts run in pages and content scripts and must not leak names into them; modules
 * belong to the extension's own documents.
 */
const extensions = [
  {
    folder: 'dark-theme',
    scripts: [
      'inject/fallback.ts',
      'inject/hidden-rules.ts',
      'inject/dynamic-theme/page-world/page-proxy.ts',
      'inject/index.ts',
      'inject/theming.ts',
    ],
    modules: [
      'background/index.ts',
      'ui/devtools/index.ts',
      'ui/options/index.ts',
      'ui/popup/index.ts',
      'ui/stylesheet-editor/index.ts',
    ],
  },
  {
    folder: 'reading-assistant',
    scripts: [
      'network-proxy.ts',
      'start-page-script.ts',
      'translators.ts',
      'page-script.ts',
      'page-world.ts',
      'remote/yarrowen.user.ts',
    ],
    modules: [],
  },
];

/** @type {import('esbuild').BuildOptions} */
const common = {
  absWorkingDir: root,
  bundle: true,
  target: 'firefox140',
  charset: 'utf8',
  loader: { '.css': 'text', '.png': 'dataurl' },
  logLevel: 'warning',
};

/** `import text from 'bundled:./file.ts'` gives the bundle of that entry as a text. */
const bundledText = {
  name: 'bundled-text',
  /** @param {import('esbuild').PluginBuild} plugin */
  setup(plugin) {
    plugin.onResolve({ filter: /^bundled:/ }, ({ path, resolveDir }) => ({
      path: resolve(resolveDir, path.slice('bundled:'.length)),
      namespace: 'bundled',
    }));
    plugin.onLoad({ filter: /.*/, namespace: 'bundled' }, async ({ path }) => {
      const { text, files } = await bundleToText(path);
      return { contents: text, loader: 'text', watchFiles: files };
    });
  },
};

/**
 * Bundles one file as a classic script. With a `globalName` the file's exports become a global
 * of that name.
 * @param {string} file
 * @param {string} [globalName]
 */
export async function bundleToText(file, globalName) {
  const result = await build({
    ...common,
    entryPoints: [resolve(root, file)],
    format: 'iife',
    globalName,
    plugins: [bundledText, packedLanguageTables],
    write: false,
    metafile: true,
  });
  const files = Object.keys(result.metafile.inputs).map((input) => resolve(root, input));
  return { text: result.outputFiles[0]?.text ?? '', files };
}

/**
 * @param {typeof extensions[number]} extension
 * @param {string} outputFolder
 * @returns {import('esbuild').BuildOptions[]}
 */
function bundleOptions({ folder, scripts, modules }, outputFolder) {
  const source = join(root, 'extensions', folder);
  const shared = {
    ...common,
    outbase: source,
    outdir: join(outputFolder, folder),
    sourcemap: true,
    plugins: [bundledText, packedLanguageTables, userscriptParts],
  };
  return [
    ...scripts.map((file) => ({ file, format: /** @type {const} */ ('iife') })),
    ...modules.map((file) => ({ file, format: /** @type {const} */ ('esm') })),
  ].map(({ file, format }) => ({ ...shared, format, entryPoints: [join(source, file)] }));
}

/**
 * Everything that is neither code nor its notes belongs to the extension as it stands, except the
 * glossaries, which readers fetch one by one, and the style sheets that the page script carries.
 * @param {string} path within the extension
 */
function isStaticFile(path) {
  return (
    !['.ts', '.tsx', '.md'].includes(extname(path)) &&
    !/^(core|glossaries|panel|tools)\b/.test(path)
  );
}

/** Where the browser looks for the texts of languages that have another code there. */
const localeCopies = {
  es_419: ['es_419', 'es_AR', 'es_CL', 'es_MX'],
  fil: ['fil', 'tl'],
  no: ['no', 'nb', 'nn'],
};

/**
 * The places of a static file in the built extension.
 * @param {string} path within the extension's source
 */
function getPlaces(path) {
  const copies = Object.entries(localeCopies).find(([locale]) =>
    path.startsWith(`_locales/${locale}/`),
  );
  if (!copies) return [path];
  const [locale, names] = copies;
  return names.map((name) => path.replace(`/${locale}/`, `/${name}/`));
}

/**
 * @param {string} folder
 * @param {string} outputFolder
 */
async function copyStaticFiles(folder, outputFolder) {
  const source = join(root, 'extensions', folder);
  const entries = await readdir(source, { recursive: true, withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => relative(source, join(entry.parentPath, entry.name)))
    .filter(isStaticFile);
  await Promise.all(
    files.flatMap((file) =>
      getPlaces(file).map((place) => cp(join(source, file), join(outputFolder, folder, place))),
    ),
  );
}

/**
 * @param {string} folder
 * @param {string} outputFolder
 */
function watchStaticFiles(folder, outputFolder) {
  const source = join(root, 'extensions', folder);
  watch(source, { recursive: true }, (_event, file) => {
    if (!file || !isStaticFile(file)) return;
    const path = join(source, file);
    // Also reported: folders, and files that are gone again.
    if (!statSync(path, { throwIfNoEntry: false })?.isFile()) return;
    for (const place of getPlaces(file)) cpSync(path, join(outputFolder, folder, place));
    console.log(`copied ${relative(root, path)}`);
  });
}

/**
 * Writes one folder for each extension, ready to be installed as it is.
 * @param {string} outputFolder
 */
export async function buildExtensions(outputFolder) {
  await Promise.all(
    extensions.map(({ folder }) =>
      rm(join(outputFolder, folder), { recursive: true, force: true }),
    ),
  );
  await Promise.all([
    ...extensions.map(({ folder }) => copyStaticFiles(folder, outputFolder)),
    ...extensions
      .flatMap((extension) => bundleOptions(extension, outputFolder))
      .map((options) => build(options)),
  ]);
}

/**
 * Builds, then builds again what changes.
 * @param {string} outputFolder
 */
export async function watchExtensions(outputFolder) {
  await buildExtensions(outputFolder);
  for (const extension of extensions) {
    watchStaticFiles(extension.folder, outputFolder);
    for (const options of bundleOptions(extension, outputFolder)) {
      await (await context(options)).watch();
    }
  }
}
