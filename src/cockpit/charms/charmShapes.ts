/** Models the charms out of a few coloured solids. Each is baked into one geometry with its shading in the colours. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  Euler,
  ExtrudeGeometry,
  Float32BufferAttribute,
  Matrix4,
  Quaternion,
  Shape,
  SphereGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { CharmId } from './charmCatalogue';

type Triple = readonly [x: number, y: number, z: number];

interface CharmPart {
  shape: BufferGeometry;
  color: number;
}

/**
 * Unit length, so its dot product with a unit normal lies between −1 and 1. It is in the charm's
 * own frame: the shading is baked in and does not shift as the charm swings.
 */
const TO_LIGHT = new Vector3(0.3, 0.8, 0.5).normalize();
/**
 * `dark` and `lit` add up to 1: a facet that faces the light keeps 0.9 of its colour, one turned
 * away 0.9 × 0.55 = 0.495.
 */
const SHADE = { dark: 0.55, lit: 0.45, strength: 0.9 } as const;
const CORD = { color: 0xd9d4c8, radius: 0.0007 } as const;
const STEEL = 0xb9bec6;
const ORIGIN: Triple = [0, 0, 0];
const AHEAD = new Vector3(0, 0, 1);

const sphere = (radius: number, color: number, around = 9, up = 7): CharmPart => ({
  shape: new SphereGeometry(radius, around, up),
  color,
});
const box = (width: number, height: number, depth: number, color: number): CharmPart => ({
  shape: new BoxGeometry(width, height, depth),
  color,
});
const cylinder = (radius: number, height: number, color: number, sides = 6): CharmPart => ({
  shape: new CylinderGeometry(radius, radius, height, sides, 1),
  color,
});
const torus = (radius: number, tube: number, color: number, around = 14): CharmPart => ({
  shape: new TorusGeometry(radius, tube, 6, around),
  color,
});

/** Uses the part up. */
export function bakeCharmPart(
  { shape, color }: CharmPart,
  at: Triple,
  scale: Triple = [1, 1, 1],
  turn: Triple = ORIGIN,
): BufferGeometry {
  // Without an index each triangle has three vertices of its own, which makes the facets flat and
  // lets `tris` divide the vertex count by 3. It also makes the parts alike for `mergeGeometries`,
  // which refuses a mix of indexed and unindexed ones: the extruded tree has no index, the spheres
  // do.
  const baked = shape.index ? shape.toNonIndexed() : shape.clone();
  shape.dispose();
  baked.deleteAttribute('uv');
  const place = new Quaternion().setFromEuler(new Euler(...turn));
  baked.applyMatrix4(new Matrix4().compose(new Vector3(...at), place, new Vector3(...scale)));
  // Comes after the matrix, so that normals and shading follow the part as it is squashed and
  // turned. They depend on the order of each triangle's corners, so a negative scale would turn
  // them inwards.
  baked.computeVertexNormals();
  const { r, g, b } = new Color(color);
  const facing = new Vector3();
  const colors: number[] = [];
  for (let i = 0; i < baked.attributes.position.count; i++) {
    const lit = Math.max(0, facing.fromBufferAttribute(baked.attributes.normal, i).dot(TO_LIGHT));
    const shade = SHADE.strength * (SHADE.dark + SHADE.lit * lit);
    colors.push(r * shade, g * shade, b * shade);
  }
  return baked.setAttribute('color', new Float32BufferAttribute(colors, 3));
}

/** Hangs down from the pivot's height. */
function cord(length: number, x = 0, color: number = CORD.color): BufferGeometry {
  // A cylinder is centred on its origin, so half the length down puts its top at 0: a cord of 0.06
  // runs from 0 to −0.06.
  return bakeCharmPart(cylinder(CORD.radius, length, color), [x, -length / 2, 0]);
}

/** The places of so many things in a circle. */
const around = (count: number): number[] => Array.from({ length: count }, (_, k) => (2 * Math.PI * k) / count);

