/** Changing cars. Each model comes back as it was left, and one that is new to the player comes in its own colours. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { rememberedPaint, rememberedParts, rememberedWhole } from '@/cars/look/lookStore';
import { ownedStripeLayers, replaceStripes } from '@/cars/look/stripes';
import { clampLook } from '@/cars/owned/clampLook';
import { lookParts, rightsOf } from '@/cars/owned/pageLooks';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { applyCarFaixas } from '@/cars/sync/faixasStore';
import type { Game } from '@/core/Game';
import { takeLook } from './applyLook';
import { startEnginePreview } from './enginePreview';
import { warmNeighbors } from './neighbours';
import { isLeftOver, shownLook, signInPending } from './shownLook';

export function selectModel(game: Game, model: string): void {
  const { garage, look, accountCar } = game;
  if (garage.warmJob?.model === model) garage.warmJob.job.promote();
  const built = garage.garageLooks.swap(look, model, accountCar.carOf);
  takeLook(game, lookOnModel(game, model, built));
  // Only the model is the player's choice: what it wears is what was remembered of it.
  const { known } = accountCar;
  if (known && isLeftOver(game)) accountCar.known = { look: { ...look, model: known.look.model } };
  warmNeighbors(game);
  if (garage.garageOpen && game.settings.garageSound) startEnginePreview(game);
}

/** What another car wears once it is the player's choice. */
export function lookOnModel(game: Game, model: string, built: CarLook | null = null): CarLook {
  const look = built ?? firstLookOf(game, model);
  if (look.paint === RAINBOW_PAINT.id && !isRainbowCar(model)) look.paint = LOOK_DEFAULTS.paint;
  applyCarFaixas(look);
  // The device may still hold the stripes of an account that has signed out, or of a loan that has ended.
  if (!signInPending(game)) replaceStripes(look, ownedStripeLayers(look, game.account.owned));
  return look;
}

/** For a model that has not been in the garage since the page opened. */
function firstLookOf(game: Game, model: string): CarLook {
  const { vip, owned } = game.account;
  const colours = usableColours(game, model) ?? CAR_SPECS[model].signature;
  // The colours of a locked car that was only looked at do not rub off on the next one.
  const look = { ...(colours ? game.look : shownLook(game)), model, ...colours };
  // What the device remembers is taken on trust: the next car overwrites it with what this one wears now.
  if (signInPending(game)) return { ...look, ...rememberedWhole(model) };
  return { ...look, ...(rememberedParts(model, vip, owned) ?? lookParts(null)) };
}

/** What the device remembers of the model, unless that paint is no longer the player's. */
function usableColours({ account, look }: Game, model: string): Partial<CarLook> | null {
  const colours = rememberedPaint(model);
  if (!colours) return null;
  const { paint } = clampLook({ ...look, model, paint: colours.paint }, rightsOf(account.vip, account.owned));
  return paint === colours.paint ? colours : null;
}
