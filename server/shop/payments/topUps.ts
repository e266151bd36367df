// What a purchase of gems gives: the first one double, every fourth large one half as much again, and more with a
// creator's code.
import { FIRST_FACTOR, LOYALTY } from '@/shop/catalogue/shopTables';
import type { BackEnd } from '../../BackEnd';
import type { CatalogueEntry } from '../catalogue';

/** How many purchases count toward the loyalty bonus; undefined for who never bought gems. */
function countedPurchases({ store }: BackEnd, accountId: number): number | undefined {
  return store.column<number>`SELECT toward_bonus FROM payers WHERE account_id = ${accountId}`[0];
}

/** The fields of the user record. */
export function topUpFields(backEnd: BackEnd, accountId: number) {
  const counted = countedPurchases(backEnd, accountId);
  const missing = Math.max(0, LOYALTY.purchases - (counted ?? 0));
  return { firstCoins: counted === undefined, bonusReady: missing === 0, purchasesToBonus: missing };
}

/** Notes the purchase, and answers its gems without a creator's bonus. */
export function gemsOfTopUp(backEnd: BackEnd, accountId: number, { id, amount = 0 }: CatalogueEntry) {
  const { firstCoins: first, bonusReady } = topUpFields(backEnd, accountId);
  const loyal = !first && bonusReady && LOYALTY.packs.includes(id);
  const counted = loyal ? 0 : (countedPurchases(backEnd, accountId) ?? 0) + 1;
  backEnd.store.run`INSERT OR REPLACE INTO payers VALUES (${accountId}, ${counted})`;
  if (first) return { first, gems: amount * FIRST_FACTOR };
  return { first, gems: Math.round(amount * (loyal ? LOYALTY.factor : 1)) };
}

/** A purchase that was given back counts toward no bonus, but the first one stays the first. */
export function uncountTopUp({ store }: BackEnd, accountId: number): void {
  store.run`UPDATE payers SET toward_bonus = MAX(0, toward_bonus - 1) WHERE account_id = ${accountId}`;
}
