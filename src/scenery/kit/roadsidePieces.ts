/** Pieces that many kinds of stretch put beside the road: snow on the verges, warning boards and embaúba trees. */
import { type Material, type MeshBasicMaterial, PlaneGeometry } from 'three';
import { hash2 } from '@/base/hashes';
import { randRange } from '@/base/maths';
import { fillRect, strokeBorder } from '@/render/textures/brush';
import { atlasTexture } from '@/render/textures/canvasTextures';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { withAmbiente } from '@/scenery/ambiente';
import { frondCrown } from '@/scenery/props/treeCrowns';
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import { type ChunkBuilder, type Point, TIER } from '../chunk/ChunkBuilder';
import { FACE_TOP, FACES_NO_BOTTOM } from '../chunk/sizedBox';
import { kitGeometry } from './geometryCache';
import { kitCanvas } from './kitCanvas';
import { flatPlane, roadStrip } from './kitGeometry';
import { unlit } from './kitMaterials';
import { sceneryKit } from './SceneryKitMaterials';

/** What these pieces need of a decorator's context. */
interface Roadside {
  b: ChunkBuilder;
  k: WorldMaterials;
  /** The x of a side's outer edge at fraction `t` of the chunk, or `extra` metres beyond it. */
  ex(side: number, t: number, extra?: number): number;
}

interface BarrierRamp {
  /** From the shoulder's outer edge to the ramp's centre line. */
  offsetM: number;
  widthM: number;
  kind: 'concrete' | 'wall' | 'rock';
}

/** The slope that leads up to a barrier where it begins. Barriers that are not listed begin without one. */
export const BARRIER_START_RAMPS: Readonly<Partial<Record<string, BarrierRamp>>> = {
  jersey: { offsetM: 0.35, widthM: 0.5, kind: 'concrete' },
  tall: { offsetM: 0.4, widthM: 0.6, kind: 'concrete' },
  wall: { offsetM: 0.3, widthM: 0.4, kind: 'wall' },
  seawall: { offsetM: 0.3, widthM: 0.4, kind: 'concrete' },
  curb: { offsetM: 0.3, widthM: 0.4, kind: 'concrete' },
  rock: { offsetM: 0.35, widthM: 0.5, kind: 'rock' },
};

export const LANE_DIVIDER_X = [-LANE_WIDTH, 0, LANE_WIDTH] as const;

/** Distances from the road's edge beyond which a crown loses its near, then its middle version. */
export const CROWN_NEAR_DIST = 16;
export const CROWN_FAR_DIST = 45;
/** Added to a valley tree's height when its distance is measured: what counts is the crown. */
export const VALLEY_TREE_LIFT = 4.8;

const VERGE_M = 2;
const SNOW = { patchesPerSide: 12, patchY: -0.045, thinBelow: 0.45, packedFrom: 0.6, packLineM: 7.42 } as const;
const BOARD = { width: 512, height: 256, lineHeight: 70, textWidth: 470, offsetM: 2.4 } as const;

const fractionAt = (z: number) => -z / CHUNK_LENGTH;

/** How far a point `height` above the road lies from its verge, in the road's cross-section. */
export function roadEdgeDistance(x: number, height: number): number {
  return Math.hypot(Math.max(0, Math.abs(x) - ROAD_HALF_WIDTH - VERGE_M), height);
}

/** Scatters snow over the fields. The edges are distances from the road's centre; `amount` runs from 0 to 1. */
export function addSnowPatches(
  builder: ChunkBuilder,
  material: Material,
  amount: number,
  leftEdge: number,
  rightEdge: number,
): void {
  for (const side of SIDES) {
    for (let left = Math.round(SNOW.patchesPerSide * amount); left > 0; left--) {
      const x = side * ((side < 0 ? leftEdge : rightEdge) + randRange(1.5, 70));
      const patch = flatPlane(randRange(3, 10), randRange(4, 14));
      builder.add(patch, material, [x, SNOW.patchY, -randRange(3, 45)], { yaw: randRange(0, 3) });
    }
  }
}

