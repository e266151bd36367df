/** The two door mirrors in their four styles, and a record of where their glass ended up. */
import { Box3, type BufferGeometry, Group, type Material, Mesh, Shape, ShapeGeometry, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { BuildContext } from '@/cars/build/buildContext';
import type { MirrorGlass } from '@/cars/build/builtCar';
import { zoneMaterial } from '@/cars/build/steps/carFinishes';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { unitBox } from './shapes/placing';
import { evenly, rod, shapeOf, solid, type Vec3 } from './shapes/solids';
import { sideMapOf } from './sideMap';

/**
 * Distances in metres. The two "back" values are z offsets from the mirror's own station, and
 * positive z points to the tail.
 */
const MOUNT = { behindScreenM: 0.2, glassAboveBeltM: 0.06, strutBackM: 0.008, stalkBackM: 0.012 } as const;
/** The band round the belt in which a mirror's foot may show inside the cabin. */
const CABIN_BAND = { belowM: 0.03, aboveM: 0.125, insideGlassM: 0.002 } as const;

/**
 * Outlines lie in the plane of the glass, x outwards and y up. All but `round` start at x = 0,
 * their inner edge; `round` is centred on 0, which is why its callers position its middle.
 */
interface Housing {
  outline(detailed: boolean): Outline;
  depth: number;
  /** Shares of its width and of its height that it loses towards its front. */
  taper: Point2;
  rings: readonly [detailed: number, coarse: number];
  /**
   * Width of shell left showing round the glass; at 0 the glass fills the whole outline.
   */
  rim: number;
}

/**
 * The first angle is dropped because 0 and a full turn give the same point, and the outline must
 * not hold it twice.
 */
function ellipse(centreX: number, halfWidth: number, halfHeight: number, points: number): Outline {
  const angles = evenly(0, 2 * Math.PI, points).slice(1);
  return angles.map((angle) => [centreX + halfWidth * Math.cos(angle), halfHeight * Math.sin(angle)]);
}

function stockOutline(detailed: boolean): Outline {
  const outline = new Shape()
    .moveTo(0.022, -0.035)
    .lineTo(0.177, -0.055)
    .quadraticCurveTo(0.212, -0.055, 0.212, -0.02)
    .lineTo(0.212, 0.02)
    .quadraticCurveTo(0.212, 0.065, 0.167, 0.065)
    .lineTo(0.022, 0.04)
    .quadraticCurveTo(0, 0.037, 0, 0.018)
    .lineTo(0, -0.013)
    .quadraticCurveTo(0, -0.033, 0.022, -0.035);
  // The path ends where it began, so the first point is dropped as a duplicate. With four straight
  // runs and four curves that leaves 4 + 4 * 4 = 20 points, or 12 when coarse.
  return outline
    .getPoints(detailed ? 4 : 2)
    .slice(1)
    .map(({ x, y }) => [x, y]);
}

// biome-ignore format: a drawing reads best with its points side by side
const RACE_OUTLINE: Outline = [
  [0.012, -0.03], [0.138, -0.03], [0.15, -0.018], [0.15, 0.018], [0.138, 0.03], [0.012, 0.03], [0, 0.018], [0, -0.018],
];

// biome-ignore format: one housing a line
const HOUSINGS = {
  modern: { outline: stockOutline, depth: 0.085, taper: [0.12, 0.5], rings: [4, 2], rim: 0.007 },
  round: { outline: (fine) => ellipse(0, 0.06, 0.052, fine ? 14 : 10), depth: 0.042, taper: [0.45, 0.45], rings: [2, 2], rim: 0.006 },
  race: { outline: () => RACE_OUTLINE, depth: 0.05, taper: [0.06, 0.3], rings: [1, 1], rim: 0 },
  aero: { outline: (fine) => ellipse(0.095, 0.095, 0.034, fine ? 16 : 10), depth: 0.08, taper: [0.3, 0.55], rings: [3, 2], rim: 0.006 },
} satisfies Record<string, Housing>;

/** A shell that is flat at z = 0 and domed towards the nose, and the glass on its flat side. */
function mirrorHousing(
  name: keyof typeof HOUSINGS,
  detailed: boolean,
): { shell: BufferGeometry; glass: BufferGeometry } {
  const { depth, taper, rings, rim, outline: drawn }: Housing = HOUSINGS[name];
  const outline = drawn(detailed);
  // The mean of the outline's points, towards which both the dome and the glass shrink.
  const [midX, midY] = [0, 1].map((axis) => outline.reduce((sum, point) => sum + point[axis], 0) / outline.length);
  const ring = (across: number, up: number, z: number) =>
    outline.map(([x, y]): Vec3 => [midX + (x - midX) * across, midY + (y - midY) * up, z]);
  // Name and detail are all that the shape depends on. Scale and turn are set on the mesh, so they
  // need no place in the key; anything new that alters the shape does.
  const shell = sharedPiece(`mirror:${name}:${detailed}`, () => {
    // The dome follows a quarter circle, so it leaves the flat side straight and rounds off
    // towards the nose. For `modern`, 45 degrees gives a loss of 0.29: 85% of the height is left
    // at z = -0.06, and half of it at the end, z = -0.085.
    const dome = evenly(0, Math.PI / 2, rings[detailed ? 0 : 1]).map((angle) => {
      const loss = 1 - Math.cos(angle);
      return ring(1 - taper[0] * loss, 1 - taper[1] * loss, -depth * Math.sin(angle));
    });
    // A last ring, shrunk to a hundredth and set slightly further forward, closes the nose in a
    // shallow point.
    return solid([...dome, ring(0.01, 0.01, -1.04 * depth)]);
  });
  const glass = sharedPiece(`mirrorGlass:${name}:${detailed}`, () => {
    // Pulls each point inwards by the rim's width: 0.06 from the middle with a rim of 0.006 gives
    // a share of 0.9. The floor of 0.2 stops a point close to the middle from crossing over it.
    const inner = outline.map(([x, y]): Point2 => {
      const share = Math.max(0.2, 1 - rim / Math.hypot(x - midX, y - midY));
      return [midX + (x - midX) * share, midY + (y - midY) * share];
    });
    // A millimetre proud of the shell's flat side, so that the two surfaces don't flicker through
    // each other.
    return new ShapeGeometry(shapeOf(inner)).translate(0, 0, 0.001);
  });
  return { shell, glass };
}

/** The right-hand mirror while it is put together. Its group stands on the belt line, at x = 0. */
interface Mirror {
  group: Group;
  material: Material;
  detailed: boolean;
  /** Tall cars carry big mirrors; the small styles follow less. */
  scale: number;
  smallScale: number;
  /** Lateral positions: the side window, the door's skin, the mirror's foot, and how far out it reaches. */
  glassX: number;
  sideX: number;
  footX: number;
  outerX: number;
}

function addPiece({ group }: Mirror, geometry: BufferGeometry, material: Material, at: Vec3 = [0, 0, 0]): Mesh {
  const piece = new Mesh(geometry, material);
  piece.position.set(...at);
  group.add(piece);
  return piece;
}

/**
 * Shell and glass get the same place, scale and turn, or the glass would leave its rim. A negative
 * turn points the right-hand glass towards the centre line.
 */
function addHousing(mirror: Mirror, name: keyof typeof HOUSINGS, at: Vec3, scale: number, turn: number): void {
  const { shell, glass } = mirrorHousing(name, mirror.detailed);
  for (const piece of [
    addPiece(mirror, shell, mirror.material, at),
    addPiece(mirror, glass, CAR_MATS.mirrorGlass, at),
  ]) {
    piece.scale.setScalar(scale);
    piece.rotation.y = turn;
  }
}

interface Strut {
  /** The strut rises from the foot, at this height, to a point (x, y). */
  fromY: number;
  to: Point2;
  thickness: number;
  depth: number;
  z?: number;
}

function addStrut(mirror: Mirror, strut: Strut, material = mirror.material): void {
  const { fromY, to, thickness, depth, z = MOUNT.strutBackM } = strut;
  const [dx, dy] = [to[0] - mirror.footX, to[1] - fromY];
  const bar = addPiece(mirror, unitBox(), material, [mirror.footX + dx / 2, fromY + dy / 2, z]);
  // The bar overshoots both of its ends by 0.3 of its thickness, which buries them in the foot and
  // the housing: 6 mm each for a thickness of 0.02.
  bar.scale.set(Math.hypot(dx, dy) + 0.6 * thickness, thickness, depth);
  bar.rotation.z = Math.atan2(dy, dx);
}

function addStalk(mirror: Mirror, from: Point2, to: Point2): void {
  addPiece(mirror, rod([...from, MOUNT.stalkBackM], [...to, MOUNT.stalkBackM], 0.009, 6, 0.0075), mirror.material);
}

function addBasePlate(mirror: Mirror, length: number): void {
  addPiece(mirror, unitBox(), CAR_MATS.trimGloss, [mirror.footX, 0.002, MOUNT.strutBackM]).scale.set(
    0.06,
    0.024,
    length,
  );
}

function modernMirror(mirror: Mirror): void {
  const { scale, glassX, footX, outerX } = mirror;
  // Puts the outer edge at outerX, as the outline is 0.212 wide, but keeps the inner edge 12 mm
  // clear of the window. With scale 1, outerX 0.995 and glassX 0.8, 0.783 gives way to 0.812 and
  // the mirror reaches further out.
  const x = Math.max(glassX + 0.012, outerX - 0.212 * scale);
  addHousing(mirror, 'modern', [x, 0.09 * scale, 0.042 * scale], scale, -0.1);
  // Never inboard of the foot, so the strut stands upright or leans outwards.
  const to = [Math.max(footX, x + 0.035 * scale), 0.035 * scale + 0.02] as const;
  addStrut(mirror, { fromY: -0.004, to, thickness: 0.03 * scale, depth: 0.06 * scale }, CAR_MATS.trimGloss);
}

function classicMirror(mirror: Mirror): void {
  const { smallScale: scale, sideX, footX } = mirror;
  const [x, y] = [sideX + 0.05 * scale, 0.1 * scale];
  addHousing(mirror, 'round', [x, y, 0.03 * scale], scale, -0.15);
  addStalk(mirror, [footX, 0.008], [x - 0.028 * scale, y - 0.03 * scale]);
  addBasePlate(mirror, 0.06);
}

function chromeMirror(mirror: Mirror): void {
  const { smallScale: scale, sideX } = mirror;
  const [x, y] = [sideX + 0.035 * scale, 0.13 * scale];
  addHousing(mirror, 'round', [x, y, 0.03 * scale], scale, -0.15);
  addStalk(mirror, [x, 0.012], [x, y - 0.036 * scale]);
  // The stalk stands straight under the housing, which may be away from the foot; this low bar
  // joins the two.
  addStrut(mirror, { fromY: 0.002, to: [x, 0.014], thickness: 0.016, depth: 0.026, z: MOUNT.stalkBackM });
}

function raceMirror(mirror: Mirror): void {
  const { smallScale: scale, footX, outerX } = mirror;
  const [x, y] = [Math.max(footX, outerX - 0.15 * scale), 0.075 * scale];
  addHousing(mirror, 'race', [x, y, 0.025 * scale], scale, -0.08);
  addStrut(mirror, { fromY: -0.004, to: [x + 0.03, y - 0.02], thickness: 0.02, depth: 0.03 });
}

function aeroMirror(mirror: Mirror): void {
  const { smallScale: scale, footX, outerX } = mirror;
  const [x, y] = [Math.max(footX, outerX - 0.19 * scale), 0.07 * scale];
  addHousing(mirror, 'aero', [x, y, 0.035 * scale], scale, -0.08);
  for (const z of [-0.022, 0.026])
    addStrut(mirror, { fromY: 0.01, to: [x + 0.04, y - 0.012], thickness: 0.012, depth: 0.016, z });
  // Long enough to carry both struts: it runs from z = -0.032 to 0.048, and they take up -0.030 to
  // 0.034.
  addBasePlate(mirror, 0.08);
}

/**
 * The order matters: whatever is not `race`, `chrome` or `stock` gets the aero mirror. The
 * material is only the default that goes to zoneMaterial along with the look's mirror colour.
 */
function styleOf({ look, spec, finishes }: BuildContext): [assemble: (mirror: Mirror) => void, material: Material] {
  if (look.mirrors === 'race') return [raceMirror, CAR_MATS.carbon];
  if (look.mirrors === 'chrome') return [chromeMirror, CAR_MATS.chrome];
  if (look.mirrors !== 'stock') return [aeroMirror, finishes.body];
  return spec.chromeTrim ? [classicMirror, CAR_MATS.chrome] : [modernMirror, finishes.body];
}

/** The corners of a mesh's triangles in the frame of the car, which stands at the origin while it is built. */
function cornersOf({ geometry: { attributes, index }, matrixWorld }: Mesh): Vector3[] {
  return Array.from({ length: (index ?? attributes.position).count }, (_, at) =>
    new Vector3().fromBufferAttribute(attributes.position, index?.getX(at) ?? at).applyMatrix4(matrixWorld),
  );
}

/**
 * Finds the part of the mirror that lies inboard of the side window near the belt, or null if no
 * corner does. Taking |x| makes it work for either side.
 */
function insideCabin(meshes: readonly Mesh[], glassX: number, belt: number): MirrorGlass['inside'] {
  const { belowM, aboveM, insideGlassM } = CABIN_BAND;
  const corners = meshes
    .flatMap(cornersOf)
    .filter(({ x, y }) => Math.abs(x) < glassX - insideGlassM && y >= belt - belowM && y <= belt + aboveM);
  if (corners.length === 0) return null;
  const { min, max } = new Box3().setFromPoints(corners);
  // On the left x is negative, so the corner nearest the centre line is at max.x there and at
  // min.x on the right.
  return { inner: Math.min(Math.abs(min.x), Math.abs(max.x)), minY: min.y, maxY: max.y, minZ: min.z, maxZ: max.z };
}

function recordMirrorGlass(list: MirrorGlass[], group: Group, side: number, glassX: number, belt: number): void {
  // The corners below are read through matrixWorld, so the group must already hang in the body and
  // its parents' matrices must be current.
  group.updateWorldMatrix(true, true);
  const meshes = meshesUnder(group);
  // The glass is recognised by being this very material object; a copy of it would leave the
  // mirror unrecorded.
  const glass = meshes.find(({ material }) => material === CAR_MATS.mirrorGlass);
  if (!glass) return;
  const lens = cornersOf(glass);
  const normal = new Vector3(0, 0, 1).transformDirection(glass.matrixWorld);
  // Level and at right angles to the normal. Together with `up` it forms the glass's own frame, in
  // which a turned pane still measures its true width and height.
  const across = new Vector3(0, 1, 0).cross(normal).normalize();
  const up = normal.clone().cross(across);
  const extent = new Box3().setFromPoints(
    lens.map((point) => new Vector3(point.dot(across), point.dot(up), point.dot(normal))),
  );
  const [middle, size] = [extent.getCenter(new Vector3()), extent.getSize(new Vector3())];
  // This overwrites `across` to hold the centre, so it must come after the extent has been
  // measured.
  const center = across.multiplyScalar(middle.x).addScaledVector(up, middle.y).addScaledVector(normal, middle.z);
  list.push({
    side,
    center,
    size: [size.x, size.y],
    normal,
    lens,
    belt,
    glassX,
    inside: insideCabin(meshes, glassX, belt),
  });
}

export function addSideMirrors(build: BuildContext): void {
  const { spec, look, measures, entry, finishes, tier } = build;
  const station = measures.cabinFront - MOUNT.behindScreenM;
  const shellBelt = entry.shell.belt(station);
  // Some bodies give no finite belt here; the height of the drawn profile stands in.
  const belt = Number.isFinite(shellBelt) ? shellBelt : measures.profile.topY(station);
  const glassX = entry.shell.flankHalfWidth(belt + MOUNT.glassAboveBeltM, station) - 0.01;
  // Measured 30 mm below the belt, on the door's skin with its creases. Stations count towards the
  // nose and z towards the tail, hence the minus.
  const sideX = sideMapOf(build).x(belt - 0.03, -station);
  // Grows with the highest point of the cabin: 1.2 m gives 0.84 and 1.5 m gives 1.02.
  const scale = clamp(0.84 + 0.6 * (Math.max(...spec.cabin.map(([, y]) => y)) - 1.2), 0.82, 1.25);
  const [assemble, stock] = styleOf(build);

  // Staying at x = 0 lets the pieces use lateral positions of the car as they are, and lets the
  // left mirror be a plain reflection.
  const right = new Group();
  right.position.set(0, belt, -station);
  assemble({
    group: right,
    material: zoneMaterial(look.mirrorColor, finishes.body, stock),
    detailed: tier !== 'low',
    scale,
    smallScale: clamp(scale, 0.9, 1.08),
    glassX,
    sideX,
    // On a round shoulder the belt's height is reached only well inside the door's skin.
    footX: Math.min(Math.max(glassX + 0.014, sideX - 0.07), entry.shell.halfWidth(belt - 0.006, -station)),
    outerX: sideX + 0.095 * scale + (scale > 1.08 ? 0.015 : 0),
  });
  // Cloned only once the right one is complete. The copy shares geometries and materials, so its
  // glass is found in the same way.
  const left = right.clone();
  left.scale.x = -1;
  build.body.add(left, right);
  recordMirrorGlass(build.mirrors, left, -1, glassX, belt);
  recordMirrorGlass(build.mirrors, right, 1, glassX, belt);
}
