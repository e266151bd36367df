/** The special nights: what each does to the sky's colours, moon and stars, and what it hangs there. Data only. */
import { keysOf } from '@/base/fields';
import type { LinearRgb } from '@/track/routeModel';

/** Colours laid over those of the highway, with a weight from 0 to 1. */
export interface SkyTint {
  top: number;
  horizon: number;
  fog: number;
  k: number;
}

/** The sky that a limited-time event brings with it. */
export interface EventSky extends SkyTint {
  moon?: number;
  moonScale?: number;
}

/** While a run beyond 500 km is on the horizon. */
export const LONG_RUN_SKY: SkyTint = { top: 0x020100, horizon: 0x6b4310, fog: 0x140c03, k: 0.92 };

export type MoonPhase = 'cheia' | 'crescente';

export interface NightSky {
  name: string;
  sky?: SkyTint;
  /** Colour and size of the moon; of its halo when there is a `moonDisc`. */
  moon?: LinearRgb;
  moonScale?: number;
  moonDisc?: { phase: MoonPhase; tint: number; size: number };
  moonLight?: { color: number; intensity: number };
  stars?: number;
  /** How many small and how many bright stars; 1 is the most. */
  starMul?: number;
  bright?: number;
  skyline?: LinearRgb;
  fogMul?: number;
  /** Shooting stars in the air at once, at most. */
  meteors?: number;
  milky?: { tint: number; k: number };
  /** Extra points along the milky way. */
  milkyStars?: number;
  nebula?: { color: number; k: number };
  /** Curtains from colour `a` at their lower edge to `b` above. */
  aurora?: { a: number; b: number; k: number };
  constellations?: true;
  /** The colour of one bright, cross-shaped star. */
  beacon?: number;
  /** Colours, taken in turn. */
  balloons?: readonly number[];
  fireworks?: readonly number[];
  holiday?: true;
  /** As a biome's sky: the skyline fades away as this fades in. */
  noCity?: true;
}

