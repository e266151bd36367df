// Reads what a request sends, and no more of it than its route takes.
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';
import { commonReason, refuse } from './reasons';

const USUAL_BYTES = 64 * 1024;
/** A larger body is large by a few long texts, such as a picture. It holds no more things than a usual one can. */
const MOST_VALUES = USUAL_BYTES / 2;
const BEFORE_VALUES = [',', '[', '{'];

const tooLarge = () => refuse(commonReason('http.tooLarge'), { status: 413 });
const lengthOf = ({ req }: Context) => Number(req.header('Content-Length') ?? 0);

/** Or may be, since a request need not tell. Where the route takes no large one, it is refused without having to wait. */
export function isBodyLarge(c: Context, mostBytes = USUAL_BYTES): boolean {
  return mostBytes > USUAL_BYTES && (lengthOf(c) > USUAL_BYTES || c.req.header('Transfer-Encoding') !== undefined);
}

export async function readBody(c: Context, mostBytes = USUAL_BYTES): Promise<Uint8Array[]> {
  if (lengthOf(c) > mostBytes) throw tooLarge();
  // Node's own request is there at a fraction of the time that a standard one takes to be made.
  const { incoming } = (c.env ?? {}) as Partial<HttpBindings>;
  const pieces: Uint8Array[] = [];
  let bytes = 0;
  try {
    for await (const piece of incoming ?? c.req.raw.body ?? []) {
      bytes += piece.length;
      if (bytes > mostBytes) break;
      pieces.push(piece);
    }
  } catch {
    // The line broke, so nobody reads this.
    throw refuse(commonReason('http.invalid'));
  }
  if (bytes > mostBytes) throw tooLarge();
  return pieces;
}

/** Null if it is no JSON. */
export function parseBody(pieces: readonly Uint8Array[]): unknown {
  const text = Buffer.concat(pieces).toString();
  const isLarge = text.length > USUAL_BYTES;
  if (isLarge && BEFORE_VALUES.some((letter) => holdsMore(text, letter, MOST_VALUES))) throw tooLarge();
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

function holdsMore(text: string, letter: string, most: number): boolean {
  let at = -1;
  for (let count = 0; count <= most; count++) {
    at = text.indexOf(letter, at + 1);
    if (at < 0) return false;
  }
  return true;
}
