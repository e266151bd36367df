/*
 * Checks how a player climbs on a test server: XP and levels, cars opened by level, the ten-step
 * journey and achievements. Most tests report runs over the API as Ana, then compare the answer
 * with what ana.user() shows afterwards. Others put XP, a deed or a table row straight into the
 * back end and look at what follows. They move time with server.advance, which brings a new day,
 * ends a boost or lets a loan run out.
 */
import { beforeEach, expect, test } from 'vitest';
import { lettersOf } from '../economy/letters';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { drive } from '../testing/testRuns';
import { DAY_MS, MINUTE_MS } from '../time/calendar';
import { closeWhatIsDue } from '../time/closings';
import { CLOSINGS } from '../timetable';
import { raiseDeed } from './achievements/deeds';
import { addXp } from './levels/earnXp';
import { levelAt, levelStart } from './levels/xpRules';

let server: TestServer;
let ana: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
});

/**
 * The model stands after the spread, so it replaces any model that drive put in the report.
 */
const run = async (distance: number) =>
  ana.ok('POST /api/progress/run', { ...(await drive(server, ana, distance)), model: 'aero' });

test('a level begins exactly at its XP', () => {
  // One XP below a start must still give the level before: levelStart(999) - 1 gives 998.
  for (const level of [2, 3, 57, 998, 999]) {
    expect([levelAt(levelStart(level) - 1), levelAt(levelStart(level))]).toEqual([level - 1, level]);
  }
  expect(levelAt(1e12)).toBe(999);
});

test('a day of runs brings ever less XP, and nothing beyond its limit; a boost doubles what is left', async () => {
  const gained = async (km: number) => {
    const before = ana.user().lv.xp;
    await run(km * 1000);
    return ana.user().lv.xp - before;
  };
  // The awaits run in order, so each amount builds on the kilometres before it: 50 km at 50 XP, 50
  // at 30 and 100 at 20 make 6000 XP, then nothing.
  expect([await gained(50), await gained(50), await gained(100), await gained(100)]).toEqual([2500, 1500, 2000, 0]);
  // Without a new day the gain would stay 0, and doubling it would show nothing.
  server.advance(DAY_MS);

  const { lv, min } = await ana.ok('POST /api/levels/boost', { nonce: 'boost-1' });
  // The same nonce again gets the same answer and uses up no second boost.
  expect(await ana.ok('POST /api/levels/boost', { nonce: 'boost-1' })).toMatchObject({ lv });
  const { x2n } = ana.user().lv;
  expect(lv).toMatchObject({ x2n, x2u: server.backEnd.clock.now() + min * MINUTE_MS });
  expect(await gained(2)).toBe(200);
  server.advance(min * MINUTE_MS);
  expect(await gained(2)).toBe(100);
});

test('each level pays once and is secret until somebody is there', async () => {
  const rowOf = async (level: number) =>
    (await server.guest.ok('GET /api/levels')).levels.rows.find(({ l }) => l === level);
  // An exact match, so a reward or a name in a hidden row would fail here.
  expect(await rowOf(10)).toEqual({ l: 10, x: 1800, st: 'hidden' });
  addXp(server.backEnd, ana.id, levelStart(10));
  // One XP more stays within level 10, so a second payment would show in the gold: levels 2 to 10
  // at 50 each make 450.
  addXp(server.backEnd, ana.id, 1);
  expect(ana.user()).toMatchObject({
    gold: 9 * 50,
    lv: { n: 10, x2n: 2 },
    owned: expect.arrayContaining(['paint:lv_asfalto']),
  });
  expect(await rowOf(10)).toMatchObject({ st: 'locked', r: 'r', by: 'Ana' });
});

test('runs from before there were levels bring their items, but neither gold nor boosts', async () => {
  const { store } = server.backEnd;
  // Without this row the closing of the levels is due again, and it works from the run totals
  // inserted next.
  store.run`DELETE FROM closings WHERE what = 'levels'`;
  // 36,000 m at 50 XP per km make 1800 XP, exactly where level 10 begins.
  store.run`INSERT INTO run_totals VALUES (${ana.id}, 40, 36000, 0, 0, 0)`;
  server.advance(MINUTE_MS);
  closeWhatIsDue(server.backEnd, CLOSINGS);
  expect(ana.user()).toMatchObject({ gold: 0, lv: { n: 10, rl: 10, x2n: 0 }, owned: ['paint:lv_asfalto'] });
});

