/**
 * The exhaust sound kit: which ecu, filter, turbo and flame a car carries, as five characters in the look's `sx`,
 * and the colours of the visible parts, as two digits in `sxc`.
 */
import { type ColorEntry, findById } from '@/cars/cosmetics/colorTable';
import { isCode } from './codeDigits';

/** Where each choice stands in the code. */
export const KIT_SLOT = { ecu: 0, filter: 1, turbo: 2, turboLevel: 3, flame: 4 } as const;

export interface SoundKit {
  readonly slot: number;
  readonly code: string;
  readonly item: string;
  readonly name: string;
  readonly short: string;
}

type KitRow = readonly [code: string, item: string, name: string, short: string];

function inSlot(slot: number, rows: readonly KitRow[]): SoundKit[] {
  return rows.map(([code, item, name, short]) => ({ slot, code, item, name, short }));
}

export const SOUND_KITS_BASIC: readonly SoundKit[] = [
  ...inSlot(KIT_SLOT.ecu, [
    ['a', 'ecu:leve', 'Estalos leves', 'Estalos curtos ao tirar o pé'],
    ['b', 'ecu:forte', 'Estouros fortes', 'Estouros graves e fogo grande'],
    ['c', 'ecu:rajada', 'Rajada longa', 'Rajada comprida na desaceleração'],
    ['d', 'ecu:3step', '3-Step', 'Estouros na largada e no nitro'],
    ['e', 'ecu:pipoca', 'Pipoca', 'Estalinhos em ritmo de pipoca'],
    ['f', 'ecu:bazuca', 'Bazuca', 'Um tiro de canhão ao tirar o pé'],
  ]),
  ...inSlot(KIT_SLOT.filter, [
    ['a', 'filtro:conico', 'Cônico', 'Chiado aberto e agudo'],
    ['b', 'filtro:esportivo', 'Esportivo', 'Admissão cheia e encorpada'],
    ['c', 'filtro:aberto', 'Admissão aberta', 'O motor respira alto'],
    ['d', 'filtro:corneta', 'Cornetas', 'Uivo metálico no giro alto'],
  ]),
  ...inSlot(KIT_SLOT.turbo, [
    ['a', 'turbo:kaze', 'Kaze T28', 'Assobio agudo, stututu curto'],
    ['b', 'turbo:ryu', 'Ryu GT35', 'Assobio grave, stututu longo'],
    ['c', 'turbo:falke', 'Falke Biturbo', 'Assobio liso e válvula de alívio'],
    ['d', 'turbo:stallion', 'Stallion 76', 'Assobio de avião, válvula alta'],
    ['e', 'turbo:cascavel', 'Turbo + Secret Weapon', 'Stututu picotado de cascavel'],
  ]),
  ...inSlot(KIT_SLOT.flame, [
    ['a', 'fogo:conico', 'Azul cônico', 'Chama azul fina e comprida'],
    ['b', 'fogo:roxo', 'Roxo', 'Chama roxa'],
    ['c', 'fogo:verde', 'Verde', 'Chama verde'],
    ['d', 'fogo:dupla', 'Labareda dupla', 'Laranja por fora, azul por dentro'],
    ['e', 'fogo:faisca', 'Faíscas', 'Chama dourada com faíscas'],
  ]),
];

/** More flames, shown as a group of their own. */
export const SOUND_KITS_EXTRA: readonly SoundKit[] = inSlot(KIT_SLOT.flame, [
  ['f', 'fogo:antilag', 'Anti-lag', 'Estalos longos com faíscas'],
  ['g', 'fogo:troca', 'Explosão na troca', 'Fogo duplo a cada marcha'],
  ['h', 'fogo:neon', 'Roxo neon', 'Pulsa do violeta ao rosa'],
  ['i', 'fogo:corrida', 'Azul de corrida', 'Jato azul fino e comprido'],
  ['j', 'fogo:rgb', 'Arco-íris', 'A chama troca de cor'],
  ['k', 'fogo:sakura', 'Sakura', 'Chama rosa soltando pétalas'],
  ['l', 'fogo:toxico', 'Tóxico', 'Chama verde soltando bolhas'],
  ['m', 'fogo:tempestade', 'Tempestade', 'Chama azul que estala em faíscas'],
]);

export const SOUND_KITS: readonly SoundKit[] = [...SOUND_KITS_BASIC, ...SOUND_KITS_EXTRA];

