// What a client asks before and between races without an account: the switches, who is online, the live events.
import { Hono } from 'hono';
import { LAUNCH } from '../data/launch';
import { Presence } from '../Presence';
import { answer, readBody } from './answers';

/** How long a client may trust the list of live events, in seconds. */
const LIVE_TTL_S = 600;

export function statusRoutes(now: () => number): Hono {
  const presence = new Presence();
  return new Hono()
    .get('/ping', (c) => answer(c))
    .get('/api/launch', (c) => answer(c, { launch: LAUNCH }))
    .get('/api/online', (c) => {
      presence.note(c.req.query('d') ?? '', now());
      const rooms = { free: 0, freeHumans: 0, players: 0, queue: {} };
      // A client takes an answer without `launch` to mean that every switch is off.
      return answer(c, { ...rooms, online: presence.count(now()), launch: LAUNCH });
    })
    .post('/api/live', async (c) => {
      await readBody(c);
      return answer(c, { now: now(), ttl: LIVE_TTL_S, mods: [], soon: [], shows: [], done: [] });
    });
}
