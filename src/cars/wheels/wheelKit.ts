/**
 * Builds one wheel from its options: tyre, rim and brakes, centred on the origin with the axle along x.
 * Every geometry in it is cached and shared; whoever gets the wheel must not change or free them.
 */
import { type BufferGeometry, Group, type Material, Mesh } from 'three';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS, caliperMat, rimMetalMat } from '@/cars/paint/carMaterials';
import { axleDisc, axleDrum, axleLathe, axleTube } from './axleShapes';
import { caliperGeometry, discGeometry, discMat } from './brakes';
import { addClassicRim, addRimPiece, type RimJob } from './classicRims';
import { type RimStyleParts, rimStyleParts } from './rimStyles';
import { tyreGeometry, tyreMat } from './tyres';
import { tierSegments, type WheelOptions, type WheelSide } from './wheelOptions';

/** The rim's share of the tyre radius, by rim size. */
const RIM_RATIOS = [0.7, 0.74, 0.78, 0.82, 0.86] as const;
/** How far the rim's plane lies inside the tyre's outer wall. */
const RIM_INSET = 0.02;
const CLASSIC_DISC_OFFSET = -0.04;

export function rimRadius(tyreRadius: number, rimSize = 0): number {
  return tyreRadius * RIM_RATIOS[rimSize > 0 ? Math.min(rimSize, RIM_RATIOS.length - 1) : 0];
}

/** A mesh made for the right wheel, mirrored when it goes on the left one. */
function sidedMesh(geometry: BufferGeometry, material: Material, side: WheelSide, x = 0): Mesh {
  const mesh = new Mesh(geometry, material);
  mesh.position.x = x;
  mesh.scale.x = side;
  return mesh;
}

function addTyre(wheel: Group, { options, r, side }: RimJob): void {
  const { tire, radius, width, rimSize = 0 } = options;
  if (tire) {
    const geometry = tyreGeometry(tire, radius, r, width, rimSize > 0, tierSegments(options, 40, 20));
    wheel.add(new Mesh(geometry, tyreMat(tire)));
    return;
  }
  const drum = sharedPiece(`plainTyre:${radius}:${width}`, () => axleDrum(radius, width, 32));
  const wall = sharedPiece(`wall:${radius}`, () => axleDisc(0.98 * radius, 32, 0.72 * radius));
  wheel.add(new Mesh(drum, CAR_MATS.rubber), sidedMesh(wall, CAR_MATS.sidewall, side, side * (width / 2 + 0.002)));
}

/** The dark inside of the wheel, so that nobody looks through the spokes at the road. */
function rimLiner(r: number, width: number, segments: number): BufferGeometry {
  return sharedPiece(`liner:${r.toFixed(4)}:${width}:${segments}`, () => {
    const backX = -0.43 * width;
    const back = () => axleDisc(r + 0.02, segments);
    // biome-ignore format: a section reads best as one line
    const band = axleLathe([[0.97 * r, width / 2 - 0.024], [0.97 * r, backX]], segments);
    return joinShapes([
      band,
      back().translate(backX, 0, 0),
      back()
        .rotateY(Math.PI)
        .translate(backX - 0.002, 0, 0),
    ]);
  });
}

function addStyledRim({ group, metal, side }: RimJob, parts: RimStyleParts): void {
  group.add(
    sidedMesh(parts.painted, metal, side),
    sidedMesh(parts.chrome, CAR_MATS.chrome, side),
    sidedMesh(parts.dark, CAR_MATS.trimMatte, side),
  );
}

function addBrakes(wheel: Group, { group, options, r, side }: RimJob, discOffset: number): void {
  const { brakes, caliper, caliperHex } = options;
  group.add(sidedMesh(discGeometry(r, brakes), discMat(), side, side * discOffset));
  if (!caliper) return;
  const material = typeof caliperHex === 'number' ? caliperMat(caliperHex) : CAR_MATS.caliper;
  wheel.userData.caliper = sidedMesh(caliperGeometry(r, brakes), material, side, group.position.x + side * discOffset);
}

/** The part that spins. The caliper must not, so it is left in `userData.caliper` for the caller to put on the body. */
export function buildWheel(options: WheelOptions, side: WheelSide): Group {
  const { radius, width, spokes, tire, style = 'multi' } = options;
  const r = rimRadius(radius, options.rimSize);
  const wheel = new Group();
  const rim: RimJob = { group: new Group(), options, r, side, metal: rimMetalMat(options.rimHex) };
  rim.group.position.x = side * (width / 2 - RIM_INSET);

  addTyre(wheel, rim);
  wheel.add(rim.group);
  if (spokes > 0 && tire) {
    wheel.add(sidedMesh(rimLiner(r, width, tierSegments(options, 24, 16)), CAR_MATS.trimMatte, side));
  }
  addRimPiece(rim, 'barrel', () => axleTube(r, 0.05, tierSegments(options, 32, 20)), 0);

  const sculpted = spokes > 0 ? rimStyleParts(style, r, options.seg) : null;
  if (sculpted) {
    addStyledRim(rim, sculpted);
    addBrakes(wheel, rim, sculpted.discOffset);
  } else if (addClassicRim(rim)) {
    addBrakes(wheel, rim, CLASSIC_DISC_OFFSET);
  }
  return wheel;
}
