/*
 * Plays runs against a test server whose clock is moved by hand, then checks what the boards, the
 * daily challenge, the news and the prize letters say. The small helpers below post a run, read a
 * board back as a guest and collect a player's prizes. A run counts for the day, month or season
 * in which it began, so several tests drive first, move the clock and post afterwards. The order
 * of those steps is what they test.
 */
import { beforeEach, expect, test } from 'vitest';
import { updateAccount } from '../account/accounts';
import { lettersOf } from '../economy/letters';
import { latestNews } from '../social/feed/news';
import { setSilence } from '../social/staff/silences';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { drive } from '../testing/testRuns';
import { DAY_MS } from '../time/calendar';

let server: TestServer;
let ana: TestPlayer;
let bia: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
  bia = await server.signUp('Bia');
});

const score = async (player: TestPlayer, metres: number, board: '' | '/chase' | '/daily' = '') =>
  player.ok(`POST /api/score${board}`, await drive(server, player, metres));

/**
 * Reads as a guest, so the answer can't depend on who asks. The route is either the main board or,
 * with `m/`, the month's.
 */
async function standings(route: '' | 'm/' = '') {
  const { list } = await server.guest.ok(`GET /api/leaderboard/${route}:board`, { board: 'solo' });
  return list.map(({ name, value }) => `${name} ${value}`);
}

/** Oldest first, without the welcome. */
async function prizesOf({ id }: TestPlayer) {
  // The launch request goes first, so that the letters are read as they stand after it.
  await server.guest.ok('GET /api/launch');
  const letters = lettersOf(server.backEnd, id).reverse();
  return letters.slice(1).map(({ reward }) => reward);
}

test('a board keeps each best run, puts the earlier of equals first, and leaves out who hides or is suspended', async () => {
  // The awaits run one after the other, so Bia has her 2000 before Ana equals it. Ana's 1500
  // doesn't exceed the 2000 she holds, so nothing is written and her earlier time stands too.
  expect([await score(bia, 2000), await score(ana, 2000), await score(ana, 1500)]).toMatchObject([
    { record: true, user: { pod: 1 } },
    { record: true, user: { pod: 2 } },
    { record: false, user: { best: 2000 } },
  ]);
  expect(await standings()).toEqual(['Bia 2000', 'Ana 2000']);
  updateAccount(server.backEnd, bia.id, { hideRank: true });
  expect([await standings(), await standings('m/')]).toEqual([['Ana 2000'], ['Ana 2000']]);
  // A real drive of 9000 with the car swapped. It would outdo Ana's 2000, so the last check of
  // this test also shows that the refused run left nothing on the board.
  const secret = { ...(await drive(server, ana, 9000)), car: 'fantasma' };
  expect(await ana.call('POST /api/score', secret)).toMatchObject({ ok: false });
  const until = server.backEnd.clock.now() + 1000;
  // The suspension hides her while `until` is later than now. After advancing 1000 ms the two are
  // equal, which already counts as over, and she is back with her old value.
  setSilence(server.backEnd, ana.id, { id: null, role: 'panel' }, { kind: 'online', until, reason: '' });
  expect(await standings()).toEqual([]);
  server.advance(1000);
  expect(await standings()).toEqual(['Ana 2000']);
});

test("the daily challenge counts for its ticket's day, apart from the record, and pays once", async () => {
  server.setTime('2026-10-14 23:50');
  await score(ana, 3000, '/daily');
  expect(await score(bia, 4000, '/daily')).toMatchObject({ pos: 1, players: 2, record: true, best: 4000 });
  // The shorter run leaves her 3000 in place, and `best` of the user is still 0 because the daily
  // board is kept apart from solo.
  expect(await score(ana, 1000, '/daily')).toMatchObject({ pos: 2, record: false, best: 3000, user: { best: 0 } });
  // Both runs begin on the 14th but are held back: Ana's is posted just after midnight, Bia's once
  // the day has been closed.
  const waiting = await drive(server, ana, 4500);
  const late = await drive(server, bia, 500);
  const before = await ana.ok('GET /api/daily');
  expect(before).toMatchObject({ me: { pos: 2, value: 3000 }, list: [{ name: 'Bia' }, { name: 'Ana' }] });

  server.setTime('2026-10-15 00:01');
  // Posted on the 15th, the 4500 still counts for the 14th, where it passes Bia's 4000. The
  // challenge of the 15th has no players yet and another seed.
  expect(await ana.ok('POST /api/score/daily', waiting)).toMatchObject({ pos: 1, best: 4500 });
  const after = await ana.ok('GET /api/daily');
  expect([after.players, after.me, after.seed === before.seed]).toEqual([0, null, false]);
  server.setTime('2026-10-17 00:01');
  // Ana won the 14th with the run she sent after midnight, so the first prize is hers and Bia gets
  // the second.
  expect([await prizesOf(ana), await prizesOf(bia)]).toEqual([
    [{ gold: 2000, gems: 30, tickets: 10 }],
    [{ gold: 1000, gems: 15, tickets: 5 }],
  ]);
  // 500 doesn't beat the 4000 that Bia holds, so she stays second, and `over` tells her game that
  // the day is closed.
  expect(await bia.ok('POST /api/score/daily', late)).toMatchObject({ pos: 2, over: true });
});

