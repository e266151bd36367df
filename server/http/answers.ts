// The one shape of every answer of the API. The status is repeated in the body because the client reads it only there.
import { PassThrough, pipeline, Readable } from 'node:stream';
import { constants, createGzip, gzipSync } from 'node:zlib';
import type { Context } from 'hono';
import { Refusal, worded } from './reasons';

const HEADERS = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' };
/** What fits into one packet arrives no sooner when it is shorter. */
const PACKED_FROM_LETTERS = 1400;
/** A quarter of the usual work, for a fifth more bytes. */
const BRISK = { level: constants.Z_BEST_SPEED };

class LongField {
  constructor(readonly parts: AsyncIterable<string>) {}
}

/**
 * For a field of an answer that would hold up the races if it were written in one piece: its JSON comes in parts. The type
 * is that of what the game reads.
 */
export function inParts<Value extends object>(parts: AsyncIterable<string>): Value {
  return new LongField(parts) as object as Value;
}

export function answer(c: Context, reply: object): Response {
  if (reply instanceof Refusal) {
    const { reason, status, fields } = reply;
    return send(c, status, { ...fields, ...worded({ error: reason }), ok: false, status });
  }
  const whole = { ...reply, ok: true, status: 200 };
  const long = Object.entries(reply).find((field): field is [string, LongField] => field[1] instanceof LongField);
  return long ? stream(c, whole, ...long) : send(c, 200, whole);
}

function send(c: Context, status: Refusal['status'], reply: object): Response {
  const text = JSON.stringify(reply);
  const isPacked = text.length >= PACKED_FROM_LETTERS && c.req.header('Accept-Encoding')?.includes('gzip');
  if (!isPacked) return c.body(text, status, HEADERS);
  return c.body(gzipSync(text, BRISK), status, { ...HEADERS, 'Content-Encoding': 'gzip' });
}

function stream(c: Context, reply: object, name: string, { parts }: LongField): Response {
  async function* written() {
    const others = JSON.stringify({ ...reply, [name]: undefined });
    yield `${others.slice(0, -1)},${JSON.stringify(name)}:`;
    yield* parts;
    yield '}';
  }
  const isPacked = c.req.header('Accept-Encoding')?.includes('gzip');
  // Whoever hangs up ends the writing too.
  const bytes = pipeline(Readable.from(written()), isPacked ? createGzip(BRISK) : new PassThrough(), () => {});
  const headers = { ...HEADERS, ...(isPacked && { 'Content-Encoding': 'gzip' }) };
  return c.body(Readable.toWeb(bytes) as ReadableStream, 200, headers);
}
