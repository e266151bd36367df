/** A handle on every door, in the model's own style and clear of its strips and vents. */
import { BoxGeometry, type BufferGeometry, CapsuleGeometry, type Material, Shape, ShapeGeometry } from 'three';
import { clamp } from '@/base/maths';
import { doorCuts, pillarBand } from '@/cars/body/regions/doorCuts';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import type { CarSpec, Point2 } from '@/cars/catalogue/CarSpec';
import { baseModel } from '@/cars/catalogue/exclusiveCars';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { decalBands } from './decalStrips';
import { nearOnly, onBothSides } from './shapes/placing';
import { evenly } from './shapes/solids';
import { type SideMap, sideMapOf } from './sideMap';

// biome-ignore format: lists of models
const HANDLE_STYLES = {
  flush: [
    'aeroturbo', 'fulmine', 'vento', 'senko', 'vierr8', 'sterngt', 'rb_evoque', 'hiperion', 'sarthe', 'quaranta', 'fantasma',
    's2_kaminari', 's2_cascavel',
  ],
  none: ['furia', 'galgo', 'corsario', 's2_albion'],
  black: ['quadrado', 'hachi', 'wolf2', 'falkee3', 'aero930', 'moncao', 'escorpiao', 'unico', 'santo', 'cadete'],
};

/**
 * These must agree with the shapes below: the bar is a capsule of 0.155 plus two caps of 0.0155,
 * together 0.186, and the flush box is 0.15 long and 0.012 high.
 */
const SIZES = {
  flush: { length: 0.15, halfHeight: 0.006, proud: 0 },
  bar: { length: 0.186, halfHeight: 0.0155, proud: 0.0076 },
} as const;
/**
 * Stretches the length only; height and thickness stay as they are.
 */
const TALL_CAR = { aboveM: 1.6, scale: 1.12 } as const;
const PLACE = {
  underBeltM: 0.115,
  fromRearCutM: 0.1,
  roomAheadM: 0.25,
  nearestFrontM: 0.2,
  marginM: 0.02,
  lowestM: 0.32,
} as const;

/**
 * The centre of a handle, with its length already scaled for a tall car.
 */
interface Handle {
  y: number;
  z: number;
  length: number;
  halfHeight: number;
}

/** Where the one door of a coupé ends: at its B-pillar, else at its rear cut, else where a door usually does. */
function singleDoorEnd(spec: CarSpec, [frontZ, cutZ]: readonly number[]): number {
  // Asks for the pillar as if the car had two doors, as a fallback for models that list no pillars
  // of their own.
  const usual = pillarBand({ ...spec, doors: 2 });
  const fitting = (spec.pillars ?? [usual]).filter(({ x }) => -x - frontZ >= 0.6 && -x - frontZ <= 1.6);
  // x grows towards the nose, so the largest x + w/2 is the front edge of the foremost fitting
  // pillar. With the door starting at z = −0.5 and a pillar at x = −0.4, 0.1 wide, the distance is
  // 0.9 and the door ends at z = 0.35.
  if (fitting.length > 0) return -Math.max(...fitting.map(({ x, w }) => x + w / 2));
  return cutZ - frontZ >= 0.75 && cutZ - frontZ <= 1.5 ? cutZ : clamp(-usual.x, frontZ + 0.8, frontZ + 1.5);
}

/** The z of each door's front and rear edge. */
function doorSpans(spec: CarSpec): Point2[] {
  const cuts = doorCuts(spec);
  if (cuts.length === 2) return [[cuts[0], singleDoorEnd(spec, cuts)]];
  // n cuts bound n − 1 doors. The slice shifts the index by one, so cuts[door] is the edge just
  // ahead of rearZ.
  return cuts.slice(1).map((rearZ, door) => [cuts[door], rearZ]);
}

/**
 * Takes the bands in turn, each working on the height the previous one left. A handle nearer than
 * 8 mm moves to 12 mm below the band, or above it if that would be too low. For a band from 0.66
 * to 0.73 and a half-height of 0.0155 these are 0.6325 and 0.7575.
 */
function clearOfBands(spec: CarSpec, height: number, halfHeight: number): number {
  return decalBands(spec).reduce((y, [low, high]) => {
    if (y + halfHeight + 0.008 < low || y - halfHeight - 0.008 > high) return y;
    const below = low - halfHeight - 0.012;
    return below > spec.clearance + PLACE.lowestM ? below : high + halfHeight + 0.012;
  }, height);
}

function isFree({ blocks }: SideMap, { y, z, length, halfHeight }: Handle): boolean {
  const [along, up] = [length / 2 + PLACE.marginM, halfHeight + PLACE.marginM];
  // Blocks are in x, hence −z. One clear side is enough to miss a block, and a side without blocks
  // is free everywhere.
  return blocks.every(
    ([rear, bottom, front, top]) => -z + along < rear || -z - along > front || y + up < bottom || y - up > top,
  );
}

