/** Whom this player watches, once out of the race or from the menu, and how many watch this player. */
import { send, sendForSure } from './clientMessages';
import type { MpClient } from './MpClient';

/** Somebody who flicks through the cars is reported only this often. */
const REPORT_GAP_MS = 400;

export class Spectators {
  /** The player whom the relay believes to be watched; 0 for nobody. */
  specSent = 0;
  specAt = -Infinity;
  /** How many of the others in the race watch this player, and how many friends from their menus. */
  inRace = 0;
  fromMenu = 0;
  specN = 0;
}

/** Called every frame with the watched player, so a change that came too soon is sent by a later one. */
export function watch(mp: MpClient, id: number | null): void {
  const { spectators, match } = mp;
  if (!match) return;
  const wanted = id !== null && Number.isSafeInteger(id) && id > 0 && id !== match.id ? id : 0;
  if (wanted === spectators.specSent || performance.now() - spectators.specAt < REPORT_GAP_MS) return;
  spectators.specAt = performance.now();
  spectators.specSent = wanted;
  sendForSure(mp, { t: 'sp', id: wanted });
}

export function countSpectators(mp: MpClient, counts: Partial<Pick<Spectators, 'inRace' | 'fromMenu'>>): void {
  const { spectators } = mp;
  Object.assign(spectators, counts);
  const count = spectators.inRace + spectators.fromMenu;
  if (count === spectators.specN) return;
  spectators.specN = count;
  mp.events.onSpec?.(count);
}

export function resetSpectators(mp: MpClient): void {
  mp.spectators.specSent = 0;
  countSpectators(mp, { inRace: 0, fromMenu: 0 });
}

/** The player no longer watches a friend's race, nor waits for one. Does nothing for anybody else. */
export function stopWatching(mp: MpClient): void {
  if (!mp.watching) return;
  send(mp, { t: 'unwatch' });
  clearTimeout(mp.watchTimer);
  mp.watching = false;
}
