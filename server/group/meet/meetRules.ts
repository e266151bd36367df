// The numbers of the weekly meet: its rooms, its prizes, and what is driven in each trial.
import { MEET_RULES, type MeetMatch, type MeetPlace, type MeetTrial } from '@/group/meet/meetRecords';
import { CIRCUITS } from '@/track/circuits';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';

export const ROOMS = 8;

export const CALL_MS = MEET_RULES.pronto * SECOND_MS;
export const RETURN_MS = MEET_RULES.volta * MINUTE_MS;

export const PLACE_NAMES: Readonly<Record<MeetPlace, string>> = {
  postinho: 'Postinho',
  arena: 'Arena',
  kartodromo: 'Kartódromo',
};

export interface TrialRules extends Omit<MeetMatch, 'prova'> {
  name: string;
  /** How many drive at a time. */
  cars: number;
  /** A heat ends after so long, also for whoever has not arrived. */
  longestS: number;
}

const KART_LAPS = 3;

export const TRIALS: Readonly<Record<MeetTrial, TrialRules>> = {
  postinho: { name: 'Postinho', kind: 'tempo', goal: 1000, cars: 3, longestS: 60 },
  drag: { name: 'Drag', kind: 'tempo', goal: 402, cars: 2, longestS: 40 },
  drift: {
    name: 'Drift no Quadradão',
    kind: 'drift',
    goal: 0,
    dur: 90 * SECOND_MS,
    drift: true,
    circuit: CIRCUITS.quadradao.id,
    cars: 3,
    longestS: 95,
  },
  kart: {
    name: 'Kartódromo',
    kind: 'voltas',
    goal: 0,
    lap: CIRCUITS.kart.lap,
    laps: KART_LAPS,
    noCol: true,
    circuit: CIRCUITS.kart.id,
    cars: 5,
    longestS: 360,
  },
};
