// Reads what a request sends, and no more of it than its route takes.
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';
import type { BackEnd } from '../BackEnd';
import { Load } from '../turns/MemoryRoom';
import { addressOf } from './callerAddress';
import { commonReason, Refusal, refuse } from './reasons';

const USUAL_BYTES = 64 * 1024;
/** A larger body is large by a few long texts, such as a picture. It holds no more things than a usual one can. */
const MOST_VALUES = USUAL_BYTES / 2;
const BEFORE_VALUES = [',', '[', '{'];

const tooLarge = () => refuse(commonReason('http.tooLarge'), { status: 413 });
const lengthOf = ({ req }: Context) => Number(req.header('Content-Length') ?? 0);

/**
 * Answers what the JSON says, and null if it is none.
 * @param takeTurn is awaited before it is parsed
 */
export async function readBody(
  { bodies, settings }: BackEnd,
  c: Context,
  takeTurn: () => Promise<void>,
  mostBytes = USUAL_BYTES,
): Promise<unknown> {
  if (lengthOf(c) > mostBytes) throw tooLarge();
  // Node's own request is there at a fraction of the time that a standard one takes to be made.
  const { incoming } = (c.env ?? {}) as Partial<HttpBindings>;
  const pieces: Uint8Array[] = [];
  let bytes = 0;
  const load = new Load(addressOf(settings, c), () => {
    // It may be waiting for its turn, with all that it has sent.
    pieces.length = 0;
    incoming?.destroy();
  });
  try {
    for await (const piece of incoming ?? c.req.raw.body ?? []) {
      pieces.push(piece);
      bytes += piece.length;
      bodies.hold(load, bytes, pieces.length);
      if (bytes > mostBytes) throw tooLarge();
    }
    await takeTurn();
    return parse(pieces);
  } catch (error) {
    // The line broke, so nobody reads this.
    throw error instanceof Refusal ? error : refuse(commonReason('http.invalid'));
  } finally {
    bodies.hold(load, 0);
  }
}

function parse(pieces: readonly Uint8Array[]): unknown {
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
