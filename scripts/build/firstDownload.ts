// Keeps the first download small: the build fails when a screen that should load on first use has landed in it.
import { relative, sep } from 'node:path';
import type { Plugin } from 'vite';
import { lazyScreenModules } from '../checks/imports';
import { ROOT } from '../projectFiles';

export interface Chunk {
  fileName: string;
  /** The chunks that it imports statically. */
  imports: readonly string[];
  /** From the project's root. */
  modules: readonly string[];
}

/** The menu cannot run without these, however they are loaded. */
const FIRST_MODULES = ['src/main.ts', 'src/boot/bootGame.ts'];
/** The screens' markup and style, and whole rooms: the apps' title, the factory kits, the siege and the venues. */
const LAZY_FILE = /\.lazy\.(html|css)$|^src\/(boot\/title|cars\/kits|lobby\/scenes\/siege|scenery\/venues)\//;

/** The lazy screens, and their markup and style, that are loaded before the menu runs. */
export function earlyScreens(chunks: readonly Chunk[], lazyScreens: ReadonlySet<string>): string[] {
  const first = new Set(chunks.filter(({ modules }) => FIRST_MODULES.some((module) => modules.includes(module))));
  for (const { imports } of first) for (const chunk of chunks) if (imports.includes(chunk.fileName)) first.add(chunk);
  return [...first]
    .flatMap(({ modules }) => modules)
    .filter((module) => LAZY_FILE.test(module) || lazyScreens.has(module.replace(/\.ts$/, '')));
}

const projectPath = (id: string): string => relative(ROOT, id.split('?')[0]).split(sep).join('/');

export function firstDownload(): Plugin {
  return {
    name: 'corvena:first-download',
    generateBundle(_options, bundle) {
      const chunks = Object.values(bundle)
        .filter((file) => file.type === 'chunk')
        .map(({ fileName, imports, moduleIds }) => ({ fileName, imports, modules: moduleIds.map(projectPath) }));
      const early = earlyScreens(chunks, lazyScreenModules());
      if (early.length > 0) this.error(`In the first download, but meant to load on first use:\n${early.join('\n')}`);
    },
  };
}
