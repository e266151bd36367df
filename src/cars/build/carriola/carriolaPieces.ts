/** The pieces of the wheelbarrow kart. Each is made once for a tier, shared by every kart and never freed. */
import {
  BufferGeometry,
  CatmullRomCurve3,
  CircleGeometry,
  Color,
  Float32BufferAttribute,
  PlaneGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { once } from '@/base/loading/once';
import { clamp, lerp } from '@/base/maths';
import type { CarDetail } from '@/cars/build/carDetail';
import type { Vec3 } from '@/cars/fittings/shapes/solids';
import { elementCount } from '@/cars/geometry/vertexBuffers';
import { ball, box, joined, KART, onEachSide, tinted, tube } from './carriolaShapes';

/**
 * One horizontal outline of the tray. An exponent of 2 would give an ellipse; the larger it is,
 * the squarer the corners.
 */
type Ring = readonly [y: number, centreZ: number, halfLength: number, halfWidth: number, exponent: number];

/** The tray, from its floor to its rim. */
export const CARRIOLA_RINGS: readonly Ring[] = [
  [0.47, 0.25, 0.72, 0.38, 3.2],
  [0.55, 0.18, 0.84, 0.48, 3.6],
  [0.8, 0, 1.17, 0.62, 4.2],
  [1.02, -0.15, 1.42, 0.7, 4.6],
];

export const CARRIOLA_TIERS = {
  high: { ringPoints: 28, sides: 6, tyreSweep: 14, spokes: 4, limbSides: 6, ball: [8, 6] },
  mid: { ringPoints: 20, sides: 5, tyreSweep: 14, spokes: 4, limbSides: 6, ball: [8, 6] },
  low: { ringPoints: 14, sides: 4, tyreSweep: 10, spokes: 3, limbSides: 5, ball: [6, 4] },
} as const;
type KartTier = (typeof CARRIOLA_TIERS)[CarDetail];

const FAR = { ringPoints: 8, tyreSweep: 8 } as const;
/**
 * The lip's centre lies 5 mm inside the outer skin and its radius is 22 mm, so it reaches from 17
 * mm outside to 27 mm inside and covers the 18 mm gap between the two skins.
 */
const TRAY = { wallM: 0.018, lipR: 0.022, lipInsetM: 0.005, lipShade: 0.85 } as const;
/**
 * Radians, shared by the tail lamp's housing and its lens, which must lean alike.
 */
const LAMP_TILT = 0.3;

/**
 * The wheel is modelled around its hub at the origin; the other pieces already stand where they
 * belong in the kart's space. Lamp and tail are apart from the metal because they take materials
 * of their own.
 */
export interface CarriolaPieces {
  tray: BufferGeometry;
  metal: BufferGeometry;
  steer: BufferGeometry;
  driver: BufferGeometry;
  wheel: BufferGeometry;
  lamp: BufferGeometry;
  tail: BufferGeometry;
}

const piecesByTier = new Map<CarDetail, CarriolaPieces>();

/**
 * Walks a superellipse from +x towards +z, an order on which the winding of the tray's triangles
 * depends. The half step keeps the points off +x, where the walk starts. A negative `growth`
 * shrinks the outline.
 */
function carriolaRing([y, centreZ, halfLength, halfWidth, exponent]: Ring, points: number, growth: number): Vector3[] {
  // The sign is taken out first, as a fractional power of a negative number is NaN. At 45° with
  // exponent 3.2, 0.707 becomes 0.707 ** 0.625, about 0.805, which pushes the corner outwards.
  const squared = (value: number) => Math.sign(value) * Math.abs(value) ** (2 / exponent);
  return Array.from({ length: points }, (_, k) => {
    const angle = ((k + 0.5) / points) * 2 * Math.PI;
    const [across, along] = [squared(Math.cos(angle)), squared(Math.sin(angle))];
    return new Vector3((halfWidth + growth) * across, y, centreZ + (halfLength + growth) * along);
  });
}

/** Darker towards the floor, and blotchy. The rust paint multiplies it. */
function rustShade({ x, y, z }: Vector3): number[] {
  // A hash of the position rather than a random number: the same point gets the same blotch each
  // time it is built.
  const noise = 43758.5453 * Math.sin(12.9898 * x + 78.233 * z + 37.719 * y);
  const blotch = noise - Math.floor(noise);
  // The ramp runs from the floor at 0.47 to the rim at 1.02. The result lies between about 0.45
  // (0.62 × 0.72) and just under 1.12, so it may brighten the paint a little as well.
  const shade = (0.62 + 0.38 * clamp((y - 0.47) / 0.55, 0, 1)) * (0.72 + 0.4 * blotch);
  return [shade, shade * (0.9 + 0.12 * blotch), shade * (0.85 + 0.1 * blotch)];
}

/**
 * Makes one side of the tray wall as a closed floor with three bands of wall above it. The inner
 * skin is the same shape, narrowed by the wall's thickness and facing the other way.
 */
function carriolaTraySkin(points: number, inner: boolean): BufferGeometry {
  const rings = CARRIOLA_RINGS.map((ring) => carriolaRing(ring, points, inner ? -TRAY.wallM : 0));
  const floorCentre = new Vector3(0, CARRIOLA_RINGS[0][0], CARRIOLA_RINGS[0][1]);
  // Lifts the inner floor by the wall's thickness. The vectors are changed in place, so this has
  // to come before the vertices are read for positions and colours.
  if (inner) for (const point of [...rings[0], floorCentre]) point.y += TRAY.wallM;
  const vertices = [...rings.flat(), floorCentre];

  const corners: number[] = [];
  for (let k = 0; k < points; k++) {
    const next = (k + 1) % points;
    // The floor is a fan around its centre, which is the last vertex.
    corners.push(vertices.length - 1, k, next);
    // `low` is the index at which a ring starts. With 28 points it takes 0, 28 and 56, giving 168
    // wall triangles on top of the floor's 28.
    for (let low = 0; low < (rings.length - 1) * points; low += points) {
      const high = low + points;
      corners.push(low + k, high + k, low + next, low + next, high + k, high + next);
    }
  }
  // Reversing the whole list also reverses the three corners within each triangle, which turns the
  // inner skin's faces inwards.
  const skin = new BufferGeometry().setFromPoints(vertices).setIndex(inner ? corners.reverse() : corners);
  // The normals are computed while neighbouring triangles still share vertices, which makes them
  // smooth; after `toNonIndexed` they would come out flat.
  skin.setAttribute('color', new Float32BufferAttribute(vertices.flatMap(rustShade), 3)).computeVertexNormals();
  return skin.toNonIndexed();
}

function carriolaRimTube({ ringPoints, sides }: KartTier): BufferGeometry {
  const rim = carriolaRing(CARRIOLA_RINGS[CARRIOLA_RINGS.length - 1], ringPoints, -TRAY.lipInsetM);
  // The low tension keeps the curve almost straight between points, close to the tray's own edge.
  const path = new CatmullRomCurve3(rim, true, 'catmullrom', 0.1);
  // One segment to each point of the ring: spaced by length instead, the lip would cut the corners off the tray.
  path.getUtoTmapping = (share) => share;
  const lip = new TubeGeometry(path, ringPoints, TRAY.lipR, Math.max(3, sides - 1), true);
  return tinted(lip, new Color().setScalar(TRAY.lipShade));
}

/**
 * Merges the metal that neither turns nor takes the body paint, along with the bucket seat. Shapes
 * that come in pairs are written once, with `side` mirroring their x.
 */
function carriolaFrame({ sides }: KartTier): BufferGeometry {
  const { frontZ, rearZ, wheelR, columnFoot, steerCentre } = KART;
  const bar = (r: number) => ({ r, sides });
  const bucketSides = Math.max(6, sides + 3);
  const [railX, railY] = [0.36, 0.43];
  const sidePieces = onEachSide((side) => [
    tube([side * railX, railY, frontZ], [side * railX, railY, rearZ], 'rustDark', bar(0.024)),
    tube([side * railX, railY, 0.75], [side * 0.396, wheelR, rearZ], 'iron', bar(0.02)),
    ...[frontZ, rearZ].map((z) => tube([side * railX, railY, z], [side * railX, wheelR, z], 'rustDark', bar(0.02))),
    tube([side * railX, railY, frontZ], [side * 0.69, 0.36, frontZ], 'iron', bar(0.016)),
    tube([side * 0.44, 0.9, 0.95], [side * 0.6, 0.76, 1.72], 'rust', bar(0.022)),
    tube([side * 0.6, 0.76, 1.72], [side * 0.62, 0.74, 1.96], 'grip', { ...bar(0.03), capped: true }),
  ]);
  const axles = [frontZ, rearZ].map((z) => tube([-0.76, wheelR, z], [0.76, wheelR, z], 'iron', bar(0.018)));
  const column = [
    tube(columnFoot, steerCentre, 'iron', bar(0.02)),
    tube([-0.06, railY, -1.1], [0.06, railY, -1.1], 'rustDark', bar(0.03)),
  ];
  const lampBodies = [
    tube([0, 1.07, -1.5], [0, 1.07, -1.59], 'lampBody', { r: 0.04, endR: 0.032, sides: 7, capped: true }),
    tube([0, 1.02, -1.55], [0, 1.05, -1.54], 'iron', { r: 0.01, sides: 4 }),
    // It leans as its lens does, or it would swallow the lens's upper half.
    box([0.12, 0.05, 0.02], [0, 0.8, 1.19], 'lampBody', -LAMP_TILT),
  ];
  // The band is a little wider than the bucket at its height, so it lies on the surface instead of
  // sinking into it.
  const seat = [
    tube([0, 0.47, 0.64], [0, 0.79, 0.64], 'bucket', { r: 0.1275, endR: 0.15, sides: bucketSides, capped: true }),
    tube([0, 0.65, 0.64], [0, 0.73, 0.64], 'bucketBand', { r: 0.1495, endR: 0.154, sides: bucketSides }),
  ];
  const exhaust = tube([0.3, 0.4, 0.7], [0.3, 0.36, 1.28], 'rustDark', { r: 0.032, sides: 6 });
  return joined([...sidePieces, ...axles, ...column, ...lampBodies, ...seat, exhaust]);
}

/**
 * A torus is made around the z axis; the quarter turn puts it around x, the axis on which wheels
 * spin. The outer radius is 0.31 + 0.03 = 0.34 m.
 */
function tyre(sweep: number, sides: number): BufferGeometry {
  return tinted(new TorusGeometry(0.31, 0.03, sides, sweep).rotateY(Math.PI / 2), 'rubber');
}

function carriolaWheel({ tyreSweep, spokes }: KartTier): BufferGeometry {
  return joined([
    tyre(tyreSweep, 4),
    tinted(new TorusGeometry(0.275, 0.012, 3, tyreSweep).rotateY(Math.PI / 2), 'rimSteel'),
    ...Array.from({ length: spokes }, (_, k) =>
      box([0.008, 0.56, 0.008], [0, 0, 0], 'rimSteel', (k / spokes) * Math.PI),
    ),
    tube([-0.06, 0, 0], [0.06, 0, 0], 'iron', { r: 0.032, sides: 6, capped: true }),
  ]);
}

/**
 * Modelled flat around the origin, facing +z. It must be turned along the steering column before
 * it is moved to its place, because the turn is about the origin.
 */
function steeringWheel({ sides }: KartTier): BufferGeometry {
  const { steerR, steerCentre, columnFoot } = KART;
  const spokes = [90, 210, 330].map((degrees) => {
    const angle = (degrees * Math.PI) / 180;
    return tube([0, 0, 0], [steerR * Math.cos(angle), steerR * Math.sin(angle), 0], 'iron', { r: 0.008, sides: 4 });
  });
  const wheel = joined([
    tinted(new TorusGeometry(steerR, 0.02, Math.max(3, sides - 2), 2 * (sides + 2)), 'wheelRim'),
    ...spokes,
    tube([0, 0, -0.02], [0, 0, 0.02], 'iron', { r: 0.035, sides: 6, capped: true }),
  ]);
  return wheel.lookAt(new Vector3(...steerCentre).sub(new Vector3(...columnFoot))).translate(...steerCentre);
}

/**
 * Shapes one arm and one leg for `side` −1 or 1. The hand is placed on the tilted steering wheel:
 * for side 1 the angle is about 0.57 rad, which puts it at x = 0.143 and y = 1.211, and side −1
 * gives the mirror image.
 */
function limbs({ limbSides: sides }: KartTier, side: number): BufferGeometry[] {
  const gripAngle = Math.PI / 2 - side;
  const shoulder: Vec3 = [0.2 * side, 1.32, 0.72];
  const elbow: Vec3 = [0.23 * side, 1.16, 0.42];
  const hand: Vec3 = [0.17 * Math.cos(gripAngle), 1.13 + 0.17 * 0.88 * Math.sin(gripAngle), -0.03];
  const knee: Vec3 = [0.17 * side, 0.97, 0.2];
  // A point on the line from shoulder to elbow, so that the sleeve band stays on the arm if either
  // end is moved.
  const upperArmAt = (share: number): Vec3 => [
    lerp(shoulder[0], elbow[0], share),
    lerp(shoulder[1], elbow[1], share),
    lerp(shoulder[2], elbow[2], share),
  ];
  // The limbs are capped, or one would look into them at the shoulder, the elbow and the knee.
  const limb = (r: number, endR: number) => ({ r, endR, sides, capped: true });
  return [
    tube(shoulder, elbow, 'shirt', limb(0.055, 0.06)),
    tube(elbow, hand, 'shirt', limb(0.045, 0.052)),
    tube(upperArmAt(0.45), upperArmAt(0.6), 'sleeveBand', { r: 0.058, endR: 0.062, sides }),
    ball(0.042, hand, [1, 1, 1], 'skin', [6, 4]),
    tube([0.09 * side, 0.86, 0.6], knee, 'trousers', limb(0.075, 0.065)),
    tube(knee, [0.16 * side, 0.56, -0.12], 'trousers', limb(0.055, 0.065)),
    box([0.1, 0.07, 0.24], [0.16 * side, 0.54, -0.19], 'shoes'),
  ];
}

/**
 * Only the hips and the torso are placed relative to `KART.hip`. The head and limbs have fixed
 * coordinates, so a change to the hip means adjusting those as well.
 */
function carriolaDriver(tier: KartTier): BufferGeometry {
  const fromHip = (up: number, back: number): Vec3 => [0, KART.hip[1] + up, KART.hip[2] + back];
  const torso = { r: 0.15, endR: 0.17, sides: tier.limbSides + 2, capped: true };
  return joined([
    ball(0.16, fromHip(0.02, 0.02), [1, 0.6, 1], 'trousers', tier.ball),
    tube(fromHip(0.04, 0.03), fromHip(0.52, 0.1), 'shirt', torso),
    ball(0.17, fromHip(0.52, 0.1), [1.05, 0.5, 0.8], 'shirt', tier.ball),
    ball(0.118, [0, 1.575, 0.735], [1, 1.05, 1], 'hood', tier.ball),
    ball(0.092, [0, 1.55, 0.66], [0.92, 1.08, 1], 'skin', tier.ball),
    ...onEachSide((side) => limbs(tier, side)),
  ]);
}

/**
 * A circle faces +z when made, so the head lamp is turned by half a turn to face forwards, which
 * is −z here. Both lenses stand a few millimetres clear of their housings, or the two surfaces
 * would fight for the same depth.
 */
function makePieces(tier: KartTier): CarriolaPieces {
  const skins = [false, true].map((inner) => carriolaTraySkin(tier.ringPoints, inner));
  return {
    tray: joined([...skins, carriolaRimTube(tier)]),
    metal: carriolaFrame(tier),
    steer: steeringWheel(tier),
    driver: carriolaDriver(tier),
    wheel: carriolaWheel(tier),
    lamp: new CircleGeometry(0.03, 10).rotateY(Math.PI).translate(0, 1.07, -1.605),
    tail: new PlaneGeometry(0.1, 0.035).rotateX(-LAMP_TILT).translate(0, 0.8, 1.205),
  };
}

/**
 * Built on the first request for a tier; later karts get the same geometries, so changing one in
 * place would alter them all.
 */
export function carriolaPieces(tier: CarDetail): CarriolaPieces {
  return getOrMake(piecesByTier, tier, () => makePieces(CARRIOLA_TIERS[tier]));
}

/** The kart as it is seen from afar, in every tier. */
export const carriolaFarPieces = once(() => ({
  hull: joined([
    tinted(carriolaTraySkin(FAR.ringPoints, false), 'rust'),
    box([0.34, 0.55, 0.26], [0, 1.14, 0.68], 'shirt'),
    box([0.22, 0.24, 0.22], [0, 1.56, 0.68], 'hood'),
    tube(KART.columnFoot, KART.steerCentre, 'iron', { r: 0.03, sides: 3 }),
  ]),
  wheel: tyre(FAR.tyreSweep, 3),
}));

/**
 * Counts corners and divides by three, starting from four wheels because the pieces hold just one.
 * A far tyre of 8 by 3 segments has 48 triangles, so the four add 192. Lamps are left out of both
 * totals; they show at either level. The far figure is the same for all tiers.
 */
export function carriolaTriangles(tier: CarDetail): { near: number; far: number } {
  const count = (wheel: BufferGeometry, ...others: BufferGeometry[]) =>
    others.reduce((corners, piece) => corners + elementCount(piece), 4 * elementCount(wheel)) / 3;
  const { wheel, tray, metal, steer, driver } = carriolaPieces(tier);
  const far = carriolaFarPieces();
  return { near: count(wheel, tray, metal, steer, driver), far: count(far.wheel, far.hull) };
}
