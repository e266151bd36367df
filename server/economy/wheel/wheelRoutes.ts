// The prize wheel. It stands still while prizes are traded for merit.
import * as v from 'valibot';
import { rarityLevel } from '@/economy/reveal/rarityOrder';
import type { WheelPrize } from '@/economy/spin/spinRecords';
import type { BackEnd } from '../../BackEnd';
import { nonceField } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { tellNews } from '../../social/feed/news';
import { switchOn } from '../../status/switches';
import { ownedItems } from '../../wallet/items';
import { spend } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';
import { drawTurn } from './wheelDraw';

const reason = defineReasons({ 'spin.off': 'O Giro Corvena não está aberto agora.' });

/** The user record's `spinPity`. */
export function spinsWithoutCar({ store }: BackEnd, accountId: number): number {
  return store.count`SELECT spins FROM spin_pity WHERE account_id = ${accountId}`;
}

function spinOnce(backEnd: BackEnd, accountId: number): WheelPrize {
  const { random, store } = backEnd;
  const before = spinsWithoutCar(backEnd, accountId);
  // The owned items are read anew for each turn, so a car won earlier in the same ten already
  // counts as a duplicate.
  const { prize, item, isCar } = drawTurn(random, ownedItems(backEnd, accountId), before);
  const { kind, amount } = prize;
  // Stored before the next turn reads it: 12 becomes 13, and a car sets it back to 0.
  store.run`INSERT OR REPLACE INTO spin_pity VALUES (${accountId}, ${isCar ? 0 : before + 1})`;
  const reward = { item, gold: kind === 'gold' ? amount : 0, vipDays: kind === 'vip' ? amount : 0 };
  // The reason names the final kind, so a duplicate that became gold is booked as `spin:gold`. For
  // the same cause it makes no news below.
  grant(backEnd, accountId, reward, `spin:${kind}`);
  if (kind === 'car' || kind === 'excl') tellNews(backEnd, accountId, { t: 'spin', car: prize.id });
  return prize;
}

/** Of two that are as rare, the one that is no gold, or more of it. */
function isBetter(a: WheelPrize, b: WheelPrize): boolean {
  const levels = rarityLevel(a.rarity) - rarityLevel(b.rarity);
  const goods = Number(a.kind !== 'gold') - Number(b.kind !== 'gold');
  // Each criterion decides when it is not 0, else the next one does. At equal rarity a trail beats
  // gold (1 - 0), and 300 gold beats 100. A full tie gives false, which keeps the earlier prize.
  return (levels || goods || a.amount - b.amount) > 0;
}

export const wheelRoutes = {
  'POST /api/spin': route({
    body: v.object({
      pay: v.optional(v.literal('ticket')),
      count: v.optional(v.picklist([1, 5, 10]), 1),
      nonce: nonceField,
    }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body: { count } }) {
      // Comes before the payment, so a closed wheel costs no tickets.
      if (switchOn(backEnd, 'merito')) throw refuse(reason('spin.off'), { status: 403 });
      // One ticket a turn, all paid before the first draw: with 5 tickets, ten spins are refused
      // as a whole.
      spend(backEnd, account.id, 'tickets', count, `spin:${count}`);
      const prizes = Array.from({ length: count }, () => spinOnce(backEnd, account.id));
      // `reduce` has no start value and would throw on an empty list, but the count is at least 1.
      return { prizes, prize: prizes.reduce((best, prize) => (isBetter(prize, best) ? prize : best)) };
    },
  }),
};
