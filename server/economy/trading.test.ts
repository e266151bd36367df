/*
 * Plays a fixed random sequence of market, gift, spin and mail acts by four players against a test
 * server, to show that no act creates gems or counts twice. Each step becomes one request, which
 * may be sent again unchanged, and the user record must then stay as it was. The server is closed
 * and opened again on the same database file at intervals, so what has to last must be stored
 * there. The sum of all gems is carried from step to step and may fall but not rise.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import fc from 'fast-check';
import { expect, onTestFinished, test } from 'vitest';
import type { BackEnd } from '../BackEnd';
import { TestServer } from '../testing/TestServer';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { unbalancedWallets } from '../wallet/ledger';

/** ACTS=20000 for a longer look. */
const ACTS = Number(process.env.ACTS ?? 1200);
/**
 * Step 0 counts too, so 1200 acts bring four restarts: before steps 0, 300, 600 and 900.
 */
const RESTART_EVERY = 300;
const NAMES = ['Ana', 'Bia', 'Cris', 'Davi'];
const ITEMS = ['paint:chameleon', 'neon:rgb', 'paint:matte', 'rim:star5'];
const LOOKS = [{ paint: 'chameleon' }, { neon: 'rgb' }, { paint: 'matte' }, { rim: 'star5' }, {}];

/** In wallets, on their way to a seller, in unopened gifts, and the fees of listings that have sold nothing yet. */
function allGems({ store }: BackEnd): number {
  // UNION ALL keeps equal amounts apart: two wallets of 600 make 1200, where UNION would leave
  // 600.
  return store.count`
    SELECT SUM(gems) FROM (
      SELECT gems FROM wallets
      UNION ALL SELECT amount FROM waiting_gems
      UNION ALL SELECT price FROM gifts WHERE state = 'pending'
      UNION ALL SELECT fee FROM listings WHERE status = 'active' AND id NOT IN (SELECT listing_id FROM market_sales))`;
}

const steps = fc.record({
  who: fc.nat({ max: NAMES.length - 1 }),
  what: fc.constantFrom('sell', 'buy', 'buy', 'remove', 'send', 'accept', 'decline', 'cancel', 'spin', 'mail', 'wait'),
  /** Which of the latest things it is about. */
  which: fc.nat({ max: 9 }),
  repeats: fc.constantFrom(0, 0, 1, 2),
});

test('whatever players do, with repeats and restarts, each wallet is its ledger and no gem is made', async () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-trading-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const env = { DATABASE: join(home, 'game.sqlite') };
  let server = new TestServer({ env });
  // The spin route refuses while this switch is on.
  server.setSwitch('merito', false);
  const players = await Promise.all(NAMES.map((name) => server.signUp(name)));
  for (const [nth, player] of players.entries()) {
    server.give(player.name, { gems: 600, tickets: 100, item: ITEMS[nth] });
    // Letters are not in `allGems`, so gems claimed after the first total would look newly made.
    await player.ok('POST /api/mail', { act: 'claim', id: '*' });
    for (const name of NAMES) await player.call('POST /api/friends', { act: 'add', name });
  }
  server.advance(3 * DAY_MS);

  let total = allGems(server.backEnd);
  for (const [nth, { who, what, which, repeats }] of fc.sample(steps, { numRuns: ACTS, seed: 24 }).entries()) {
    if (nth % RESTART_EVERY === 0) {
      server.close();
      server = new TestServer({ env });
    }
    // The players were signed up on the first server object. Their tokens carry them over to the
    // one running now.
    const player = server.withToken(players[who].token);
    const { store } = server.backEnd;
    const nonce = `act ${nth}`;
    // Reaches back from the newest listing, whoever owns it and whether or not it is still for
    // sale. The number may also name none.
    const id = String(store.count`SELECT MAX(id) FROM listings` - which);
    const gift = String(store.count`SELECT MAX(id) FROM gifts` - which);
    const look = { model: 'kaze', ...LOOKS[which % LOOKS.length] };
    const quote = await player.call('POST /api/market', { act: 'quote', look });
    const price = (quote.ok && quote.price) || 0;
    // One closure for the act and its repeats, so that a repeat sends the same nonce, price and
    // ids.
    const act = () => {
      if (what === 'sell') return player.call('POST /api/market', { act: what, look, name: '', price, nonce });
      if (what === 'buy') return player.call('POST /api/market', { act: what, id, nonce });
      if (what === 'remove') return player.call('POST /api/market', { act: what, id });
      if (what === 'spin') return player.call('POST /api/spin', { count: 1, nonce });
      if (what === 'mail') return player.call('POST /api/mail', { act: which > 4 ? 'claim' : 'delete', id: '*' });
      if (what === 'wait') return player.call('GET /api/me');
      if (what !== 'send') return player.call('POST /api/gift', { act: what, id: gift });
      const order = { to: NAMES[which % NAMES.length], item: ITEMS[nth % ITEMS.length], rid: nonce };
      return player.call('POST /api/gift', { act: what, ...order });
    };

    // Outside `act`, or each repeat would move the clock again.
    if (what === 'wait') server.advance(which * HOUR_MS);
    // A refusal is a normal outcome here; a server error is not.
    expect((await act()).status, what).toBeLessThan(500);
    const { user } = await player.ok('GET /api/me');
    for (let repeat = 0; repeat < repeats; repeat++) await act();
    expect((await player.ok('GET /api/me')).user, `${what} again`).toEqual(user);
    expect(allGems(server.backEnd), what).toBeLessThanOrEqual(total);
    // The bar follows the total down: after a fall from 2400 to 2380, a rise to 2390 fails.
    total = allGems(server.backEnd);
  }

  const { store } = server.backEnd;
  expect(unbalancedWallets(server.backEnd)).toEqual([]);
  // The inner MIN compares three columns of one row, the outer one all rows.
  expect(store.count`SELECT MIN(MIN(gold, gems, tickets)) FROM wallets`).toBeGreaterThanOrEqual(0);
  // Without real sales and gifts in all six states, the checks above would prove little.
  expect(store.count`SELECT COUNT(*) FROM market_sales`).toBeGreaterThan(3);
  expect(store.count`SELECT COUNT(DISTINCT state) FROM gifts`).toBe(6);
});
