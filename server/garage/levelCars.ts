// Car progression: while `progCarros` is on, the free cars wait for an account level, or for gems.
import * as v from 'valibot';
import type { Progression } from '@/cars/owned/carProgression';
import { itemId } from '@/cars/owned/ownedItems';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { nonceField, text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { levelOf } from '../progress/levels/accountLevels';
import { switchOn } from '../status/switches';
import { giveItem, ownedItems, ownedOfKind } from '../wallet/items';
import { spend } from '../wallet/ledger';
import { perfByModel } from './carPerf';

/** In the order in which they come. The Aero is everybody's first car. */
// biome-ignore format: rows read better than one car a line
const UNLOCK_LEVELS: Readonly<Record<string, number>> = {
  quadrado: 2, duna: 3, astro: 4, perua: 5, gemass: 6, tubarao: 8, kaze: 10, falke: 12, stallion: 14, falke2: 16,
  ryu: 18, falke8: 20, falke9: 23, aeroturbo: 26, falke12: 30, vento: 35, fulmine: 40,
};
export const LEVEL_CARS = Object.keys(UNLOCK_LEVELS);
export const carsOfLevel = (level: number): string[] => LEVEL_CARS.filter((model) => UNLOCK_LEVELS[model] === level);
const GEMS_PER_LEVEL = 5;

const reason = defineReasons({ 'prog.notLevelCar': 'Este carro não é liberado por nível.' });

/** The user record's `pc`. Nobody loses the car that they began with, or one that they have tuned. */
export function progressionOf(backEnd: BackEnd, { id, starter }: Account): Progression | undefined {
  if (!switchOn(backEnd, 'progCarros')) return undefined;
  const n = levelOf(backEnd, id);
  const kept = [starter, ...ownedOfKind(backEnd, id, 'car'), ...Object.keys(perfByModel(backEnd, id))];
  const cars = Object.entries(UNLOCK_LEVELS).map(([m, l]) => ({
    m,
    l,
    g: l * GEMS_PER_LEVEL,
    ok: n >= l || kept.includes(m),
  }));
  const next = cars.find(({ ok }) => !ok);
  return { cars, next: next && { m: next.m, l: next.l }, n };
}

/** The account's items without its loans, and a `pl:` mark for every car that its level still locks. */
export function ownedForGood(backEnd: BackEnd, account: Account): string[] {
  const locked = progressionOf(backEnd, account)?.cars.filter(({ ok }) => !ok) ?? [];
  return [...ownedItems(backEnd, account.id), ...locked.map(({ m }) => itemId('pl', m))];
}

export const levelCarRoutes = {
  'POST /api/prog/unlock': route({
    body: v.object({ model: text(32), nonce: nonceField }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body: { model } }) {
      const car = progressionOf(backEnd, account)?.cars.find(({ m }) => m === model);
      if (!car) throw refuse(reason('prog.notLevelCar'));
      if (car.ok) return { already: true, price: 0, currency: 'gems' };
      spend(backEnd, account.id, 'gems', car.g, `prog:${model}`);
      giveItem(backEnd, account.id, itemId('car', model), `prog:${model}`);
      return { already: false, price: car.g, currency: 'gems' };
    },
  }),
};
