// Where the project is and which files it has, for every script that walks the sources.
import { existsSync, readdirSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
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

/** The modules that make up the game: TypeScript under `src`, without the tests. */
export function gameModules(): string[] {
  return filesUnder('src').filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'));
}
