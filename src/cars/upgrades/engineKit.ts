/** The V8 engine kit: one item whose five parts are switched one by one, kept in the look as five bits. */
import { readText } from '@/base/storage';
import type { LookExtras } from '@/cars/look/carLook';
import { isCode } from '@/cars/look/codeDigits';
import { KIT_SLOT } from '@/cars/look/soundKits';
import { ENGINE_KIT_CODE, ENGINE_KIT_ITEM } from './engineKitCode';

/** In code order. */
const KIT_PARTS = ['v8', 'turbo', 'filtro', 'ecu', 'fx'] as const;

export type EngineKitBits = Readonly<Record<(typeof KIT_PARTS)[number], boolean>>;

type KitLook = Pick<LookExtras, 'k3' | 'k3s' | 'sx'>;

const WHOLE_KIT = '11111';
const NO_KIT = '00000';
/** Holds "0" for a player who wants the kit off on cars where it was never set. */
const KIT_DEFAULT_KEY = 'corvena.k333';

/** All 32 records, by their code read as a binary number: other players' kits are asked for every step. */
const BIT_RECORDS: readonly EngineKitBits[] = Array.from({ length: 2 ** KIT_PARTS.length }, (_, bits) => ({
  v8: (bits & 0b10000) !== 0,
  turbo: (bits & 0b01000) !== 0,
  filtro: (bits & 0b00100) !== 0,
  ecu: (bits & 0b00010) !== 0,
  fx: (bits & 0b00001) !== 0,
}));

let kitOwned = false;

export function setEngineKitOwned(owned: readonly string[]): void {
  kitOwned = owned.includes(ENGINE_KIT_ITEM);
}

export function engineKitOwned(): boolean {
  return kitOwned;
}

function slotTaken(soundKit: string | undefined, slot: number): boolean {
  return (soundKit?.[slot] ?? '0') !== '0';
}

/** A part chosen in the exhaust sound kit takes the place of the engine kit's own. */
function bitsOf(code: string, soundKit: string | undefined): EngineKitBits {
  let bits = Number.parseInt(code, 2);
  if (slotTaken(soundKit, KIT_SLOT.turbo)) bits &= 0b10111;
  if (slotTaken(soundKit, KIT_SLOT.filter)) bits &= 0b11011;
  if (slotTaken(soundKit, KIT_SLOT.ecu)) bits &= 0b11101;
  return BIT_RECORDS[bits];
}

function ownCode(look: KitLook): string {
  if (isCode(look.k3s, ENGINE_KIT_CODE)) return look.k3s;
  return readText(KIT_DEFAULT_KEY) === '0' ? NO_KIT : WHOLE_KIT;
}

/** The parts that work on the player's own car. */
export function engineKitOf(look: KitLook): EngineKitBits {
  return bitsOf(kitOwned ? ownCode(look) : NO_KIT, look.sx);
}

/** The parts that any look shows, whoever owns it. */
export function engineKitFromLook(look: KitLook): EngineKitBits {
  if (isCode(look.k3s, ENGINE_KIT_CODE)) return bitsOf(look.k3s, look.sx);
  return bitsOf(look.k3 === 1 ? WHOLE_KIT : NO_KIT, look.sx);
}

/** The look's `k3s` with one part switched. */
export function setEngineKitBit(look: KitLook, index: number, on: boolean): string {
  return Array.from(ownCode(look), (bit, at) => (at === index ? Number(on) : bit)).join('');
}

/** A copy of the player's look that spells out what really works, for those who do not know what the player owns. */
export function normalizeEngineKit<Look extends KitLook>(look: Look): Look {
  const bits = engineKitOf(look);
  const code = KIT_PARTS.map((part) => Number(bits[part])).join('');
  const normal = { ...look };
  delete normal.k3;
  delete normal.k3s;
  if (bits.v8) normal.k3 = 1;
  if (code !== NO_KIT) normal.k3s = code;
  return normal;
}
