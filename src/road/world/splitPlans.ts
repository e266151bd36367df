/**
 * Splits a chunk into two cached halves, road (`pista`) and scenery (`cenario`). The scenery is recorded beside a
 * standard shoulder and sheared to fit, so a few molds of it serve every width, taper and warning of the road.
 */
import type { ForkChunk } from '@/road/forks/forkChunkRecord';
import type { PieceConfig } from '@/road/pieces/pieceContext';
import type { RoadRecord } from '@/road/pieces/zones/zoneContext';
import type { LayerFit } from '@/road/stretches/stretchLayers';
import {
  B3_MOLD_SHOULDER,
  b3MoldIndex,
  b3Variant,
  MOLD_SHOULDERS,
  type StretchSection,
} from '@/road/stretches/stretchMolds';
import type { ChunkBuilderOptions } from '@/scenery/chunk/ChunkBuilder';
import type { BiomeId, SidePair, ZoneType } from '@/track/routeModel';

/** What to record, and the builder to record it in. */
export interface Recording {
  content: { road: RoadRecord } | { fork: ForkChunk } | { piece: PieceConfig; sections?: readonly StretchSection[] };
  options: ChunkBuilderOptions;
}

export interface PartSpec extends Recording {
  key: string;
}

export interface SplitPlan extends LayerFit {
  key: string;
  pista: PartSpec;
  cenario: PartSpec;
  /** The road half is heavy too, and is baked as far ahead as the scenery. */
  warmPista?: boolean;
}

/** What a split needs to know of a chunk besides its content. */
export interface ChunkPlace {
  index: number;
  /** Slice length of the road half. */
  zs: number;
  /** Names the player's scenery settings, which change what a mold holds. */
  suffix: string;
}

/** Chunks of one class share their scenery; `piece` erases what differs between them. */
interface SceneryClass {
  code: string;
  piece: Pick<PieceConfig, 'piece' | 'role' | 'sign' | 'snow' | 'wall'>;
}

/** Scenery stands far enough from the road for coarse slices. */
const SCENERY_SLICING = { zStep: 16, minSlice: 24 } as const;
const ROAD_CLASSES: Partial<Record<ZoneType, string>> = { open: 'o', interchange: 'o', autobahn: 'a', beach: 'p' };
/** A mean snow cover below the first number is drawn as the second. */
const SNOW_CLASSES = [
  [0.45, 0.25],
  [0.8, 0.6],
  [Number.POSITIVE_INFINITY, 1],
] as const;

const oneClass = (): SceneryClass => ({ code: '', piece: { piece: '', role: '', sign: 1 } });

const SPLIT_BIOMES: Partial<Record<BiomeId, (config: PieceConfig) => SceneryClass | null>> = {
  serra: serraClass,
  velmir: avenueClass,
  neve: snowClass,
  orla: oneClass,
  monumental: oneClass,
  marginal: oneClass,
};

export function roadSplitPlan(road: RoadRecord, roadKey: string, place: ChunkPlace, low: boolean): SplitPlan | null {
  const code = roadClass(road, low);
  if (!code) return null;
  const [near, far] = road.tp ?? [road.seg.shoulder, road.seg.shoulder];
  const mold = moldPart(`rm|${code}`, place, road.even, (variant) => ({
    road: { ...road, variant, tp: null, sn: 0, first: false, sh: B3_MOLD_SHOULDER },
  }));
  return joinHalves(roadPart(roadKey, place, { road }), mold, [near, near], [far, far]);
}

