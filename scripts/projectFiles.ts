// Where the project is and which files it has, for every script that walks the sources.
import { existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { dirname, join, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));

/** Every file below a folder, sorted, as paths from the project's root with forward slashes. */
export function filesUnder(folder: string): string[] {
  const start = join(ROOT, folder);
  if (!existsSync(start)) return [];
  return readdirSync(start, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(ROOT, join(entry.parentPath, entry.name)).split(sep).join('/'))
    .sort();
}

/** For what a script draws, renders or models: `path` is that under `public`. */
export function writePublicFile(path: string, content: Uint8Array | string): void {
  const target = join(ROOT, 'public', path);
  mkdirSync(dirname(target), { recursive: true });
  writeFileSync(target, content);
}

/** The modules that make up the game: TypeScript under `src`, without the tests. */
export function gameModules(): string[] {
  return filesUnder('src').filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'));
}
