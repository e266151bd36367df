// Tuning: the price table with the day's deal, buying an upgrade, and changing between what a car owns.
import * as v from 'valibot';
import { BEHIND_UTC_MS, brasiliaDay, endOfDay } from '@/base/brasilia';
import {
  type CarPerf,
  INDUCTIONS,
  inductionOwned,
  PART_MAX_LEVEL,
  PERF_PARTS,
  PERF_TIRES,
  tireOwned,
} from '@/cars/upgrades/carPerf';
import {
  DEFAULT_PERF_TABLE,
  type DealKey,
  type PerfTable,
  upgradeName,
  upgradePrice,
  withUpgrade,
} from '@/garage/performance/performancePrices';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { nonceField, text, wholeNumber } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { switchOn } from '../status/switches';
import { DAY_MS } from '../time/calendar';
import { spend } from '../wallet/ledger';
import { carPerfOf, setCarPerf } from './carPerf';
import { ownsCar } from './lookRights';

/** One a day, in turn. */
const DEALS: readonly DealKey[] = [...PERF_PARTS, 'tires'];
const DEAL_OFF_PERCENT = 30;

const reason = defineReasons({
  'perf.off': 'O Desempenho está desligado agora.',
  'perf.notYours': 'Só dá para melhorar um carro que é seu.',
  'perf.notNext': 'Essa melhoria não é a próxima deste carro.',
  'perf.notOwned': 'Este carro ainda não tem essa peça.',
});

const car = text(32);
const level = wholeNumber(1, PART_MAX_LEVEL);
const tire = v.picklist(PERF_TIRES);
const induction = v.picklist(['stock', ...INDUCTIONS]);
const payment = { car, currency: v.picklist(['gold', 'gems']), nonce: nonceField };

/**
 * The day number counts whole days since 1970 in Brasília's time, so the deal changes at midnight
 * there and not at midnight UTC. The remainder then walks through DEALS one entry a day: the day
 * after 'tires' starts again at the first part. Nothing is stored, so the same instant gives the
 * same deal to everybody.
 */
function todaysTable(now: number): PerfTable {
  const part = DEALS[Math.floor((now - BEHIND_UTC_MS) / DAY_MS) % DEALS.length];
  return { ...DEFAULT_PERF_TABLE, deal: { part, off: DEAL_OFF_PERCENT, ends: endOfDay(brasiliaDay(now)) } };
}

/** The car's record. Throws the refusal for a car that is unknown, locked or only lent. */
function tunableCar(backEnd: BackEnd, account: Account, model: string): CarPerf {
  // The switch is asked first, so while tuning is off each car gets the same answer, owned or not.
  // Both routes that change a car come through here before they touch its record.
  if (!switchOn(backEnd, 'perf')) throw refuse(reason('perf.off'));
  if (!ownsCar(backEnd, account, model)) throw refuse(reason('perf.notYours'), { status: 403 });
  return carPerfOf(backEnd, account.id, model);
}

export const perfRoutes = {
  'GET /api/perf': route({
    access: 'anyone',
    answersUser: true,
    handle: ({ backEnd, now }) => ({ enabled: switchOn(backEnd, 'perf'), perf: todaysTable(now) }),
  }),

  'POST /api/perf/buy': route({
    body: v.union([
      v.object({ ...payment, part: v.picklist(PERF_PARTS), level }),
      v.object({ ...payment, tire }),
      v.object({ ...payment, asp: induction }),
      v.object({ ...payment, stage: level }),
    ]),
    // The key makes a purchase count once: a request that is sent again with the same nonce gets
    // the first answer and is not charged twice.
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body, now }) {
      const before = tunableCar(backEnd, account, body.car);
      // Read once, so that the price charged and the table sent back belong to the same day, even
      // for a purchase near midnight.
      const table = todaysTable(now);
      // The price is worked out here from the car's record; the body names only the upgrade and
      // the currency. No price at all, none in this currency and a price of zero are all refused
      // alike, so nothing is given for free by this route.
      const price = upgradePrice(table, before, body)?.[body.currency];
      if (!price) throw refuse(reason('perf.notNext'), { status: 409 });
      // Paying comes before the record is written: if `spend` throws for want of money,
      // `setCarPerf` is not reached and the car stays as it was.
      spend(backEnd, account.id, body.currency, price, `perf:${body.car}:${upgradeName(body)}`);
      const levels = withUpgrade(before, body);
      setCarPerf(backEnd, account.id, body.car, levels);
      return { levels, price, currency: body.currency, perf: table };
    },
  }),

  'POST /api/perf/type': route({
    body: v.union([v.object({ car, type: induction }), v.object({ car, tire })]),
    answersUser: true,
    handle({ backEnd, account, body }) {
      const before = tunableCar(backEnd, account, body.car);
      // The two body shapes are told apart by the key `tire`, since only one of them has it.
      const owned = 'tire' in body ? tireOwned(before, body.tire) : inductionOwned(before, body.type);
      if (!owned) throw refuse(reason('perf.notOwned'), { status: 403 });
      // The same `withUpgrade` that applies a purchase fits the piece here, but without `spend`:
      // changing between owned pieces is free. The body's `type` has to be passed on as `asp`, the
      // name that upgrades use.
      setCarPerf(backEnd, account.id, body.car, withUpgrade(before, 'tire' in body ? body : { asp: body.type }));
      return {};
    },
  }),
};
