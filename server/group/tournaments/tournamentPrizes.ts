// After a tournament: a letter for each place on the podium.
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { itemHeld } from '../../shop/catalogue';
import { DAY_MS } from '../../time/calendar';
import type { Closing } from '../../time/closings';
import { ownedItems } from '../../wallet/items';
import type { Reward } from '../../wallet/rewards';
import { PRIZES, TOURNAMENT } from './tournamentRules';
import { endedTournaments, findTournament, podiumOf, type StoredTournament } from './tournaments';
import { tournamentReason } from './tournamentTexts';

/** So long a server may be off and still pay. */
const REMEMBERED_MS = 60 * DAY_MS;

function rewardOf(backEnd: BackEnd, { car, drivers }: StoredTournament, accountId: number, place: number): Reward {
  const { gems, instead } = PRIZES.places[place - 1];
  if (drivers < PRIZES.realField) return { gold: instead };
  if (place === 1 && !itemHeld(car, ownedItems(backEnd, accountId))) return { items: [car] };
  return gems > 0 ? { gems } : { gold: instead };
}

export const tournamentPrizes: Closing = {
  what: 'tournament',
  due: (backEnd, now) => endedTournaments(backEnd, now - REMEMBERED_MS).map(String),
  close(backEnd, id) {
    const tournament = findTournament(backEnd, Number(id));
    if (!tournament) return;
    const { title } = tournament;
    const isReal = tournament.drivers >= PRIZES.realField;
    for (const { accountId, place } of podiumOf(backEnd, tournament.id, TOURNAMENT.podium)) {
      sendLetter(backEnd, accountId, {
        source: `tournament:${id}`,
        title: tournamentReason('tournament.prizeTitle', { title, place }),
        text: tournamentReason(isReal ? 'tournament.prizeText' : 'tournament.prizeGold', { place }),
        reward: rewardOf(backEnd, tournament, accountId, place),
      });
    }
  },
};
