/** The doors from inside: panels that swell into an armrest where there is room, and all that is fixed to them. */
import { Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { curvePoints, gridSurface, roundedBox, sweepSection } from '../../cabinShapes';
import type { InteriorContext } from '../interiorContext';
import { addLedStrip, stepsBetween } from './ledStrips';
import { addGroup, addPiece, addSpeaker, SIDES, UP } from './pieces';

/** The door's inner skin, beyond the cabin's half-width. */
const SKIN_M = 0.004;
/**
 * How far a full armrest swells out beyond the panel's own 0.05 m.
 */
const ARMREST_M = 0.068;
/** Points of each band, for a door of 26 stations. */
const BAND_POINTS = [6, 5, 8, 7] as const;
const BAND_BASE = 26;
/** The roll on top hides the edge of the bodywork, which would show through a coarser one. */
const LEAST_POINTS = [8, 3, 3, 3] as const;
const SPEAKER = { radius: 0.06, tube: 0.004, segments: 40, ringZ: 0 } as const;

type Side = (typeof SIDES)[number];
type Inset = readonly [inset: number, y: number];

interface DoorShape {
  /**
   * The distance of the door's skin from the centre line. It is positive, and callers multiply it
   * by the side.
   */
  wallAt(z: number): number;
  /** From 0 to 1. */
  armrestAt(z: number): number;
}

function doorShape({ layout, widths }: InteriorContext): DoorShape {
  const { halfZ, driverX, hip, wheelC, wheelR } = layout;
  const { doorFrontZ, doorRearZ, seatHalf } = widths;
  // Both doors share one shape, so the driver's distance from the middle stands for either side.
  const offset = Math.abs(driverX);
  const wallAt = (z: number) => halfZ(z) + SKIN_M;
  // The outermost edge of what stands beside the door at this z: the seat around the hip, the
  // wheel's rim within 0.16 m of its centre, or the larger where both apply. Zero leaves the whole
  // width free.
  const obstacleAt = (z: number) => {
    const seat = z > hip.z - 0.47 && z < hip.z + 0.4 ? offset + seatHalf + 0.016 : 0;
    return Math.abs(z - wheelC.z) < 0.16 ? Math.max(seat, offset + wheelR + 0.012) : seat;
  };
  return {
    wallAt,
    // Three factors multiply, so any one of them can flatten the armrest. It fades in near the
    // front edge, fades out before the rear edge and shrinks where room is short. With the wall at
    // 0.7 and an obstacle at 0.6, 0.038 m is left after the panel and a gap of 12 mm, which gives
    // 0.56. A full armrest needs 0.13 m between the two.
    armrestAt: (z) =>
      smoothstep(doorFrontZ + 0.15, doorFrontZ + 0.3, z) *
      (1 - smoothstep(doorRearZ - 0.18, doorRearZ - 0.02, z)) *
      clamp((wallAt(z) - 0.05 - 0.012 - obstacleAt(z)) / ARMREST_M, 0, 1),
  };
}

/** From the sill down: the roll, the upper panel, the armrest and the lower panel. */
function doorProfile(top: number, floorY: number, a: number): Inset[][] {
  // Insets count from the wall into the cabin. Each band starts at the last point of the one
  // before, so the separate meshes close up. Only the armrest band depends on `a`: its furthest
  // inset is 0.118 at 1 and 0.05 at 0, where it lies flat in line with the panels around it.
  return [
    [
      [-0.006, top + 0.004],
      [0.02, top + 0.012],
      [0.046, top - 0.004],
      [0.05, top - 0.04],
    ],
    [
      [0.05, top - 0.04],
      [0.045, top - 0.1],
      [0.048, top - 0.165],
    ],
    [
      [0.048, top - 0.165],
      [0.05 + 0.05 * a, top - 0.19],
      [0.05 + ARMREST_M * a, top - 0.225],
      [0.05 + 0.04 * a, top - 0.258],
      [0.05, top - 0.29],
    ],
    [
      [0.05, top - 0.29],
      [0.052, (top - 0.29 + floorY) / 2],
      [0.045, floorY + 0.08],
      [0.02, floorY + 0.01],
      [-0.01, floorY],
    ],
  ];
}

/** Pauses between the panels and what is fixed to them. */
export function* addDoors(cabin: InteriorContext): Generator<void, void> {
  // One shape serves the panels and the fittings, so the parts follow the same wall and armrest.
  const shape = doorShape(cabin);
  yield* addPanels(cabin, shape);
  for (const side of SIDES) {
    sewDoor(cabin, shape, side);
    addSwitches(cabin, shape, side);
    addPull(cabin, shape, side);
    addSill(cabin, shape, side);
    addDoorStrip(cabin, shape, side);
    yield;
  }
}

function* addPanels(
  { inner, layout, counts, palette, choice, widths }: InteriorContext,
  shape: DoorShape,
): Generator<void, void> {
  const { belt, floorY } = layout;
  // Wall and profile are worked out once per station and used by the four bands. Both ends are
  // stations, so the count must be at least two.
  const stations = Array.from({ length: counts.door }, (_, i) => {
    const z = lerp(widths.doorFrontZ, widths.doorRearZ, i / (counts.door - 1));
    return { z, wall: shape.wallAt(z), profile: doorProfile(belt(z), floorY, shape.armrestAt(z)) };
  });
  const upper = choice.insert === 'suede' ? palette.insert : palette.trim;
  const materials = [palette.leather, upper, palette.leather, palette.plastic];
  for (const [band, material] of materials.entries()) {
    // For 26 stations the bands get 8, 5, 8 and 7 points, the roll being raised from 6 by its
    // minimum. For 13 they get 8, 3, 4 and 4.
    const points = Math.max(LEAST_POINTS[band], Math.round((BAND_POINTS[band] * counts.door) / BAND_BASE));
    const right = stations.map(({ z, wall, profile }) =>
      curvePoints(
        profile[band].map(([inset, y]) => new Vector3(wall - inset, y, z)),
        points,
      ),
    );
    // Mirroring x also reverses the order of the corners, which is why the left grid is built with
    // `flip` and the right one without.
    const left = right.map((row) => row.map(({ x, y, z }) => new Vector3(-x, y, z)));
    addPiece(inner, gridSurface(left, { flip: true }), material);
    addPiece(inner, gridSurface(right), material);
    yield;
  }
}

function sewDoor({ layout, counts, widths, seams }: InteriorContext, { wallAt }: DoorShape, side: Side): void {
  const { doorFrontZ, doorRearZ } = widths;
  const step = (doorRearZ - doorFrontZ) / (counts.door - 1);
  // Keeps to the stretch between the armrest's two fades. The seam lies where the upper panel
  // meets the armrest, 0.165 m below the belt, and 2 mm further in than that edge so that it stays
  // visible.
  const pts = stepsBetween(doorFrontZ, doorRearZ, step)
    .filter((z) => z > doorFrontZ + 0.3 && z < doorRearZ - 0.18)
    .map((z) => new Vector3(side * (wallAt(z) - 0.05), layout.belt(z) - 0.165, z));
  if (pts.length > 2) seams.push({ pts, nrm: new Vector3(-side, 0, 0) });
}

/** The driver has one for each window. */
function addSwitches({ inner, layout, palette, widths }: InteriorContext, shape: DoorShape, side: Side): void {
  // 0.36 m behind the door's front edge, or further forward on a short door, to stay clear of the
  // rear fade.
  const z = Math.min(widths.doorFrontZ + 0.36, widths.doorRearZ - 0.3);
  const armrest = shape.armrestAt(z);
  // The plate needs a ledge to rest on, so a door with too flat an armrest at this point gets no
  // switches.
  if (armrest <= 0.55) return;
  const y = layout.belt(z) - 0.188;
  // Follows the armrest's swell: the plate's middle is 0.087 m from the wall at a full armrest and
  // moves outwards as it flattens.
  const x = shape.wallAt(z) - 0.037 - 0.05 * armrest;
  addPiece(inner, roundedBox(0.055, 0.01, 0.11, 0.004, 4), palette.piano, [side * x, y, z]);
  const key = roundedBox(0.016, 0.009, 0.026, 0.003, 3);
  for (const offset of side < 0 ? [-0.011, 0.011] : [0]) {
    addPiece(inner, key, palette.alu, [side * x + offset, y + 0.007, z - 0.02], 0.18);
  }
}

/** The pull, and the speaker below it. */
function addPull({ inner, layout, palette, widths }: InteriorContext, { wallAt }: DoorShape, side: Side): void {
  const z = widths.doorFrontZ + 0.22;
  // One wall distance serves the whole pull, so its ends stay parallel to the car even where the
  // door curves.
  const wall = wallAt(widths.doorFrontZ + 0.25);
  const y = layout.belt(z) - 0.12;
  // The ends touch the panel at 0.05 m and the middle stands 25 mm clear, which leaves room for
  // fingers.
  const hold = [
    new Vector3(side * (wall - 0.05), y, z - 0.05),
    new Vector3(side * (wall - 0.075), y, z),
    new Vector3(side * (wall - 0.05), y, z + 0.05),
  ];
  const pull = sweepSection(curvePoints(hold, 12), false, 8, () => [0.006, 0.009], { normalRef: () => UP });
  addPiece(inner, pull, palette.alu);
  const speaker = addGroup(inner, [side * (wall - 0.053), layout.floorY + 0.17, widths.doorFrontZ + 0.16]);
  // A speaker is built facing the rear. The quarter turn makes it face the cabin, to the left on
  // the right door and to the right on the left one.
  speaker.rotation.y = (-side * Math.PI) / 2;
  addSpeaker(speaker, palette, SPEAKER);
}

/** From the door's skin out over the body, whose own side is flattened while one sits inside. */
function addSill({ inner, layout, counts, palette, widths }: InteriorContext, { wallAt }: DoorShape, side: Side): void {
  const { belt, wsBase, width } = layout;
  // Reaches almost to half the car's width, but at least 0.05 m beyond the wall. A width of 1.8
  // and a wall at 0.74 give 0.885.
  const outer = Math.max(wallAt(widths.doorFrontZ + 0.25) + 0.05, width / 2 - 0.015);
  const rows = Array.from({ length: counts.door + 1 }, (_, i) => {
    // The sill starts at the windscreen's base and not at the door's front edge, so it also covers
    // the stretch between them.
    const z = lerp(wsBase.z + 0.03, widths.doorRearZ, i / counts.door);
    const [wall, y] = [wallAt(z), belt(z)];
    return [
      new Vector3(side * (wall + 0.004), y + 0.004, z),
      new Vector3(side * lerp(wall, outer, 0.5), y + 0.002, z),
      new Vector3(side * outer, y - 0.012, z),
      new Vector3(side * (outer + 0.035), y - 0.08, z),
      new Vector3(side * (outer + 0.075), y - 0.3, z),
    ];
  });
  // These rows run outwards, while those of the panels run inwards and down, so here it is the
  // right side that has to be flipped.
  addPiece(inner, gridSurface(rows, { flip: side > 0 }), palette.darkPlastic);
}

function addDoorStrip(cabin: InteriorContext, { wallAt }: DoorShape, side: Side): void {
  const { layout, widths } = cabin;
  // Starts behind the dashboard where that reaches past the door's front edge, so that no part of
  // the strip is buried in it. The strip stands 5 mm proud of the panel, just under the roll.
  const from = Math.max(widths.doorFrontZ + 0.06, layout.dashRearZ + 0.04);
  const line = stepsBetween(from, widths.doorRearZ - 0.06, 0.04).map(
    (z) => new Vector3(side * (wallAt(z) - 0.055), layout.belt(z) - 0.042, z),
  );
  addLedStrip(cabin, line);
}
