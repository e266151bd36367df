// The day's three missions, the same for everybody: an easy one, a medium one and a hard one.
import { fnv1a } from '@/base/hashes';
import type { MissionStat } from '@/progress/pass/passe2/passe2Records';
import type { DailyMission } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse, type Worded, worded } from '../../http/reasons';
import { storedValue, storeValue } from '../../store/storedValues';
import { timeOf } from '../../time/calendar';
import { grant } from '../../wallet/rewards';
import type { Haul } from '../pass/passPay';
import { addPassXp } from '../passXp';
import { type Deeds, wordingOf } from './missionDeeds';
import { type ProgressDay, progressDayOf, saveProgressDay, takeEndedDays } from './progressDay';

interface Goal {
  id: string;
  stat: MissionStat;
  goal: number;
}

const goal = (id: string, stat: MissionStat, amount: number): Goal => ({ id, stat, goal: amount });

/** By difficulty. */
const POOL: readonly (readonly Goal[])[] = [
  [
    goal('dist3', 'dist', 3000),
    goal('near20', 'near', 20),
    goal('races3', 'races', 3),
    goal('boost30', 'boost', 30),
    goal('escape1', 'esc', 1),
  ],
  [
    goal('dist10', 'dist', 10_000),
    goal('near80', 'near', 80),
    goal('escape3', 'esc', 3),
    goal('chase2', 'chase', 2),
    goal('online2', 'online', 2),
  ],
  [
    goal('dist25', 'dist', 25_000),
    goal('near200', 'near', 200),
    goal('escape8', 'esc', 8),
    goal('chase5', 'chase', 5),
    goal('online5', 'online', 5),
  ],
];
const REWARDS = [
  { tier: 0, gold: 40, xp: 100 },
  { tier: 1, gold: 80, xp: 200 },
  { tier: 2, gold: 150, xp: 300 },
] as const;
/** Of a day. */
export const MISSIONS_GOLD = REWARDS.reduce((sum, { gold }) => sum + gold, 0);
/** For all three of a day, with the deeds that complete the last one. */
const ALL_DONE = { tickets: 1 } as const;

const reason = defineReasons({
  'mission.gone': 'Esta missão não é de hoje.',
  'mission.notDone': 'Esta missão ainda não foi concluída.',
  'mission.taken': 'Esta missão já foi resgatada.',
});

/** Two of a day never ask for the same. */
function drawnFor(day: string): Goal[] {
  const chosen: Goal[] = [];
  for (const [tier, goals] of POOL.entries()) {
    const others = goals.filter(({ stat }) => chosen.every((mission) => mission.stat !== stat));
    chosen.push(others[fnv1a(`corvena-missoes-${day}-${tier}`) % others.length]);
  }
  return chosen;
}

/** Drawn once and kept: an update of the pool must not take away what somebody has completed and not collected. */
function missionsOf({ store }: BackEnd, day: string): readonly Goal[] {
  const name = `missions:${day}`;
  const kept = storedValue<Goal[]>(store, name);
  if (kept) return kept;
  const missions = drawnFor(day);
  storeValue(store, name, missions);
  return missions;
}

export function dailyMissions(
  backEnd: BackEnd,
  { day, deeds, claimed }: ProgressDay,
): (DailyMission & Worded<'text'>)[] {
  return missionsOf(backEnd, day).map((mission, i) => {
    const value = Math.min(mission.goal, deeds[mission.stat] ?? 0);
    return {
      id: mission.id,
      stat: mission.stat,
      ...worded({ text: wordingOf(mission) }),
      value,
      goal: mission.goal,
      done: value >= mission.goal,
      claimed: claimed.includes(mission.id),
      ...REWARDS[i],
    };
  });
}

const isReached = ({ stat, goal: amount }: Goal, deeds: Deeds) => (deeds[stat] ?? 0) >= amount;

/** Those of the day that these deeds have completed. */
export function completedDaily(backEnd: BackEnd, before: ProgressDay, deeds: Deeds) {
  return missionsOf(backEnd, before.day).filter(
    (mission) => isReached(mission, deeds) && !isReached(mission, before.deeds),
  );
}

/** Pays for the whole day when the missions just completed were the last ones open. Answers whether they were. */
export function payAllDone(
  backEnd: BackEnd,
  accountId: number,
  { day, deeds }: ProgressDay,
  completed: number,
): boolean {
  const allDone = completed > 0 && missionsOf(backEnd, day).every((mission) => isReached(mission, deeds));
  if (allDone) grant(backEnd, accountId, ALL_DONE, `missions:${day}`);
  return allDone;
}

function payMission(
  backEnd: BackEnd,
  accountId: number,
  day: string,
  { id, gold, xp }: DailyMission,
  haul: Haul,
): void {
  grant(backEnd, accountId, { gold }, `mission:${day}:${id}`);
  addPassXp(backEnd, accountId, xp, timeOf(day));
  haul.gold += gold;
  haul.xp += xp;
  haul.n++;
}

export function claimDailyMission(backEnd: BackEnd, accountId: number, id: string, haul: Haul): void {
  const today = progressDayOf(backEnd, accountId);
  const missions = dailyMissions(backEnd, today);
  const mission = missions.find((each) => each.id === id);
  if (!mission) throw refuse(reason('mission.gone'), { status: 409 });
  if (!mission.done) throw refuse(reason('mission.notDone'), { status: 409 });
  if (mission.claimed) throw refuse(reason('mission.taken'), { status: 409 });

  const claimed = [...today.claimed, id];
  saveProgressDay(backEnd, accountId, { ...today, claimed });
  payMission(backEnd, accountId, today.day, mission, haul);
}

/** What was completed on days that are over, and not collected. */
export function payEndedDays(backEnd: BackEnd, accountId: number, haul: Haul): void {
  for (const ended of takeEndedDays(backEnd, accountId)) {
    const left = dailyMissions(backEnd, ended).filter(({ done, claimed }) => done && !claimed);
    for (const mission of left) payMission(backEnd, accountId, ended.day, mission, haul);
  }
}
