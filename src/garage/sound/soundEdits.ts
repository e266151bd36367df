/** What a tap in the sound tab does to the look, and what is played for it. */
import { KIT_SLOT, setSoundKitSlot, soundKitByItem, turboLevelOf } from '@/cars/look/soundKits';
import { engineKitOwned, setEngineKitBit } from '@/cars/upgrades/engineKit';
import { e2 } from '@/core/audio/soundParts';
import type { Game } from '@/core/Game';
import { showNitro } from '@/player/carExhaust';
import { preview } from '@/sound/parts/partPreviews';
import { patchLook } from '../look/editLook';
import { comboDemo, startEcuDemo, stopEcuDemo } from './ecuDemo';

export const ORIGINAL = '0';
/** Where the engine kit's parts stand in `k3s`. */
export const KIT_BIT = { v8: 0, turbo: 1, filtro: 2, ecu: 3, fx: 4 } as const;
/** A slot holds either a sound part or this part of the engine kit. */
export const KIT_SLOT_PARTS: ReadonlyMap<number, 'ecu' | 'filtro' | 'turbo'> = new Map([
  [KIT_SLOT.ecu, 'ecu'],
  [KIT_SLOT.filter, 'filtro'],
  [KIT_SLOT.turbo, 'turbo'],
]);

const FLAME = { nitroSeconds: 1, afterFireMs: 1050 } as const;

/** The look's `sx` with one slot changed; absent when nothing is left in it. */
export function withSlot({ look }: Game, slot: number, code: string): string | undefined {
  return setSoundKitSlot(look.sx, slot, code) || undefined;
}

export function pickPart(game: Game, slot: number, code: string): void {
  const { look } = game;
  const twin = KIT_SLOT_PARTS.get(slot);
  const k3s = twin && engineKitOwned() ? setEngineKitBit(look, KIT_BIT[twin], false) : look.k3s;
  patchLook(game, { sx: withSlot(game, slot, code), k3s }, ['sx', 'k3s']);
  if (slot !== KIT_SLOT.flame) comboDemo(game, look.sx);
  else showFlame(game, code);
}

function showFlame(game: Game, code: string): void {
  const { player } = game;
  stopEcuDemo(game);
  if (code === ORIGINAL) return;
  showNitro(player, FLAME.nitroSeconds);
  setTimeout(() => player.exhaust?.afterFire(), FLAME.afterFireMs);
}

export function tryPart(game: Game, slot: number, code: string): void {
  comboDemo(game, withSlot(game, slot, code));
  if (slot === KIT_SLOT.flame) showNitro(game.player, FLAME.nitroSeconds);
}

/** The part alone, without the rest of the kit. */
export function listenTo(game: Game, item: string): void {
  stopEcuDemo(game);
  const part = soundKitByItem(item);
  if (part?.slot === KIT_SLOT.ecu) startEcuDemo(game, part.code);
  else preview(e2(game), item, turboLevelOf(game.look.sx));
}

export function switchKitPart(game: Game, bit: number, on: boolean): void {
  const { look } = game;
  if (!engineKitOwned()) return;
  const taken = [...KIT_SLOT_PARTS].find(([, part]) => on && KIT_BIT[part] === bit);
  const sx = taken ? withSlot(game, taken[0], ORIGINAL) : look.sx;
  patchLook(game, { sx, k3s: setEngineKitBit(look, bit, on) }, ['sx', 'k3s']);
  if (bit !== KIT_BIT.fx) comboDemo(game, look.sx);
}
