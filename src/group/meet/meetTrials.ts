/** What is driven at the weekly meet, as its rules tell it and its server runs it. */
import { SECOND_MS } from '@/base/durations';
import { CIRCUITS } from '@/track/circuits';
import type { MeetMatch, MeetTrial } from './meetRecords';

export interface TrialRules extends Omit<MeetMatch, 'prova'> {
  name: string;
  /** How many drive at a time. */
  cars: number;
  /** A heat ends after so long, also for whoever has not arrived. */
  longestS: number;
}

export const TRIAL_RULES = {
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
    laps: 3,
    noCol: true,
    circuit: CIRCUITS.kart.id,
    cars: 5,
    longestS: 360,
  },
} satisfies Record<MeetTrial, TrialRules>;
