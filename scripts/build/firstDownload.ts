// Keeps the first download small: the build fails when a screen that should load on first use has landed in it, or the
// game in that of another page.
import { relative, sep } from 'node:path';
import type { Plugin } from 'vite';
import { lazyScreenModules } from '../checks/imports';
import { ROOT } from '../projectFiles';
import { PAGE_FILES } from './sitePages';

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

/** All that is in the chunks of these modules, and in those that they import, however indirectly. */
function loadedWith(wanted: readonly string[], chunks: readonly Chunk[]): string[] {
  const loaded = new Set(chunks.filter(({ modules }) => wanted.some((module) => modules.includes(module))));
  for (const { imports } of loaded) for (const chunk of chunks) if (imports.includes(chunk.fileName)) loaded.add(chunk);
  return [...loaded].flatMap(({ modules }) => modules);
}

/** The lazy screens, and their markup and style, that are loaded before the menu runs. */
export function earlyScreens(chunks: readonly Chunk[], lazyScreens: ReadonlySet<string>): string[] {
  return loadedWith(FIRST_MODULES, chunks).filter(
    (module) => LAZY_FILE.test(module) || lazyScreens.has(module.replace(/\.ts$/, '')),
  );
}

/** The other pages that bring the game along. */
export function heavyPages(chunks: readonly Chunk[]): string[] {
  const loadsGame = (page: string) => loadedWith([page], chunks).some((module) => FIRST_MODULES.includes(module));
  return PAGE_FILES.filter((page) => page !== 'index.html' && loadsGame(page));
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
      const heavy = heavyPages(chunks);
      if (heavy.length > 0) this.error(`They download the whole game: ${heavy.join(', ')}`);
    },
  };
}