/** Snow that the traffic has pushed onto one shoulder: clumps at first, a closed cover once there is enough. */
export function addSnowPack({ b, k, ex }: Roadside, side: number, snow: number): void {
  const material = sceneryKit(k).snowPack;
  const packed = snow >= SNOW.packedFrom;
  if (packed) {
    const span = (t: number) => [ex(side, t), side * SNOW.packLineM].sort((one, other) => one - other);
    const [near, far] = [span(0), span(1)];
    b.add(roadStrip(near[0], near[1], far[0], far[1], 0.009), material, [0, 0, 0]);
  }
  b.atTier(TIER.mid, () => {
    for (let z = -randRange(1, 3); z > 1 - CHUNK_LENGTH; z -= randRange(2.5, 5)) {
      if (randRange(0, 1) > 1.4 * snow) continue;
      const edge = Math.abs(ex(side, fractionAt(z)));
      const widest = Math.max(0.5, Math.min(1.6, edge - ROAD_HALF_WIDTH));
      const width = packed ? randRange(0.25, 0.9) : randRange(0.4, widest);
      const outerX = packed ? SNOW.packLineM + 0.02 : edge - 0.05;
      b.box([width, 0.02, randRange(0.8, 2.6)], material, [side * (outerX - width / 2), 0.01, z], {
        faces: FACE_TOP,
        yaw: randRange(-0.12, 0.12),
      });
    }
  });
}

/** The snow of an ordinary chunk on the way up to the pass, or down from it. */
export function addSnowRoadside(builder: ChunkBuilder, roadKit: WorldMaterials, snow: number, edge: number): void {
  const { snowPatchThin, snowPatch } = sceneryKit(roadKit);
  addSnowPatches(builder, snow < SNOW.thinBelow ? snowPatchThin : snowPatch, Math.min(1, 1.6 * snow), edge, edge);
  for (const side of SIDES) addSnowPack({ b: builder, k: roadKit, ex: () => side * edge }, side, snow);
}

const boardMaterials = new Map<string, MeshBasicMaterial>();

function signBoardMaterial(lines: readonly string[], background: string, ink: string): MeshBasicMaterial {
  const key = [...lines, background, ink].join('|');
  const cached = boardMaterials.get(key);
  if (cached) return cached;
  const { width, height, lineHeight, textWidth } = BOARD;
  const [canvas, ctx] = kitCanvas(width, height);
  if (ctx) {
    fillRect(ctx, background, 0, 0, width, height);
    strokeBorder(ctx, { width, height, color: ink, line: 10, inset: 10 });
    ctx.fillStyle = ink;
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    lines.forEach((line, row) => {
      ctx.font = `900 ${row === 0 ? 62 : 46}px Arial, sans-serif`;
      ctx.fillText(line, width / 2, height / 2 + (row - (lines.length - 1) / 2) * lineHeight, textWidth);
    });
  }
  const material = unlit([0.95, 0.95, 0.95], atlasTexture(canvas));
  boardMaterials.set(key, material);
  return material;
}

/** A board on two posts that announces a descent or a tunnel. */
export function addWarningBoard(
  { b, k, ex }: Roadside,
  side: number,
  z: number,
  lines: readonly string[],
  background: string,
  ink: string,
): void {
  const x = ex(side, fractionAt(z), BOARD.offsetM);
  const face = kitGeometry('warningBoard', () => new PlaneGeometry(3.3, 1.65));
  // The posts stand behind the board, or they would cover its first and last letters.
  for (const postX of [x - 1.3, x + 1.3]) b.box([0.12, 3.6, 0.12], k.metal, [postX, 1.8, z - 0.19]);
  b.box([3.4, 1.75, 0.06], k.dark, [x, 3.3, z - 0.1]);
  b.add(face, signBoardMaterial(lines, background, ink), [x, 3.3, z - 0.06]);
}

/** The pale, thin tree with silver leaves that stands out of the mountain forest. */
export function addEmbauba(
  { b, k }: Pick<Roadside, 'b' | 'k'>,
  leaves: Material,
  [x, y, z]: Point,
  scale: number,
  lift = 0,
): void {
  const height = 9 * scale;
  const pose = { yaw: 6.28 * hash2(z, x), scale: 0.75 * scale };
  const addCrown = (near: boolean) => b.add(frondCrown(near), leaves, [x, y + height, z], pose);
  withAmbiente(b, 'arvores', () => {
    b.atTier(TIER.near, () => {
      b.box([0.22, height, 0.22], k.concreteLight, [x, y + height / 2, z], { faces: FACES_NO_BOTTOM });
    });
    if (roadEdgeDistance(x, y + lift) > CROWN_NEAR_DIST) {
      addCrown(false);
    } else {
      b.atTier(TIER.near, () => addCrown(true));
      b.atTier(TIER.notNear, () => addCrown(false));
    }
  });
}
