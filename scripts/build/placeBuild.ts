// Puts a finished build in the place of the one that players are using. Each file changes at once, and after all that
// it names, so no request meets a gap or half a build. The folder itself stays, since another server may have it open.
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, relative, sep } from 'node:path';

/** Pages that are still open go on asking for these. Their names carry a hash, so none is ever out of date. */
const KEPT_FOLDER = 'assets/';
const KEPT_MS = 24 * 60 * 60 * 1000;
/** When each of them was replaced. The dot hides the file from players. */
const REPLACED = '.replaced';
/** Pages come after everything else, and last the file that makes open pages reload. */
const LAST = [/\.html(\.|$)/, /^version\.json/];

const turnOf = (file: string): number => LAST.findIndex((pattern) => pattern.test(file));
/** Backwards, a file follows its compressed twins, so no cache keeps an old twin under the new file's date. */
const inTurn = (a: string, b: string): number => turnOf(a) - turnOf(b) || (a < b ? 1 : -1);

function filesIn(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(folder, join(entry.parentPath, entry.name)).split(sep).join('/'));
}

/**
 * Servers tell browsers by a file's date whether it has changed. So the date is made of the content, somewhere between
 * 1970 and 2004: what is the same in the next release, or on another machine, is not downloaded again.
 */
function dateByContent(path: string): void {
  const seconds = createHash('sha1').update(readFileSync(path)).digest().readUInt32BE() >>> 2;
  utimesSync(path, seconds, seconds);
}

export function placeBuild(from: string, site: string, now = Date.now()): void {
  const fresh = filesIn(from);
  for (const file of fresh.sort(inTurn)) {
    mkdirSync(dirname(join(site, file)), { recursive: true });
    dateByContent(join(from, file));
    renameSync(join(from, file), join(site, file));
  }
  rmSync(from, { recursive: true });
  dropReplaced(site, new Set(fresh), now);
}

function dropReplaced(site: string, fresh: ReadonlySet<string>, now: number): void {
  const record = join(site, REPLACED);
  const before: Record<string, number> = existsSync(record) ? JSON.parse(readFileSync(record, 'utf8')) : {};
  const kept: Record<string, number> = {};
  for (const file of filesIn(site)) {
    if (fresh.has(file)) continue;
    const replacedAt = before[file] ?? now;
    if (file.startsWith(KEPT_FOLDER) && now - replacedAt < KEPT_MS) kept[file] = replacedAt;
    else rmSync(join(site, file));
  }
  writeFileSync(record, JSON.stringify(kept));
}
