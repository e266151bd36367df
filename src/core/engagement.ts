/**
 * What others count on a player for, or what the player waits for. Whoever asks whether somebody is free asks here, so
 * that all of them know every way to play together.
 */
import type { Game } from './Game';

/**
 * A match that has been found, or is driven; a friend's race that is watched, or will be; the room of a tournament or
 * of the meet; the lobby of a private race; and a search, folded into its bar or on screen.
 */
export type Engagement = 'match' | 'watching' | 'hall' | 'lobby' | 'folded' | 'search';

/** A run that is driven alone is none: `state` tells of it. */
export function engagement({ online, mp, queue, party }: Game): Engagement | null {
  if (online.watchOnly || mp.watching) return 'watching';
  if (online.match) return 'match';
  if (mp.tn || mp.qn) return 'hall';
  if (mp.proom) return 'lobby';
  if (queue.queueMin) return 'folded';
  // A party's member searches nothing before the leader has opened the room.
  return mp.searching || party.partyGo ? 'search' : null;
}
