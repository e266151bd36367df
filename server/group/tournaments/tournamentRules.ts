// The rules of a tournament that its page, its room and its prizes share.
import { TOURNAMENT_RULES, type TournamentConfig } from '@/group/tournaments/tournamentRecords';
import { MINUTE_MS } from '../../time/calendar';

export const TOURNAMENT = {
  roomOpensMs: TOURNAMENT_RULES.minutes * MINUTE_MS,
  fewestDrivers: TOURNAMENT_RULES.drivers,
  mostPhases: TOURNAMENT_RULES.phases,
  aWeek: TOURNAMENT_RULES.aWeek,
  podium: 5,
} as const;

/** Gems and cars are only for a real field; a small one gets the gold instead. By place, from the first. */
export const PRIZES = {
  realField: TOURNAMENT_RULES.realField,
  places: [
    { gems: 0, instead: 5000 },
    { gems: 300, instead: 3000 },
    { gems: 150, instead: 2000 },
    { gems: 0, instead: 1500 },
    { gems: 0, instead: 1000 },
  ],
} as const;

/** The field after each of the phases to come: half goes on, until one for the podium. */
export function cutsOf(drivers: number, phasesLeft: number = TOURNAMENT.mostPhases): number[] {
  const cuts: number[] = [];
  let field = drivers;
  while (field > TOURNAMENT.fewestDrivers && cuts.length < phasesLeft - 1) {
    field = Math.ceil(field / 2);
    cuts.push(field);
  }
  return cuts;
}

/** The distance of a race to the line; 0 for none. */
export const goalOf = ({ mode, goal }: TournamentConfig) => (mode === 'finish' ? goal : 0);
