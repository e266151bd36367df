// What counts for missions: the deeds of a run, the most that a day takes of each, and how a mission is worded.
import { keysOf } from '@/base/fields';
import type { MissionStat } from '@/progress/pass/passe2/passe2Records';
import { PASSE2_STAT_CAPS } from '@/progress/pass/passe2/passe2Rules';
import { defineReasons, type Reason } from '../../http/reasons';
import { RACE_LEAST_M, type Run } from '../../runs/runLog';

export type Deeds = Partial<Record<MissionStat, number>>;

const KILOMETRE = 1000;
const MINUTE = 60;
/** From here on, nitro is told in minutes. */
const BOOST_IN_MINUTES = 120;

const reason = defineReasons({
  'goal.login': 'Entre no jogo',
  'goal.races': 'Termine {n} corridas',
  'goal.dist': 'Corra {n} km',
  'goal.classic': 'Corra {n} km no Recorde',
  'goal.near': 'Faça {n} raspões',
  'goal.esc': 'Fuja da polícia {n}x',
  'goal.boost': 'Use o nitro por {n} s',
  'goal.boostMin': 'Use o nitro por {n} min',
  'goal.free': 'Corra {n}x na Pista livre',
  'goal.online': 'Corra {n}x online',
  'goal.chase': 'Jogue {n}x a Perseguição',
  'goal.secs': 'Jogue {n} min',
  'goal.ranked': 'Jogue {n}x a Ranqueada',
  'goal.duo': 'Corra {n}x com o grupo',
});

/** @param isFreeLife see `isFreeLife` of the run report */
export function deedsOfRun(run: Run, isFreeLife: boolean): Deeds {
  const { mode, distance, seconds, nearMisses, escapes, boostTime } = run;
  const races = distance >= RACE_LEAST_M ? 1 : 0;
  return {
    races,
    dist: distance,
    near: nearMisses,
    esc: escapes,
    boost: boostTime,
    secs: Math.floor(seconds),
    ...(mode === 'classic' && { classic: distance }),
    ...(mode === 'chase' && { chase: races }),
    ...(mode === 'online' && { online: races }),
    ...(isFreeLife && { free: races }),
  };
}

/** Of new deeds, what still counts on a day that has seen others. */
export function withinCaps(before: Deeds, deeds: Deeds): Deeds {
  const counted = keysOf(deeds).map((stat) => {
    const room = PASSE2_STAT_CAPS[stat] - (before[stat] ?? 0);
    return [stat, Math.max(0, Math.min(deeds[stat] ?? 0, room))];
  });
  return Object.fromEntries(counted);
}

export function sumOfDeeds(before: Deeds, added: Deeds): Deeds {
  return {
    ...before,
    ...Object.fromEntries(keysOf(added).map((stat) => [stat, (before[stat] ?? 0) + (added[stat] ?? 0)])),
  };
}

export function wordingOf({ stat, goal }: { stat: MissionStat; goal: number }): Reason {
  if (stat === 'dist' || stat === 'classic') return reason(`goal.${stat}`, { n: goal / KILOMETRE });
  if (stat === 'secs') return reason('goal.secs', { n: Math.round(goal / MINUTE) });
  if (stat === 'boost' && goal >= BOOST_IN_MINUTES) return reason('goal.boostMin', { n: Math.round(goal / MINUTE) });
  return reason(`goal.${stat}`, { n: goal });
}
