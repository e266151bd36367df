import { beforeEach, expect, test } from 'vitest';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { DAY_MS } from '../../time/calendar';

const LOOKS = { Ana: { model: 'kaze', paint: 'chameleon' }, Bia: { model: 'kaze', neon: 'rgb' } } as const;
/** 85 % of 120 and of 80 gems, of which a seller has 90 %. */
const PRICES = { Ana: 102, Bia: 68 } as const;
const PAYOUTS = { Ana: 92, Bia: 61 } as const;

let server: TestServer;
let cleo: TestPlayer;
let listings: Record<keyof typeof LOOKS, string>;
let sellers: Record<keyof typeof LOOKS, TestPlayer>;

async function sell(name: keyof typeof LOOKS): Promise<string> {
  server.give(name, { gems: 15, items: ['paint:chameleon', 'neon:rgb'] });
  const order = { act: 'sell', look: LOOKS[name], name: `De ${name}`, price: PRICES[name] } as const;
  await sellers[name].ok('POST /api/market', order);
  return (await sellers[name].ok('POST /api/market', { act: 'mine' })).listings?.[0].id ?? '';
}

beforeEach(async () => {
  server = new TestServer();
  cleo = await server.signUp('Cleo');
  sellers = { Ana: await server.signUp('Ana'), Bia: await server.signUp('Bia') };
  listings = { Ana: await sell('Ana'), Bia: await sell('Bia') };
});

const buyFrom = (seller: keyof typeof LOOKS) => cleo.ok('POST /api/market', { act: 'buy', id: listings[seller] });

/** 200 gems: the first ones are doubled. */
async function topUp(code = ''): Promise<string> {
  const { paymentId } = await cleo.ok('POST /api/shop/pix', { item: 'coins:100', code });
  await server.admin('pay', paymentId);
  return paymentId;
}

test('what was sold for money that went back is not paid out; what was sold before it came is', async () => {
  server.give('Cleo', { gems: PRICES.Bia });
  await buyFrom('Bia');
  server.advance(1);
  const payment = await topUp();
  await buyFrom('Ana');
  await server.admin('reverse', payment);
  expect(sellers.Ana.user().gemsPending).toBe(0);
  expect((await sellers.Ana.ok('GET /api/mail')).mail[0].text).toContain(`${PAYOUTS.Ana} diamantes`);
  server.advance(DAY_MS);
  await cleo.ok('GET /api/me');
  expect([sellers.Ana.user().gems, sellers.Bia.user().gems]).toEqual([0, PAYOUTS.Bia]);
  expect(await sellers.Ana.ok('POST /api/market', { act: 'mine' })).toMatchObject({ sold: 1, earned: 0 });
});

test('only what the buyer cannot give back is missing for the seller', async () => {
  const payment = await topUp();
  await buyFrom('Ana');
  server.give('Cleo', { gems: PRICES.Ana - 10 });
  await server.admin('reverse', payment);
  expect([cleo.user().gems, sellers.Ana.user().gemsPending]).toEqual([0, PAYOUTS.Ana - 9]);
});

test('neither a deleted account nor a gift on its way saves the money', async () => {
  await sellers.Bia.ok('POST /api/creator', { act: 'create', code: 'DABIA' });
  const creator = async () => (await sellers.Bia.ok('GET /api/creator')).creator;
  const payment = await topUp('DABIA');
  await buyFrom('Ana');
  expect([sellers.Ana.user().gemsPending, (await creator()).gemsPending]).toEqual([PAYOUTS.Ana, 5]);
  await cleo.ok('POST /api/account/delete', { confirm: 'Cleo' });
  await server.admin('reverse', payment);
  expect([sellers.Ana.user().gemsPending, (await creator()).gemsPending]).toEqual([0, 0]);

  cleo = await server.signUp('Cleo 2');
  await cleo.ok('POST /api/friends', { act: 'add', name: 'Bia' });
  await sellers.Bia.ok('POST /api/friends', { act: 'accept', name: 'Cleo 2' });
  server.advance(3 * DAY_MS);
  const second = await topUp();
  await cleo.ok('POST /api/gift', { act: 'send', to: 'Bia', item: 'paint:matte' });
  await server.admin('reverse', second);
  await cleo.call('POST /api/gift', { act: 'cancel', id: '1' });
  expect(cleo.user().gems).toBe(0);
});
