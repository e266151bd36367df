/** What the crash sheet offers to change on the car, and how a choice gets onto it. */
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { NEONS } from '@/cars/cosmetics/lights';
import { PAINTS } from '@/cars/cosmetics/paints';
import { EXCL_TRAILS, PREMIUM_TRAILS, TRAILS } from '@/cars/cosmetics/trails';
import { paintOf } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { clampLook } from '@/cars/owned/clampLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { rightsOf } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { applyLook, saveUsableLook } from '@/garage/look/applyLook';
import { keepChoice } from '@/garage/look/editLook';
import { withPatch } from '@/garage/look/shownLook';
import { relabelShown } from '@/player/model/carModelSlot';
import { dataText } from '@/shell/text/dataTexts';

export const LOOK_KINDS = ['trail', 'neon', 'paint'] as const;
export type LookKind = (typeof LOOK_KINDS)[number];
export type LookPick = Record<LookKind, string>;

export interface LookChoice {
  id: string;
  label: string;
  /** Of a colour. */
  hex?: number;
}

const OFFERED: Record<LookKind, readonly { id: string; name: string; hex?: number }[]> = {
  trail: [{ id: 'off', name: 'Nenhum' }, ...TRAILS, ...EXCL_TRAILS, ...PREMIUM_TRAILS],
  neon: NEONS,
  paint: PAINTS,
};

/** What the car really wears: some come in a paint of their own, until they are painted over. */
export function currentPick({ look }: Game): LookPick {
  return { trail: look.trail, neon: look.neon, paint: paintOf(look, CAR_SPECS[look.model].fixedPaint) };
}

/** Nothing is sold here: only what the player may wear on this car. */
export function lookChoices({ look, account }: Game, kind: LookKind): LookChoice[] {
  const rights = rightsOf(account.vip, account.owned);
  const usable = (id: string): boolean =>
    clampLook(sanitizeLook({ ...look, [kind]: id }, lookSwitches()), rights)[kind] === id;
  const always = kind === 'paint' ? look.paint : 'off';
  return OFFERED[kind]
    .filter(({ id }) => id === always || usable(id))
    .map(({ id, name, hex }) => ({ id, label: dataText(name), hex }));
}

/** A trail hangs on the finished car, so that one alone costs no new model in the middle of a race. */
export function tbApply(game: Game, pick: LookPick): void {
  const { look, player, effects } = game;
  const before = { ...look };
  const worn = currentPick(game);
  const changed = LOOK_KINDS.filter((kind) => pick[kind] !== worn[kind]);
  Object.assign(look, withPatch(look, pick, changed));
  if (changed.some((kind) => kind !== 'trail')) applyLook(game);
  else if (changed.length > 0) {
    relabelShown(player, look, changed);
    if (player.model) effects.trail.attach(look.trail, player.model);
    saveUsableLook(game);
  }
  if (changed.length > 0) keepChoice(game, before);
}
