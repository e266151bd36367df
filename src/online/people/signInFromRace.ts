/** A guest who wants to write signs in on the way, and goes on in the same room under the account's name. */
import type { Game } from '@/core/Game';
import { endSearch } from '@/online/queue/bar/minimisedQueue';
import { tr } from '@/shell/text/texts';
import { onlineName } from '../queue/entrant';
import { reenterAs } from '../relay/link/freeRejoin';
import { closeRooms } from '../relay/link/roomLinkRetry';

export function signInFromRace({ commands }: Game): Promise<void> {
  commands.pause();
  return commands.openAccount();
}

/** After a change of the account. */
export function followIdentity(game: Game): void {
  const { mp, online, account } = game;
  if (!online.match) leaveWaiting(game);
  reenterAs(mp, { name: onlineName(game), token: account.token });
}

/** What the last player waited for, in a queue or a room, would put the next one into their race. */
function leaveWaiting(game: Game): void {
  const { mp, account } = game;
  const isOthers = (token: string | null | undefined) => Boolean(token) && token !== account.token;
  if ((mp.searching || mp.proom) && isOthers(mp.lastQueue?.token)) endSearch(game);
  if (!isOthers((mp.tn ?? mp.qn)?.token)) return;
  closeRooms(mp, tr(mp.tn ? 'torneio.needLogin' : 'quinta.needLogin'));
  mp.ws?.close();
}
