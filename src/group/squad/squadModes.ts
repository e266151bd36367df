/** What a squad of one to four players can play together: the modes, the words for its size, and the rooms it needs. */
import { oneOf } from '@/base/fields';
import { clamp } from '@/base/maths';
import { readRecord, writeJson } from '@/base/storage';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { PARTY_PLACES } from '../party/partyCode';

registerTexts({
  'soc.mode.ranked': 'Ranqueada',
  'soc.mode.survival': 'Sobrevivência',
  'soc.mode.classic': 'Clássico',
  'soc.mode.finish': 'Chegada',
  'soc.mode.racha': 'Racha',
  'soc.mode.free': 'Pista livre',
  'soc.mode.private': 'Sala privada',
  'soc.sqm.sub.free': 'todos na mesma sala',
  'soc.sqm.word1': 'Solo',
  'soc.sqm.word2': 'Duo',
  'soc.sqm.word3': 'Trio',
  'soc.sqm.word4': 'Squad',
  'soc.sqm.rankedSub': '{k}x{k} · vale PR',
  'soc.sqm.freeGroup': 'o grupo entra junto',
  'soc.sqm.privRoom': 'só o grupo na sala',
  'soc.sqm.roomOf': 'sala de {n}',
});

const KEY = 'corvena.squadsel';
const RACE_ROOM = 8;

/** Each with the name of its icon. */
export const SQUAD_MODES = [
  { id: 'ranked', icon: 'shield' },
  { id: 'survival', icon: 'flame' },
  { id: 'finish', icon: 'flag' },
  { id: 'racha', icon: 'bolt' },
  { id: 'free', icon: 'road' },
  { id: 'private', icon: 'lock' },
] as const;

export type SquadMode = (typeof SQUAD_MODES)[number]['id'];

export const SQUAD_MODE_IDS: readonly SquadMode[] = SQUAD_MODES.map(({ id }) => id);

/** A mode as a card tells of it: "Chegada", "Duo", "sala de 8". */
interface ModeCaption {
  title: string;
  word: string;
  sub: string;
}

const SIZE_WORDS: readonly TextKey[] = ['soc.sqm.word1', 'soc.sqm.word2', 'soc.sqm.word3', 'soc.sqm.word4'];

const fitted = (players: number): number => clamp(Math.round(players) || 1, 1, PARTY_PLACES);

export function squadSizeWord(players: number): string {
  return tr(SIZE_WORDS[fitted(players) - 1]);
}

/** 0 where the mode has no queue. In a ranked duel it is the size of one team. */
export function squadRoomSize(mode: SquadMode, players: number): number {
  if (mode === 'free' || mode === 'private') return 0;
  return mode === 'ranked' ? fitted(players) : RACE_ROOM;
}

/** Survival is run as a classic race where that is switched on. */
export function squadModeName(mode: SquadMode, classic = false): string {
  return tr(`soc.mode.${mode === 'survival' && classic ? 'classic' : mode}`);
}

export function squadModeCaption(mode: SquadMode, players: number, classic = false): ModeCaption {
  return { title: squadModeName(mode, classic), word: squadSizeWord(players), sub: subLine(mode, fitted(players)) };
}

function subLine(mode: SquadMode, players: number): string {
  if (mode === 'ranked') return tr('soc.sqm.rankedSub', { k: players });
  if (mode === 'private') return tr('soc.sqm.privRoom');
  if (mode === 'free') return tr(players > 1 ? 'soc.sqm.freeGroup' : 'soc.sqm.sub.free');
  return tr('soc.sqm.roomOf', { n: squadRoomSize(mode, players) });
}

/** What the player picked last, on this device. */
export function loadSquadMode(): SquadMode {
  return oneOf(readRecord(KEY).mode, SQUAD_MODE_IDS, 'ranked');
}

export function saveSquadMode(mode: SquadMode): void {
  writeJson(KEY, { mode });
}
