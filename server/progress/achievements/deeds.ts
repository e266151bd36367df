// What achievements count. Sums that another feature keeps are read there; the `deeds` table has the rest.
import { keysOf } from '@/base/fields';
import { msToKmh } from '@/base/maths';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import { paidInvitations } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { mainPeriod, scoreOf } from '../../ranking/scores';
import type { Run } from '../../runs/runLog';

/** A shorter run says nothing about a driver's pace. */
const PACE_FROM_METRES = 1000;

/** As stored: sums, and the best that one run, one streak or one season has reached. */
const STORED = [
  ...(['record', 'free', 'chase', 'chaseSeconds', 'seconds', 'escapesInRun', 'nearMissesInRun'] as const),
  ...(['averageKmh', 'online', 'markWins', 'rankedWins', 'rankTier', 'rankedStreak'] as const),
  ...(['dailyTops', 'dailyFirsts', 'dailyStreak', 'passTier', 'milestoneRuns'] as const),
];
type StoredDeed = (typeof STORED)[number];

export type Deed = keyof ReturnType<typeof deedsOf>;

export function deedsOf(backEnd: BackEnd, accountId: number) {
  const { store, clock } = backEnd;
  const totals = store.get<{ races: number; odo: number; nearMisses: number; escapes: number; boostTime: number }>`
    SELECT races, odo, near_misses, escapes, boost_time FROM run_totals WHERE account_id = ${accountId}`;
  const cars = store.get<{ models: number; most: number | null }>`
    SELECT COUNT(*) AS models, MAX(runs) AS most FROM driven_cars WHERE account_id = ${accountId}`;
  const rows = store.all<{ deed: StoredDeed; value: number }>`
    SELECT deed, value FROM deeds WHERE account_id = ${accountId}`;
  const stored = Object.fromEntries(STORED.map((deed) => [deed, 0])) as Record<StoredDeed, number>;
  for (const { deed, value } of rows) stored[deed] = value;
  return {
    ...stored,
    km: Math.floor((totals?.odo ?? 0) / 1000),
    runs: totals?.races ?? 0,
    nearMisses: totals?.nearMisses ?? 0,
    escapes: totals?.escapes ?? 0,
    nitroMinutes: Math.floor((totals?.boostTime ?? 0) / 60),
    minutes: Math.floor(stored.seconds / 60),
    chaseMinutes: Math.floor(stored.chaseSeconds / 60),
    wins: scoreOf(backEnd, 'wins', mainPeriod('wins', clock.now()), accountId),
    // The plus keeps the planner from looking through the whole board.
    dailies: store.count`SELECT COUNT(*) FROM scores WHERE account_id = ${accountId} AND +board = 'daily'`,
    friends: paidInvitations(backEnd, accountId),
    cars: cars?.models ?? 0,
    favourite: cars?.most ?? 0,
  };
}

/** As a profile shows them. */
export function bestsOf(backEnd: BackEnd, accountId: number) {
  const { averageKmh, nearMissesInRun, escapes } = deedsOf(backEnd, accountId);
  const favourite = backEnd.store.get<{ model: string; runs: number }>`
    SELECT model, runs FROM driven_cars WHERE account_id = ${accountId} ORDER BY runs DESC, model LIMIT 1`;
  return {
    maxAvg: averageKmh,
    maxNear: nearMissesInRun,
    esc: escapes,
    topCar: favourite?.model,
    topCarRuns: favourite?.runs,
  };
}

export function storedDeed({ store }: BackEnd, accountId: number | null, deed: StoredDeed): number {
  return store.count`SELECT value FROM deeds WHERE account_id = ${accountId} AND deed = ${deed}`;
}

/** One more of what is summed. */
export function countDeed({ store }: BackEnd, accountId: number, deed: StoredDeed): void {
  store.run`INSERT INTO deeds VALUES (${accountId}, ${deed}, 1) ON CONFLICT DO UPDATE SET value = value + 1`;
}

/** Of what has a best. */
export function raiseDeed({ store }: BackEnd, accountId: number, deed: StoredDeed, value: number): void {
  if (value <= 0) return;
  store.run`
    INSERT INTO deeds VALUES (${accountId}, ${deed}, ${Math.floor(value)})
    ON CONFLICT DO UPDATE SET value = MAX(value, excluded.value)`;
}

/** @param isFreeLife see `isFreeLife` of the run report */
export function noteDeedsOfRun(backEnd: BackEnd, run: Run, isFreeLife: boolean): void {
  const { accountId, mode, model, distance, seconds, escapes, nearMisses } = run;
  // The secret car, which drives through others, has no place among the records either.
  const recordM = isSecretCar(model) ? 0 : distance;
  const bests: Partial<Record<StoredDeed, number>> = {
    seconds,
    escapesInRun: escapes,
    nearMissesInRun: nearMisses,
    averageKmh: distance >= PACE_FROM_METRES ? msToKmh(distance / seconds) : 0,
    record: mode === 'classic' ? recordM : 0,
    free: isFreeLife ? recordM : 0,
    chase: mode === 'chase' ? recordM : 0,
    chaseSeconds: mode === 'chase' ? seconds : 0,
  };
  for (const deed of keysOf(bests)) raiseDeed(backEnd, accountId, deed, bests[deed] ?? 0);
  if (mode === 'online') countDeed(backEnd, accountId, 'online');
  backEnd.store.run`
    INSERT INTO driven_cars VALUES (${accountId}, ${model}, 1) ON CONFLICT DO UPDATE SET runs = runs + 1`;
}
