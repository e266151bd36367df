/** The modelled fittings that more than one stretch uses, each with the boxes that stand in for a missing model. */
import type { BufferGeometry, Material } from 'three';
import { hash2 } from '@/base/hashes';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { every } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { groundStrip } from '@/scenery/kit/kitGeometry';
import { CROWN_FAR_DIST, CROWN_NEAR_DIST, roadEdgeDistance } from '@/scenery/kit/roadsidePieces';
import { bushGeometry } from '@/scenery/props/bushes';
import { farCrown } from '@/scenery/props/treeCrowns';
import { biomas3Part } from './biomeModels';
import { downhillKit } from './stretchKits';

/** Barriers and railings are modelled in sections this long, for the right side of the road. */
const SECTION_M = 4;
const COLUMN_M = 10;
const LAMP = { height: 12, reach: 3.15 } as const;
/** A trunk goes on this far below its foot, so that it meets a slope on every side. */
const ROOT_M = 2;

export const ORIGIN: Point = [0, 0, 0];

/** Turns a part that was modelled for the right side. */
export const yawOnSide = (side: number): number => (side < 0 ? Math.PI : 0);

export function addSections(
  piece: PieceContext,
  section: BufferGeometry,
  material: Material,
  side: number,
  { offset = 0.02, y = 0 } = {},
): void {
  for (const z of every(SECTION_M)) piece.onEdge(section, material, side, { z, offset, y, yaw: yawOnSide(side) });
}

/** Ground along the whole chunk between two lines, each given as x and height. */
export function addSlope(
  { b }: PieceContext,
  material: Material,
  [x0, y0]: readonly [number, number],
  [x1, y1]: readonly [number, number],
): void {
  b.add(groundStrip(x0, y0, y0, x1, y1, y1), material, ORIGIN);
}

/** A column in the middle of the chunk, from `top` down to `foot` or a little beyond. */
export function addColumn({ b }: PieceContext, material: Material, x: number, top: number, foot: number): void {
  const drum = biomas3Part('vd_coluna');
  for (let y = top; y > foot; y -= COLUMN_M) {
    if (drum) b.add(drum, material, [x, y, MID_Z]);
    else b.box([2.6, COLUMN_M, 1.8], material, [x, y - COLUMN_M / 2, MID_Z], { faces: FACES_SIDES });
  }
}

/** A column under a head as wide as the deck. */
export function addPier(piece: PieceContext, material: Material, x: number, top: number, foot: number): void {
  const head = biomas3Part('vd_cabeca');
  if (head) piece.b.add(head, material, [x, top, MID_Z]);
  else piece.b.box([13, 3, 2.2], material, [x, top - 1.5, MID_Z]);
  addColumn(piece, material, x, top - 3, foot);
}

/** The modelled lamp, reaching toward the road from `side`; false while there is no model. */
export function addLampModel({ b, k }: PieceContext, side: number, foot: Point): boolean {
  const [post, light] = [biomas3Part('ds_poste'), biomas3Part('ds_poste_luz')];
  if (!post || !light) return false;
  const pose = { yaw: yawOnSide(-side) };
  b.add(post, k.dark, foot, pose);
  b.add(light, downhillKit().led, foot, pose);
  return true;
}

export function addDescidaLamp(
  piece: PieceContext,
  side: number,
  { z, offset, pool = true }: { z: number; offset: number; pool?: boolean },
): void {
  const { b, k, K } = piece;
  const { height, reach } = LAMP;
  const postX = piece.ex(side, piece.tOf(z), offset);
  const headX = postX - reach * side;
  if (!addLampModel(piece, side, [postX, 0, z])) {
    b.box([0.2, height, 0.2], k.dark, [postX, height / 2, z], { faces: FACES_SIDES });
    b.box([reach + 0.3, 0.12, 0.12], k.dark, [(postX + headX) / 2, height, z]);
    b.box([0.8, 0.1, 0.3], downhillKit().led, [headX, height - 0.1, z]);
  }
  if (!pool) return;
  b.add(lightPoolDisc(15, 20), K.coldPool, [headX, 0.03, z]);
  b.add(lightStreak(1.6, 18), K.coldStreak, [headX, 0.04, z + 9]);
}

/** The pair of headlights of a car on another road. */
export function addCarLights({ b }: PieceContext, material: Material, [x, y, z]: Point): void {
  b.atTier(TIER.mid, () => {
    for (const lampX of [x - 0.75, x + 0.75]) b.box([0.28, 0.16, 0.1], material, [lampX, y, z]);
  });
}

/** A forest tree, the coarser the further it stands from the road; `lift` is what its layer may add to its height. */
export function addValleyTree({ b, k }: PieceContext, [x, y, z]: Point, size: number, lift = 0): void {
  const kind = hash2(x, z);
  const shape = Math.floor(30 * kind);
  const leaves = kind > 0.5 ? downhillKit().mata : downhillKit().mata2;
  const distance = roadEdgeDistance(x, y + lift);
  const addCrown = (crown: BufferGeometry) =>
    b.add(crown, leaves, [x, y + 3.4 * size, z], { yaw: 6.28 * kind, scale: 2.3 * size });
  withAmbiente(b, 'arvores', () => {
    const trunkM = 3.2 * size + ROOT_M;
    b.atTier(TIER.near, () =>
      b.box([0.35, trunkM, 0.35], k.trunk, [x, y + trunkM / 2 - ROOT_M, z], { faces: FACES_SIDES }),
    );
    if (distance > CROWN_NEAR_DIST) {
      addCrown(distance > CROWN_FAR_DIST ? farCrown(shape) : bushGeometry(shape, 0));
    } else {
      b.atTier(TIER.near, () => addCrown(bushGeometry(shape, 1)));
      b.atTier(TIER.notNear, () => addCrown(bushGeometry(shape, 0)));
    }
  });
}
