import { expect, test } from 'vitest';
import { type HtmlValue, html } from '@/base/dom/html';
import { TestServer } from '../../../server/testing/TestServer';
import type { ShopEntry } from '../catalogue/shopEntry';
import { exclItem } from '../list/vitrine';
import type { ShopUi } from '../ShopUi';
import { ShopStock } from '../shopState';
import { buyAreaOf } from './buyArea';
import { topUpOf } from './celebration';

const server = new TestServer();
const reply = await server.guest.ok('GET /api/shop');
const stock = Object.assign(new ShopStock(), reply, { catalog: reply.catalog });
const [onOffer] = reply.vitrine.offers;

type User = Record<string, unknown>;
const shopFor = (user: User | null, changes: Partial<ShopStock> = {}) =>
  ({
    account: { user, loggedIn: user !== null, vip: user?.vip === true },
    stock: { ...stock, ...changes },
    card: { takes: () => false },
  }) as unknown as ShopUi;
const wallet = (gold: number, gems: number, more: User = {}): User => ({
  gold,
  gems,
  owned: [],
  ownedReal: [],
  ...more,
});
const plain = (value: HtmlValue) => `${html`${value}`}`.replace(/<[^>]*>/g, '').replace(/\s+/g, ' ');
const entryOf = (id: string) => stock.catalog.find((entry) => entry.id === id) as ShopEntry;
const exclusive = (car: string) => exclItem({ stock }, car);

test.each<
  [name: string, user: User | null, entry: ShopEntry, changes: Partial<ShopStock>, said: (string | undefined)[]]
>([
  // the main button, gold, gems
  ['a guest signs in', null, entryOf('kit:premium'), {}, ['Entrar para comprar', undefined, undefined]],
  ['an owned item', wallet(9999, 99, { ownedReal: ['rim:star5'] }), entryOf('rim:star5'), {}, []],
  ['gems only, too few', wallet(0, 400), entryOf('kit:premium'), {}, ['Comprar com Pix', undefined, '450faltam 50']],
  ['without Pix', wallet(0, 999), entryOf('kit:premium'), { pix: false }, [undefined, undefined, 'Usar 450']],
  ['VIP again', wallet(0, 250, { vip: true }), entryOf('vip:30'), {}, ['Renovar com Pix', undefined, 'Usar 250']],
  [
    'on offer',
    wallet(99_999, 0),
    exclusive(onOffer.id),
    {},
    [undefined, expect.stringMatching(/^Usar/), expect.any(String)],
  ],
  [
    'the locked one',
    wallet(0, 9999),
    exclusive('fantasma'),
    {},
    [undefined, undefined, 'Libera com os 4 hiper-carros'],
  ],
  [
    'a gift',
    wallet(0, 0),
    exclusive('kaze_rubi'),
    { vitrine: { ...reply.vitrine, pickable: ['kaze_rubi'] } },
    [undefined, undefined, 'Escolher este carro · grátis'],
  ],
])('%s', (_, user, entry, changes, said) => {
  const { main, gold, gems } = buyAreaOf(shopFor(user, changes), entry);
  const labels = [main, gold && plain(gold.label), gems && plain(gems.label)];
  expect(labels).toEqual(said.length > 0 ? said : [undefined, undefined, undefined]);
});

const BEFORE = { gems: 100, firstCoins: false, bonusReady: false, supporter: true, vipUntil: 0 };

test.each([
  // what the purchase used up, the pack, the gems afterwards; what was credited, and what came by a creator's code
  [{ firstCoins: true, bonusReady: true }, 480, 1060, 960, 0],
  [{ bonusReady: true }, 2800, 4300, 4200, 0],
  [{}, 480, 600, 480, 20],
  [{}, 480, 900, 480, 48],
])('after %j, a pack of %d brings', (used, amount, gems, credited, creatorGems) => {
  const shop = { ...shopFor(wallet(0, gems)), before: { ...BEFORE, ...used }, creatorExtra: { gems: 48, name: 'Lia' } };
  expect(topUpOf(shop as unknown as ShopUi, amount)).toMatchObject({ credited, creatorGems });
});
