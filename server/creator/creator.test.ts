/*
 * Runs the creator programme through its routes: a player's own code, support for a partner, the
 * partner's gift, and suggestions after a visit to the link. `withPartners` sets the scene for the
 * support tests, and `apply` and `viewOf` are the two calls they share. The tests move the
 * server's clock forward to reach the end of a support or a suggestion.
 */
import { expect, test } from 'vitest';
import { lettersOf } from '../economy/letters';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { payFriendMilestones } from './milestones';

/**
 * Uses `call`, not `ok`, so that a refusal can be looked at as an answer.
 */
const apply = (player: TestPlayer, code: string, dev = '') =>
  player.call('POST /api/c2/apply', { code, via: 'manual', dev });
const viewOf = async (player: TestPlayer) => (await player.ok('GET /api/c2')).apoio;

/**
 * Neither partner has made a code, so the role gives them their nicknames, TUBER and RIVAL, and
 * the usual gifts. Tuber's device is known for the test of supporting oneself.
 */
async function withPartners() {
  const server = new TestServer();
  const tuber = await server.signUp('Tuber', { dev: 'tubersphone1' });
  await server.signUp('Rival');
  for (const name of ['Tuber', 'Rival']) await server.admin('role', name, 'partner');
  return { server, tuber, ana: await server.signUp('Ana') };
}

test('a code is made once and changed once, and the old one still leads to its owner', async () => {
  const server = new TestServer();
  const [ana, bruno] = [await server.signUp('Ana'), await server.signUp('Bruno')];
  const save = async (player: TestPlayer, act: 'create' | 'change', code: string) =>
    (await player.call('POST /api/creator', { act, code })).ok;
  // Refused codes leave no creator behind, so Ana can still create one afterwards. 'bruno' fails
  // because it is another player's nickname.
  for (const code of ['abc', 'com espaço', 'ADMIN1', 'MERDA', 'bruno'])
    expect(await save(ana, 'create', code)).toBe(false);
  expect(await save(ana, 'change', 'aninha')).toBe(false);
  expect([await save(ana, 'create', 'aninha'), await save(ana, 'create', 'outro')]).toEqual([true, false]);
  expect([await save(ana, 'change', 'anagt'), await save(ana, 'change', 'anagt2')]).toEqual([true, false]);
  // Ana has moved on to 'anagt', but her first code stays hers, in any case of letters.
  expect(await save(bruno, 'create', 'Aninha')).toBe(false);
  expect((await server.app.request('/c/aninha')).headers.get('location')).toBe('/?apoio=aninha&ref=Ana');

  // 4 friends reach no milestone, 5 reach the first, and 6 reach it again with the same source,
  // `friends:5`. One letter in all shows that a prize is not sent twice.
  for (const friends of [4, 5, 6]) payFriendMilestones(server.backEnd, ana.id, friends);
  expect(lettersOf(server.backEnd, ana.id).filter(({ title }) => title.includes('amigos'))).toHaveLength(1);
});

test('a support binds for 60 days and gives one item', async () => {
  const { server, tuber, ana } = await withPartners();
  const pick = async (item: string) => (await ana.call('POST /api/c2/pick', { item })).ok;
  // An unknown code, the partner's own code, and a code whose owner uses the same device.
  for (const refused of [apply(ana, 'nobody'), apply(tuber, 'tuber'), apply(ana, 'tuber', 'tubersphone1')]) {
    expect((await refused).ok).toBe(false);
  }
  // Without a running support there are no gifts to pick from.
  expect(await pick('trail:neon')).toBe(false);
  expect(await apply(ana, 'tuber')).toMatchObject({ already: false, apoio: { pick: { name: 'Tuber' } } });
  expect([await pick('paint:rgb'), await pick('trail:neon')]).toEqual([false, true]);
  expect(await apply(ana, 'TUBER')).toMatchObject({ already: true });
  // The one pick is spent, so even a gift from Tuber's list is refused now.
  expect([await pick('paint:chameleon'), ana.user().owned]).toEqual([false, ['trail:neon']]);

  expect((await apply(ana, 'rival')).ok).toBe(false);
  // Exactly `linkDays` later the support is over, and another partner may follow.
  server.advance(60 * DAY_MS);
  expect(await apply(ana, 'rival')).toMatchObject({ apoio: { supporting: { name: 'Rival' } } });
});

test('a partner offers no gift that the supporter has through a pack', async () => {
  const { server, ana } = await withPartners();
  // The pack counts as owning the trail. The choice still opens, because the paint is not owned
  // yet, but the trail is marked as owned.
  server.give('Ana', { item: 'trails:all' });
  await apply(ana, 'tuber');
  expect((await viewOf(ana)).pick?.items.map(({ key, owned }) => [key, owned])).toEqual([
    ['paint:chameleon', false],
    ['trail:neon', true],
  ]);
});

test("a partner's link is suggested on its network for 48 hours or until a no, and waits for whom it invited", async () => {
  const { server, ana } = await withPartners();
  // A guest follows the link, and the suggestion reaches Ana by the network address alone.
  await server.guest.ok('POST /api/c2/hit', { code: 'tuber' });
  expect((await viewOf(ana)).suggest).toEqual({ code: 'TUBER', name: 'Tuber' });
  await ana.ok('POST /api/c2/nao', { code: 'tuber' });
  expect((await viewOf(ana)).suggest).toBeUndefined();

  const bia = await server.signUp('Bia', { ref: 'Tuber' });
  expect(bia.user().apoioPend).toBe('TUBER');
  // Bia never said no, so it is time alone that ends her suggestion. The visit is deleted too, not
  // merely passed over.
  server.advance(48 * HOUR_MS);
  expect((await viewOf(bia)).suggest).toBeUndefined();
  expect(server.backEnd.store.count`SELECT COUNT(*) FROM creator_visits`).toBe(0);
});
