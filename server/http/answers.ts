// The one shape of every answer of the API. The status is repeated in the body because the client reads it only there.
import { constants, gzipSync } from 'node:zlib';
import type { Context } from 'hono';
import { Refusal, worded } from './reasons';

const HEADERS = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' };
/** What fits into one packet arrives no sooner when it is shorter. */
const PACKED_FROM_LETTERS = 1400;
/** A quarter of the usual work, for a fifth more bytes. */
const BRISK = { level: constants.Z_BEST_SPEED };

export function answer(c: Context, reply: object): Response {
  if (!(reply instanceof Refusal)) return send(c, 200, { ...reply, ok: true, status: 200 });
  const { reason, status, fields } = reply;
  return send(c, status, { ...fields, ...worded({ error: reason }), ok: false, status });
}

function send(c: Context, status: Refusal['status'], reply: object): Response {
  const text = JSON.stringify(reply);
  const isPacked = text.length >= PACKED_FROM_LETTERS && c.req.header('Accept-Encoding')?.includes('gzip');
  if (!isPacked) return c.body(text, status, HEADERS);
  return c.body(gzipSync(text, BRISK), status, { ...HEADERS, 'Content-Encoding': 'gzip' });
}