function die(x: number, drop: number, color: number, pips: number, tilt: number): BufferGeometry[] {
  // Half an edge, 0.013, below the end of the cord: a drop of 0.055 puts the centre at −0.068.
  // However the die is turned, the cord still reaches it.
  const centre = new Vector3(x, -drop - 0.013, 0);
  const turn = [0.3, 0.5, tilt] as const;
  // Takes a place in the die's own frame and turns and moves it just as the cube is, so that the
  // pips stay on their face.
  const onDie = (...at: Triple): Triple => {
    const { x: pipX, y, z } = new Vector3(...at).applyEuler(new Euler(...turn)).add(centre);
    return [pipX, y, z];
  };
  // Each value serves as both x and y, which sets three pips across the front face at z = 0.013.
  // Flattened to 0.4, they stand out by about 1.1 mm.
  const diagonal = [-0.0075, 0, 0.0075];
  return [
    cord(drop, x),
    bakeCharmPart(box(0.026, 0.026, 0.026, color), onDie(0, 0, 0), [1, 1, 1], turn),
    ...diagonal.map((k) => bakeCharmPart(sphere(0.0028, pips), onDie(k, k, 0.013), [1, 1, 0.4], turn)),
  ];
}

function firTree(): CharmPart {
  // The right half from top to bottom. It is walked down as it stands, then back up with x
  // negated, so the outline closes without crossing itself. The tip at 0.04, hung at −0.1, meets
  // the end of the 0.06 cord.
  const right = [
    [0.015, 0.012],
    [0.008, 0.012],
    [0.021, -0.014],
    [0.0105, -0.014],
    [0.026, -0.042],
    [0.004, -0.042],
    [0.004, -0.056],
  ] as const;
  const outline = new Shape().moveTo(0, 0.04);
  for (const [x, y] of right) outline.lineTo(x, y);
  for (const [x, y] of [...right].reverse()) outline.lineTo(-x, y);
  outline.closePath();
  // The extrusion runs from z = 0 to 0.004; moving it back by half centres it on the cord.
  const shape = new ExtrudeGeometry(outline, { depth: 0.004, bevelEnabled: false }).translate(0, 0, -0.002);
  return { shape, color: 0x2fae4e };
}

/** The black patches lie flat on the ball. */
function football(): BufferGeometry[] {
  // Cord 0.07 plus radius 0.024. It must match the white ball in `CHARM_PARTS`, or the patches
  // come off it.
  const centre = new Vector3(0, -0.094, 0);
  const patches: Triple[] = [
    [0, 0, 1],
    [0.85, 0.2, 0.5],
    [-0.85, 0.2, 0.5],
    [0.5, -0.8, 0.4],
    [-0.5, -0.8, 0.4],
    [0, 0.95, 0.3],
  ];
  return patches.map((direction) => {
    const outward = new Vector3(...direction).normalize();
    // The rotation that takes +z to the patch's direction, turned into angles because
    // `bakeCharmPart` takes those.
    const { x, y, z } = new Euler().setFromQuaternion(new Quaternion().setFromUnitVectors(AHEAD, outward));
    const patch = cylinder(0.0085, 0.003, 0x16161a, 5);
    // A cylinder stands along y; this lays its axis along z, the direction that the rotation above
    // starts from.
    patch.shape.rotateX(Math.PI / 2);
    const at = outward.multiplyScalar(0.024).add(centre);
    return bakeCharmPart(patch, [at.x, at.y, at.z], [1, 1, 1], [x, y, z]);
  });
}

/**
 * The loop is a circle squeezed to 0.26 in x, so 0.013 to the side and 0.05 up and down. The beads
 * use the same two radii to sit on it. Angle 0 is the top, and each fourth bead is gold: top,
 * bottom and both sides.
 */
function rosary(): BufferGeometry[] {
  const [brown, gold] = [0x5a2a1c, 0xc9a14a];
  const bead = (color: number, x: number, y: number) => bakeCharmPart(sphere(0.0042, color, 6, 4), [x, y, 0]);
  return [
    cord(0.008),
    bakeCharmPart(torus(0.05, CORD.radius, CORD.color), [0, -0.056, 0], [0.26, 1, 1]),
    bakeCharmPart(cylinder(CORD.radius, 0.055, CORD.color), [0, -0.133, 0]),
    ...around(16).map((a, k) => bead(k % 4 ? brown : gold, 0.013 * Math.sin(a), -0.056 + 0.05 * Math.cos(a))),
    ...[0, 1, 2, 3].map((k) => bead(brown, 0, -0.111 - 0.0095 * k)),
    bakeCharmPart(box(0.004, 0.026, 0.004, gold), [0, -0.171, 0]),
    bakeCharmPart(box(0.016, 0.004, 0.004, gold), [0, -0.164, 0]),
  ];
}