export const SOUND_KIT_COLORS: readonly ColorEntry[] = [
  { id: '1', name: 'Preto', hex: 0x1a1b1f },
  { id: '2', name: 'Branco', hex: 0xe9e9e6 },
  { id: '3', name: 'Azul', hex: 0x1f6bff },
  { id: '4', name: 'Roxo', hex: 0x8b3dff },
  { id: '5', name: 'Rosa', hex: 0xff3d9a },
  { id: '6', name: 'Verde', hex: 0x2fd06a },
  { id: '7', name: 'Amarelo', hex: 0xf2c21a },
  { id: '8', name: 'Dourado', hex: 0xc9a227 },
];

/** The colours that the parts come in, by their code. */
export const FILTER_BASE_COLORS: Readonly<Record<string, number>> = {
  0: 0xc8141f,
  a: 0xc8141f,
  b: 0x1f5fd6,
  c: 0x1f6bff,
  d: 0xd8b04a,
};
export const TURBO_BASE_COLORS: Readonly<Record<string, number>> = {
  a: 0xd2d5da,
  b: 0xa9adb3,
  c: 0xd2d5da,
  d: 0xd2d5da,
  e: 0x2a2a2c,
};

const NONE = '0';
const EMPTY_KIT = '00000';
const KIT_CODE = /^[0-9a-z]{5}$/;
const TURBO_LEVELS = '0123';
const OWN_COLORS = '00';
const COLORS_CODE = /^[0-8]{2}$/;
/** Where each part's colour stands in `sxc`. */
const COLOR_AT = { filter: 0, turbo: 1 } as const;

export function soundKitEntry(slot: number, code: string): SoundKit | null {
  for (const kit of SOUND_KITS) if (kit.slot === slot && kit.code === code) return kit;
  return null;
}

export function soundKitByItem(item: string): SoundKit | null {
  return SOUND_KITS.find((kit) => kit.item === item) ?? null;
}

/** One character of the code, or `0` if it names nothing. The race asks every step, so no text is built here. */
export function soundKitSlot(code: unknown, slot: number): string {
  if (!isCode(code, KIT_CODE)) return NONE;
  const valid =
    slot === KIT_SLOT.turboLevel
      ? TURBO_LEVELS.includes(code[slot]) && soundKitSlot(code, KIT_SLOT.turbo) !== NONE
      : soundKitEntry(slot, code[slot]) !== null;
  return valid ? code[slot] : NONE;
}

/** The code with unknown choices dropped; empty when nothing is left. */
export function normalizeSoundKit(code: unknown): string {
  const normal = Array.from(EMPTY_KIT, (_, slot) => soundKitSlot(code, slot)).join('');
  return normal === EMPTY_KIT ? '' : normal;
}

function withCharacter(code: string, at: number, character: string): string {
  return code.slice(0, at) + character + code.slice(at + 1);
}

export function setSoundKitSlot(code: string | undefined, slot: number, character: string): string {
  return normalizeSoundKit(withCharacter(normalizeSoundKit(code) || EMPTY_KIT, slot, character));
}

/** The code without the choices whose item the list lacks. A turbo that goes takes its level along. */
export function soundKitOwnedPart(code: string | undefined, owned: readonly string[]): string {
  const kept = Array.from(normalizeSoundKit(code), (character, slot) => {
    const kit = soundKitEntry(slot, character);
    return kit && !owned.includes(kit.item) ? NONE : character;
  });
  return normalizeSoundKit(kept.join(''));
}

export function turboLevelOf(code: string | undefined): number {
  return Number(soundKitSlot(code, KIT_SLOT.turboLevel));
}

/** A valid `sxc`, or empty when both parts keep their own colour. */
export function soundKitColors(colors: unknown): string {
  return isCode(colors, COLORS_CODE) && colors !== OWN_COLORS ? colors : '';
}

export function setSoundKitColor(colors: string | undefined, part: keyof typeof COLOR_AT, digit: string): string {
  const known = findById(SOUND_KIT_COLORS, digit) ? digit : NONE;
  return soundKitColors(withCharacter(soundKitColors(colors) || OWN_COLORS, COLOR_AT[part], known));
}

/** Null for the part's own colour. */
export function soundKitColor(colors: string | undefined, part: keyof typeof COLOR_AT): number | null {
  return findById(SOUND_KIT_COLORS, soundKitColors(colors)[COLOR_AT[part]])?.hex ?? null;
}
