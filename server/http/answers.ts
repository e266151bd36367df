// The one shape of every answer of the API. The status is repeated in the body because the client reads it only there.
import type { Context } from 'hono';
import { Refusal, worded } from './reasons';

const NEVER_CACHED = { 'Cache-Control': 'no-store' };

export function answer(c: Context, reply: object): Response {
  if (!(reply instanceof Refusal)) return c.json({ ...reply, ok: true, status: 200 }, 200, NEVER_CACHED);
  const { reason, status, fields } = reply;
  return c.json({ ...fields, ...worded({ error: reason }), ok: false, status }, status, NEVER_CACHED);
}
