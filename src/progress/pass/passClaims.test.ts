/*
 * Checks how many claims the badge counts against how many track cells hold something, on one base
 * pass at level 4 that each case alters in a few fields. The two numbers differ where one cell
 * pays twice, or where something waits outside the track.
 */
import { expect, test } from 'vitest';
import { countCells, countPassClaims } from './passClaims';
import type { PassState, ProgressState } from './passRecords';

const PASS: PassState = {
  name: 'Temporada 1',
  ends: '2026-10-19',
  active: true,
  tiers: 30,
  tier: 4,
  xp: 1600,
  xpPerTier: 400,
  free: { 2: { gold: 100 }, 4: { gems: 5 }, 6: { gold: 9 } },
  rewards: { 1: { item: 'trails:all' }, 3: { gems: 10 } },
  claimedFree: [],
  claimedPremium: [],
  premium: false,
  goldPerTier: { free: 0, premium: 0 },
  claimedGoldFree: [],
  claimedGoldPremium: [],
  exGoldFree: 0,
  exGoldPremium: 0,
};

const progressOf = (pass: Partial<PassState>, rest: Partial<ProgressState> = {}): ProgressState => ({
  day: '2026-10-10',
  pass: { ...PASS, ...pass },
  daily: { can: false, streak: 0, pos: 0, week: [50], gems7: 0, tickets7: 0 },
  missions: [],
  ...rest,
});

// In the gold row, levels 1 to 4 each pay 60 on the free track and levels 2 and 4 have a reward
// besides: six claims in four cells. The 100 of Premium adds nothing while `premium` is false.
test.each<[what: string, waiting: number, cells: number, pass: Partial<PassState>]>([
  ['the free rewards up to the level', 2, 2, {}],
  ['Premium once it is owned', 4, 4, { premium: true }],
  ['no gold of a bought level, but its gems', 1, 1, { earnedTier: 1 }],
  ['the gold of every level played, once a cell', 6, 4, { goldPerTier: { free: 60, premium: 100 } }],
  ['nothing twice', 0, 0, { claimedFree: [2, 4] }],
  ['the gold of extra levels', 3, 2, { exGoldPremium: 100 }],
  ['nothing before the first level', 0, 0, { tier: 0, goldPerTier: { free: 60, premium: 0 } }],
])('what waits: %s', (_, waiting, cells, pass) => {
  const progress = progressOf(pass);
  expect([countPassClaims(progress), countCells(progress.pass)]).toEqual([waiting, cells]);
});

test('the day and the second pass count too, and a guest has nothing', () => {
  const mission = {
    id: 'near20',
    stat: 'near',
    text: '',
    value: 9,
    goal: 9,
    done: true,
    claimed: false,
    tier: 0,
    gold: 1,
    xp: 1,
  } as const;
  const daily = { ...progressOf({}).daily, can: true };
  const missions = [mission, { ...mission, claimed: true }];
  // Level 0 keeps the track out of it: 1 for the day, 1 for the unclaimed mission and 3 from the
  // second pass make 5.
  expect(countPassClaims(progressOf({ tier: 0 }, { daily, missions, waitsInSecond: 3 }))).toBe(5);
  expect(countPassClaims(null)).toBe(0);
});
