// Races that a party drives together count for the missions of its members.
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import type { Racer } from '../../online/race/Racer';
import { countMissionDeeds } from '../../progress/runProgress';

/** Of an ended race; whoever has left it does not count. */
export function countPartyRace(backEnd: BackEnd, racers: readonly Racer[]): void {
  const stayed = racers.flatMap(({ accountId, reason }) =>
    accountId !== null && reason !== 'left' && findAccountById(backEnd, accountId) ? [accountId] : [],
  );
  for (const id of stayed) {
    const hasMate = stayed.some((other) => other !== id && backEnd.parties.unites(id, other));
    if (hasMate) countMissionDeeds(backEnd, id, { duo: 1 });
  }
}