function tyre(): BufferGeometry[] {
  return [
    bakeCharmPart(torus(0.008, 0.0012, STEEL, 12), [0, -0.012, 0]),
    cord(0.03, 0, STEEL),
    bakeCharmPart(torus(0.0175, 0.0085, 0x17171a, 16), [0, -0.052, 0]),
    bakeCharmPart(cylinder(0.0115, 0.01, 0xaeb4bd), [0, -0.052, 0], [1, 1, 1], [Math.PI / 2, 0, 0]),
    ...around(5).map((a) => {
      // Its long side is y. Angle `a` runs clockwise from the top while a positive turn about z
      // runs the other way, hence `-a` to point it outwards. At z = 0.0055 it stands out from the
      // rim, whose face is at 0.005.
      const spoke = box(0.0022, 0.0075, 0.0015, 0x4a4e56);
      return bakeCharmPart(spoke, [0.006 * Math.sin(a), -0.052 + 0.006 * Math.cos(a), 0.0055], [1, 1, 1], [0, 0, -a]);
    }),
  ];
}

/**
 * The solids overlap rather than touch: the head reaches down to −0.0605 and the body up to about
 * −0.0576. `side` mirrors the ears, eyes, arms and legs, and also the turn of the arms, so that
 * both spread outwards at the bottom.
 */
function bear(): BufferGeometry[] {
  const [fur, muzzle, black] = [0xa8693a, 0xe4c08f, 0x1a1210];
  const ball = (radius: number, color: number, at: Triple, scale?: Triple, turn?: Triple) =>
    bakeCharmPart(sphere(radius, color), at, scale, turn);
  return [
    bakeCharmPart(torus(0.0055, 0.0009, CORD.color, 10), [0, -0.008, 0]),
    cord(0.03),
    ball(0.0165, fur, [0, -0.044, 0]),
    ball(0.007, muzzle, [0, -0.048, 0.0135], [1, 0.8, 0.7]),
    ball(0.0023, black, [0, -0.0455, 0.0192]),
    ball(0.0185, fur, [0, -0.077, 0], [1, 1.05, 0.95]),
    ball(0.0105, muzzle, [0, -0.077, 0.013], [1, 1.1, 0.5]),
    ...[-1, 1].flatMap((side) => [
      ball(0.0062, fur, [0.0125 * side, -0.0315, 0], [1, 1, 0.6]),
      ball(0.0019, black, [0.0062 * side, -0.0395, 0.0148]),
      ball(0.0072, fur, [0.0215 * side, -0.073, 0.002], [0.9, 1.4, 0.9], [0, 0, 0.3 * side]),
      ball(0.0085, fur, [0.0105 * side, -0.0955, 0.006], [1, 1.2, 1.1]),
    ]),
  ];
}

/**
 * Functions, so that a charm is modelled only when asked for. The type demands an entry for each
 * new `CharmId`.
 */
const CHARM_PARTS: Readonly<Record<Exclude<CharmId, 'none'>, () => BufferGeometry[]>> = {
  dice: () => [...die(-0.016, 0.055, 0xf2eee4, 0x1a1a1e, 0.1), ...die(0.016, 0.085, 0xd8262b, 0xf5f2ea, -0.12)],
  tree: () => [
    cord(0.06),
    bakeCharmPart(firTree(), [0, -0.1, 0]),
    bakeCharmPart(sphere(0.0035, 0xf3d95a), [0, -0.135, 0.003]),
  ],
  ball: () => [cord(0.07), bakeCharmPart(sphere(0.024, 0xf4f1ea), [0, -0.094, 0]), ...football()],
  rosary,
  tire: tyre,
  plush: bear,
};

/**
 * Holds one geometry for each charm for as long as the module lives. Whoever changes one changes
 * it for all its users, which is why `CharmPendulum.dispose` leaves it alone.
 */
const made = new Map<CharmId, BufferGeometry>();

/** With the pivot at its origin, facing the driver. Shared by all who hang the same charm; null for none. */
export function charmGeometry(id: CharmId): BufferGeometry | null {
  if (id === 'none') return null;
  let geometry = made.get(id);
  if (!geometry) {
    const parts = CHARM_PARTS[id]();
    geometry = mergeGeometries(parts);
    // The merged geometry has its own copy of the data, so the parts can go.
    for (const part of parts) part.dispose();
    // `clearsGlass` reads this box and does not compute it.
    geometry.computeBoundingBox();
    made.set(id, geometry);
  }
  return geometry;
}
