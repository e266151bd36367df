/** The tradesman's ladder, strapped to a rack on the roof. */
import { type BufferGeometry, CylinderGeometry, type Material } from 'three';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { boxAt } from '@/cars/geometry/shapes/strippedShapes';
import { takesRoofLadder } from '@/cars/look/accessoryCodes';
import { aluminiumMat } from '@/cars/paint/bodyMaterials';
import { bareMat, CAR_MATS } from '@/cars/paint/carMaterials';
import { evenly } from './shapes/solids';

/**
 * The insets run from the ends and sides of the roof. `halfBarM` is 1 mm more than half the bar's
 * height of 0.03, so the ladder rests just clear of it.
 */
const RACK = {
  fromFrontM: 0.24,
  fromRearM: 0.3,
  insideM: 0.07,
  narrowestM: 0.3,
  aboveRoofM: 0.07,
  halfBarM: 0.016,
} as const;
const LADDER = { lengthM: 2.25, overhangM: 0.38, railX: 0.197, railHeightM: 0.072, rungs: 8, lastRungZ: 0.98 } as const;
/**
 * The sizes follow the ladder's: a rail's outer face is at 0.197 + 0.013 = 0.21, and the strap's
 * inner face at 0.212.
 */
const STRAP = { sideX: 0.214, widthM: 0.036, thickM: 0.004, underBarM: 0.018 } as const;
const SIDES = [-1, 1];

const strapMat = bareMat(0xf0a81a, 0, 0.75, { name: 'perso2-amarra' });

interface Crossbar {
  y: number;
  z: number;
  pieces: BufferGeometry[];
}

/**
 * Stations count forwards while z counts backwards, hence the sign. The bar clears the higher of
 * the roof's middle and its feet, so a domed roof does not touch it.
 */
function crossbarAt(build: BuildContext, station: number): Crossbar {
  const z = -station;
  const half = Math.max(RACK.narrowestM, build.entry.shell.slice(station).topHalf - RACK.insideM);
  const footY = surfaceY(build, half, z);
  const y = Math.max(footY, surfaceY(build, 0, z)) + RACK.aboveRoofM;
  // The extra 12 mm sinks each foot 6 mm into both roof and bar, which hides the joints.
  const feet = SIDES.map((side) => boxAt(0.05, y - footY + 0.012, 0.08, side * half, (y + footY) / 2, z));
  return { y, z, pieces: [boxAt(2 * half + 0.07, 0.03, 0.045, 0, y, z), ...feet] };
}

/** Both lie on y = 0, along z. */
function ladderPieces(coarse: boolean): { aluminium: BufferGeometry[]; caps: BufferGeometry[] } {
  const { lengthM, railX, railHeightM, rungs, lastRungZ } = LADDER;
  const y = railHeightM / 2;
  const rails = SIDES.map((side) => boxAt(0.026, railHeightM, lengthM, side * railX, y, 0));
  // Seven steps give eight rungs, 0.28 m apart. Each is open-ended, since its ends reach 2 mm into
  // the rails, and the quarter-pi start turns a four-sided rung flat side up.
  const steps = evenly(-lastRungZ, lastRungZ, rungs - 1).map((z) =>
    new CylinderGeometry(0.014, 0.014, 0.372, coarse ? 4 : 6, 1, true, Math.PI / 4)
      .rotateZ(Math.PI / 2)
      .translate(0, y, z),
  );
  const caps = SIDES.flatMap((side) =>
    SIDES.map((end) => boxAt(0.034, 0.082, 0.045, side * railX, y, end * (lengthM / 2 + 0.012))),
  );
  return { aluminium: [...rails, ...steps], caps };
}

/** A loop round bar and ladder, and its buckle on one side. */
function strapAt({ y, z }: Crossbar, buckleSide: number): { bands: BufferGeometry[]; buckle: BufferGeometry } {
  const { sideX, widthM, thickM, underBarM } = STRAP;
  // The loop runs from just under the bar to 3 mm over the rails, and stays upright even when the
  // ladder slopes.
  const [bottom, top] = [y - underBarM, y + RACK.halfBarM + LADDER.railHeightM + 0.003];
  const across = [bottom, top].map((height) => boxAt(2 * (sideX + thickM), thickM, widthM, 0, height, z));
  const upright = SIDES.map((side) => boxAt(thickM, top - bottom, widthM, side * sideX, (top + bottom) / 2, z));
  return {
    bands: [...across, ...upright],
    buckle: boxAt(0.02, 0.05, 0.05, buckleSide * (sideX + 0.012), (y + top) / 2, z),
  };
}

export function buildRoofLadder(build: BuildContext): void {
  const { look, entry, tier } = build;
  if (!look.esc || !takesRoofLadder(look.model)) return;
  const front = crossbarAt(build, entry.shell.roofFront - RACK.fromFrontM);
  const rear = crossbarAt(build, entry.shell.roofRear + RACK.fromRearM);
  // Rise towards the front per metre; the front bar must lie ahead of the rear one, or the
  // division fails.
  const slope = (front.y - rear.y) / (rear.z - front.z);
  // With the roof's front at station 0.5, the ladder begins at z -0.88 and its middle is at 0.245.
  const middleZ = -entry.shell.roofFront - LADDER.overhangM + LADDER.lengthM / 2;
  const { aluminium, caps } = ladderPieces(tier === 'low');
  for (const piece of [...aluminium, ...caps]) {
    // Tilting must come before moving, as it turns about the origin. The height is that of the
    // line over both bars, read at the ladder's middle.
    piece.rotateX(Math.atan(slope)).translate(0, rear.y + RACK.halfBarM + slope * (rear.z - middleZ), middleZ);
  }

  const add = (name: string, pieces: BufferGeometry[], material: Material) => {
    if (pieces.length > 0) addMesh(build, joinShapes(pieces), material).name = `perso2:${name}`;
  };
  // The low tier has no straps, so the 'amarras' list is empty and adds no mesh.
  const straps = tier === 'low' ? [] : [strapAt(front, 1), strapAt(rear, -1)];
  add('escada', [...aluminium, ...straps.map(({ buckle }) => buckle)], aluminiumMat);
  add('rack', [...front.pieces, ...rear.pieces, ...caps], CAR_MATS.trimMatte);
  add(
    'amarras',
    straps.flatMap(({ bands }) => bands),
    strapMat,
  );
}
