/*
 * Plays giveaways through the real routes: an admin makes them, players claim them, and the checks
 * read the answers, the gems in the accounts and what a connected reader hears. Each test has its
 * own server from `setUp`, whose clock moves only when told to. Within a test the order counts,
 * since every successful claim uses up a place and a device, and time moved forward stays so.
 */
import { expect, test } from 'vitest';
import { updateAccount } from '../../../account/accounts';
import { TestServer } from '../../../testing/TestServer';
import { TestTalker } from '../../../testing/TestTalker';
import { drive } from '../../../testing/testRuns';
import { DAY_MS, MINUTE_MS } from '../../../time/calendar';

/**
 * A valid request. The tests spread it and change single fields, so a refusal comes from what was
 * changed.
 */
const DROP = { act: 'create', ch: 'global', kind: 'gems', amount: 50, n: 2, minutes: 30, minDays: 1 } as const;
/**
 * `deviceOf(7)` is `aparelho0007`; the same index gives the same device again.
 */
const deviceOf = (index: number) => `aparelho${String(index).padStart(4, '0')}`;

async function setUp(count: number) {
  const server = new TestServer();
  const names = Array.from({ length: count }, (_, index) => `Piloto${String.fromCharCode(65 + index)}`);
  const players = await Promise.all(names.map((name) => server.signUp(name)));
  const boss = await server.signUp('Chefia');
  updateAccount(server.backEnd, boss.id, { role: 'admin' });
  // After the sign-ups, so that all accounts are exactly one day old. That is enough for `minDays:
  // 1`, because only less than a day is refused.
  server.advance(DAY_MS);
  return { server, players, boss };
}

test('a giveaway for two that ten claim at once, and again, pays exactly two', async () => {
  const { server, players, boss } = await setUp(10);
  const before = players.map((player) => player.user().gems);
  const { drop } = await boss.ok('POST /api/drop', DROP);
  // Joins after the giveaway was made and therefore finds its card in the history, not as a new
  // line.
  const reader = new TestTalker(server, players[0]);
  expect(reader.last('hello')?.hist).toMatchObject([{ k: 'd', d: { id: drop?.id, state: 'open', mine: false } }]);

  const id = drop?.id ?? '';
  const claim = (player: (typeof players)[number], index: number) =>
    player.call('POST /api/drop', { act: 'claim', id, dev: deviceOf(index) });
  // Twenty claims: the ten players, then the same ten again, each with the same device as before,
  // since 13 % 10 is 3.
  const answers = await Promise.all([...players, ...players].map((player, at) => claim(player, at % players.length)));
  // Two winners, each answered well twice: 2 first claims and 2 repeats, which are the ones marked
  // `already`.
  expect(answers.filter(({ ok }) => ok)).toHaveLength(4);
  expect(answers.filter((answer) => 'already' in answer && answer.already)).toHaveLength(2);
  const won = players.map((player, index) => player.user().gems - before[index]).filter((gems) => gems > 0);
  expect(won).toEqual([50, 50]);
  expect(reader.last('drop')).toEqual({ t: 'drop', id, c: 2 });
  expect(answers.at(-1)).toMatchObject({ error: 'Esgotou: outros chegaram antes.', drop: { c: 2, state: 'over' } });
});

test('who may make one, who may claim it, and one claim a device', async () => {
  const { server, players, boss } = await setUp(3);
  const [ana, beto, caio] = players;
  expect(await ana.call('POST /api/drop', DROP)).toMatchObject({ ok: false, status: 403 });
  // Not all fail at the same place. An amount of 0 fits the body and is refused by `createDrop`,
  // and the conversation is refused although the admin is part of it.
  for (const wrong of [
    { n: 51 },
    { amount: 501 },
    { amount: 0 },
    { ch: `dm-${ana.id}-${boss.id}` },
    { ch: 'clan-1' },
  ]) {
    expect(await boss.call('POST /api/drop', { ...DROP, ...wrong }), JSON.stringify(wrong)).toMatchObject({
      ok: false,
    });
  }
  const { drop } = await boss.ok('POST /api/drop', { ...DROP, kind: 'item', item: 'paint:matte', n: 5 });
  const claim = (player: typeof ana, dev: string) =>
    player.call('POST /api/drop', { act: 'claim', id: drop?.id ?? '', dev });
  // Signed up after the clock was moved, so this account is still too young.
  const newcomer = await server.signUp('Novato');
  expect(await claim(newcomer, deviceOf(9))).toMatchObject({ error: expect.stringContaining('1 dia') });
  expect(await claim(boss, deviceOf(8))).toMatchObject({ ok: false });
  expect(await claim(ana, deviceOf(1))).toMatchObject({
    ok: true,
    user: { owned: expect.arrayContaining(['paint:matte']) },
  });
  // Three or more of the five places are still free, so it is the device that stands in the way.
  expect(await claim(beto, deviceOf(1))).toMatchObject({ error: expect.stringContaining('aparelho') });
  // Lands on the very end of the thirty minutes, which already counts as over.
  server.advance(30 * MINUTE_MS);
  expect(await claim(caio, deviceOf(3))).toMatchObject({ error: 'Esse drop já acabou.' });
});

test('for those who really drive: runs of four seconds are no races', async () => {
  const { server, players, boss } = await setUp(1);
  const [ana] = players;
  const { drop } = await boss.ok('POST /api/drop', { ...DROP, minRuns: 3, minKm: 10 });
  const claim = () => ana.call('POST /api/drop', { act: 'claim', id: drop?.id ?? '', dev: deviceOf(1) });
  const race = async (metres: number, times: number) => {
    for (let i = 0; i < times; i++) await ana.ok('POST /api/progress/run', await drive(server, ana, metres));
  };
  // Three runs, but too short to count as races, so the first condition still fails.
  await race(200, 3);
  expect(await claim()).toMatchObject({ error: 'Só para quem já fez 3 corridas ou mais.' });
  // Now there are three races, but 3 × 200 + 3 × 2900 makes 9300 metres. The last 1000 bring it to
  // 10,300, past the 10 km; the short runs are needed for that.
  await race(2900, 3);
  expect(await claim()).toMatchObject({ error: 'Só para quem já rodou 10 km ou mais.' });
  await race(1000, 1);
  expect(await claim()).toMatchObject({ ok: true, drop: { c: 1, minRuns: 3, minKm: 10 } });
});