/** The usual spot, else the first free one further forward, else lower; none when the door is all vent. */
function placeOnDoor(
  build: BuildContext,
  side: SideMap,
  [frontZ, rearZ]: Point2,
  length: number,
  halfHeight: number,
): Handle | undefined {
  const atRear = rearZ - PLACE.fromRearCutM - length / 2;
  // A short door has too little room ahead of the usual spot, so the handle goes to its middle. At
  // a length of 0.186, a 0.5 m door leaves 0.214 m and is centred, while a 0.6 m door leaves 0.314
  // m and is not.
  const z = atRear - length / 2 - frontZ < PLACE.roomAheadM ? (frontZ + rearZ) / 2 : atRear;
  const belt = build.entry.shell.belt(-z);
  // Without a finite belt height there is nothing to measure down from, and the door goes without
  // a handle.
  if (!Number.isFinite(belt)) return undefined;
  const usual = { y: clearOfBands(build.spec, belt - PLACE.underBeltM, halfHeight), z, length, halfHeight };
  const foremost = frontZ + PLACE.nearestFrontM + length / 2 + PLACE.marginM;
  // Twenty tries, 2 cm apart. Those that would bring the front end too near the door's front edge
  // are left out.
  const forward = evenly(0.02, 0.4, 19).flatMap((move) => (z - move < foremost ? [] : [{ ...usual, z: z - move }]));
  const lower = evenly(0.02, 0.1, 4).map((drop) => ({ ...usual, y: Math.min(usual.y - drop, belt - 0.06) }));
  // The order of the list is the order of preference, since the first free spot wins.
  return [usual, ...forward, ...lower].find((handle) => isFree(side, handle));
}

function handleShape(flush: boolean, coarse: boolean): BufferGeometry {
  if (flush) return sharedPiece('handle:flush', () => new BoxGeometry(0.004, 0.012, 0.15));
  // Coarse and fine bars differ in segments and need separate keys. The capsule stands along y, so
  // it is laid along z and then flattened to 62 % of its thickness.
  return sharedPiece(`handle:bar:${coarse}`, () =>
    new CapsuleGeometry(0.0155, 0.155, coarse ? 2 : 3, coarse ? 6 : 8).rotateX(Math.PI / 2).scale(0.62, 1, 1),
  );
}

function pocketShape(): BufferGeometry {
  return sharedPiece('handle:pocket', () => {
    // Two half circles joined by straight edges, 0.16 long and 0.04 high. The quarter turn makes
    // the flat shape face +x, out of the side.
    const stadium = new Shape()
      .absarc(0.06, 0, 0.02, -Math.PI / 2, Math.PI / 2)
      .absarc(-0.06, 0, 0.02, Math.PI / 2, 1.5 * Math.PI);
    return new ShapeGeometry(stadium, 4).rotateY(Math.PI / 2);
  });
}

function handleMaterial({ spec, finishes }: BuildContext, flush: boolean): Material {
  if (flush) return CAR_MATS.trimGloss;
  if (HANDLE_STYLES.black.includes(baseModel(spec.id))) return CAR_MATS.trimMatte;
  return spec.chromeTrim ? CAR_MATS.chrome : finishes.body;
}

export function placeDoorHandles(build: BuildContext): void {
  const { spec, tier, finishes } = build;
  // The spec's own choice goes before the lists. A model in neither list stays undefined and gets
  // the bar; the black list changes only the material.
  const shape =
    spec.handle ?? (['flush', 'none'] as const).find((style) => HANDLE_STYLES[style].includes(baseModel(spec.id)));
  if (shape === 'none') return;
  const flush = shape === 'flush';
  const { length, halfHeight, proud } = SIZES[shape ?? 'bar'];
  const scale = spec.cabin.some(([, y]) => y > TALL_CAR.aboveM) ? TALL_CAR.scale : 1;
  const material = handleMaterial(build, flush);
  const side = sideMapOf(build);

  const lay = (geometry: BufferGeometry, finish: Material, y: number, z: number, out: number) => {
    const piece = nearOnly(addMesh(build, geometry, finish, side.x(y, z) + out, y, z));
    // Yaw follows the side over the handle's length and roll follows its lean over 4 cm of height.
    // In the order YZX the roll acts first and the yaw then turns the leaning piece about the
    // vertical.
    const yaw = Math.atan2(side.x(y, z + length / 2) - side.x(y, z - length / 2), length);
    piece.rotation.set(0, yaw, -Math.atan2(side.x(y + 0.02, z) - side.x(y - 0.02, z), 0.04), 'YZX');
    piece.scale.z = scale;
    onBothSides(piece);
  };
  for (const door of doorSpans(spec)) {
    const handle = placeOnDoor(build, side, door, length * scale, halfHeight);
    if (!handle) continue;
    lay(handleShape(flush, tier === 'low'), material, handle.y, handle.z, proud);
    // Only a handle in body colour gets a dark pocket behind it, 5 mm lower.
    if (material === finishes.body) lay(pocketShape(), CAR_MATS.sidewall, handle.y - 0.005, handle.z, 0.002);
  }
}