test('cars open by level while the switch is on', async () => {
  server.setSwitch('progCarros', true);
  expect(ana.user().pc?.next).toEqual({ m: 'quadrado', l: 2 });
  addXp(server.backEnd, ana.id, levelStart(3));
  expect(ana.user().pc).toMatchObject({ n: 3, next: { m: 'astro', l: 4 } });
  expect(ana.user().owned).not.toContain('pl:duna');
});

test('the journey gives each of its steps once, and lends a car for three days', async () => {
  server.setSwitch('jornada10', true);
  expect(ana.user().j10).toMatchObject({ next: 'r1', n: 0, left: 1 });
  const steps = [];
  for (let race = 1; race <= 10; race++) steps.push((await run(600)).j10?.got[0]);
  // The fourth step waits for an online race while later ones go on without it, so ten runs leave
  // n at 9 and next at r4.
  expect(steps[3]).toBeUndefined();
  expect(steps[5]).toMatchObject({ car: 'hachi', until: expect.any(Number) });
  expect(ana.user()).toMatchObject({ j10: { next: 'r4', n: 9 }, loans: [{ id: 'car:hachi', j: 1 }] });
  const online = { ...(await drive(server, ana, 600)), mode: 'online' as const };
  expect((await ana.ok('POST /api/progress/run', online)).j10).toEqual({ got: [{ gold: 400 }] });
  expect(ana.user().j10).toBeUndefined();
  server.advance(3 * DAY_MS);
  expect(ana.user().loans).toEqual([]);
});

test('an achievement brings its tag at once and its gold by letter, and only once', async () => {
  const first = await run(10_000);
  expect(first.ach.map(({ id }) => id)).toEqual(expect.arrayContaining(['rec3000', 'rec10000', 'avg160']));
  // The same goals are reached again, but awardAchievements leaves out ids already stored.
  expect((await run(10_000)).ach).toEqual([]);
  expect(ana.user().tagsOwned).toEqual(expect.arrayContaining(['cqlonga', 'cqveloz']));
  const gold = first.ach.reduce((sum, each) => sum + each.gold, 0);
  expect(lettersOf(server.backEnd, ana.id).filter(({ reward }) => reward?.gold === gold)).toHaveLength(1);
  const { ach } = await ana.ok('GET /api/achievements');
  expect(new Set(ach.list.map(({ g }) => g)).size).toBe(25);
  expect(ach.list.filter(({ tag }) => tag)).toHaveLength(24);
  expect(ach.done).toBe(first.ach.length);
});

test('what was earned without a run is told with the day, once', async () => {
  const idsOf = ({ medals }: { medals: { id: string }[] }) => medals.map(({ id }) => id);
  // This only writes the count; the medal comes when progress is next asked for.
  raiseDeed(server.backEnd, ana.id, 'rankedStreak', 3);
  expect(idsOf(await ana.ok('GET /api/progress'))).toEqual(['rks3']);
  const days: string[][] = [];
  for (let day = 0; day < 7; day++) {
    days.push(idsOf(await ana.ok('POST /api/progress/daily', { nonce: `day${day}` })));
    server.advance(DAY_MS);
  }
  // This holds only if the first six days brought nothing, so rks3 is not told again either.
  expect(days.flat()).toEqual(days[6]);
  expect(days[6]).toEqual(['streak7']);
});

test('the first life on a free road is told as an online race, and counts for the free road too', async () => {
  const report = async (free: boolean) => {
    const run = { ...(await drive(server, ana, 6000)), mode: 'online', free } as const;
    return (await ana.ok('POST /api/progress/run', run)).ach.map(({ id }) => id);
  };
  // The report without the flag goes first: after the other, free5000 would already be earned and
  // missing from the answer whatever the flag did.
  expect(await report(false)).not.toContain('free5000');
  expect(await report(true)).toContain('free5000');
});
