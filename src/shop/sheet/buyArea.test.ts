/*
 * Checks what the buy area offers and how a top-up is split, without drawing a page. The catalogue
 * comes from a test server's real answer, while the shop around it is a bare object with the few
 * fields that the tested functions read. The first table runs `buyAreaOf` and compares the labels
 * of its three buttons; the second hands `topUpOf` a state from before and a wallet from after.
 */
import { expect, test } from 'vitest';
import { type HtmlValue, html } from '@/base/dom/html';
import { exclItem } from '@/shop/list/highlights/vitrine';
import { TestServer } from '../../../server/testing/TestServer';
import type { ShopEntry } from '../catalogue/shopEntry';
import type { ShopUi } from '../ShopUi';
import { ShopStock } from '../shopState';
import { buyAreaOf } from './buyArea';
import { topUpOf } from './celebration';
import '../texts/shopTexts';

/**
 * Awaited at the top of the module because the rows of the first table look up their entries while
 * the tests are being defined.
 */
const reply = await new TestServer().guest.ok('GET /api/shop');
const stock: ShopStock = Object.assign(new ShopStock(), reply);
const RUBY = { id: 'kaze_rubi', gems: 300, gold: 6000 };

type User = Record<string, unknown>;
/**
 * The cast hides that most of `ShopUi` is absent: once a tested function reads another field, it
 * has to be added here. A null user is a guest.
 */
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
/**
 * Tags are dropped without a blank in their place, which is why a price and its shortfall run
 * together, as in "450faltam 50".
 */
const plain = (value: HtmlValue) => `${html`${value}`}`.replace(/<[^>]*>/g, '').trim();
/**
 * The cast also covers an id that the catalogue lacks; the entry is then undefined.
 */
const sold = (id: string) => stock.catalog.find((entry) => entry.id === id) as ShopEntry;
const exclusive = (car: string) => exclItem({ stock }, car);
const withVitrine = (vitrine: object) => ({ vitrine: { ...reply.vitrine, ...vitrine } });

// biome-ignore format: one case a line
test.each<[string, User | null, ShopEntry, Partial<ShopStock>, (string | undefined)[]]>([
  // the buttons: the main one, gold, gems
  ['a guest', null, sold('kit:premium'), {}, ['Entrar para comprar', undefined, undefined]],
  ['an owned item', wallet(9999, 99, { ownedReal: ['rim:star5'] }), sold('rim:star5'), {}, [undefined, undefined, undefined]],
  ['too few gems', wallet(0, 400), sold('kit:premium'), {}, ['Comprar com Pix', undefined, '450faltam 50']],
  ['a shop without Pix', wallet(0, 999), sold('kit:premium'), { pix: false }, [undefined, undefined, 'Usar 450']],
  ['VIP once more', wallet(0, 250, { vip: true }), sold('vip:30'), {}, ['Renovar com Pix', undefined, 'Usar 250']],
  ['an exclusive car', wallet(6000, 0), exclusive(RUBY.id), withVitrine({ offers: [RUBY] }), [undefined, 'Usar 6.000', '300faltam 300']],
  ['the secret car', wallet(0, 9999), exclusive('fantasma'), {}, [undefined, undefined, 'Libera com os 4 hiper-carros']],
  ['the car of the day', wallet(980, 49), reply.dealItems[0], { dealExtra: reply.dealItems }, [undefined, 'Usar 980', 'Usar 49']],
  ['the same after midnight', wallet(980, 49), reply.dealItems[0], {}, [undefined, undefined, 'Fora da Vitrine agora']],
  ['a gift', wallet(0, 0), exclusive(RUBY.id), withVitrine({ pickable: [RUBY.id] }), [undefined, undefined, 'Escolher este carro · grátis']],
])('the buttons for %s', (_, user, entry, changes, labels) => {
  // Undefined stands for a button that is not offered. With 400 gems for a kit of 450, the gems
  // button is still there and names the missing 50.
  const { main, gold, gems } = buyAreaOf(shopFor(user, changes), entry);
  expect([main, gold && plain(gold.label), gems && plain(gems.label)]).toEqual(labels);
});

/**
 * The state before the purchase; each row overrides what the purchase is to use up.
 */
const BEFORE = { gems: 100, firstCoins: false, bonusReady: false, supporter: true, vipUntil: 0 };

// The gain is the gems afterwards less the 100 from before. In the first row 1060 - 100 = 960,
// twice the pack of 480; in the second 4300 - 100 = 4200, half as much again as 2800. In the
// third, 500 came: 480 for the pack and 20 by the code. In the last, 800 came, but the code's
// share stops at the 48 of `creatorExtra`.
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