export const NIGHT_SKIES = {
  lua: {
    name: 'lua cheia',
    sky: { top: 0x07163a, horizon: 0x2a4f9a, fog: 0x12204a, k: 0.34 },
    starMul: 0.8,
    bright: 0.4,
    moon: [1.1, 1.25, 1.6],
    moonScale: 230,
    moonDisc: { phase: 'cheia', tint: 0xf4f6ff, size: 62 },
    moonLight: { color: 0x8fb4ff, intensity: 1.35 },
    nebula: { color: 0x3a6cff, k: 0.25 },
  },
  neblina: {
    name: 'noite de neblina',
    sky: { top: 0x0a1222, horizon: 0x3a4a5e, fog: 0x2a3646, k: 0.35 },
    starMul: 0.5,
    skyline: [0.3, 0.33, 0.42],
    fogMul: 1.25,
    moon: [1, 1.05, 1.2],
    moonScale: 260,
    moonDisc: { phase: 'cheia', tint: 0xd8e0ee, size: 44 },
  },
  meteoros: {
    name: 'chuva de meteoros',
    sky: { top: 0x040a1e, horizon: 0x16204a, fog: 0x0a1022, k: 0.25 },
    starMul: 1.4,
    bright: 0.8,
    meteors: 7,
    milky: { tint: 0xb8c8ff, k: 0.55 },
  },
  neon: {
    name: 'noite de neon',
    sky: { top: 0x0c0420, horizon: 0x3a0c3a, fog: 0x12081e, k: 0.38 },
    stars: 0xff9de3,
    starMul: 1.2,
    bright: 0.6,
    skyline: [0.95, 0.5, 1.15],
    meteors: 2,
    milky: { tint: 0xc070b0, k: 0.35 },
    nebula: { color: 0x6a2aa0, k: 0.3 },
    aurora: { a: 0xa02a7a, b: 0x4a2aa0, k: 0.28 },
  },
  estrelado: {
    name: 'céu estrelado',
    sky: { top: 0x020414, horizon: 0x0e1838, fog: 0x080c1c, k: 0.45 },
    stars: 0xdfe8ff,
    starMul: 1.6,
    bright: 1,
    milky: { tint: 0xaab8ff, k: 0.35 },
    constellations: true,
  },
  azul: {
    name: 'lua crescente',
    sky: { top: 0x041640, horizon: 0x1d4f9a, fog: 0x0e2348, k: 0.45 },
    stars: 0xd6e6ff,
    starMul: 1.2,
    bright: 0.6,
    moon: [0.9, 1, 1.35],
    moonScale: 170,
    moonDisc: { phase: 'crescente', tint: 0xf2f6ff, size: 46 },
    moonLight: { color: 0x9cc0ff, intensity: 1.1 },
  },
  aurora: {
    name: 'aurora boreal',
    sky: { top: 0x020a10, horizon: 0x06201f, fog: 0x061a1c, k: 0.45 },
    stars: 0xd8fff0,
    starMul: 1.2,
    bright: 0.5,
    skyline: [0.3, 0.5, 0.48],
    aurora: { a: 0x18b070, b: 0x4a40b0, k: 0.55 },
  },
  roxo: {
    name: 'via láctea',
    sky: { top: 0x070216, horizon: 0x221038, fog: 0x160a2e, k: 0.45 },
    stars: 0xe6d0ff,
    starMul: 1.4,
    bright: 0.7,
    milky: { tint: 0xc0a0f0, k: 0.6 },
    nebula: { color: 0x6a2ad0, k: 0.3 },
  },
  vermelho: {
    name: 'lua vermelha',
    sky: { top: 0x0a0207, horizon: 0x340a12, fog: 0x14050a, k: 0.42 },
    stars: 0xffd0c8,
    starMul: 1.1,
    bright: 0.4,
    skyline: [0.6, 0.32, 0.36],
    moon: [1.4, 0.42, 0.3],
    moonScale: 210,
    moonDisc: { phase: 'cheia', tint: 0xe0583e, size: 58 },
    moonLight: { color: 0xff8a7a, intensity: 1 },
  },
  cadentes: {
    name: 'estrelas cadentes',
    sky: { top: 0x03081a, horizon: 0x123050, fog: 0x081428, k: 0.4 },
    stars: 0xe0ecff,
    starMul: 1.4,
    bright: 0.8,
    meteors: 5,
    milky: { tint: 0x9fd0ff, k: 0.3 },
  },
  criancas: {
    name: 'Dia das Crianças',
    sky: { top: 0x0a0620, horizon: 0x2e163c, fog: 0x1a0e28, k: 0.5 },
    stars: 0xfff3c4,
    starMul: 1.3,
    bright: 0.8,
    moon: [1.9, 1.75, 1],
    moonScale: 190,
    moonDisc: { phase: 'cheia', tint: 0xfff0b0, size: 50 },
    aurora: { a: 0x2a7ab0, b: 0xa03a6a, k: 0.3 },
    balloons: [0xff5fa2, 0xffd23a, 0x38c6ff, 0x5ee07a, 0xff8a3d, 0xb47bff],
    holiday: true,
  },
  halloween: {
    name: 'Halloween',
    sky: { top: 0x060209, horizon: 0x260c22, fog: 0x140818, k: 0.55 },
    stars: 0xffd9b0,
    starMul: 0.8,
    skyline: [0.55, 0.32, 0.5],
    moon: [2.2, 1.2, 0.5],
    moonScale: 260,
    moonDisc: { phase: 'cheia', tint: 0xffb05a, size: 72 },
    moonLight: { color: 0xc4b6e2, intensity: 0.95 },
    nebula: { color: 0x5a1a8a, k: 0.3 },
    holiday: true,
  },
  natal: {
    name: 'Natal',
    sky: { top: 0x020814, horizon: 0x0a2034, fog: 0x0a1a2c, k: 0.45 },
    stars: 0xeaf6ff,
    starMul: 1.3,
    bright: 0.7,
    aurora: { a: 0x22a85a, b: 0xa02a3c, k: 0.4 },
    beacon: 0xfff2c8,
    holiday: true,
  },
  anonovo: {
    name: 'Ano Novo',
    sky: { top: 0x05061a, horizon: 0x2a2050, fog: 0x100c26, k: 0.45 },
    stars: 0xffe9b0,
    starMul: 1.3,
    bright: 0.7,
    milky: { tint: 0xffe2a0, k: 0.3 },
    fireworks: [0xffd36b, 0xffffff, 0x7fd8ff, 0xff7ad9, 0x8dff9a],
    holiday: true,
  },
  pascoa: {
    name: 'Páscoa',
    sky: { top: 0x080618, horizon: 0x2a2248, fog: 0x1a1636, k: 0.45 },
    stars: 0xfff0f8,
    starMul: 1.2,
    bright: 0.6,
    moon: [1.4, 1.35, 1.6],
    moonScale: 200,
    moonDisc: { phase: 'cheia', tint: 0xf6eeff, size: 54 },
    milky: { tint: 0xe0b0d4, k: 0.3 },
    holiday: true,
  },
  carnaval: {
    name: 'Carnaval',
    sky: { top: 0x0c0418, horizon: 0x381030, fog: 0x1a0820, k: 0.45 },
    stars: 0xffe0f4,
    starMul: 1.2,
    bright: 0.6,
    aurora: { a: 0x9a7a1e, b: 0xa02a62, k: 0.3 },
    fireworks: [0xff3d9a, 0xffd23a, 0x3dd6ff, 0x7dff8a],
    holiday: true,
  },
  namorados: {
    name: 'Dia dos Namorados',
    sky: { top: 0x0a0310, horizon: 0x2e0c26, fog: 0x160612, k: 0.45 },
    stars: 0xffc6e0,
    starMul: 1.2,
    bright: 0.6,
    moon: [2, 1.2, 1.5],
    moonScale: 190,
    moonDisc: { phase: 'cheia', tint: 0xffc6dc, size: 52 },
    milky: { tint: 0xc06a98, k: 0.3 },
    holiday: true,
  },
  brasil: {
    name: 'Independência',
    sky: { top: 0x020a16, horizon: 0x08201f, fog: 0x081a20, k: 0.45 },
    stars: 0xf2fff0,
    starMul: 1.3,
    bright: 0.8,
    aurora: { a: 0x1c9a4a, b: 0xa08a22, k: 0.4 },
    constellations: true,
    holiday: true,
  },
} as const satisfies Record<string, NightSky>;

