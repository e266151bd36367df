/** Builds the wing that a look asks for. The wings on legs are drawn here; the body decides where they stand. */
import type { BufferGeometry, Material } from 'three';
import { clamp, lerp } from '@/base/maths';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import { zoneMaterial } from '@/cars/build/steps/carFinishes';
import { addBox, onBothSides } from '@/cars/fittings/shapes/placing';
import { bend, evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { BODY_BEVEL, TAIL } from '@/cars/geometry/SideProfile';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { Deck } from './Deck';
import { deckWedge, roofSpoiler } from './deckWedges';
import { legOnSurface, placeWingLegs, SUNK_M, type WingPlane, wingClearance } from './wingFooting';
import { airfoil, type BladeTop, blade, endPlate, FOOT_STEP_M, slab } from './wingShapes';

/** The tail is measured at this height, and wings stand this far ahead of it. */
const STAND = { tailHeightM: 0.75, aheadM: 0.32, bladesAheadM: 0.2, hatchAboveM: 0.12, overRoofM: 0.06 } as const;
const ALWAYS_PAINTED = ['sedan', 'roof', 'active'];

/** A piece of a wing, placed from the point where the legs meet its main plane. */
type Part = readonly [height: number, chord: number, y: number, z: number, tilt?: number];

interface WingDesign {
  span: number;
  leg: {
    thick: number;
    len: number;
    x: number;
    /** Behind the usual stand. */
    back: number;
    height: number;
    /** The wing keeps that height on a hatchback. */
    fixed?: boolean;
    /** How far it rises past the main plane. */
    over?: number;
    leanRad?: number;
    /** A tapering blade instead of a plain strut. */
    blade?: BladeTop;
  };
  /** The main plane first. */
  planes: readonly Part[];
  gurney?: Part;
  plates?: { thick: number; part: Part };
  /** The hook from the top of each leg, which the plane hangs from. */
  neck?: Part;
}

// biome-ignore format: a drawing reads best with its numbers side by side
const DESIGNS = {
  sedan: (width) => ({
    span: 0.88 * width, leg: { thick: 0.05, len: 0.2, x: 0.3 * width, back: 0.03, height: 0.3, leanRad: 0.18 },
    planes: [[0.045, 0.34, 0, 0.04, -0.1], [0.022, 0.12, 0.045, 0.22, -0.5]],
    plates: { thick: 0.03, part: [0.2, 0.42, 0.02, 0.07] },
  }),
  active: (width) => ({
    span: 0.78 * width, leg: { thick: 0.035, len: 0.12, x: 0.26, back: 0.06, height: 0.13, fixed: true, leanRad: 0.25 },
    planes: [[0.03, 0.36, 0, 0.06, -0.04], [0.02, 0.07, 0.014, 0.25, -0.4]],
  }),
  triple: (width) => ({
    span: width, leg: { thick: 0.04, len: 0.14, x: 0.36, back: -0.04, height: 0.5, over: 0.12, leanRad: 0.12 },
    planes: [[0.04, 0.36, 0, 0.02, -0.06], [0.03, 0.22, 0.1, 0.2, -0.32], [0.026, 0.16, 0.21, 0.3, -0.62]],
    gurney: [0.05, 0.015, 0.265, 0.365, -0.1], plates: { thick: 0.03, part: [0.44, 0.64, 0.08, 0.1] },
  }),
  gt: (width) => ({
    span: 0.96 * width, leg: { thick: 0.05, len: 0.14, x: 0.5, back: 0.02, height: 0.38, fixed: true },
    planes: [[0.045, 0.36, 0, 0.04, -0.07]],
    gurney: [0.06, 0.02, 0.028, 0.22], plates: { thick: 0.025, part: [0.26, 0.44, 0.03, 0.04] },
  }),
  swan: (width) => ({
    span: Math.min(1.86, 0.98 * width), leg: { thick: 0.035, len: 0.1, x: 0.36, back: 0.02, height: 0.46, over: 0.08 },
    planes: [[0.05, 0.42, 0, 0.06, -0.05], [0.03, 0.18, 0.07, 0.26, -0.3]],
    plates: { thick: 0.03, part: [0.32, 0.54, 0.02, 0.1] }, neck: [0.035, 0.24, 0.042, -0.04, 0.2],
  }),
  hoop: (width) => ({
    span: 0, leg: { thick: 0.05, len: 0.3, x: width / 2 - 0.2, back: 0, height: 0.26, over: 0.01, blade: { width: 0.2, offset: 0.06 } },
    planes: [[0.05, 0.28, 0, 0.04, -0.06]],
  }),
  pedestal: (width) => ({
    span: 0.84 * width, leg: { thick: 0.03, len: 0.2, x: 0.42, back: 0, height: 0.2, blade: { width: 0.13, offset: 0.09 } },
    planes: [[0.045, 0.3, 0, 0.05, -0.06]],
    gurney: [0.045, 0.012, 0.018, 0.2], plates: { thick: 0.012, part: [0.12, 0.34, 0.01, 0.06] },
  }),
} satisfies Record<string, (width: number) => WingDesign>;

// biome-ignore format: a drawing reads best with its numbers side by side
const PROTOTYPE = {
  planes: [[0.032, 0.36, 0, 0, -0.05], [0.016, 0.12, 0.035, 0.16, -0.38]], gurney: [0.02, 0.008, 0.06, 0.21],
  aboveDeckM: 0.15, plateLengthM: 0.5, plateOverM: 0.08, plateDeepestM: 0.3, plateSweep: 0.35, thickM: 0.012,
} as const;

/** One wing while it is built. */
interface Wing {
  build: BuildContext;
  deck: Deck;
  material: Material;
  tailZ: number;
}

function addPair({ build, material }: Wing, shape: BufferGeometry, at: Vec3 = [0, 0, 0]): void {
  onBothSides(addMesh(build, shape, material, ...at));
}

function planeOf([height, chord, y, z, tilt = 0]: Part, width: number, [x, atY, atZ]: Vec3): WingPlane {
  return { size: [width, height, chord], x, y: atY + y, z: atZ + z, tilt };
}

function addBar({ build, material }: Wing, { size, x = 0, y, z, tilt }: WingPlane) {
  return addBox(build, material, size, [x, y, z], [tilt, 0, 0]);
}

function addPlanes(
  wing: Wing,
  { planes, gurney }: Pick<WingDesign, 'planes' | 'gurney'>,
  span: number,
  at: Vec3,
): void {
  for (const part of planes) {
    const { size, y, z, tilt } = planeOf(part, span, at);
    addMesh(wing.build, airfoil(size), wing.material, 0, y, z).rotation.x = tilt;
  }
  if (gurney) addBar(wing, planeOf(gurney, span, at));
}

/** Where the legs would like to stand, the height that they rise from, and by how much. */
function standOf({ build, deck, tailZ }: Wing, leg: WingDesign['leg']): { z: number; base: number; height: number } {
  const { roofWing, roof, bed } = build.spec;
  let z = tailZ - STAND.aheadM;
  const drawn = build.measures.profile.topY(-z);
  const hatch = deck.height(0, z) - drawn > STAND.hatchAboveM;
  let base = Math.max(drawn + BODY_BEVEL, hatch ? deck.height(0, z) : 0);
  if (leg.blade) z = tailZ - STAND.bladesAheadM;
  if (roofWing && bed) z = tailZ - 0.06;
  else if (roofWing && hatch) z = -roof[0] - (leg.blade ? 0.17 : 0.12);
  if (!bed && (leg.blade || (roofWing && hatch))) base = deck.height(0, z) - (leg.blade ? 0.01 : 0);

  const underRoofLine = deck.height(0, -roof[0] - 0.1) + STAND.overRoofM - base;
  const onDeck = hatch && !leg.fixed ? Math.max(0.12, 0.4 * leg.height) : leg.height;
  return { z: z + leg.back, base, height: roofWing ? clamp(underRoofLine, 0.07, leg.height) : onDeck };
}

function* addWingOnLegs(wing: Wing, design: WingDesign): Generator<void, void> {
  const { deck } = wing;
  const { planes, plates, neck } = design;
  const { over = 0, leanRad = 0, thick, len, x } = design.leg;
  const { z, base, height } = standOf(wing, design.leg);
  const lean = Math.tan(leanRad);
  // A swan neck rises ahead of the plane and reaches over it.
  const ahead = (lean * height) / 2 + (neck ? neck[1] / 2 + 0.02 : 0);
  const leg = yield* placeWingLegs(deck, { x, z: z - ahead, len, thick });
  yield;

  // On a pick-up the legs stand on the rails, and the planes must reach them.
  const span = Math.max(design.span, 2 * leg.x + 0.1);
  const planeZ = leg.z + ahead;
  const plateAt = (y: number) => (plates ? [planeOf(plates.part, plates.thick, [span / 2, y, planeZ])] : []);
  const lift = wingClearance(deck, [planeOf(planes[0], span, [0, base + height, planeZ]), ...plateAt(base + height)]);
  const planeY = base + height + lift;

  const rise = { base, height: height + lift + over, lean };
  const size = [leg.thick, rise.height, leg.len] as const;
  const strut = design.leg.blade ? blade(size, design.leg.blade) : slab(size, 1, Math.ceil(leg.len / FOOT_STEP_M));
  for (const shape of legOnSurface(deck, strut, leg, rise)) addPair(wing, shape);
  addPlanes(wing, design, span, [0, planeY, planeZ]);
  for (const plate of plateAt(planeY)) addPair(wing, endPlate(plate.size), [span / 2, plate.y, plate.z]);
  if (neck) onBothSides(addBar(wing, planeOf(neck, leg.thick, [leg.x, planeY, planeZ])));
}

/** An end plate that grows out of the fender, and sweeps up where the body ends under it. */
function prototypePlate(deck: Deck, x: number, centreZ: number, top: number): BufferGeometry {
  const { plateLengthM, plateDeepestM, plateSweep, thickM } = PROTOTYPE;
  const zs = evenly(centreZ - plateLengthM / 2, centreZ + plateLengthM / 2, 13);
  const leaves = zs.findIndex((z) => !(deck.hit(x, z) >= top - plateDeepestM));
  const lastZ = zs[leaves < 0 ? zs.length - 1 : Math.max(0, leaves - 1)];
  return bend(slab([thickM, 1, plateLengthM], 1, 13), (dx, share, dz) => {
    const z = centreZ + dz;
    const bottom = deck.height(x, Math.min(z, lastZ)) - SUNK_M + plateSweep * Math.max(0, z - lastZ);
    return [x + dx, lerp(Math.min(bottom, top - 0.05), top, share), z];
  });
}

/** The endurance racer's wing: as wide as the body, between plates on its fenders, on the end of a fin. */
function addPrototypeWing(wing: Wing): void {
  const { build, deck, material, tailZ } = wing;
  const { width, fin, cabin } = build.spec;
  const z = deck.deckEnd(0, tailZ - 0.6) - 0.16;
  let x = 0.46 * width - 0.006;
  while (x > 0.4 && [-0.2, -0.06, 0.09].some((dz) => deck.steep(x, z + dz))) x -= 0.01;
  const span = 2 * x + PROTOTYPE.thickM;
  let y = deck.height(0, z) + PROTOTYPE.aboveDeckM;
  if (fin && -z > fin.to - 0.2 && -z < fin.from) {
    y = Math.max(y, lerp(fin.top[0], fin.top[1], Math.min(1, (fin.from + z) / (fin.from - fin.to))) + 0.03);
  }
  y += wingClearance(deck, [planeOf(PROTOTYPE.planes[0], span, [0, y, z])]);
  addPlanes(wing, PROTOTYPE, span, [0, y, z]);
  addPair(wing, prototypePlate(deck, x, z + 0.04, y + PROTOTYPE.plateOverM));

  const [fromZ, toZ] = [0.2 - cabin[0][0], z + 0.08];
  const len = toZ - fromZ;
  if (fin || len <= 0.3) return;
  const base = Math.min(deck.height(0, fromZ), deck.height(0, toZ));
  const shape = blade([PROTOTYPE.thickM, y - base, len], { width: 0.3, offset: len / 2 - 0.15 });
  const foot = { x: 0, z: (fromZ + toZ) / 2, len, thick: PROTOTYPE.thickM };
  addMesh(build, legOnSurface(deck, shape, foot, { base, height: y - base, lean: 0 })[0], material);
}

function isOnLegs(kind: string): kind is keyof typeof DESIGNS {
  return Object.hasOwn(DESIGNS, kind);
}

export function* buildWing(build: BuildContext): Generator<void, void> {
  const { spec, look, finishes, measures } = build;
  const stock = look.wing === 'stock';
  const kind = stock ? spec.wing : look.wing;
  const painted = ALWAYS_PAINTED.includes(kind) || (spec.wingPainted && (stock || kind === 'duck'));
  const material = zoneMaterial(look.wingColor, finishes.body, painted ? finishes.body : CAR_MATS.carbon);
  const deck = new Deck(build);
  const wing = { build, deck, material, tailZ: -measures.profile.edgeX(STAND.tailHeightM, TAIL) };

  if (isOnLegs(kind)) yield* addWingOnLegs(wing, DESIGNS[kind](spec.width));
  else if (kind === 'lmp') addPrototypeWing(wing);
  else if (kind === 'lip' || kind === 'duck') addMesh(build, deckWedge(deck, kind, wing.tailZ), material);
  else if (kind === 'roof' || kind === 'roofLip' || kind === 'roof2') {
    for (const shape of roofSpoiler(deck, kind)) addMesh(build, shape, material);
  }
}
