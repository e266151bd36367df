/*
 * Sends catalogue entries through tryOnOffer with wallets just above, at or below the prices, and
 * compares what the main button does, the gem price offered beside it and the notes in their
 * order. The button's label is not compared.
 */
import { expect, test } from 'vitest';
import { type HtmlValue, html } from '@/base/dom/html';
import { catalogueEntry } from '../../../server/shop/catalogue';
import { tryOnOffer } from './tryOnOffer';

/**
 * Puts the value through the html template as a page would, then drops the tags, so a dual price
 * reads as bare text such as 900ou45.
 */
const plain = (value: HtmlValue) => `${html`${value}`}`.replace(/<[^>]*>/g, '');
/**
 * With vip false the VIP note is expected, unless the item is owned or its kind or prefix is
 * excluded.
 */
const wallet = (gold: number, gems: number) => ({ gold, gems, vip: false, owned: [] });
const VIP = 'também vem no VIP';

// biome-ignore format: one case a line
test.each([
  // item, buyer, what the main button does, the other currency, the notes
  ['rim:blade', wallet(900, 45), 'gold', 45, [VIP]],
  ['rim:blade', wallet(900, 44), 'gold', undefined, ['ou 45', VIP]],
  ['rim:blade', wallet(100, 45), 'gems', undefined, ['ou 900 · faltam 800', VIP]],
  ['rim:blade', wallet(100, 5), 'shop', undefined, ['900ou45', 'faltam 800 ou 40', VIP]],
  ['rim:blade', wallet(0, 0), 'shop', undefined, ['900ou45', VIP]],
  ['rim:blade', null, 'shop', undefined, ['900ou45', VIP]],
  ['rim:blade', { ...wallet(0, 0), owned: ['rim:blade'] }, 'wear', undefined, ['já é seu']],
  ['rim:blade', { ...wallet(0, 45), owned: ['rims:all'] }, 'wear', undefined, ['já é seu']],
  ['wing:gt', wallet(300, 0), 'gold', undefined, [VIP]],
  ['wing:gt', wallet(299, 999), undefined, undefined, ['300', 'ouro você ganha jogando', VIP]],
  ['paint:sakura', wallet(9999, 30), 'shop', undefined, ['130', 'faltam 100']],
  ['laser:farol', wallet(0, 90), 'gems', undefined, ['vem no Pacote de lasers', 'ou 1.800 · faltam 1.800', VIP]],
  ['kit:premium', wallet(0, 999), 'shop', undefined, ['só no Kit Premium', '450']],
])('%s for %o', (item, buyer, does, altGems, notes) => {
  // For 100 gold and 5 gems against 900 and 45, the shortfall note gives 800 or 40.
  const offer = tryOnOffer(item, catalogueEntry(item), buyer);
  expect([offer.main.does, offer.altGems, offer.notes.map(plain)]).toEqual([does, altGems, notes]);
});
