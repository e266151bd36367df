// What a glitch zone gives: gems, of which an account gets only so many, and a tag for whoever wins in one.
import { brasiliaDay } from '@/base/brasilia';
import { clamp } from '@/base/maths';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS, weekOf } from '../../time/calendar';
import { giveItem } from '../../wallet/items';
import { earn, type Why } from '../../wallet/ledger';

const { gems: GEMS, gemFrom, gemStep, capDay, capWeek } = LENDA_TUNING.glitch;

/** How many of a zone's gems lie behind somebody who is at `d`. */
export function gemsPassed(start: number, d: number): number {
  return clamp(Math.floor((d - start - gemFrom) / gemStep) + 1, 0, GEMS);
}

/** Answers how many the account really gets. */
export function payGlitchGems(backEnd: BackEnd, accountId: number, gems: number, why: Why): number {
  const { store, clock } = backEnd;
  const today = brasiliaDay(clock.now());
  const paidSince = (day: string) =>
    store.count`SELECT SUM(gems) FROM glitch_gems WHERE account_id = ${accountId} AND day >= ${day}`;
  const left = Math.min(capDay - paidSince(today), capWeek - paidSince(weekOf(clock.now())));
  const paid = clamp(gems, 0, Math.max(0, left));
  if (paid === 0) return 0;
  earn(backEnd, accountId, 'gems', paid, why);
  store.run`
    INSERT INTO glitch_gems VALUES (${accountId}, ${today}, ${paid})
    ON CONFLICT DO UPDATE SET gems = gems + excluded.gems`;
  return paid;
}

/** Answers whether it is new to the account. */
export function giveGlitchTag(backEnd: BackEnd, accountId: number, why: Why): boolean {
  return giveItem(backEnd, accountId, 'tag:ghostg', why);
}

export function forgetOldGems({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM glitch_gems WHERE day < ${weekOf(clock.now() - DAY_MS)}`;
}
