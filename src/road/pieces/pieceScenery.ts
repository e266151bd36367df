/**
 * The scenery that several biomes share: ground, trees, ridges, buildings and a crossing bridge. Each thing draws its
 * random numbers whether or not the player's settings keep it, so thinning one never moves the next.
 */
import type { Material } from 'three';
import { hash2 } from '@/base/hashes';
import { randRange } from '@/base/maths';
import { GROUND, MID_Z } from '@/road/chunk/roadShapes';
import { withAmbiente } from '@/scenery/ambiente';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACES_NO_BOTTOM, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { storefrontRow } from '@/scenery/city/StreetKit';
import { facingRoad, flatPlane } from '@/scenery/kit/kitGeometry';
import { addTiered, sceneryShapes } from '@/scenery/kit/sceneryShapes';
import { STORE_SIGNS, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { bushGeometry } from '@/scenery/props/bushes';
import { addRidge, coconutCluster, frondCrown } from '@/scenery/props/treeCrowns';
import { palmTrunkGeometry } from '@/scenery/props/trees';
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import { addBuildingBlock, type BuildingPlot } from './buildings';
import type { PieceContext } from './pieceContext';
import { type Site, seenFromRoad } from './roadFurniture';

const PALM = { trunkHeight: 7, maxLean: 0.15 };
const PALM_TOP_Y = 7;
const PINE_LAYERS = [0, 1, 2];
const PLAIN_BEACON_ABOVE_M = 34;
const HILL = {
  /** Its spurs reach this many radii from its centre, and must end well beside the road. */
  spurReach: 1.35,
  clearOfCentreM: 25,
  /** A dome as high as a peak would look like a thumb. */
  wornShare: 0.72,
} as const;
const BRIDGE_SPAN_M = 220;

/** Flat ground between two values of x. */
export function addGround(
  piece: PieceContext,
  material: Material,
  x0 = -GROUND.width / 2,
  x1 = GROUND.width / 2,
  y: number = GROUND.y,
): void {
  const width = Math.abs(x1 - x0);
  const repeatAcross = (GROUND.repeatAcross * width) / GROUND.width;
  piece.slices((near, far) => {
    const plane = flatPlane(width, CHUNK_LENGTH * (far - near), repeatAcross, GROUND.repeatAlong * (far - near));
    piece.b.add(plane, material, [(x0 + x1) / 2, y, MID_Z * (near + far)]);
  });
}

/** Without a crown material of its own it takes one of two greens. */
export function addBroadleafTree(
  { b, k, K }: PieceContext,
  x: number,
  z: number,
  size: number,
  crown?: Material,
): void {
  withAmbiente(b, 'arvores', () => {
    const kind = hash2(x, z);
    const material = crown ?? (kind > 0.5 ? K.crown2 : K.crown);
    const pose = { yaw: randRange(0, 3), scale: 1.6 * size };
    b.box([0.3, 2.9 * size, 0.3], k.trunk, [x, 1.45 * size, z], { faces: FACES_NO_BOTTOM });
    b.atTier(TIER.near, () => b.add(bushGeometry(Math.floor(30 * kind), 1), material, [x, 3.5 * size, z], pose));
    b.atTier(TIER.notNear, () => b.add(bushGeometry(Math.floor(30 * kind), 0), material, [x, 3.5 * size, z], pose));
  });
}

/** A longer trunk reaches further down, for ground that lies below the road. */
export function addPalmTree({ b, k }: Site, x: number, z: number, { trunkHeight, maxLean } = PALM): void {
  withAmbiente(b, 'arvores', () => {
    const lean = randRange(-maxLean, maxLean);
    const top: Point = [x - (PALM_TOP_Y / 2) * lean, PALM_TOP_Y - 0.05, z];
    const pose = { yaw: 2 * Math.PI * hash2(x, z) };
    b.add(palmTrunkGeometry(trunkHeight), k.trunk, [x, PALM_TOP_Y - trunkHeight / 2, z], { roll: lean });
    b.atTier(TIER.near, () => {
      b.add(frondCrown(true), k.palm, top, pose);
      b.add(coconutCluster(), k.trunk, top, pose);
    });
    b.atTier(TIER.notNear, () => b.add(frondCrown(false), k.palm, top, pose));
  });
}

/** A bare trunk with three flat layers on top. */
export function addTallPine({ b, k, K }: PieceContext, x: number, z: number, size: number, groundY = 0): void {
  withAmbiente(b, 'arvores', () => {
    b.box([0.36, 9 * size, 0.36], k.trunk, [x, groundY + 4.5 * size, z], { faces: FACES_NO_BOTTOM });
    for (const layer of PINE_LAYERS) {
      const pose = { yaw: randRange(0, 3), scale: (3.2 - 0.8 * layer) * size };
      addTiered(b, sceneryShapes().tallPineLayer, K.pine, [x, groundY + (7.6 + 1.1 * layer) * size, z], pose);
    }
  });
}

export function addSmallPine({ b, k, K }: PieceContext, x: number, z: number, size: number): void {
  withAmbiente(b, 'arvores', () => {
    const yaw = randRange(0, 3);
    b.atTier(TIER.near, () =>
      b.box([0.32, 2.2 * size, 0.32], k.trunk, [x, 1.1 * size - 0.3, z], { faces: FACES_NO_BOTTOM }),
    );
    for (const layer of PINE_LAYERS) {
      const pose = { yaw, scale: (2.2 - 0.55 * layer) * size };
      addTiered(b, sceneryShapes().pineLayer, K.pineNear, [x, (1.7 + 1.55 * layer) * size, z], pose);
    }
  });
}

/** `rootM` carries the slopes on below the ground, for a hill whose foot can be seen there. */
export function addHill(
  { b, K }: PieceContext,
  x: number,
  z: number,
  radius: number,
  height: number,
  { snowy = false, rootM = 0 } = {},
): void {
  const summit = snowy ? height : HILL.wornShare * height;
  const whole = summit + rootM;
  const clearX = Math.sign(x) * Math.max(Math.abs(x), HILL.spurReach * radius + HILL.clearOfCentreM);
  const ridge = { radius: (radius * whole) / summit, height: whole, seed: randRange(0, 1), pointed: snowy };
  withAmbiente(b, 'relevo', () =>
    addRidge(b, snowy ? K.snowRidge : K.ridge, ridge, [clearX, summit - whole / 2 - 3, z]),
  );
}

/** One light of a town far below the road; the fog does not dim it. */
export function addValleyLight({ b, K }: PieceContext, at: Point, size: number): void {
  const glow = randRange(0, 1) < 0.8 ? K.farCity : K.farCold;
  withAmbiente(b, 'predios', () => b.box([size, 0.5, size], glow, at, { faces: seenFromRoad(at[0]) }));
}

/** A city block with shops and a shop's name along its foot. */
export function addShopBuilding(piece: PieceContext, plot: BuildingPlot): void {
  const { b, k, K } = piece;
  const { side, distance, z, depth } = plot;
  withAmbiente(b, 'predios', () => {
    addBuildingBlock(piece, k.street.cityFacades, plot);
    storefrontRow(b, k.street, { side, x: distance, z, length: depth });
    const width = Math.min(0.72 * depth, 7);
    const name = signAtlasPlane(Math.floor(randRange(0, STORE_SIGNS.length)), width, width / 4);
    b.add(name, K.atlas, [side * (distance - 0.08), 3.62 + width / 8, z], { yaw: facingRoad(side) });
  });
}

export function addPlainBuilding(piece: PieceContext, plot: BuildingPlot): void {
  const facades = piece.k.street.cityFacades;
  withAmbiente(piece.b, 'predios', () => addBuildingBlock(piece, facades, plot, PLAIN_BEACON_ABOVE_M));
}

/** A road that crosses overhead, `width` metres wide, on piers at both sides. */
export function addPieceOverpass(piece: PieceContext, z: number, width: number): void {
  const { b, k } = piece;
  b.box([BRIDGE_SPAN_M, 1.6, width], k.concrete, [0, 12.6, z]);
  b.box([BRIDGE_SPAN_M, 0.2, width - 0.6], k.dark, [0, 13.5, z]);
  for (const end of [-1, 1]) {
    b.box([BRIDGE_SPAN_M, 1, 0.3], k.concreteLight, [0, 13.9, z + end * (width / 2 - 0.15)]);
    for (const side of SIDES) {
      const foot: Point = [side * (piece.emax(side) + 1.5), 5.9, z + end * (width / 2 - 2.5)];
      b.box([1.5, 11.8, 2.2], k.concrete, foot, { faces: FACES_SIDES });
    }
  }
  for (let x = -9; x <= 9; x += 3) b.box([0.7, 0.08, 0.5], k.tunnelLight, [x, 11.75, z]);
  for (let n = 0; n < 4; n++) {
    b.box([0.3, 0.12, 0.1], k.amber, [randRange(-60, 60), 13.7, z + randRange(-width / 3, width / 3)]);
  }
}
