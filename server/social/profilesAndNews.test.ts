import { expect, test } from 'vitest';
import { updateAccount } from '../account/accounts';
import { type TestPlayer, TestServer } from '../testing/TestServer';
import { drive } from '../testing/testRuns';

test('a profile tells what its player lets it, and takes one like a day from each', async () => {
  const server = new TestServer();
  const [ana, beto] = [await server.signUp('Ana'), await server.signUp('Beto')];
  await ana.ok('POST /api/profile/car', { look: { model: 'kaze' } });
  await ana.ok('POST /api/score', await drive(server, ana, 900));
  const like = () => beto.call('POST /api/profile/like', { name: 'ana' });
  expect([await like(), await like()]).toMatchObject([
    { likes: 1, repeat: false },
    { likes: 1, repeat: true },
  ]);
  server.setTime('2026-10-15 00:01');
  expect(await like()).toMatchObject({ likes: 2 });
  expect(await ana.call('POST /api/profile/like', { name: 'Ana' })).toMatchObject({ ok: false });

  const page = async () => (await server.guest.ok('GET /api/profile', { name: 'Ana' })).profile;
  expect(await page()).toMatchObject({ name: 'Ana', look: { model: 'kaze' }, likes: 2, stats: { best: 900 } });
  await ana.ok('POST /api/privacy', { hideRank: true });
  expect(await page()).not.toHaveProperty('stats');
  updateAccount(server.backEnd, ana.id, { nameBlocked: true });
  expect(await server.guest.call('GET /api/profile', { name: 'Ana' })).toMatchObject({ ok: false, status: 404 });
});

test('a distance medal comes once, with a letter', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const report = async (distance: number) =>
    (await ana.ok('POST /api/progress/run', await drive(server, ana, distance))).kmMedal;
  expect([await report(99_000), await report(2000), await report(2000)]).toEqual([0, 100, 0]);
  const { mail } = await ana.ok('GET /api/mail');
  expect(mail.filter(({ title }) => title.includes('100 km'))).toMatchObject([{ reward: { gold: 50 } }]);
  expect(await ana.ok('GET /api/profile', { name: 'Ana' })).toMatchObject({ rel: 'self', profile: { medals: [100] } });
});

test('the news name players as they are called now, and nobody who hides or is gone', async () => {
  const server = new TestServer();
  const [ana, beto] = [await server.signUp('Ana'), await server.signUp('Beto')];
  const score = async (player: TestPlayer, distance: number) =>
    player.ok('POST /api/score', await drive(server, player, distance));
  const news = async () => {
    const { events, tops } = await server.guest.ok('GET /api/feed');
    return [...events.map((event) => [event.t, event.name, event.beat].join(' ').trim()), tops.solo?.name];
  };
  await score(ana, 500);
  await score(ana, 600);
  await score(beto, 700);
  server.give('Beto', { gems: 1000 });
  await beto.ok('POST /api/shop/buy', { item: 'paint:chrome', currency: 'gems' });
  expect(await news()).toEqual(['buy Beto', 'rec Beto Ana', 'rec Ana', 'Beto']);

  updateAccount(server.backEnd, ana.id, { name: 'Aninha' });
  await beto.ok('POST /api/privacy', { hideRank: true });
  expect(await news()).toEqual(['buy Beto', 'rec Aninha', 'Aninha']);
  await ana.ok('POST /api/privacy', { hideFeed: true });
  await beto.ok('POST /api/account/delete', { confirm: 'Beto' });
  expect(await news()).toEqual([undefined]);
});
