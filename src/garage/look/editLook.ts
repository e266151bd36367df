/** The ways in which the player changes the look. All of them end in `applyLook`. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { clampLook } from '@/cars/owned/clampLook';
import { lookFrom, rightsOf } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { takeLook } from './applyLook';
import { withPatch } from './shownLook';

/** The fields that are numbers in the look and text in the panel. */
const NUMBER_FIELDS: readonly (keyof CarLook)[] = ['rimSize', 'offset'];

/** One field; `undefined` takes an extra off. */
export function setLook(game: Game, key: keyof CarLook, value: string | number | undefined): void {
  const patch = { [key]: value };
  patchLook(game, NUMBER_FIELDS.includes(key) ? lookFrom(patch) : patch, [key]);
}

export function patchLook(game: Game, patch: Partial<CarLook>, keys: readonly (keyof CarLook)[]): void {
  takeLook(game, withPatch(game.look, patch, keys));
}

/** A whole look, less what the player does not own. Its model stays, even a locked one. */
export function useLook(game: Game, look: CarLook): void {
  const { vip, owned } = game.account;
  takeLook(game, { ...clampLook(look, rightsOf(vip, owned)), model: look.model });
}

/** Back to the factory: parts, colours, tape, ladder and camber. Stickers, stripes and sound parts stay. */
export function resetLook(game: Game): void {
  const { fx: _tape, esc: _ladder, cb: _camber, ...kept } = game.look;
  const { model, paint } = kept;
  const factory = { paint, wheels: 'black', stance: 'stock', ...CAR_SPECS[model].signature } as const;
  takeLook(game, { ...kept, ...LOOK_DEFAULTS, model, neon: 'off', ...factory });
}
