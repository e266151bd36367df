// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { MissionStat, Passe2Cell, Passe2Mission, Passe2State } from './passe2Records';
import { rewardLook } from './rewards/rewardLook';
import { rewardName, rewardPicture } from './rewards/rewardViews';
import { columnRange } from './tabs/LevelTrack';
import { defaultSelection } from './tabs/levelsTab';
import { missionProgress, missionsReady, missionText } from './tabs/missionsTab';

/**
 * `from` is a plain colour, while `to` ends a style attribute and opens an image tag, so one tag
 * tests both the accepted and the refused case.
 */
const TAG = { id: 'p2sk', label: 'SAKURA', from: '#ffc2dd', to: 'red;"><img>', ink: '#3a0a22' };

/**
 * Both arguments are laid over the defaults one level deep: a given `prem` replaces the whole
 * default reward, and a given `missions` the whole field.
 */
function season(
  cells: Partial<Record<number, Partial<Passe2Cell>>> = {},
  state: Partial<Passe2State> = {},
): Passe2State {
  const cell = (t: number): Passe2Cell => ({ t, free: { gold: 75 }, prem: { gold: 100 }, fs: 'future', ps: 'future' });
  // The index starts at 0 and levels at 1, hence `n + 1`. Spreading an absent override adds
  // nothing, so that level stays 'future' on both sides.
  const list = Array.from({ length: 100 }, (_, n) => ({ ...cell(n + 1), ...cells[n + 1] }));
  return { on: true, active: true, tier: 12, milestones: [10, 25, 50, 75, 100], tag: TAG, cells: list, ...state };
}

const mission = (stat: MissionStat, goal: number, value = 0): Passe2Mission => ({
  id: stat,
  stat,
  goal,
  value,
  xp: 100,
  done: false,
  claimed: false,
  slot: 0,
});

// Progress is cut down, not rounded: 2390 m of 5 km reads 2,3, and 899 s of 15 min reads 14, so a
// mission does not look finished too early. A goal of 60 s stays in seconds, one of 300 s turns
// into minutes.
test.each([
  [mission('dist', 5000, 2390), 'Corra 5 km', '2,3/5'],
  [mission('boost', 300, 150), 'Use o nitro por 5 min', '2/5'],
  [mission('boost', 60, 30), 'Use o nitro por 60 s', '30/60'],
  [mission('secs', 900, 899), 'Jogue 15 min', '14/15'],
  [mission('races', 1), 'Termine 1 corrida', '0/1'],
  [mission('login', 1, 1), 'Entre no jogo', '1/1'],
])('a mission is told in its own unit: %#', (one, text, progress) => {
  expect([missionText(one), missionProgress(one)]).toEqual([text, progress]);
});

test('a mission, a bonus or an open week has something to collect', () => {
  const daily = {
    list: [],
    bonus: { xp: 150, tickets: 1, done: 0, need: 4, ready: false, claimed: false },
    swapsLeft: 2,
    resetAt: 0,
  };
  const pack = { state: 'ready' as const, done: 5, need: 5 };
  // The pack is ready in both cases and only `open` differs, so a ready pack in a closed week must
  // not count.
  const weeks = (open: boolean) => [{ k: 1, open, at: 0, list: [], pack, swapsLeft: 2 }];
  const cfg = { swapsDay: 2, swapsWeek: 2 };
  const ready = [false, true].map((open) =>
    missionsReady(season({}, { missions: { daily, weeks: weeks(open), cfg } })),
  );
  expect(ready).toEqual([false, true]);
});

test('a reward is named by its parts, and what comes from outside cannot become markup', () => {
  // The name comes back with its tags as they are, so `rewardName` gives plain text, not markup.
  // 'constructor' guards against finding a property that every object inherits.
  const state = season({}, { names: { 'fx:neve': '<b>Neve</b>' } });
  const names = [
    { multi: [{ item: 'car:kaze', excl: true }, { tag: 'p2sk' }, { gems: 60 }] },
    { vale: 2 },
    { kit: [4, 1] as const },
    { item: 'fx:neve' },
    { item: 'constructor' },
    { item: 'car:kaze', pending: true },
  ].map((reward) => rewardName(reward, state));
  expect(names).toEqual([
    'Kaze 2J + Tag SAKURA + 60 diamantes',
    '2 vales-peça',
    'Kit Estágio 4 por 1 dia',
    '<b>Neve</b>',
    'constructor',
    'Em breve',
  ]);
  // The unusable `to` is replaced by #888888, while the valid `from` stays.
  const chip = String(rewardPicture({ tag: 'p2sk' }, state));
  expect([chip.includes('<img'), chip.includes('#ffc2dd'), chip.includes('#888888')]).toEqual([false, true, true]);
});

// Level 7 wins over the lower level 3 because its premium side is ready. With nothing ready, tier
// 12 leads to milestone 25.
test('premium rewards are offered first, then free ones, then the next special level', () => {
  const picks = [
    season({ 3: { fs: 'ready' }, 7: { ps: 'ready' } }),
    season({ 3: { fs: 'ready' } }),
    season(),
    season({}, { tier: 100, milestones: undefined }),
  ].map(defaultSelection);
  expect(picks).toEqual([
    { t: 7, side: 'prem' },
    { t: 3, side: 'free' },
    { t: 25, side: 'prem' },
    { t: 100, side: 'prem' },
  ]);
});

test('the stage shows a car in its own paint, and anything else on the season collection', () => {
  const own = { ...LOOK_DEFAULTS, model: 'kaze' };
  const state = season({
    10: { prem: { item: 'paint:ouro', col: true } },
    15: { prem: { item: 'neon:blue', col: true } },
    20: { prem: { item: 'neon:red' } },
    25: { prem: { item: 'car:mavero', pack: 'cars:br' } },
  });
  // Level 1 already wears the blue neon that the collection holds at level 15.
  const looks = [1, 20, 25].map((t) => rewardLook(state, { t, side: 'prem' }, own));
  expect(looks.map((look) => [look?.model, look?.neon])).toEqual([
    ['kaze', 'blue'],
    ['kaze', 'red'],
    ['mavero', LOOK_DEFAULTS.neon],
  ]);
});

// Ten columns of 74 fit into 740. At 3700 the first in view is 50, and the range runs from 44 to
// 66. The ends are clamped to 0 and 100.
test('the track holds the columns in view and a few beside them', () => {
  expect(columnRange(0, 740, 74, 100)).toEqual([0, 22]);
  expect(columnRange(3700, 740, 74, 100)).toEqual([44, 66]);
  expect(columnRange(6660, 740, 74, 100)).toEqual([84, 100]);
});
