/*
 * Plays a fixed random sequence of runs, container openings, installations and purchases by two
 * players, to show that sending a request again changes nothing. Each step picks its target by
 * counting back from the newest id, so players also try what belongs to the other. Every act is
 * made once, then repeated unchanged, and the user record is compared before and after. At the end
 * the ledger must agree with the wallets and show no container paid out twice.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { drive } from '../testing/testRuns';
import { HOUR_MS } from '../time/calendar';
import { unbalancedWallets } from '../wallet/ledger';

/** ACTS=20000 for a longer look. */
const ACTS = Number(process.env.ACTS ?? 500);
const NAMES = ['Ana', 'Bia'];

const steps = fc.record({
  who: fc.nat({ max: NAMES.length - 1 }),
  what: fc.constantFrom('run', 'start', 'speed', 'open', 'open', 'adopen', 'install', 'buy', 'wait', 'mode'),
  /** Which of the latest things it is about, whoever they belong to. */
  which: fc.nat({ max: 7 }),
  repeats: fc.constantFrom(0, 0, 1, 2),
});

test('whatever players do with what they win, each container, piece and offer counts once', async () => {
  const server = new TestServer();
  const { store } = server.backEnd;
  const players = await Promise.all(NAMES.map((name) => server.signUp(name)));
  server.setTime('2026-10-16 12:00');
  for (const { name } of players) server.give(name, { gold: 20_000 });

  for (const [nth, { who, what, which, repeats }] of fc.sample(steps, { numRuns: ACTS, seed: 24 }).entries()) {
    const player = players[who];
    const id = String(store.count`SELECT MAX(id) FROM containers` - which);
    const piece = String(store.count`SELECT MAX(id) FROM trunk_pieces` - which);
    // Driven once, outside `act`, so that repeats hand in the very same run.
    const run = what === 'run' ? await drive(server, player, 1000) : undefined;
    const { offers = [] } = await player.ok('POST /api/mercado', { act: 'state' });
    // Past the end of the list, the purchase is still tried, as offer 0 at an expected price of 0.
    const { i = 0, gold = 0 } = offers[which] ?? {};
    if (what === 'wait') server.advance(which * HOUR_MS);
    // Flips the mode in about one of eight `mode` steps, on at even steps and off at odd ones. The
    // others just read the user record.
    if (what === 'mode' && which === 0) server.setSwitch('merito', nth % 2 === 0);

    const act = () => {
      if (what === 'run') return player.call('POST /api/progress/run', run);
      // All pieces go to one model, so equal pieces soon meet on the same car.
      if (what === 'install') return player.call('POST /api/portamalas', { act: what, id: piece, car: 'kaze' });
      if (what === 'buy')
        return player.call('POST /api/mercado', { act: what, i, currency: 'gold', expect: gold, nonce: `act ${nth}` });
      if (what === 'wait' || what === 'mode') return player.call('GET /api/me');
      return player.call('POST /api/containers', { act: what, id });
    };
    expect((await act()).status, what).toBeLessThan(500);
    const before = player.user();
    for (let repeat = 0; repeat < repeats; repeat++) await act();
    expect(player.user(), `${what} again`).toEqual(before);
  }

  expect(unbalancedWallets(server.backEnd)).toEqual([]);
  expect(store.count`SELECT MIN(gold) FROM wallets`).toBeGreaterThanOrEqual(0);
  // Counts the ledger's gains for each container reason. A highest count of 1 means that none was
  // credited twice, and more than five reasons make sure there was something to count.
  const prizes = store.column<number>`
    SELECT COUNT(*) FROM ledger WHERE why LIKE 'container:%' AND change > 0 GROUP BY why`;
  expect(prizes.length).toBeGreaterThan(5);
  expect(Math.max(...prizes)).toBe(1);
});
