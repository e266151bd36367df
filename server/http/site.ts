// Serves the built game: compressed where the build left a compressed twin, and cached for good where the name
// carries a hash of the content.
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Handler } from 'hono';
import { getMimeType } from 'hono/utils/mime';

const HASHED_FOLDER = 'assets';
const ENCODINGS = [
  { name: 'br', suffix: '.br' },
  { name: 'gzip', suffix: '.gz' },
] as const;

/** Never starts with a dot, so no path climbs out of the folder or reaches a hidden file. */
const PLAIN_NAME = /^[\w-][\w.-]*$/;

async function fileFacts(path: string) {
  const facts = await stat(path).catch(() => undefined);
  return facts?.isFile() ? facts : undefined;
}

async function smallestAccepted(path: string, accepted: string) {
  for (const { name, suffix } of ENCODINGS) {
    if (accepted.includes(name) && (await fileFacts(path + suffix))) return { path: path + suffix, encoding: name };
  }
  return { path, encoding: undefined };
}

export function siteFiles(folder: string): Handler {
  return async (c) => {
    const names = c.req.path === '/' ? ['index.html'] : c.req.path.slice(1).split('/');
    const path = join(folder, ...names);
    const facts = names.every((name) => PLAIN_NAME.test(name)) ? await fileFacts(path) : undefined;
    if (!facts) return c.notFound();

    const version = `W/"${facts.size}-${facts.mtimeMs}"`;
    c.header('ETag', version);
    c.header('Vary', 'Accept-Encoding');
    c.header('Cache-Control', names[0] === HASHED_FOLDER ? 'public, max-age=31536000, immutable' : 'no-cache');
    if (c.req.header('If-None-Match') === version) return c.body(null, 304);

    const file = await smallestAccepted(path, c.req.header('Accept-Encoding') ?? '');
    c.header('Content-Type', getMimeType(path) ?? 'application/octet-stream');
    c.header('Content-Encoding', file.encoding);
    return c.body(new Uint8Array(await readFile(file.path)));
  };
}