export type NightKey = keyof typeof NIGHT_SKIES;

export const NIGHT_KEYS: readonly NightKey[] = keysOf(NIGHT_SKIES);

/** Every fourth day has one of these, in turn. */
export const SPECIAL_NIGHTS: readonly NightKey[] = ['neon', 'lua', 'meteoros', 'neblina'];
/** The rotation of the small hours. */
export const DAILY_NIGHTS: readonly NightKey[] = ['estrelado', 'aurora', 'roxo', 'azul', 'cadentes'];
export const HOLIDAY_NIGHTS: readonly NightKey[] = NIGHT_KEYS.filter((key) => 'holiday' in NIGHT_SKIES[key]);

/** The night that goes with each theme of a limited-time event. */
export const EVENT_NIGHTS: ReadonlyMap<string, NightKey> = new Map([
  ['criancas', 'criancas'],
  ['halloween', 'halloween'],
  ['natal', 'natal'],
  ['reveillon', 'anonovo'],
  ['carnaval', 'carnaval'],
]);

/** Above the snow pass, far from any city. */
export const SNOW_SKY: NightSky = {
  name: 'Passo Gelado',
  stars: 0xe6eeff,
  starMul: 1.6,
  bright: 1,
  milky: { tint: 0xc4d2ff, k: 1 },
  aurora: { a: 0x1fd38a, b: 0x2a6fd6, k: 0.14 },
  noCity: true,
};
