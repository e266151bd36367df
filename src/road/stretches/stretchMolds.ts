/**
 * Which of the few recorded scenery molds a chunk gets: few enough to cache, mixed enough not to repeat. For the
 * descent, the deep tunnel and the bridge it also says what their two halves hold and under which keys.
 */
import { moldHash } from '@/base/hashes';
import { lerp } from '@/base/maths';
import type { PieceConfig } from '@/road/pieces/pieceContext';
import type { ChunkPlace, PartSpec, SplitPlan } from '@/road/world/splitPlans';
import { CHUNK_LENGTH, type GradeProfile, type Side, type SidePair } from '@/track/routeModel';

/** Every mold is recorded beside shoulders of this width, in metres. */
export const B3_MOLD_SHOULDER = 1;
export const MOLD_SHOULDERS: SidePair = [B3_MOLD_SHOULDER, B3_MOLD_SHOULDER];

/** The parts of a mold that are recorded one at a time, so that no frame records a whole one. */
export type StretchSection = 'base' | 'vale' | 'encosta' | 'fundo' | 'rua' | 'chao' | 'outra';

/** The road's altitude at both ends of a chunk. */
export type Altitudes = readonly [near: number, far: number];

/** Bits of `b3ends`: the descent's hillside begins, or ends, in this chunk. */
export const HILLSIDE = { begins: 1, ends: 2 } as const;
/** Where a trench has its wall lights. */
export const TRENCH_LIGHT_Z = [-6, -18, -30, -42] as const;

const B3_SLICE_STEP = { descida: 8, other: 16 } as const;
const B3_WEAR_DESCIDA = [0, 0.6, 0.38, 0.85];
const B3_WEAR_TUNEL = [0.5, 0.72, 0.6, 0.82];
/** Altitudes in metres: outside the first two a bridge has a girder, above the third it has piers. */
const BRIDGE_DECK = { sunk: -0.5, raised: 2, onPiers: 6 } as const;
/** Below this altitude a trench's wall is high enough to carry its lights at their full height. */
const DEEP_TRENCH_M = -3.7;

/** Mold 0 or 1, always the same for a chunk. */
export function b3MoldIndex(chunkIndex: number): number {
  return moldHash(chunkIndex) % 2;
}

export function b3Variant(mold: number, even: boolean): number {
  return (2 * mold + Number(even)) % 3;
}

/** How worn and stained the road is, from 0 to 0.85. */
export function b3Wear({ biome, tunnel, mold = 0, even }: PieceConfig): number {
  const index = 2 * mold + Number(even);
  if (biome === 'descida') return B3_WEAR_DESCIDA[index];
  return tunnel ? B3_WEAR_TUNEL[index] : 0;
}

/** The two halves of a chunk that lies in an altitude profile. */
export function b3Model(config: PieceConfig, place: ChunkPlace, alt: Altitudes, blk: GradeProfile): SplitPlan {
  const zStep = B3_SLICE_STEP[config.biome === 'descida' ? 'descida' : 'other'];
  const pista = roadHalf(config, alt, Number.isFinite(place.zs) ? Math.min(place.zs, zStep) : place.zs, place.suffix);
  const cenario = sceneryHalf(config, b3MoldIndex(place.index), zStep, place.suffix);
  const { sh0, sh1 } = config;
  return { key: `b|b3|${pista.key}#${cenario.key}`, pista, cenario, sh0, sh1, alt, blk, warmPista: true };
}

function roadHalf(config: PieceConfig, alt: Altitudes, zStep: number, suffix: string): PartSpec {
  const { biome, role, sh0, sh1, warn } = config;
  const [piece, sign] = b3RoadPiece(config);
  const b3cls = b3RoadClass(config, alt);
  // Only the lamps of a bridge, which change sides, depend on the parity.
  const even = biome === 'ponte' && !role.startsWith('b3-e') && config.even;
  return {
    key: ['b3p', biome, piece, role, sign, sh0, sh1, warn, b3cls, Number(even), `z${zStep}`].join('|') + suffix,
    content: { piece: { ...config, piece, sign, variant: 0, even, first: false, b3part: 'pista', b3cls } },
    options: { zStep },
  };
}

function sceneryHalf(config: PieceConfig, mold: number, zStep: number, suffix: string): PartSpec {
  const { biome, even, span } = config;
  const kind = b3SceneryClass(config);
  const piece: PieceConfig = {
    ...config,
    piece: kind === 'v' ? 'viaduto' : '',
    role: biome === 'ponte' ? `b3-${kind}` : '',
    sign: 1,
    sh0: MOLD_SHOULDERS,
    sh1: MOLD_SHOULDERS,
    warn: [0, 0],
    variant: b3Variant(mold, even),
    first: false,
    b3part: 'cenario',
    mold,
  };
  return {
    key: `b3c|${biome}|${kind}|${Number(even)}|m${mold}${biome === 'ponte' ? '' : `|h${span}`}|z${zStep}${suffix}`,
    content: { piece, sections: b3Sections(config) },
    options: { zStep, ambSalt: (mold + Number(even)) % 2 },
  };
}

function b3Sections({ biome, tunnel }: PieceConfig): StretchSection[] {
  if (biome === 'descida') return ['base', 'vale', 'encosta', 'fundo'];
  if (biome === 'tunel') return tunnel ? ['base'] : ['base', 'rua'];
  return ['base', 'chao', 'outra', 'fundo'];
}

function b3SceneryClass({ biome, piece, role, tunnel, b3ends }: PieceConfig): string {
  if (biome === 'descida') return piece === 'viaduto' ? 'v' : `n${b3ends ?? ''}`;
  if (biome === 'tunel') return tunnel ? 't' : 'w';
  // The chunks that lead into and out of a bridge have no role, and lie on land.
  return role === 'b3-terra' || role === 'b3-cais2' || role === '' ? 'terra' : 'agua';
}

function b3RoadPiece({ biome, piece, role, sign, tunnel }: PieceConfig): [piece: string, sign: Side] {
  if (biome === 'tunel') return [tunnel ? 'tubo' : 'muro', role === 'b3-nicho' ? sign : 1];
  return biome === 'descida' && piece === 'curva' ? [piece, sign] : ['-', 1];
}

/** A bridge: `g` girder, then `p` piers or `a` embankment. A trench: a 1 for each light where its wall is high. */
export function b3RoadClass({ biome, tunnel }: Pick<PieceConfig, 'biome' | 'tunnel'>, [near, far]: Altitudes): string {
  if (biome === 'ponte') {
    const highest = Math.max(near, far);
    const girder = (near + far) / 2 < BRIDGE_DECK.sunk || highest > BRIDGE_DECK.raised;
    return (girder ? 'g' : '') + (highest > BRIDGE_DECK.onPiers ? 'p' : 'a');
  }
  if (biome !== 'tunel' || tunnel) return '';
  return TRENCH_LIGHT_Z.map((z) => Number(lerp(near, far, -z / CHUNK_LENGTH) <= DEEP_TRENCH_M)).join('');
}
