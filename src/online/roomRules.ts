/** What the relay and the game agree on about rooms. */
import { MINUTE_MS, SECOND_MS } from '@/base/durations';

export const ROOM_PASSWORD = { min: 4, max: 12 } as const;
export const PRIVATE_ROOM = {
  password: new RegExp(`^[\\p{L}\\p{N}]{${ROOM_PASSWORD.min},${ROOM_PASSWORD.max}}$`, 'u'),
  longestName: 20,
} as const;

/** Of free roam: how many cars fit in, and how many of them the room drives itself. */
export const FREE_ROOM = { ownDrivers: 2, places: 16 } as const;

/** Of a race to the line. */
export const ONLINE_GOAL = { metres: 3000 } as const;

/** Of a private room: with fewer drivers no race begins. */
export const PRIVATE_RACE = { leastDrivers: 2 } as const;

/** So long the place of whoever has lost the connection is kept, and the game tries to get back to it. */
export const PLACE_KEPT_MS = { inFreeRoam: MINUTE_MS, inDuel: 20 * SECOND_MS } as const;

/** With this a socket is closed of which there are too many already, in all or behind one address. */
export const CROWDED_CODE = 4029;

/** Of one line, and the wait before the next one. */
export const ROOM_CHAT = { letters: 120, mentions: 3, seconds: 2 } as const;
