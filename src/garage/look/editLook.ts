/**
 * The ways in which the player changes the look. All of them end in `applyLook`, and what they chose stays with the model.
 * A car that merely stands there teaches the device nothing: it may be a lent one, or another player's.
 */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { rememberLook } from '@/cars/look/lookStore';
import { sameStripes } from '@/cars/look/stripes';
import { clampLook } from '@/cars/owned/clampLook';
import { lookFrom, rightsOf } from '@/cars/owned/pageLooks';
import { carFaixas, unsentFaixas } from '@/cars/sync/faixasStore';
import type { Game } from '@/core/Game';
import { saveStripes } from '../editors/stripes/stripeSync';
import { takeLook } from './applyLook';
import { isLeftOver, withPatch } from './shownLook';

/** The fields that are numbers in the look and text in the panel. */
const NUMBER_FIELDS: readonly (keyof CarLook)[] = ['rimSize', 'offset'];

/** One field; `undefined` takes an extra off. */
export function setLook(game: Game, key: keyof CarLook, value: string | number | undefined): void {
  const patch = { [key]: value };
  patchLook(game, NUMBER_FIELDS.includes(key) ? lookFrom(patch) : patch, [key]);
}

export function patchLook(game: Game, patch: Partial<CarLook>, keys: readonly (keyof CarLook)[]): void {
  chooseLook(game, withPatch(game.look, patch, keys));
}

function chooseLook(game: Game, look: CarLook): void {
  const before = { ...game.look };
  takeLook(game, look);
  keepChoice(game, before);
}

/** Remembers the player's car, which was different before. */
export function keepChoice(game: Game, before: CarLook): void {
  const { account, look } = game;
  if (isLeftOver(game)) return;
  rememberLook(look);
  const isRestriped = look.model !== before.model || !sameStripes(look, before);
  const isKnown = sameStripes(look, carFaixas(look.model)) && !unsentFaixas().includes(look.model);
  if (account.hasSession && isRestriped && !isKnown) void saveStripes(game, look.model, look);
}

/** A whole look, less what the player does not own. Its model stays, even a locked one. */
export function useLook(game: Game, look: CarLook): void {
  const { vip, owned } = game.account;
  game.accountCar.known = null;
  game.garage.garageLooks.swap(game.look, look.model, game.accountCar.carOf);
  chooseLook(game, { ...clampLook(look, rightsOf(vip, owned)), model: look.model });
}

/** Back to the factory: parts, colours, tape, ladder and camber. Stickers, stripes and sound parts stay. */
export function resetLook(game: Game): void {
  const { fx: _tape, esc: _ladder, cb: _camber, ...kept } = game.look;
  const { model, paint } = kept;
  const factory = { paint, wheels: 'black', stance: 'stock', ...CAR_SPECS[model].signature } as const;
  chooseLook(game, { ...kept, ...LOOK_DEFAULTS, model, neon: 'off', ...factory });
}
