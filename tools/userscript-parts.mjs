// The assistant's page script finds its interface by free names instead of imports, and under a
// userscript manager the page translators too.
import { readdir, readFile } from 'node:fs/promises';
import { dirname, join, parse, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';

const source = resolve(dirname(fileURLToPath(import.meta.url)), '../extensions/reading-assistant');
const translatorFile = join(source, 'translators.ts');

/** @typedef {import('esbuild').PluginBuild} PluginBuild */

/** @type {Record<string, (plugin: PluginBuild) => Promise<void>>} */
const parts = {
  'page-world.ts': async ({ initialOptions }) => {
    initialOptions.inject = [join(source, 'interface-shim.ts')];
  },
  'translators.ts': async ({ initialOptions }) => {
    const { SCRIPT_VERSION } = await importHeader();
    initialOptions.banner = { js: `/* Yarrowen ${SCRIPT_VERSION}: dictionary file */` };
    // The exports become names of the scope that both scripts run in.
    const { exports } = await inspect(translatorFile);
    initialOptions.globalName = 'pageTranslators';
    initialOptions.footer = { js: `var { ${exports.join(', ')} } = pageTranslators;` };
  },
  'page-script.ts': (plugin) => addHeader(plugin, { path: 'page-script.js' }),
  'remote/yarrowen.user.ts': async (plugin) => {
    const { RAW_FILES_URL } = await importHeader();
    const requires = [`${RAW_FILES_URL}/translators.js`];
    await addHeader(plugin, { path: 'remote/yarrowen.user.js', requires });
    await takeTranslatorsFromOutside(plugin);
  },
};

/** An esbuild plugin that leaves every other entry alone. */
export const userscriptParts = {
  name: 'userscript-parts',
  /** @param {PluginBuild} plugin */
  async setup(plugin) {
    const [entry] = /** @type {string[]} */ (plugin.initialOptions.entryPoints);
    const setUp = parts[relative(source, entry ?? '').replaceAll('\\', '/')];
    if (!setUp) return;
    // Nobody would find a map: a manager runs several of them as one text, and in the page's own world
    // the browser hides where a script comes from.
    plugin.initialOptions.sourcemap = false;
    await setUp(plugin);
  },
};

/**
 * @param {PluginBuild} plugin
 * @param {{ path: string, requires?: string[] }} script
 */
async function addHeader({ initialOptions }, script) {
  const { createUserscriptHeader } = await importHeader();
  initialOptions.banner = { js: createUserscriptHeader(script) };
  initialOptions.footer = { js: await readLicenses() };
}

/** Managers fetch a script alone, without the folder in which the extension has these. */
async function readLicenses() {
  const folder = join(source, 'licenses');
  const notices = (await readdir(folder)).toSorted().map(async (file) => {
    const text = await readFile(join(folder, file), 'utf8');
    return `/* The license of ${parse(file).name}, which is part of this script:\n\n${text}\n*/`;
  });
  return (await Promise.all(notices)).join('\n');
}

/**
 * Replaces each module that the translator file exports from by names of the outer scope, where that
 * file has put them.
 * @param {PluginBuild} plugin
 */
async function takeTranslatorsFromOutside(plugin) {
  const { imports } = await inspect(translatorFile);
  plugin.onResolve({ filter: /^\./ }, ({ path, resolveDir }) => {
    const file = resolve(resolveDir, path);
    // The path stands in a comment of the bundle, so it starts where every builder's does.
    const outside = imports.find((module) => resolve(source, module) === file);
    return outside ? { path: outside, namespace: 'outside' } : undefined;
  });
  plugin.onLoad({ filter: /.*/, namespace: 'outside' }, async ({ path }) => {
    const { exports } = await inspect(join(source, path));
    const lines = exports.map((name, i) => `const _${i} = ${name}; export { _${i} as ${name} };`);
    return { contents: lines.join('\n') };
  });
}

/**
 * Lists what a module exports and the files that it imports, by their paths within the assistant.
 * @param {string} file
 */
async function inspect(file) {
  const { metafile } = await build({
    absWorkingDir: source,
    entryPoints: [file],
    bundle: true,
    format: 'esm',
    loader: { '.css': 'text' },
    outdir: source,
    write: false,
    metafile: true,
  });
  const [output] = Object.values(metafile.outputs);
  const input = metafile.inputs[relative(source, file).replaceAll('\\', '/')];
  return {
    exports: output?.exports ?? [],
    imports: input?.imports.map(({ path }) => path) ?? [],
  };
}

/** @returns {Promise<typeof import('../extensions/reading-assistant/userscript-header.ts')>} */
async function importHeader() {
  const { outputFiles } = await build({
    entryPoints: [join(source, 'userscript-header.ts')],
    bundle: true,
    format: 'esm',
    write: false,
  });
  const text = Buffer.from(outputFiles[0]?.contents ?? '').toString('base64');
  // oxlint-disable-next-line no-unsanitized/method -- our own code, bundled just now
  return import(`data:text/javascript;base64,${text}`);
}
