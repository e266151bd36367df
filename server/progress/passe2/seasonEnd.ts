// The end of a season of the second pass. What a player has earned and not collected is handed out then, and a letter
// tells of it.
import { PASSE2_SEASONS } from '@/progress/pass/passe2/passe2Seasons';
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons } from '../../http/reasons';
import { timeOf } from '../../time/calendar';
import { isClosed } from '../../time/closings';
import { playerByPlayer } from '../../time/playerByPlayer';
import { nextPlayer } from '../pass/passes';
import { Haul } from '../pass/passPay';
import { endedSeasons, type Season, seasonAt } from './seasonCalendar';
import { claimAllMissions, forgetMissions, forgetMissionsOf } from './seasonMissions';
import { collectAll, saveSeasonPass, seasonPassOf } from './seasonPass';

const reason = defineReasons({
  'p2.endTitle': 'O Passe {season} acabou',
  'p2.endText': 'Recompensas que você tinha deixado para trás: {n}. Elas já estão na sua conta.',
});

function handOut(backEnd: BackEnd, season: Season, accountId: number): void {
  const pass = seasonPassOf(backEnd, accountId, season);
  const haul = new Haul();
  claimAllMissions(backEnd, pass, haul, 1);
  collectAll(backEnd, pass, haul);
  saveSeasonPass(backEnd, pass);
  forgetMissionsOf(backEnd, pass);
  if (haul.n === 0) return;
  sendLetter(backEnd, accountId, {
    source: `passe2:${season.key}`,
    title: reason('p2.endTitle', { season: PASSE2_SEASONS[season.id].name }),
    text: reason('p2.endText', { n: haul.n }),
  });
}

/** The classic pass is not among them: it never stops paying. */
export const passSeasonEnds = playerByPlayer({
  what: 'passe2',
  due: (_, now) => endedSeasons(now).map(({ key }) => key),
  next: nextPlayer,
  closeFor(backEnd, key, accountId) {
    const season = seasonAt(timeOf(key));
    if (season) handOut(backEnd, season, accountId);
  },
});

/** What an ended season owes is found by its missions. They go with what is handed out, and the last ones with its end. */
export function forgetOldMissions(backEnd: BackEnd): boolean {
  const now = backEnd.clock.now();
  const settled = endedSeasons(now).filter(({ key }) => isClosed(backEnd, passSeasonEnds.what, key));
  return [...settled, seasonAt(now)].some((season) => season !== null && forgetMissions(backEnd, season.key));
}
