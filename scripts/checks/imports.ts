// Reads which modules a module imports, for the checks that follow imports.
import { existsSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { ROOT } from '../projectFiles';

export interface Import {
  /** A package's name, or a path from the project's root as it was written: a module has no `.ts`. */
  target: string;
  isPackage: boolean;
  /** A type leaves no trace in the build; a lazy import is loaded on first use. */
  kind: 'static' | 'lazy' | 'type';
}

const SCREEN_HOLDERS = 'src/flow/LazyScreens.ts';
const IMPORT = /^(?:import|export)(\s+type\b)?[^'";=]*?(?:\bfrom\s+|\s)'([^']+)'|(\btypeof )?\bimport\(\s*'([^']+)'/gm;

export function importsOf(file: string, source: string): Import[] {
  return [...source.matchAll(IMPORT)].map(([, typeOnly, statically, typeOf, lazily]) => {
    const written = statically ?? lazily;
    const kind = typeOnly || typeOf ? 'type' : statically ? 'static' : 'lazy';
    if (written.startsWith('@/')) return { target: `src/${written.slice(2)}`, isPackage: false, kind };
    if (written.startsWith('.')) return { target: posix.join(posix.dirname(file), written), isPackage: false, kind };
    return { target: written, isPackage: true, kind };
  });
}

/** Nothing for a file that is not there: the compiler reports those. */
export function readSource(file: string): string {
  const path = join(ROOT, file);
  return existsSync(path) ? readFileSync(path, 'utf8') : '';
}

/** The modules behind `game.screens`. */
export function lazyScreenModules(): Set<string> {
  const imports = importsOf(SCREEN_HOLDERS, readSource(SCREEN_HOLDERS));
  return new Set(imports.filter(({ kind }) => kind === 'lazy').map(({ target }) => target));
}
