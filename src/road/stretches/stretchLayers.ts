/**
 * Scenery is recorded once beside a standard shoulder and fitted to each chunk by shearing whole layers of it.
 * A layer's name says which side it follows and how it takes the road's altitude.
 */
import type { Matrix4 } from 'three';
import { clamp } from '@/base/maths';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { b3Layer, type LayerCode } from '@/scenery/chunk/b3Layer';
import { CHUNK_LENGTH, type GradeProfile, onSide, type SidePair } from '@/track/routeModel';
import { type Altitudes, B3_MOLD_SHOULDER, type StretchSection } from './stretchMolds';

/** What a chunk's layers are fitted to. Outside an altitude profile it has only its shoulders. */
export interface LayerFit {
  /** The real shoulders at both ends of the chunk. */
  sh0: SidePair;
  sh1: SidePair;
  alt?: Altitudes;
  blk?: Pick<GradeProfile, 'h'>;
}

const LAG_SHARE = 0.25;
const ARCH_M = 7.5;

function parseB3Layer(name: string): [side: number, code: string] {
  return [name[2] === 'L' ? -1 : name[2] === 'R' ? 1 : 0, name[3] ?? 'r'];
}

function b3LayerLift(code: string, altitude: number, block: LayerFit['blk']): number {
  if (code === 'a') return -altitude;
  if (code === 'p') return -LAG_SHARE * Math.max(0, altitude);
  if (code !== 'o' || !block) return 0;
  const highest = Math.max(...block.h);
  const drop = Math.max(1, highest - Math.min(...block.h));
  return ARCH_M * Math.sin(Math.PI * clamp((highest - altitude) / drop, 0, 1));
}

/** Slides a layer outward by the extra shoulder width and lifts it, linearly from the start of the chunk to its end. */
export function b3LayerMatrix(name: string, { sh0, sh1, alt = [0, 0], blk }: LayerFit, out: Matrix4): Matrix4 {
  const [side, code] = parseB3Layer(name);
  const [nearX, farX] = [sh0, sh1].map((shoulders) => side * (onSide(shoulders, side) - B3_MOLD_SHOULDER));
  const [nearY, farY] = alt.map((altitude) => b3LayerLift(code, altitude, blk));
  out.makeShear(0, 0, 0, 0, (nearX - farX) / CHUNK_LENGTH, (nearY - farY) / CHUNK_LENGTH);
  return out.setPosition(nearX, nearY, 0);
}

/** Files what follows in a layer. The road half is recorded on its real shoulders, so it follows no side. */
export function selectB3Layer({ b, part }: PieceContext, side: number, code: LayerCode = 'r'): void {
  b.layer(b3Layer(part === 'pista' ? 0 : side, code));
}

/** Whether a section is to be recorded in this run. */
export function b3Builds({ part, c }: PieceContext, section: StretchSection): boolean {
  return part === 'pista' || !c.b3sec || c.b3sec === section;
}
