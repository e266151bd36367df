// Builds the game when its sources have changed, and compresses it once so that the server never has to. `dist` may be
// in use meanwhile: it changes only when the new build is whole.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import { doInTurn } from '../inTurn.mjs';
import { filesUnder, ROOT } from '../projectFiles';
import { placeBuild } from './placeBuild';
import { PAGE_FILES } from './sitePages';

export const DIST = join(ROOT, 'dist');

const STAMP = join(DIST, '.built-from');
/** On the same disk, which a file needs to change in one step. The dot hides it from players. */
const NEXT = 'dist/.next';
const SOURCE_FOLDERS = ['src', 'public', 'translations', 'scripts/build', 'scripts/texts'];
const SOURCE_FILES = [...PAGE_FILES, 'pagbank-card.html', 'vite.config.ts', 'package-lock.json'];
const COMPRESSIBLE = /\.(html|js|css|json|svg|webmanifest|glb|wasm)$/;

function sourcesHash(): string {
  const hash = createHash('sha1');
  const files = [...SOURCE_FILES, ...SOURCE_FOLDERS.flatMap(filesUnder)].filter((file) => !file.endsWith('.test.ts'));
  for (const file of files) hash.update(file).update(readFileSync(join(ROOT, file)));
  // Those of the bundler itself change nothing in the game.
  const settings = Object.entries(process.env).filter(([name]) => /^VITE_(?!CONFIG_)/.test(name));
  return hash.update(JSON.stringify(settings.sort())).digest('hex');
}

async function compress(file: string): Promise<void> {
  const path = join(ROOT, file);
  const bytes = readFileSync(path);
  writeFileSync(`${path}.br`, await promisify(brotliCompress)(bytes));
  writeFileSync(`${path}.gz`, await promisify(gzip)(bytes, { level: 9 }));
}

export async function buildWhenChanged(): Promise<void> {
  const hash = sourcesHash();
  const isBuilt = () => existsSync(STAMP) && readFileSync(STAMP, 'utf8') === hash;
  await doInTurn('build', isBuilt, async () => {
    console.error('Building the game…');
    await buildForProduction();
    await Promise.all(
      filesUnder(NEXT)
        .filter((file) => COMPRESSIBLE.test(file))
        .map(compress),
    );
    placeBuild(join(ROOT, NEXT), DIST);
    writeFileSync(STAMP, hash);
  });
}

/** The bundler takes its mode from NODE_ENV, which a test runner or a development server in this process has set. */
async function buildForProduction(): Promise<void> {
  const { build } = await import('vite');
  const callersMode = process.env.NODE_ENV ?? 'development';
  process.env.NODE_ENV = 'production';
  try {
    await build({ root: ROOT, logLevel: 'warn', build: { outDir: NEXT, emptyOutDir: true } });
  } finally {
    process.env.NODE_ENV = callersMode;
  }
}
