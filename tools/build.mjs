// Builds both extensions into dist/, one folder each, ready to be installed as they are.
import { cp, mkdir, rm } from 'node:fs/promises';
import { existsSync, watch } from 'node:fs';
import { dirname, extname, join, relative, resolve, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build, context } from 'esbuild';

const root = resolve(dirname(fileURLToPath(import.meta.url)), '..');

/**
 * Classic scripts run in pages and content scripts and must not leak names into them; modules
 * belong to the extension's own documents.
 */
const extensions = [
  {
    folder: 'dark-theme',
    scripts: ['inject/index.ts', 'inject/fallback.ts'],
    modules: ['background/index.ts'],
  },
  {
    folder: 'reading-assistant',
    scripts: ['network-proxy.ts', 'inject-page-script.ts', 'interface-shim.ts', 'page-script.ts'],
    modules: [],
  },
];

/** `import text from 'bundled:./file.ts'` gives the bundle of that entry as a text. */
const bundledText = {
  name: 'bundled-text',
  setup(plugin) {
    plugin.onResolve({ filter: /^bundled:/ }, ({ path, resolveDir }) => ({
      path: resolve(resolveDir, path.slice('bundled:'.length)),
      namespace: 'bundled',
    }));
    plugin.onLoad({ filter: /.*/, namespace: 'bundled' }, async ({ path }) => {
      const result = await build({
        ...common,
        entryPoints: [path],
        format: 'iife',
        sourcemap: false,
        write: false,
        metafile: true,
      });
      const watchFiles = Object.keys(result.metafile.inputs).map((file) => resolve(file));
      return { contents: result.outputFiles[0].text, loader: 'text', watchFiles };
    });
  },
};

const common = {
  absWorkingDir: root,
  bundle: true,
  target: 'firefox140',
  loader: { '.css': 'text' },
  logLevel: 'warning',
};

function bundleOptions({ folder, scripts, modules }) {
  const source = join(root, 'extensions', folder);
  const shared = {
    ...common,
    outbase: source,
    outdir: join(root, 'dist', folder),
    sourcemap: true,
    plugins: [bundledText],
  };
  const entries = (files) => files.map((file) => join(source, file)).filter(existsSync);
  return [
    { ...shared, format: 'iife', entryPoints: entries(scripts) },
    { ...shared, format: 'esm', entryPoints: entries(modules) },
  ].filter(({ entryPoints }) => entryPoints.length > 0);
}

/** Everything that is not code belongs to the extension as it stands. */
function isStaticFile(path) {
  return !['.ts', '.tsx', '.md'].includes(extname(path));
}

async function copyStaticFiles(folder) {
  const source = join(root, 'extensions', folder);
  await mkdir(join(root, 'dist', folder), { recursive: true });
  await cp(source, join(root, 'dist', folder), { recursive: true, filter: isStaticFile });
}

async function watchStaticFiles(folder) {
  const source = join(root, 'extensions', folder);
  watch(source, { recursive: true }, (_event, file) => {
    if (!file || !isStaticFile(file) || !existsSync(join(source, file))) return;
    void cp(join(source, file), join(root, 'dist', folder, file), { recursive: true });
    console.log(`copied ${relative(root, join(source, file)).split(sep).join('/')}`);
  });
}

await rm(join(root, 'dist'), { recursive: true, force: true });
await Promise.all(extensions.map(({ folder }) => copyStaticFiles(folder)));
const bundles = extensions.flatMap(bundleOptions);
if (process.argv.includes('--watch')) {
  const contexts = await Promise.all(bundles.map((options) => context(options)));
  await Promise.all(contexts.map((bundle) => bundle.watch()));
  await Promise.all(extensions.map(({ folder }) => watchStaticFiles(folder)));
  console.log('watching extensions/');
} else {
  await Promise.all(bundles.map((options) => build(options)));
}
