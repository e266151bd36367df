/** The seven classic rims and the plain cover, put together from shared boxes, tori and discs. */
import { BoxGeometry, type BufferGeometry, type Group, type Material, Mesh } from 'three';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { axleDome, axleDrum, axleTorus, FULL_TURN } from './axleShapes';
import { tierSegments, type WheelOptions, type WheelSide } from './wheelOptions';

/** One rim under construction. */
export interface RimJob {
  group: Group;
  options: WheelOptions;
  /** The rim radius. */
  r: number;
  /**
   * Scales each piece's x offset and is also the x scale of pieces whose two ends differ.
   */
  side: WheelSide;
  metal: Material;
}

const SPOKE_X = 0.018;

/** Adds a shared piece `x` outward of the rim's plane, turned about the axle. */
export function addRimPiece(
  rim: RimJob,
  name: string,
  make: () => BufferGeometry,
  x: number,
  material = rim.metal,
  angle = 0,
): Mesh {
  // The key holds name, radius and `seg` only, so `make` may depend on nothing else. A piece with
  // other proportions needs its own name, or it would get the first one's geometry.
  const mesh = new Mesh(sharedPiece(`${name}:${rim.r.toFixed(4)}:${rim.options.seg}`, make), material);
  mesh.position.x = rim.side * x;
  mesh.rotation.x = angle;
  rim.group.add(mesh);
  return mesh;
}

/**
 * Spreads `count` pieces over `turn`, leaving out its end so that a full turn doesn't double the
 * first: five pieces stand at 0, 72, 144, 216 and 288 degrees. A count of 0 adds nothing.
 */
function addAround(
  rim: RimJob,
  name: string,
  make: () => BufferGeometry,
  count: number,
  { x = SPOKE_X, phase = 0, material = rim.metal, turn = FULL_TURN } = {},
): void {
  for (let k = 0; k < count; k++) addRimPiece(rim, name, make, x, material, phase + (turn * k) / count);
}

/** A bar that points away from the centre, with its middle at radius `at`. */
function radialBar(depth: number, length: number, width: number, at: number): BufferGeometry {
  return new BoxGeometry(depth, length, width).translate(0, at, 0);
}

function addTorus(rim: RimJob, name: string, share: number, tube: number, x: number, material: Material): void {
  const { options, r } = rim;
  const make = () => axleTorus(share * r, tube, tierSegments(options, 8, 5), tierSegments(options, 32, 20));
  addRimPiece(rim, name, make, x, material);
}

function addCover(rim: RimJob): void {
  addRimPiece(rim, 'cover', () => axleDrum(0.95 * rim.r, 0.03, tierSegments(rim.options, 24, 16)), 0.01);
}

function multi(rim: RimJob): void {
  // Each bar runs through the centre and makes two opposite spokes, so half a turn is enough: 5
  // bars, 36 degrees apart, show 10 arms. Over a full turn an even count would lay bars on top of
  // each other.
  addAround(rim, 'spoke', () => radialBar(0.035, 1.9 * rim.r, 0.045, 0), rim.options.spokes, { turn: Math.PI });
}

function twin(rim: RimJob): void {
  const half = () => radialBar(0.035, 0.95 * rim.r, 0.04, 0.48 * rim.r);
  for (const phase of [-0.11, 0.11]) addAround(rim, 'half', half, rim.options.spokes, { phase });
}

function yspoke(rim: RimJob): void {
  const { r } = rim;
  const armLength = Math.hypot(0.4 * r, 0.16 * r);
  // The arm is first shifted to stand on the origin, so that it leans about its foot, and only
  // then moved out to 0.56 r. Its tip ends 0.96 r out and 0.16 r aside; the stem reaches 0.58 r
  // and overlaps the foot.
  const arm = (lean: number) =>
    radialBar(0.022, armLength, 0.026, armLength / 2)
      .rotateX(lean * Math.atan2(0.16, 0.4))
      .translate(0, 0.56 * r, 0);
  const fork = () => joinShapes([radialBar(0.03, 0.48 * r, 0.036, 0.34 * r), arm(-1), arm(1)]);
  addAround(rim, 'yspoke', fork, rim.options.spokes);
}

function rally(rim: RimJob): void {
  addAround(rim, 'wide', () => radialBar(0.04, 0.95 * rim.r, 0.34 * rim.r, 0.48 * rim.r), 5);
  addTorus(rim, 'rallyRing', 0.93, 0.03, 0.03, CAR_MATS.chrome);
}

function mesh(rim: RimJob): void {
  const { r, options } = rim;
  const offCentre = 0.42 * r;
  // Chord length at that distance from the centre, cut to 97% so the ends stay within the rim:
  // about 1.76 r.
  const length = 0.97 * 2 * Math.sqrt(r * r - offCentre * offCentre);
  addAround(rim, 'chord', () => new BoxGeometry(0.022, length, 0.02).translate(0, 0, offCentre), 14, { x: 0.015 });
  const cone = () => axleDrum(0.36 * r, 0.05, tierSegments(options, 20, 12), 0.4 * r);
  // The drum widens toward the car, so the mesh is scaled by side; the geometry itself is shared
  // and must stay unchanged.
  addRimPiece(rim, 'meshHub', cone, 0.02).scale.x = rim.side;
}

function turbine(rim: RimJob): void {
  addCover(rim);
  const slot = () => radialBar(0.01, 0.5 * rim.r, 0.022, 0.62 * rim.r);
  // The cover's face lies at 0.025 and the slots reach 0.031, so they show as dark strips on it.
  addAround(rim, 'slot', slot, 20, { x: 0.026, phase: 0.35, material: CAR_MATS.trimMatte });
}

function hubcap(rim: RimJob): void {
  const { r, options } = rim;
  addCover(rim);
  addTorus(rim, 'hubcapRing', 0.86, 0.035, 0.03, CAR_MATS.chrome);
  const dome = () => axleDome(0.4 * r, 0.35, tierSegments(options, 20, 12), tierSegments(options, 10, 5));
  addRimPiece(rim, 'cap', dome, 0.02, CAR_MATS.chrome).scale.x = rim.side;
}

/** The rims that brakes can be seen through. */
const OPEN_FACES = new Map(Object.entries({ multi, twin, yspoke, rally, mesh }));
/**
 * Being a Map, it finds only these names; a style such as 'constructor' falls through to the
 * cover.
 */
const CLOSED_FACES = new Map(Object.entries({ turbine, hubcap }));

function addHub(rim: RimJob): void {
  const hub = () => axleDrum(0.055, 0.05, tierSegments(rim.options, 12, 8), 0.06);
  addRimPiece(rim, 'hub', hub, 0.035, CAR_MATS.chrome).scale.x = rim.side;
  const lug = () => axleDrum(0.012, 0.03, 6).translate(0, 0.09, 0);
  addAround(rim, 'lug', lug, 5, { x: 0.04, material: CAR_MATS.chrome });
}

/** Adds lip, face and hub; an unknown style, or no spokes, gives a covered wheel. Answers whether the face is open. */
export function addClassicRim(rim: RimJob): boolean {
  const { style = 'multi', spokes } = rim.options;
  const openFace = spokes > 0 ? OPEN_FACES.get(style) : undefined;
  // Without spokes even the closed styles give way to the plain cover.
  const addFace = openFace ?? (spokes > 0 ? CLOSED_FACES.get(style) : undefined) ?? addCover;
  addTorus(rim, 'lip', 1, 0.018, 0.025, rim.metal);
  addFace(rim);
  addHub(rim);
  return openFace !== undefined;
}
