// Serves the built game: compressed where the build left a compressed twin, in byte ranges for music, and cached for
// good where the name carries a hash of the content. The build dates each file by its content, and so the ETags too.
import { statSync } from 'node:fs';
import { extname, join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Handler, Hono } from 'hono';

const HASHED_FOLDER = 'assets';
/** An address with a version may outlive its content, as the music's do. */
const LIFETIME = {
  hashed: 'public, max-age=31536000, immutable',
  versioned: 'public, max-age=86400',
  other: 'no-cache',
};
/** The types that the library does not know, or knows as video. */
const OWN_TYPES: Readonly<Record<string, string>> = { '.m4a': 'audio/mp4', '.webm': 'audio/webm' };
/** Their policies forbid other sites to show them in a frame, which a page cannot say for itself. */
const NEVER_FRAMED = ['ponte/index.html', 'ponte/tiktok.html'];
/** Never starts with a dot, so no path climbs out of the folder or reaches a hidden file. */
const PLAIN_NAME = /^[\w-][\w.-]*$/;

function lifetimeOf(file: string, version: string | undefined): string {
  if (file.startsWith(`${HASHED_FOLDER}/`)) return LIFETIME.hashed;
  // A page is asked for with a version when it has to be new.
  return version && !file.endsWith('.html') ? LIFETIME.versioned : LIFETIME.other;
}

function fileFacts(path: string) {
  try {
    const facts = statSync(path);
    return facts.isFile() ? facts : undefined;
  } catch {
    return undefined;
  }
}

/** The library believes any range, so it is given only one that lies within the file; for any other, the whole. */
function soundRange(asked: string | undefined, size: number): string | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(asked ?? '') ?? [];
  if (!from && !to) return undefined;
  const first = from ? Number(from) : Math.max(0, size - Number(to));
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return first <= last ? `bytes=${first}-${last}` : undefined;
}

export function siteFiles(folder: string): Handler {
  const files = new Hono().use(serveStatic({ root: folder, precompressed: true }));
  return async (c) => {
    const names = c.req.path.replace(/\/$/, '/index.html').slice(1).split('/');
    if (!names.every((name) => PLAIN_NAME.test(name))) return c.notFound();
    const facts = fileFacts(join(folder, ...names));
    // A folder's page names its neighbours from within the folder, so its address has to end with the slash.
    if (!facts && fileFacts(join(folder, ...names, 'index.html'))) {
      return c.redirect(`/${names.join('/')}/${new URL(c.req.url).search}`);
    }
    if (!facts) return c.notFound();

    const headers = {
      ETag: `W/"${facts.size}-${facts.mtimeMs}"`,
      Vary: 'Accept-Encoding',
      'Accept-Ranges': 'bytes',
      'Cache-Control': lifetimeOf(names.join('/'), c.req.query('v')),
      ...(NEVER_FRAMED.includes(names.join('/')) && { 'Content-Security-Policy': "frame-ancestors 'none'" }),
    };
    if (c.req.header('If-None-Match') === headers.ETag) return c.body(null, 304, headers);

    const range = soundRange(c.req.header('Range'), facts.size);
    const wish = range ? { Range: range } : { 'Accept-Encoding': c.req.header('Accept-Encoding') ?? '' };
    const path = `/${names.join('/')}`;
    const file = await files.request(path, { method: c.req.method, headers: new Headers(Object.entries(wish)) });
    for (const [name, value] of Object.entries(headers)) file.headers.set(name, value);
    if (OWN_TYPES[extname(path)]) file.headers.set('Content-Type', OWN_TYPES[extname(path)]);
    // The library dates a range by the file's birth, which would make it stale in every cache.
    file.headers.delete('Date');
    return file;
  };
}
