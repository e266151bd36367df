/** From the squad's lobby into a queue. The search folds away there, and the cars stay in sight. */
import type { Game } from '@/core/Game';
import { minimizeQueue } from '@/online/queue/bar/minimisedQueue';
import { entrantOf } from '@/online/queue/entrant';
import { enterFree, openMp } from '@/online/queue/queueEntry';
import { queueEtaText } from '@/online/queue/queueEta';
import { releasePlayer } from '@/online/queue/releasePlayer';
import type { PartyGroup } from '@/online/relay/relayRecords';
import { queue, queueRanked } from '@/online/relay/requests';
import { setSquadOpen } from './squadLobbyFlow';
import { type SquadMode, squadRoomSize } from './squadModes';

type QueueMode = Exclude<SquadMode, 'free' | 'private'>;

/** Alone, or with the party whose key it is. */
export function searchFor(game: Game, mode: QueueMode, size: number, grp?: PartyGroup): void {
  const { siege, mp, screens } = game;
  if (!openMp(game)) return;
  if (mode === 'ranked') {
    screens.ranked.ui.search(size, { withParty: true });
    queueRanked(mp, entrantOf(game), size, grp);
  } else {
    // The party may come from a search for a duel.
    screens.ranked.ui.close();
    screens.online.ui.showSearching({ n: 1, size, mode });
    queue(mp, entrantOf(game), { mode, size, grp });
  }
  if (siege.squadOpen) minimizeQueue(game);
}

/** For a group of one. A private room needs two. */
export function squadSoloGo(game: Game, mode: Exclude<SquadMode, 'private'>): void {
  if (game.state !== 'menu' || !releasePlayer(game)) return;
  if (mode === 'free') {
    setSquadOpen(game, false);
    enterFree(game);
  } else searchFor(game, mode, squadRoomSize(mode, 1));
}

/** The search that is on, as the lobby tells of it; null without one. */
export function squadSearch({ mp, queue: { queueMin } }: Game): { since: number; est: string } | null {
  if (!mp.searching && !queueMin) return null;
  return { since: mp.searchSince || Date.now(), est: queueEtaText(mp.queueEst) };
}
