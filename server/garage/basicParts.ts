// The parts that used to be free. An account that is made while they are items may try them for a while, and keeps those
// that its first car wears; an older one keeps, once, those that its car was wearing.
import * as v from 'valibot';
import { BASIC_PARTS, BASIC_SLOTS, basicPartItem } from '@/cars/parts/basicPartItems';
import type { Account } from '../account/accounts';
import { updateAccount } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { switchOn } from '../status/switches';
import { MINUTE_MS } from '../time/calendar';
import { giveItem } from '../wallet/items';

const TRIAL_MS = 30 * MINUTE_MS;

export const basicItemsField = v.array(text(64));

const reason = defineReasons({
  'basic.notOlder': 'Só contas anteriores às peças básicas podem ficar com as suas.',
  'basic.badList': 'Só dá para ficar com peças básicas, uma de cada tipo.',
});

export function startBasicTrial(backEnd: BackEnd, accountId: number): void {
  if (!switchOn(backEnd, 'pecasBasicas')) return;
  updateAccount(backEnd, accountId, { basicTrialEndsAt: backEnd.clock.now() + TRIAL_MS });
}

/** In ms; undefined for an account that never had a trial. */
export function basicTrialLeft({ clock }: BackEnd, { basicTrialEndsAt }: Account): number | undefined {
  return basicTrialEndsAt === null ? undefined : Math.max(0, basicTrialEndsAt - clock.now());
}

function slotOfItem(item: string): string | undefined {
  return BASIC_SLOTS.find((slot) => BASIC_PARTS[slot].some((id) => basicPartItem(slot, id) === item));
}

function fitsOneCar(items: readonly string[]): boolean {
  return new Set(items.flatMap((item) => slotOfItem(item) ?? [])).size === items.length;
}

function keepParts(backEnd: BackEnd, accountId: number, items: readonly string[]): void {
  if (!fitsOneCar(items)) throw refuse(reason('basic.badList'));
  for (const item of items) giveItem(backEnd, accountId, item, 'basic:keep');
}

/** Once, with the first car. An account without a trial has the route below. */
export function keepFirstParts(backEnd: BackEnd, account: Account, items: readonly string[]): void {
  if (account.basicTrialEndsAt !== null) keepParts(backEnd, account.id, items);
}

export const basicPartRoutes = {
  'POST /api/shop/basicKeep': route({
    body: v.object({ items: basicItemsField }),
    answersUser: true,
    handle({ backEnd, account, body: { items } }) {
      if (!switchOn(backEnd, 'pecasBasicas') || account.basicTrialEndsAt !== null) {
        throw refuse(reason('basic.notOlder'), { status: 403 });
      }
      // Every device of the account sends its own list, and must hear that the matter is settled.
      if (account.basicKept) return { kept: account.basicKept };
      keepParts(backEnd, account.id, items);
      // A new device has no such parts to name. The one on which the player used to drive may still have.
      if (items.length > 0) updateAccount(backEnd, account.id, { basicKept: items });
      return { kept: items };
    },
  }),
};