/** `roadKeyOf` names the chunk's road for a variant and a parity; '-' stands for any. */
export function biomeSplitPlan(
  config: PieceConfig,
  roadKeyOf: (variant: number | '-', even: boolean | '-') => string,
  place: ChunkPlace,
): SplitPlan | null {
  const scenery = SPLIT_BIOMES[config.biome]?.(config);
  if (!scenery) return null;
  // Only the avenue's road differs with variant and parity.
  const road =
    config.biome === 'velmir'
      ? roadPart(roadKeyOf(config.variant, config.even), place, { piece: config })
      : roadPart(roadKeyOf('-', '-'), place, { piece: { ...config, variant: 0, even: false } });
  const mold = moldPart(`bm|${config.biome}|${scenery.code}`, place, config.even, (variant) => ({
    piece: {
      ...config,
      ...scenery.piece,
      sh0: MOLD_SHOULDERS,
      sh1: MOLD_SHOULDERS,
      warn: [0, 0],
      variant,
      first: false,
    },
  }));
  return joinHalves(road, mold, config.sh0, config.sh1);
}

function roadPart(key: string, place: ChunkPlace, content: Recording['content']): PartSpec {
  return { key: `${key}|P`, content, options: { zStep: place.zs, filter: 'pista' } };
}

function moldPart(
  name: string,
  place: ChunkPlace,
  even: boolean,
  contentOf: (variant: number) => Recording['content'],
): PartSpec {
  const mold = b3MoldIndex(place.index);
  return {
    key: `${name}|${Number(even)}|m${mold}${place.suffix}`,
    content: contentOf(b3Variant(mold, even)),
    options: { ...SCENERY_SLICING, filter: 'cenario', autoSide: true, ambSalt: (mold + Number(even)) % 2 },
  };
}

function joinHalves(pista: PartSpec, cenario: PartSpec, sh0: SidePair, sh1: SidePair): SplitPlan {
  return { key: `${pista.key}#${cenario.key}`, pista, cenario, sh0, sh1 };
}

/** Low scenery has so little of it outside the city that a split would only add draws. */
function roadClass({ seg, clr, edgeTag }: RoadRecord, low: boolean): string | null {
  if (seg.type === 'city') return `c|c${clr}`;
  if (low) return null;
  if (seg.type === 'viaduct') return edgeTag ? null : 'v';
  return seg.type in ROAD_CLASSES ? `${ROAD_CLASSES[seg.type]}|c${clr}` : null;
}

function serraClass({ piece, role, sign, tunnel }: PieceConfig): SceneryClass | null {
  if (tunnel) return null;
  if (!piece.startsWith('tg-')) {
    if (piece === 'curva') return { code: `i${sign}`, piece: { piece, role: '', sign } };
    return { code: 'i0', piece: { piece: 'reta', role: '', sign: 1 } };
  }
  const turn = piece === 'tg-curva' ? sign : 0;
  const view = role === 'vista' ? -sign : 0;
  return {
    code: `tg|i${turn}|v${view}${role === 'block' ? '|b' : ''}`,
    piece: {
      piece: turn ? 'tg-curva' : view ? 'tg-vista' : 'tg-reta',
      role: role === 'vista' || role === 'block' ? role : '',
      sign: turn || view ? sign : 1,
    },
  };
}

function avenueClass({ piece, role, mark }: PieceConfig): SceneryClass | null {
  if (mark) return null;
  const [letter, kept] = piece === 'viaduto' ? ['v', piece] : piece === 'saidaBR' ? ['a', piece] : ['n', 'reta'];
  const keptRole = role === 'deck' || role === 'station' ? role : '';
  return { code: `${letter}|${keptRole}`, piece: { piece: kept, role: keptRole, sign: 1 } };
}

function snowClass({ piece, snow = [1, 1] }: PieceConfig): SceneryClass {
  const depth = SNOW_CLASSES.findIndex(([below]) => (snow[0] + snow[1]) / 2 < below);
  const [, cover] = SNOW_CLASSES[depth];
  const straight = piece === 'reta';
  return {
    code: `${straight ? 'r' : 'c'}|q${depth}`,
    piece: { piece: straight ? 'reta' : 'curva', role: '', sign: 1, snow: [cover, cover], wall: [0, 0, 0, 0] },
  };
}
