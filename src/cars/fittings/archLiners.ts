/** Fills the tunnel that each axle cuts through the shell, so that nobody looks through the car past its wheels. */
import type { BufferGeometry } from 'three';
import { AS_IS } from '@/cars/build/asIsModels';
import { addMesh, type BuildContext, surfaceY } from '@/cars/build/buildContext';
import { TIERS } from '@/cars/build/plan/bodyPlan';
import type { Arch } from '@/cars/build/plan/carMeasures';
import type { Point2 } from '@/cars/catalogue/CarSpec';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { linerSideMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { BAY_DEPTH_M } from './engine/engineBay';
import { isHoodOpen } from './shapes/hoodState';
import { onBothSides, undersideY } from './shapes/placing';
import { evenly, extrudeAcross, shapeOf, sheet, type Vec3 } from './shapes/solids';

/**
 * Closes off the space around the wheels of each axle with three pieces: a liner that runs across
 * the whole car, a wall just outside its end, and a lip from there to the skin. addArchLiners
 * works out one well per arch and hands it to the builders. The liner is laid once, while wall and
 * lip are made for one side and go through onBothSides. It pauses after each arch, so the work can
 * be spread out.
 */
const LINER = { fromTyreM: 0.03, underTopM: 0.03, lowestM: 0.05, arcSteps: 12 } as const;
/**
 * The small offset keeps the wall from sharing a plane with the liner's end, where the two would
 * flicker.
 */
const WALL = { offLinerM: 0.002, beyondArchM: 0.07, samples: { fine: 28, coarse: 14 } } as const;
/** The lip lines the well from the wall out to the skin, just behind the shell's own arch. */
const LIP = { gapM: 0.012, asIsGapM: -0.004, narrowestM: 0.022, insideSkinM: 0.006, insidePodM: 0.015 } as const;

interface Well {
  arch: Arch;
  /** From the centre line to the well's inner wall. */
  half: number;
  /**
   * Thins out the steps of wall and lip; the liner's arc keeps its own count.
   */
  coarse: boolean;
}

/** A half ellipse on a rectangle, `depth` across the car, round the wheel's centre. */
function archLinerGeometry(depth: number, halfLength: number, height: number, drop: number): BufferGeometry {
  // Measures are rounded to the millimetre, so wells that agree that far share one geometry.
  // Anything new that shapes the piece has to enter the key.
  const key = `archLiner:${[depth, halfLength, height, drop].map((metres) => metres.toFixed(3)).join(':')}`;
  return sharedPiece(key, () => {
    const arc = evenly(0, Math.PI, LINER.arcSteps).map((a): Point2 => [halfLength * Math.cos(a), height * Math.sin(a)]);
    return extrudeAcross(shapeOf([[-halfLength, -drop], [halfLength, -drop], ...arc]), depth);
  });
}

/** As high as the arch, unless the hood, or the floor of an engine bay or a bed, lies lower. */
function linerHeight(build: BuildContext, { arch, half }: Well): number {
  const { spec, look } = build;
  // The front is −z. There the hollow counts only while the hood is open; at the rear it is the
  // bed's depth, if there is one.
  const hollow = arch.z < 0 ? (isHoodOpen(look) ? BAY_DEPTH_M : 0) : (spec.bed?.depth ?? 0);
  let height = arch.r;
  for (const x of evenly(0, half, 4)) {
    for (const share of evenly(-0.75, 0.75, 6)) {
      const room = surfaceY(build, x, arch.z + share * arch.r) - hollow - LINER.underTopM - spec.wheelR;
      // At this share of the half length the ellipse has only √(1 − share²) of its full height. At
      // 0.6 that is 0.8, so 0.32 m of room allows a height of 0.4. Shares stop at 0.75, which
      // keeps the divisor well above zero.
      height = Math.min(height, room / Math.sqrt(1 - share ** 2));
    }
  }
  // The least height wins even where the room is smaller or negative.
  return Math.max(LINER.lowestM, height);
}

function innerWall(build: BuildContext, { arch, half, coarse }: Well): BufferGeometry {
  const { clearance, wheelR } = build.spec;
  const x = half + WALL.offLinerM;
  const reach = arch.r + WALL.beyondArchM;
  const columns = evenly(0, Math.PI, WALL.samples[coarse ? 'coarse' : 'fine']).map((angle): Vec3[] => {
    const z = arch.z + reach * Math.cos(angle);
    // Beyond the arch the wall goes down to the car's underside, but starts no higher than the
    // wheel's centre, where its arc begins. Within the arch it ends at the clearance.
    const bottom = Math.abs(z - arch.z) > arch.r + LIP.gapM ? Math.min(wheelR, undersideY(build, x, z)) : clearance;
    const top = Math.min(wheelR + reach * Math.sin(angle), surfaceY(build, x, z) - LINER.underTopM);
    return [
      [x, bottom, z],
      [x, top, z],
    ];
  });
  return sheet(columns, [1, 0, 0]);
}

function lip(build: BuildContext, { arch, half, coarse }: Well): BufferGeometry {
  const { spec, entry } = build;
  // For an arch of 0.35 the radius is 0.362, or 0.346 on an as-is model, whose lip sits inside the
  // arch.
  const radius = arch.r + (AS_IS.has(spec.id) ? LIP.asIsGapM : LIP.gapM);
  const pod = arch.z < 0 ? spec.pods?.front : spec.pods?.rear;
  const foot = (side: number): Point2 => {
    const sill = undersideY(build, half, arch.z + side * (arch.r + 2 * LIP.gapM));
    return [arch.z + side * radius, Math.min(spec.wheelR, sill)];
  };
  const arc = evenly(0, Math.PI, coarse ? 12 : 24).map(
    (angle): Point2 => [arch.z + radius * Math.cos(angle), spec.wheelR + radius * Math.sin(angle)],
  );
  const rows = [foot(1), ...arc, foot(-1)].map(([z, y]): Vec3[] => {
    // Above the wheel's centre the narrower of two widths counts, the one here and the one at the
    // centre; below it both are the same.
    const skin = Math.min(entry.shell.halfWidth(y, z), entry.shell.halfWidth(Math.min(y, spec.wheelR), z));
    // A pod can carry the lip further out, but only from the wheel's centre upward.
    const podEdge = pod && y >= spec.wheelR ? pod.outer - LIP.insidePodM : 0;
    return [
      [half, y, z],
      [Math.max(half + LIP.narrowestM, skin - LIP.insideSkinM, podEdge), y, z],
    ];
  });
  return sheet(rows, [0, -1, 0]);
}

export function* addArchLiners(build: BuildContext): Generator<void, void> {
  const { spec, measures, quality } = build;
  // With a half track of 0.8 and a tyre 0.22 wide, the well starts at 0.8 − 0.11 − 0.03 = 0.66.
  const half = measures.halfTrack - measures.tireWidth / 2 - LINER.fromTyreM;
  const coarse = quality.slices <= TIERS.low.slices && !AS_IS.has(spec.id);
  for (const arch of measures.arches) {
    const well = { arch, half, coarse };
    // The mesh is placed at the wheel's centre, so this drop brings its flat bottom down to the
    // clearance.
    const liner = archLinerGeometry(2 * half, arch.r, linerHeight(build, well), spec.wheelR - spec.clearance);
    addMesh(build, liner, CAR_MATS.trimMatte, 0, spec.wheelR, arch.z).name = 'archLiner';
    for (const side of [innerWall(build, well), lip(build, well)]) onBothSides(addMesh(build, side, linerSideMat));
    yield;
  }
}
