/** The tables that give the endless road its character. Their order is part of every seeded route. */
import type { FaseTrack } from '@/career/rules/phaseRecord';
import type { CircuitDef } from '@/track/circuits';
import type { HighwayTheme, RouteSegment, ZoneType } from '@/track/routeModel';

/** Its sky has mountains. */
export const MOUNTAIN_HIGHWAY = 'Rodovia da Serra';

export const HIGHWAY_THEMES: readonly HighwayTheme[] = [
  {
    name: 'Rodovia Aurora',
    fog: 0x0a1022,
    skyTop: 0x02030a,
    skyHorizon: 0x1a2448,
    lamp: [3.2, 2.3, 1.3],
    pool: [1, 0.72, 0.42],
    ground: 0x6a7a70,
    coastal: false,
    features: ['city', 'tunnel', 'autobahn', 'viaduct', 'velmir'],
  },
  {
    name: 'Via Litorânea',
    fog: 0x0b1830,
    skyTop: 0x020610,
    skyHorizon: 0x173458,
    lamp: [2.5, 2.8, 3.3],
    pool: [0.6, 0.78, 1.05],
    ground: 0x7d7660,
    coastal: true,
    features: ['beach', 'tunnel', 'beach', 'autobahn', 'viaduct', 'orla'],
  },
  {
    name: 'Expressa Central',
    fog: 0x150b24,
    skyTop: 0x05020c,
    skyHorizon: 0x2c1646,
    lamp: [2.2, 2.9, 3.3],
    pool: [0.55, 0.85, 1.05],
    ground: 0x55556a,
    coastal: false,
    features: ['city', 'viaduct', 'city', 'tunnel', 'autobahn', 'marginal', 'monumental'],
  },
  {
    name: MOUNTAIN_HIGHWAY,
    fog: 0x0a1712,
    skyTop: 0x020805,
    skyHorizon: 0x173428,
    lamp: [3.2, 2.5, 1.2],
    pool: [1, 0.8, 0.4],
    ground: 0x4a6a4a,
    coastal: false,
    features: ['viaduct', 'tunnel', 'autobahn', 'tunnel', 'viaduct', 'serra'],
  },
];

/** A highway that may wear another one's sky, lamps and ground. */
export function dressedTheme({ rodovia, visual = rodovia }: FaseTrack): HighwayTheme {
  const own = HIGHWAY_THEMES[rodovia];
  if (visual === rodovia) return own;
  const { fog, skyTop, skyHorizon, lamp, pool, ground, name } = HIGHWAY_THEMES[visual];
  return { ...own, fog, skyTop, skyHorizon, lamp, pool, ground, serra: name === MOUNTAIN_HIGHWAY };
}

/** A circuit borrows a highway's colours, and holds nothing but itself. */
export const CIRCUIT_THEMES: Readonly<Record<CircuitDef['id'], HighwayTheme>> = {
  kart: { ...HIGHWAY_THEMES[2], name: 'Kartódromo', features: [] },
  quadradao: { ...HIGHWAY_THEMES[0], name: 'Arena', features: [] },
};

/** The themes of a solo run, by index, over and over. */
export const SOLO_THEME_ORDER: readonly number[] = [0, 1, 2, 3, 0, 1, 3, 2, 3];

export const TUNNEL_NAMES: readonly string[] = [
  'Aurora',
  'do Vento',
  'Boa Vista',
  'da Lua',
  'Serra Azul',
  'Monte Claro',
  'Pedra Alta',
  'das Águas',
];

export const VIADUCT_NAMES: readonly string[] = [
  'Viaduto do Vale',
  'Viaduto Alto',
  'Viaduto da Ponte Seca',
  'Viaduto Rio Claro',
];

/** An interchange is labelled with this, then the name of the next highway. */
export const INTERCHANGE_PREFIX = 'Retorno · ';

/** Traffic density factor of a segment that has none of its own. */
export const ZONE_TRAFFIC: Readonly<Record<ZoneType, number>> = {
  open: 1,
  city: 1.2,
  beach: 0.85,
  tunnel: 0.9,
  viaduct: 1,
  autobahn: 0.45,
  interchange: 0.75,
  biome: 1,
};

/** The zones whose shoulder narrows gradually into a narrower one. The others are walled in. */
export const TAPER_TYPES: ReadonlySet<RouteSegment['type']> = new Set(['open', 'autobahn', 'interchange', 'beach']);
