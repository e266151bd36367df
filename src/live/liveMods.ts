/** The live modifiers and the themes of shows that this game knows. The server goes by the same tables. */
import { keysOf } from '@/base/fields';
import type { LiveModId, RoomEffect } from './liveRecords';

interface ModLabel {
  name: string;
  icon: string;
}

/** In the order in which they are listed everywhere. */
const MODS: Readonly<Record<LiveModId, ModLabel>> = {
  gem_tavexo: { name: 'Raspão de diamante', icon: '💎' },
  gold_x2: { name: 'Ouro x2', icon: '🟡' },
  gift_rain: { name: 'Chuva de presentes', icon: '🎁' },
  neon_night: { name: 'Noite do Neon', icon: '🌃' },
  police_vacation: { name: 'Polícia de férias', icon: '🏖️' },
  police_turbo: { name: 'Polícia turbo', icon: '🔥' },
  confetti_pass: { name: 'Confete', icon: '🎉' },
  toy_traffic: { name: 'Trânsito de brinquedo', icon: '🧸' },
  champion: { name: 'Festa do campeão', icon: '🏆' },
  gold_x3: { name: 'Ouro x3', icon: '🟡' },
  neon_rain: { name: 'Chuva de Neon', icon: '🌧️' },
  lava_road: { name: 'Pista de Lava', icon: '🌋' },
  rainbow: { name: 'Arco-íris', icon: '🌈' },
  glitch: { name: 'Glitch', icon: '👾' },
  toy_nitro: { name: 'Nitro de Brinquedo', icon: '🪀' },
  police_parade: { name: 'Desfile de Viaturas', icon: '🥁' },
  fireworks_storm: { name: 'Tempestade de Fogos', icon: '🎆' },
  snack_rain: { name: 'Chuva de Coxinha', icon: '🍗' },
};

export const LIVE_MOD_IDS = keysOf(MODS);

const column = (field: keyof ModLabel) =>
  Object.fromEntries(LIVE_MOD_IDS.map((id) => [id, MODS[id][field]])) as Readonly<Record<LiveModId, string>>;

export const LIVE_MOD_NAMES = column('name');
export const LIVE_MOD_EMOJI = column('icon');

/** The modifiers that multiply the run's gold, which is told by a number and not by their chips. */
export const GOLD_MODS: readonly LiveModId[] = ['gold_x2', 'gold_x3'];

/** Of each show's theme, the two colours of everything that tells of it. */
export const LIVE_THEMES = {
  abuso: ['#ff2d55', '#ffd23a'],
  ceo: ['#f3c552', '#fff1c4'],
  carnaval: ['#22d17a', '#ffd23a'],
  lava: ['#ff6a1a', '#ffd23a'],
  neon: ['#ff3dd2', '#3de8ff'],
} as const satisfies Record<string, readonly [string, string]>;

/** The emotes of the staff's tray, which travel as their place in this list. */
export const LIVE_REACTIONS = ['😂', '🔥', '👑', '🎉', '😎', '👏', '🚀', '❤️'] as const;

export const ROOM_EFFECTS = [
  'confetti',
  'fireworks',
  'horn',
  'hearts',
  'emote',
] as const satisfies readonly RoomEffect[];
