// The game and the workbench, bundled as they stand. Served by the development server a page loads 2,500 modules one by
// one, which costs more than most browser tests do; a bundle is made in seconds and serves them all.
import { readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { build, normalizePath, type Plugin } from 'vite';
import { workbenchPage } from '../build/devRoutes';
import { filesUnder, ROOT } from '../projectFiles';

const WORKBENCH = join(ROOT, 'workbench/index.html');
/** Tests and walks that reach into a running page import modules there by their place among the sources. */
const REACHES_IN = ['tests/browser', 'scripts/browser', 'workbench/walks'];
const IMPORT_IN_PAGE = /import\([^)]*?(\/(?:src|scripts)\/[\w/]+\.ts)/g;

function importedInPages(): string[] {
  const sources = REACHES_IN.flatMap(filesUnder).map((file) => readFileSync(join(ROOT, file), 'utf8'));
  return [...new Set(sources.flatMap((text) => Array.from(text.matchAll(IMPORT_IN_PAGE), ([, path]) => path)))];
}

const outputOf = (path: string): string => `${path}.js`;

/** Gives the workbench a page of the build, and every page the way from a module's place to its bundled self. */
function sourceAddresses(paths: readonly string[]): Plugin {
  const imports = Object.fromEntries(paths.map((path) => [path, outputOf(path)]));
  return {
    name: 'corvena:source-addresses',
    enforce: 'post',
    // As in development no body comes from the device's database, which keeps real time.
    config: () => ({ define: { 'import.meta.env.VITE_BODY_CODE': '""' } }),
    resolveId: (id) => (id === WORKBENCH ? id : undefined),
    load: (id) => (id === WORKBENCH ? workbenchPage() : undefined),
    transformIndexHtml: () => [
      { tag: 'script', attrs: { type: 'importmap' }, children: JSON.stringify({ imports }), injectTo: 'head-prepend' },
    ],
  };
}

/** Minified as for players if `forPlayers`; a test's faults are easier to read without. */
export async function bundleSite(outDir: string, forPlayers = false): Promise<void> {
  const paths = importedInPages();
  await build({
    root: ROOT,
    logLevel: 'warn',
    plugins: [sourceAddresses(paths)],
    build: {
      outDir,
      emptyOutDir: true,
      minify: forPlayers ? undefined : false,
      reportCompressedSize: false,
      rolldownOptions: {
        input: [WORKBENCH, ...paths.map((path) => join(ROOT, path))],
        preserveEntrySignatures: 'allow-extension',
        output: {
          entryFileNames: ({ facadeModuleId }) => outputOf(normalizePath(relative(ROOT, facadeModuleId ?? ''))),
        },
      },
    },
  });
}
