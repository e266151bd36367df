/** The garage's bumpers and skirts. None is modelled for a car: each is bent to the body that it is fitted to. */
import type { Material, Mesh } from 'three';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import type { CarLook } from '@/cars/look/carLook';
import { accentMatOf, aluminiumMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { intercoolerShapes } from './engine/engineShapes';
import { lampArea } from './lampTape';
import { addBox, addFacePiece, bendToFace, endEdgeY, type Face, faceOf, onBothSides } from './shapes/placing';
import { evenly, extrudeAcross, shapeOf, sharp, solid, type Vec3 } from './shapes/solids';

const LIP = { steps: 28, narrowestM: 0.3, widthInsideM: 0.35, fromWheelM: 0.1, shallowestM: 0.08 } as const;
const SKIRT_STEPS = 18;
/** A diffuser hangs this far under the tail's own lower edge. */
const DIFFUSER_DROP_M = 0.07;
/** A face counts as flat across as long as it has fallen back less than this; pieces are bent to it that far. */
const USABLE_FALLBACK_M = 0.22;
/** What goes on a face is drawn up to this height over the kit's floor. Where lamps begin lower, it is pressed together. */
const FACE_HEIGHT_M = 0.36;
const BESIDE_LAMPS = { gapM: 0.03, leastM: 0.045 } as const;

/** A plate that hangs from height `y`, its outer edge following an end of the car. */
interface Lip {
  y: number;
  /** Its half-span as a share of the body's. */
  span: number;
  /** How far it stands out in the middle, and how far it reaches back under the car. */
  bulge: number;
  depth: number;
  thickness: number;
  /** The height at which the body's outline is read. */
  shapeY?: number;
}

/** An end of the car as a kit sees it. */
interface KitEnd {
  build: BuildContext;
  front: boolean;
  face: Face;
  /** Every height of a kit is counted from here. */
  floor: number;
  /** The share of the drawn heights that there is room for. */
  squash: number;
}

/** Of the right half of a face, in the heights that a kit is drawn in. */
type Patch = Record<'left' | 'right' | 'bottom' | 'top', number>;

const FRONT_LIPS = {
  splitter: { y: 0.035, span: 0.94, bulge: 0.035, depth: 0.3, thickness: 0.022 },
  sport: { y: 0.03, span: 0.96, bulge: 0.06, depth: 0.22, thickness: 0.026 },
  track: { y: 0.03, span: 1, bulge: 0.1, depth: 0.34, thickness: 0.026 },
  triple: { y: 0.03, span: 0.9, bulge: 0.05, depth: 0.25, thickness: 0.022 },
  lipline: { y: 0.05, span: 0.98, bulge: 0.1, depth: 0.34, thickness: 0.03 },
  accentLine: { y: 0.02, span: 0.98, bulge: 0.116, depth: 0.3, thickness: 0.012, shapeY: 0.05 },
  jdm: { y: 0.12, span: 1, bulge: 0.07, depth: 0.42, thickness: 0.11 },
} as const satisfies Record<string, Lip>;

const DIFFUSERS = {
  sport: { y: 0.12, span: 0.84, bulge: 0.035, depth: 0.36, thickness: 0.12, fins: 4 },
  track: { y: 0.17, span: 0.9, bulge: 0.06, depth: 0.5, thickness: 0.17, fins: 6 },
} as const;

/** These two are whole bumpers; the others are added to the car's own. */
export function replacesFrontBumper({ bumperF }: CarLook): boolean {
  return bumperF === 'jdm' || bumperF === 'triple';
}

/** The clearance, unless this end is drawn up so far that a kit hung from there would not touch it. */
export function kitFloorY(build: BuildContext, front: boolean): number {
  return Math.max(build.spec.clearance, endEdgeY(build, front) - (front ? 0.01 : DIFFUSER_DROP_M));
}

/** The height that a rear kit reaches up to; 0 without one. */
export function rearKitTop(build: BuildContext): number {
  const { bumperR } = build.look;
  return bumperR === 'sport' || bumperR === 'track' ? kitFloorY(build, TAIL) + DIFFUSERS[bumperR].y + 0.06 : 0;
}

function kitEnd(build: BuildContext, front: boolean): KitEnd {
  const floor = kitFloorY(build, front);
  const lamps = front ? build.spec.head.filter(({ fine }) => !fine) : [];
  const room = Math.min(FACE_HEIGHT_M, ...lamps.map((lamp) => lampArea(lamp).bottom - floor));
  return { build, front, face: faceOf(build, front), floor, squash: room / FACE_HEIGHT_M };
}

function addPiece(end: KitEnd, material: Material, [w, h, depth]: Vec3, [x, y, proud]: Vec3): Mesh {
  const { build, face, floor, squash } = end;
  return addFacePiece(build, face, material, [w, h * squash, depth], [x, floor + y * squash, proud]);
}

/** What is left of a patch when it covers none of the car's own lamps: its largest part, unless that is a mere strip. */
function besideLamps({ build: { spec }, floor, squash }: KitEnd, patch: Patch): Patch | null {
  const { gapM, leastM } = BESIDE_LAMPS;
  const sizeOf = ({ left, right, bottom, top }: Patch) => Math.max(0, right - left) * Math.max(0, top - bottom);
  let free = patch;
  for (const lamp of [...spec.head, ...(spec.amber ?? [])].map(lampArea)) {
    const [under, over] = [lamp.bottom - gapM, lamp.top + gapM].map((y) => (y - floor) / squash);
    const parts = [
      { ...free, right: Math.min(free.right, lamp.left - gapM) },
      { ...free, left: Math.max(free.left, lamp.right + gapM) },
      { ...free, top: Math.min(free.top, under) },
      { ...free, bottom: Math.max(free.bottom, over) },
    ];
    free = parts.reduce((best, part) => (sizeOf(part) > sizeOf(best) ? part : best));
  }
  return Math.min(free.right - free.left, free.top - free.bottom) < leastM ? null : free;
}

/** A piece on either side. Where it would lie over a lamp it is cut short; answers its size and place, if it is there. */
function addSidePieces(end: KitEnd, material: Material, [w, h, depth]: Vec3, [x, y, proud]: Vec3) {
  const free = besideLamps(end, { left: x - w / 2, right: x + w / 2, bottom: y - h / 2, top: y + h / 2 });
  if (!free) return null;
  const { left, right, bottom, top } = free;
  const piece = { w: right - left, h: top - bottom, x: (left + right) / 2, y: (bottom + top) / 2 };
  onBothSides(addPiece(end, material, [piece.w, piece.h, depth], [piece.x, piece.y, proud]));
  return piece;
}

/** How far out from the centre line the face can carry pieces at this height. */
function usableHalf({ build, face, floor, squash }: KitEnd, height: number): number {
  const y = floor + height * squash;
  const centre = face(0, y);
  const half = build.spec.width / 2 - 0.06;
  return evenly(0.15, half, 40).find((x) => Math.abs(face(x, y) - centre) > USABLE_FALLBACK_M) ?? half;
}

/** A lip's half-span, and the z of its outer and its inner edge at x. */
function lipOutline(
  { build, front, face, floor }: KitEnd,
  lip: Lip,
): { half: number; edges(x: number): [number, number] } {
  const { measures, spec, entry } = build;
  const outwards = front ? -1 : 1;
  const y = floor + (lip.shapeY ?? lip.y);
  const tip = outwards * face(0, y);
  const wheelLine = outwards * (front ? measures.frontZ : measures.rearZ) + spec.wheelR + LIP.fromWheelM;
  const half = Math.max(LIP.narrowestM, lip.span * entry.shell.halfWidth(y, outwards * (tip - LIP.widthInsideM)));
  return {
    half,
    edges(x) {
      const outer = Math.max(wheelLine, outwards * face(0.985 * x, y)) + lip.bulge * (1 - (Math.abs(x) / half) ** 6);
      const inner = Math.max(wheelLine - 0.01, Math.min(tip - lip.depth, outer - LIP.shallowestM));
      return [outwards * outer, outwards * inner];
    },
  };
}

function lipPlate(end: KitEnd, lip: Lip, material: Material): void {
  const { half, edges } = lipOutline(end, lip);
  const [top, bottom] = [end.floor + lip.y, end.floor + lip.y - lip.thickness];
  // A diffuser's lower edge is swept under the car; a front lip stays square.
  const undercut = end.front ? 0 : 0.6 * lip.thickness;
  const rings = evenly(-Math.PI / 2, Math.PI / 2, LIP.steps).map((angle) => {
    const x = half * Math.sin(angle);
    const [outer, inner] = edges(x);
    const heel = end.front ? outer : Math.max(inner + 0.005, outer - undercut);
    return sharp<Vec3>([
      [x, top, inner],
      [x, top, outer],
      [x, bottom, heel],
      [x, bottom, inner],
    ]);
  });
  addMesh(end.build, solid(rings), material);
}

function addCanard({ build, face, floor, squash }: KitEnd, height: number, material: Material): void {
  const { shell } = build.entry;
  const y = floor + height * squash;
  const outerX = Math.min(build.spec.width / 2 - 0.06, shell.halfWidth(y, face(0, y) + LIP.widthInsideM) - 0.02);
  // A blade that sweeps up round the corner of the bumper, widest in its middle.
  const rings = evenly(0, 1, 6).map((share) => {
    const [x, up] = [outerX - 0.18 * (1 - share), y + 0.05 * (share ** 2 - 0.5)];
    const [z, reach] = [face(x, up), 0.075 * Math.sin(Math.PI * share ** 1.4) + 0.004];
    const [tipX, tipZ] = [x + 0.6 * reach, z - reach];
    return sharp<Vec3>([
      [x, up + 0.007, z + 0.02],
      [tipX, up, tipZ],
      [tipX, up - 0.008, tipZ],
      [x, up - 0.007, z + 0.02],
    ]);
  });
  onBothSides(addMesh(build, solid(rings), material));
}

function addRacingFront(end: KitEnd, track: boolean, kit: Material): void {
  const { build, floor } = end;
  const lip = track ? FRONT_LIPS.track : FRONT_LIPS.sport;
  lipPlate(end, lip, kit);
  const x = Math.min(0.33 * build.spec.width, usableHalf(end, 0.2) - 0.14);
  const intake = addSidePieces(end, CAR_MATS.grille, [0.2, 0.1, 0.03], [x, 0.2, 0.006]);
  if (intake) {
    const browY = intake.y + intake.h / 2 + 0.01;
    onBothSides(addPiece(end, build.finishes.bumperF, [intake.w + 0.04, 0.02, 0.04], [intake.x, browY, 0.015]));
  }
  for (const height of track ? [0.24, 0.36] : [0.3]) addCanard(end, height, kit);
  if (!track) return;
  const { half, edges } = lipOutline(end, lip);
  const fence = extrudeAcross(
    shapeOf([
      [-0.14, 0],
      [0.1, 0],
      [0.1, 0.1],
      [0, 0.1],
      [-0.14, 0.03],
    ]),
    0.02,
  );
  onBothSides(addMesh(build, fence, kit, half - 0.015, floor + lip.y - lip.thickness, edges(half)[0] - 0.02));
}

function addTripleFront(end: KitEnd, kit: Material): void {
  const { spec, finishes } = end.build;
  const { grille, darkChrome } = CAR_MATS;
  const y = 0.2;
  const span = Math.min(spec.width, (usableHalf(end, y) - 0.02) / 0.38);
  addPiece(end, grille, [0.36 * span, 0.15, 0.03], [0, y, 0.012]);
  const side = addSidePieces(end, grille, [0.16 * span, 0.2, 0.03], [0.3 * span, y + 0.02, 0.012]);
  for (const row of [-1, 0, 1]) {
    addPiece(end, darkChrome, [0.35 * span, 0.01, 0.02], [0, y + 0.05 * row, 0.026]);
    if (!side) continue;
    onBothSides(addPiece(end, darkChrome, [0.94 * side.w, 0.01, 0.02], [side.x, side.y + (row * side.h) / 4, 0.026]));
  }
  addSidePieces(end, finishes.bumperF, [0.05, 0.24, 0.045], [0.2 * span, y + 0.01, 0.02]);
  lipPlate(end, FRONT_LIPS.triple, kit);
}

function addIntercoolerFront(end: KitEnd): void {
  const { build, face, floor, squash } = end;
  const { width } = build.spec;
  const paint = build.finishes.bumperF;
  const y = 0.24;
  lipPlate(end, FRONT_LIPS.jdm, paint);
  const span = Math.max(0.3 * width, Math.min(0.46 * width, 2 * usableHalf(end, y) - 0.5));
  addPiece(end, CAR_MATS.grille, [span + 0.06, 0.17, 0.03], [0, y, 0.01]);
  const { core, fins } = intercoolerShapes();
  for (const [shape, material] of [
    [core, aluminiumMat],
    [fins, CAR_MATS.grille],
  ] as const) {
    addMesh(build, bendToFace(shape.clone().scale(span, squash, 1), face, [0, floor + y * squash, 0.03]), material);
  }
  for (const bar of [y - 0.1, y + 0.1]) addPiece(end, paint, [span + 0.12, 0.035, 0.06], [0, bar, 0.025]);
  const [ventX, ventY] = [Math.min(0.37 * width, usableHalf(end, y - 0.02) - 0.08), y - 0.02];
  addSidePieces(end, CAR_MATS.grille, [0.14, 0.08, 0.03], [ventX, ventY, 0.008]);
}

function addFrontKit(build: BuildContext): void {
  const { look, spec, finishes } = build;
  const end = kitEnd(build, NOSE);
  const kit = look.bumperFColor === 'stock' ? CAR_MATS.carbon : finishes.bumperF;
  if (look.bumperF === 'sport' || look.bumperF === 'track') addRacingFront(end, look.bumperF === 'track', kit);
  else if (look.bumperF === 'triple') addTripleFront(end, kit);
  else if (look.bumperF === 'jdm') addIntercoolerFront(end);
  else if (look.bumperF === 'lipline') {
    lipPlate(end, FRONT_LIPS.lipline, kit);
    lipPlate(end, FRONT_LIPS.accentLine, accentMatOf(look));
  } else if (spec.extras.includes('splitter')) lipPlate(end, FRONT_LIPS.splitter, CAR_MATS.carbon);
}

/** A strip along both sides, from one z to a larger one. */
interface Skirt {
  from: number;
  to: number;
  y: number;
  height: number;
  thickness: number;
  /** From the body to the strip's middle. */
  offset: number;
}

function skirtStrip(build: BuildContext, { from, to, y, height, thickness, offset }: Skirt, material: Material): void {
  const { halfWidth } = build.entry.shell;
  const [top, bottom] = [y + height / 2, y - height / 2];
  const rings = evenly(from, to, SKIRT_STEPS).map((z) => {
    const middle = Math.max(halfWidth(top, z), halfWidth(bottom, z)) + offset;
    const [inner, outer] = [middle - thickness / 2 - offset, middle + thickness / 2];
    // The top slopes out of the body like a moulding, rather than standing off it like a shelf.
    return sharp<Vec3>([
      [inner, top, z],
      [middle - offset, top, z],
      [outer, y - 0.1 * height, z],
      [outer, bottom, z],
      [inner, bottom, z],
    ]);
  });
  onBothSides(addMesh(build, solid(rings), material));
}

function addRearKit(build: BuildContext): void {
  const { look, spec, measures, finishes } = build;
  if (look.bumperR !== 'sport' && look.bumperR !== 'track') return;
  const end = kitEnd(build, TAIL);
  const diffuser = DIFFUSERS[look.bumperR];
  lipPlate(end, diffuser, CAR_MATS.trimGloss);
  const { half, edges } = lipOutline(end, diffuser);
  const height = diffuser.y + 0.02;
  for (let fin = 0; fin < diffuser.fins; fin++) {
    const x = ((fin + 0.5) / diffuser.fins - 0.5) * 2 * half * 0.92;
    const [outer, inner] = edges(x);
    const length = Math.min(0.9 * diffuser.depth, outer - inner - 0.01);
    const at = [x, end.floor - 0.022 + height / 2, outer - 0.004 - length / 2] as const;
    addBox(build, CAR_MATS.carbon, [0.025, height, length], at).userData.rearFin = true;
  }
  addPiece(end, finishes.bumperR, [1.84 * half, 0.03, 0.08], [0, diffuser.y + 0.015, diffuser.bulge - 0.035]);
  if (look.bumperR === 'sport') return;
  const from = measures.rearZ + Math.max(spec.wheelR + 0.03, measures.arches[1].r + 0.015);
  const to = Math.min(measures.rearZ + spec.wheelR + 0.37, edges(half)[0]);
  skirtStrip(build, { from, to, y: end.floor + 0.12, height: 0.16, thickness: 0.05, offset: 0 }, finishes.bumperR);
}

function addSkirts(build: BuildContext): void {
  const { look, spec, measures, finishes } = build;
  const between = (gap: number) => ({
    from: measures.frontZ + spec.wheelR + gap,
    to: measures.rearZ - spec.wheelR - gap,
  });
  const floor = spec.clearance;
  if (look.skirts === 'sport') {
    const trim = look.skirtColor === 'stock' ? CAR_MATS.carbon : finishes.skirts;
    skirtStrip(build, { ...between(0.1), y: floor + 0.04, height: 0.05, thickness: 0.07, offset: 0.012 }, trim);
  } else if (look.skirts === 'kit') {
    skirtStrip(
      build,
      { ...between(0.06), y: floor + 0.08, height: 0.13, thickness: 0.1, offset: 0.03 },
      finishes.skirts,
    );
    skirtStrip(
      build,
      { ...between(0.05), y: floor + 0.012, height: 0.02, thickness: 0.12, offset: 0.04 },
      CAR_MATS.carbon,
    );
  }
}

export function* addBumperAndSkirtKits(build: BuildContext): Generator<void, void> {
  addFrontKit(build);
  yield;
  addRearKit(build);
  yield;
  addSkirts(build);
}
