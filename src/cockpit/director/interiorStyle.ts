/** What a car looks like inside, which horn it carries, and which options the player may use on it. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { ownedForCar } from '@/cars/owned/pageLooks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { allPrices } from '@/shop/prices';
import { type HornId, hornOrStd } from '@/sound/cues/horns';
import { factoryInterior, type InteriorChoice } from '../interior/interiorChoice';
import { type InteriorKey, type InteriorOwner, interiorChoiceUsable } from '../interior/interiorItems';
import type { CockpitDirector } from './CockpitDirector';

function factory(model: string): Readonly<InteriorChoice> {
  return factoryInterior(CAR_SPECS[model]);
}

/** Other players' cars are shown as they left the factory. */
export function styleFor({ choices, preview, watched }: CockpitDirector, model: string): InteriorChoice {
  if (watched.spec) return factory(model);
  // A trial shows only while the preview is on, and only in the car it was made for.
  const trial = preview.on && choices.trial?.model === model ? choices.trial.part : null;
  // Later spreads win: a saved belt replaces the factory's, and a tried-on belt replaces both. A
  // missing record or trial adds nothing.
  return { ...factory(model), ...choices.saved.get(model), ...trial };
}

/**
 * Built anew for each question, so a purchase counts as soon as the account knows of it.
 */
export function ownership({ game: { account } }: CockpitDirector, model: string): InteriorOwner {
  return {
    owned: new Set(ownedForCar(account.owned, model)),
    vip: account.vip,
    // The ids of the packs that contain the item; other offers yield an empty list, which
    // `flatMap` drops.
    packsOf: (item) => allPrices().flatMap(({ id, includes }) => (includes?.includes(item) ? id : [])),
  };
}

export function canUse(director: CockpitDirector, model: string, key: InteriorKey, value: unknown): boolean {
  // With the cockpit switched off nothing is locked.
  return !switchOn('cockpit') || interiorChoiceUsable(key, value, factory(model), ownership(director, model));
}

export function hornOf(director: CockpitDirector, model: string): HornId {
  // Reads the saved horn and not the trial, so one that is only tried on is not carried.
  const horn = switchOn('enfeites') ? hornOrStd(director.choices.saved.get(model)?.horn) : 'std';
  return canUse(director, model, 'horn', horn) ? horn : 'std';
}