test('whoever is passed in a season that has had its prizes hears nothing of it', async () => {
  server.setTime('2026-11-15 23:00');
  await score(ana, 2000);
  // Begun before the season's end and posted two days later. It enters the old season and is a
  // record there, ahead of Ana's 2000, after the prizes have gone out.
  const waiting = await drive(server, bia, 3000);
  server.setTime('2026-11-17');
  await server.guest.ok('GET /api/launch');
  expect(await bia.ok('POST /api/score', waiting)).toMatchObject({ record: true });
  // An array must match in length too, so one more piece of news about Ana being passed would fail
  // here.
  expect(latestNews(server.backEnd)).toMatchObject([{ name: 'Ana', pos: 1 }]);
});

// The dates lie years ahead to show that prizes of seasons and months to come can be won too. The
// month's tag ends in year and month, 2901 for January 2029.
test.each([
  ['2029-10-20', 'season 25', { paint: 'camp_s25' }, 'camps25'],
  ['2029-01-20', 'January 2029', {}, 'mt1_2901'],
])('on %s the prizes of %s can be won and worn, and others see them', async (day, _, look, tag) => {
  server.setTime(day);
  const caio = await server.signUp('Caio');
  await score(caio, 2000);
  // Twenty days lead to 9 November and 9 February, so both rows end up past the period whose
  // prizes are claimed next.
  server.advance(20 * DAY_MS);
  await caio.ok('POST /api/mail', { act: 'claim', id: '*' });
  await caio.ok('POST /api/profile/car', { look });
  await caio.ok('POST /api/nametags', { tags: [tag], pod: true, gold: true, title: true });
  const { profile } = await server.guest.ok('GET /api/profile', { name: 'Caio' });
  expect(profile).toMatchObject({ look, tags: [tag] });
});

test('a month and a season that ended while the server was off are closed, and the boards start anew', async () => {
  await score(ana, 2000);
  await score(bia, 3000);
  await score(ana, 1000, '/chase');
  // A function and not a value, since the answer is compared at two times: five minutes into the
  // new season, and four days later when nothing is closing any more.
  const closing = async () => (await server.guest.ok('GET /api/leaderboard/:board', { board: 'solo' })).season.closing;
  server.setTime('2026-11-16 00:05');
  expect(await closing()).toEqual({ id: 's1', name: 'Temporada 1' });
  server.setTime('2026-11-20');
  expect(await closing()).toBeUndefined();
  // October ended before the season did, so its two prizes come first. Ana was second in solo and
  // first in chase, which gives her a podium set and a champion set for the season.
  expect(await prizesOf(ana)).toEqual([
    { gold: 3000, tag: 'mt1_2610' },
    { gold: 1500 },
    { items: ['paint:podio_s1', 'tag:pods1'], item: 'av:mask_top2' },
    { items: ['paint:camp_s1', 'tag:camps1'], item: 'av:mask_top1' },
  ]);
  expect([await standings(), await standings('m/')]).toEqual([[], []]);
  expect(ana.user()).toMatchObject({
    best: 0,
    seasonBest: [{ short: 'S1', best: { solo: 2000, chase: 1000 }, pos: { solo: 2, chase: 1, km: 0 } }],
    tagsOwned: expect.arrayContaining(['pros1']),
  });
  // Far below her old 2000, yet a record: the new season holds no row for her, so the value to
  // beat is 0.
  expect(await score(ana, 500)).toMatchObject({ record: true });
});
