// The one shape of every answer of the API, and the reading of request bodies.
import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';

/** The status is repeated in the body because the client reads it only there. */
export function answer(c: Context, fields: object = {}): Response {
  return c.json({ ok: true, status: 200, ...fields }, 200, { 'Cache-Control': 'no-store' });
}

/** `error` is shown to the player as it is. */
export function refuse(c: Context, status: ContentfulStatusCode, error: string): Response {
  return c.json({ ok: false, status, error }, status, { 'Cache-Control': 'no-store' });
}

/** The body as a JSON object; anything else ends the request with a refusal. */
export async function readBody(c: Context): Promise<object> {
  const text = await c.req.text();
  try {
    const body: unknown = JSON.parse(text);
    if (typeof body === 'object' && body !== null && !Array.isArray(body)) return body;
  } catch {
    // Refused below, like JSON that is no object.
  }
  throw new HTTPException(400, { message: 'Pedido inválido.' });
}
