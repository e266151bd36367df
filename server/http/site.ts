// Serves the built game: compressed where the build left a compressed twin, in byte ranges for music, and cached for
// good where the name carries a hash of the content. The build dates each file by its content, and so the ETags too.
import { readFileSync, type Stats, statSync } from 'node:fs';
import { open } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { ReadableStream } from 'node:stream/web';
import type { Context, Handler } from 'hono';
import { getMimeType } from 'hono/utils/mime';
import type { BackEnd } from '../BackEnd';
import { addressOf } from './callerAddress';

const HASHED_FOLDER = 'assets';
/** An address with a version may outlive its content, as the music's do. */
const LIFETIME = {
  hashed: 'public, max-age=31536000, immutable',
  versioned: 'public, max-age=86400',
  other: 'no-cache',
};
/** The types that the library does not know, or knows as video. */
const OWN_TYPES: Readonly<Record<string, string>> = { '.m4a': 'audio/mp4', '.webm': 'audio/webm' };
/** The twins that the build leaves beside what can be compressed, the shortest first. */
const TWINS = [
  ['br', '.br'],
  ['gzip', '.gz'],
] as const;
/**
 * A larger file is sent in pieces of this size. Each takes a turn, and waits until the one before has been read. Thousands
 * of phones may be loading on slow lines, and what they have yet to read must fit into `BackEnd.answers`.
 */
const PIECE_BYTES = 64 * 1024;
/** Their policies forbid other sites to show them in a frame, which a page cannot say for itself. */
const NEVER_FRAMED = ['ponte/index.html', 'ponte/tiktok.html'];
/** Never starts with a dot, so no path climbs out of the folder or reaches a hidden file. */
const PLAIN_NAME = /^[\w-][\w.@-]*$/;

function lifetimeOf(file: string, version: string | undefined): string {
  if (file.startsWith(`${HASHED_FOLDER}/`)) return LIFETIME.hashed;
  // A page is asked for with a version when it has to be new.
  return version && !file.endsWith('.html') ? LIFETIME.versioned : LIFETIME.other;
}

const versionOf = ({ size, mtimeMs }: Stats) => `${size}-${mtimeMs}`;

function fileFacts(path: string) {
  try {
    const facts = statSync(path);
    return facts.isFile() ? facts : undefined;
  } catch {
    return undefined;
  }
}

interface Span {
  first: number;
  last: number;
}

/** Only a range that lies within the file; for any other, the whole is sent. */
function soundRange(asked: string | undefined, size: number): Span | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(asked ?? '') ?? [];
  if (!from && !to) return undefined;
  const first = from ? Number(from) : Math.max(0, size - Number(to));
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return first <= last ? { first, last } : undefined;
}

interface Content extends Span {
  path: string;
  facts: Stats;
  status: 200 | 206;
  headers: Record<string, string>;
}

function wholeFile(path: string, facts: Stats, headers: Content['headers'] = {}): Content {
  return { path, facts, first: 0, last: facts.size - 1, status: 200, headers };
}

/** The part of a file that was asked for, or the whole, compressed if it can be. */
function contentOf(path: string, facts: Stats, { req }: Context): Content {
  const range = soundRange(req.header('Range'), facts.size);
  if (range) {
    const headers = { 'Content-Range': `bytes ${range.first}-${range.last}/${facts.size}` };
    return { path, facts, ...range, status: 206, headers };
  }
  for (const [encoding, ending] of TWINS) {
    const twin = req.header('Accept-Encoding')?.includes(encoding) && fileFacts(path + ending);
    if (twin) return wholeFile(path + ending, twin, { 'Content-Encoding': encoding });
  }
  return wholeFile(path, facts);
}

/** When an update has replaced the file since the answer began, it breaks off: a browser keeps only what is whole. */
async function readPiece({ path, facts }: Content, at: number, bytes: number): Promise<Buffer> {
  const file = await open(path);
  try {
    if (versionOf(await file.stat()) !== versionOf(facts)) throw new Error(`${path} was replaced during a download.`);
    const { buffer, bytesRead } = await file.read(Buffer.allocUnsafeSlow(bytes), 0, bytes, at);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/** Thousands may ask for a file at once and take none of it, so nothing is read ahead, nor left open meanwhile. */
async function* piecesOf(content: Content, takeTurn: () => Promise<void>) {
  const { first, last } = content;
  for (let at = first; at <= last; at += PIECE_BYTES) {
    await takeTurn();
    yield await readPiece(content, at, Math.min(PIECE_BYTES, last + 1 - at));
  }
}

export function siteFiles({ turns, settings }: BackEnd, folder: string): Handler {
  return async (c) => {
    const takeTurn = () => turns.take('requests', addressOf(settings, c), 'files');
    await takeTurn();
    const names = c.req.path.replace(/\/$/, '/index.html').slice(1).split('/');
    if (!names.every((name) => PLAIN_NAME.test(name))) return c.notFound();
    const path = join(folder, ...names);
    const facts = fileFacts(path);
    // A folder's page names its neighbours from within the folder, so its address has to end with the slash.
    if (!facts && fileFacts(join(path, 'index.html'))) {
      return c.redirect(`/${names.join('/')}/${new URL(c.req.url).search}`);
    }
    if (!facts) return c.notFound();

    const headers = {
      'Content-Type': OWN_TYPES[extname(path)] ?? getMimeType(path) ?? 'application/octet-stream',
      ETag: `W/"${versionOf(facts)}"`,
      Vary: 'Accept-Encoding',
      'Accept-Ranges': 'bytes',
      'Cache-Control': lifetimeOf(names.join('/'), c.req.query('v')),
      ...(NEVER_FRAMED.includes(names.join('/')) && { 'Content-Security-Policy': "frame-ancestors 'none'" }),
    };
    if (c.req.header('If-None-Match') === headers.ETag) return c.body(null, 304, headers);

    const content = contentOf(path, facts, c);
    const bytes = content.last + 1 - content.first;
    Object.assign(headers, content.headers, { 'Content-Length': String(bytes) });
    if (content.status === 200 && bytes <= PIECE_BYTES) return c.body(readFileSync(content.path), 200, headers);
    const pieces = ReadableStream.from(piecesOf(content, takeTurn)) as globalThis.ReadableStream;
    return c.body(pieces, content.status, headers);
  };
}
