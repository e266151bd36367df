/** What a model carries from its windscreen back: sunroof, rails, buttresses, fin, slats, back glass, bed bar, spare. */
import { PlaneGeometry, SphereGeometry, TorusGeometry } from 'three';
import { lerp } from '@/base/maths';
import { addMesh, type BuildContext, placeOnSurface, surfaceY, surfaceZ } from '@/cars/build/buildContext';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { buttressPath, buttressTube, finGeometry } from '@/cars/fittings/bodyAddOns';
import { addBox, addTopPiece, onBothSides } from '@/cars/fittings/shapes/placing';
import { evenly, rod, sharp, solid, type Vec3 } from '@/cars/fittings/shapes/solids';
import { TAIL } from '@/cars/geometry/SideProfile';
import { cylinderZ } from '@/cars/geometry/shapes/strippedShapes';
import { aluminiumMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS } from '@/cars/paint/carMaterials';

const SUNROOF = { widthShare: 0.5, longestM: 0.62, roofShare: 0.45, behindMiddleM: 0.05 } as const;
const RAIL = {
  fromRearM: 0.1,
  fromFrontM: 0.16,
  insideM: 0.08,
  aboveM: 0.05,
  halfWidthM: 0.0175,
  halfHeightM: 0.014,
} as const;
const ENGINE_SLATS = { count: 5, widthShare: 0.5, fromTailM: 0.25, tailHeightM: 0.8 } as const;
const BUTTRESS = { w: 0.17, t: 0.035 } as const;
/**
 * `feetM` and `topM` are distances behind the cabin's rear end, so the top lies between the two
 * feet, nearer the front one.
 */
const BED_BAR = { radius: 0.03, feetM: [0.2, 0.75], topM: 0.28, inboardM: 0.1, heightShare: 0.55 } as const;
/** The cabin's rear wall is measured this far inside its end. */
const CABIN_REAR_M = 0.05;

function addSunroof(build: BuildContext): void {
  const { width, cabinWidth, roof } = build.spec;
  const size = [
    SUNROOF.widthShare * width * cabinWidth,
    0.012,
    Math.min(SUNROOF.longestM, SUNROOF.roofShare * (roof[1] - roof[0])),
  ] as const;
  // A point behind the roof's middle has a larger z. For a roof from -1.2 to 0.2 the middle is at
  // z = 0.5, so the panel is centred on 0.55; its length is the smaller of 0.62 and 0.63.
  addTopPiece(build, CAR_MATS.glass, size, [0, -0.002, SUNROOF.behindMiddleM - (roof[0] + roof[1]) / 2]);
}

function addRoofRails(build: BuildContext): void {
  const { shell } = build.entry;
  const { halfWidthM: w, halfHeightM: h } = RAIL;
  // Eight steps give nine points, from rear to front. The posts below pick points 0, 4 and 8 by
  // index, so the two must change together.
  const line = evenly(shell.roofRear + RAIL.fromRearM, shell.roofFront - RAIL.fromFrontM, 8).map((station): Vec3 => {
    const x = shell.slice(station).topHalf - RAIL.insideM;
    return [x, surfaceY(build, x, -station) + RAIL.aboveM, -station];
  });
  const rings = line.map(([x, y, z]) =>
    sharp<Vec3>([
      [x - w, y - h, z],
      [x + w, y - h, z],
      [x + w, y + h, z],
      [x - w, y + h, z],
    ]),
  );
  onBothSides(addMesh(build, solid(rings), build.spec.roofRails === 'silver' ? aluminiumMat : CAR_MATS.trimGloss));
  // Each pair is a point on the rail and a shift in z. The end posts move 3 cm towards the middle,
  // so that they don't stick out past the rail's ends.
  for (const [at, inwards] of [
    [0, -0.03],
    [4, 0],
    [8, 0.03],
  ]) {
    const [x, y, z] = line[at];
    // The post reaches from 2 mm to 62 mm below the rail's centre line. The roof lies 50 mm below
    // it, so the foot sinks in by 12 mm and the top is hidden in the rail.
    onBothSides(addBox(build, CAR_MATS.trimGloss, [0.04, 0.06, 0.1], [x, y - 0.032, z + inwards]));
  }
}

function addEngineSlats(build: BuildContext): void {
  const { count, widthShare, fromTailM, tailHeightM } = ENGINE_SLATS;
  const [cabinZ, tailZ] = [-build.entry.shell.cabinMin, build.measures.profile.rearZ(tailHeightM) - fromTailM];
  // A cabin that runs to the tail leaves no deck: the slats then climb its rear window, as louvres.
  const firstZ = Math.min(cabinZ, tailZ - 0.09 * count);
  for (let k = 0; k < count; k++) {
    const z = lerp(firstZ, tailZ, (k + 0.5) / count);
    addTopPiece(build, CAR_MATS.trimGloss, [widthShare * build.spec.width, 0.015, 0.06], [0, 0.005, z]);
  }
}

function addButtresses(
  build: BuildContext,
  { to, lat, w = BUTTRESS.w, t = BUTTRESS.t }: NonNullable<CarSpec['buttress']>,
): void {
  const station = build.entry.shell.roofRear + 0.03;
  const { topHalf, yEdge } = build.entry.shell.slice(station);
  // The path starts 3 cm ahead of the roof's rear end, just inside and above its edge. It ends 12
  // mm under the surface at `to`, so that the foot leaves no gap.
  const path = buttressPath([topHalf - 0.03, yEdge + 0.012, -station], [lat, surfaceY(build, lat, -to) - 0.012, -to]);
  onBothSides(addMesh(build, buttressTube(path, w, t, build.tier === 'low'), build.finishes.body));
}

function addBackGlass(
  build: BuildContext,
  { w = 0.66, h = 0.52, y = 0.45 }: { w?: number; h?: number; y?: number },
): void {
  const { spec, entry, finishes } = build;
  const { yB, yt } = entry.shell.slice(entry.shell.cabinMin + CABIN_REAR_M);
  // `h` and `y` are shares of the cabin's height between `yB` and `yt`, not metres. With 0.4 m
  // between them, the defaults give a pane 0.208 m high, centred 0.18 m above `yB`.
  const height = h * (yt - yB);
  const pane = new PlaneGeometry(w * spec.width * spec.cabinWidth, height);
  placeOnSurface(build, pane, finishes.glass, { front: false, x: 0, y: lerp(yB, yt, y), height, proud: 0.006 });
}

function addBedBar(build: BuildContext, { rail }: NonNullable<CarSpec['bed']>): void {
  const { shell } = build.entry;
  const { radius, feetM, topM, inboardM, heightShare } = BED_BAR;
  const cabinZ = -shell.cabinMin;
  const x = build.spec.width / 2 - 0.55 * rail - radius;
  const roofY = shell.top(shell.roofRear);
  // The height is 0.55 + 0.25 = 0.8 of the way from the bed's surface to the roof. The top is also
  // drawn inwards by 0.1 m, so both legs lean towards the middle.
  const top = [
    x - inboardM,
    lerp(surfaceY(build, x, cabinZ + topM), roofY, heightShare + 0.25),
    cabinZ + topM,
  ] as const;
  // The feet start one radius below the surface, which hides the rods' cut ends.
  const legs = feetM.map((back) =>
    rod([x, surfaceY(build, x, cabinZ + back) - radius, cabinZ + back], top, radius, 10),
  );
  // A ball of the rods' own radius closes the gaps where the two legs and the crossbar meet.
  const knee = new SphereGeometry(radius, 10, 6).translate(...top);
  // The crossbar is built from the centre line to one side only; its mirrored copy completes it.
  for (const tube of [...legs, knee, rod([0, top[1], top[2]], top, radius, 10)]) {
    onBothSides(addMesh(build, tube, CAR_MATS.trimGloss));
  }
}

function addSpareWheel(build: BuildContext, { x = 0, y, r, w }: NonNullable<CarSpec['spare']>): void {
  // The wheel starts 1 cm inside the tail, so that it touches a curved panel. The cover, ring and
  // cap are placed from its outer face at z + w.
  const z = surfaceZ(build, TAIL, x, y) - 0.01;
  addMesh(build, cylinderZ(r, w, x, y, z + w / 2, 32), build.finishes.body);
  addMesh(build, cylinderZ(0.62 * r, 0.01, x, y, z + w, 32), CAR_MATS.trimGloss);
  addMesh(build, new TorusGeometry(0.63 * r, 0.012, 6, 32), CAR_MATS.chrome, x, y, z + w);
  addMesh(build, cylinderZ(0.07, 0.03, x, y, z + w + 0.01), CAR_MATS.chrome);
}

export function* addRoofFittings(build: BuildContext): Generator<void, void> {
  const { extras, roofRails, fin, buttress, backGlass, bed, spare } = build.spec;
  if (extras.includes('sunroof')) addSunroof(build);
  if (extras.includes('engineSlats')) addEngineSlats(build);
  yield;
  if (roofRails) addRoofRails(build);
  if (fin)
    addMesh(
      build,
      finGeometry(fin, (z) => surfaceY(build, 0, z)),
      build.finishes.body,
    );
  if (buttress) addButtresses(build, buttress);
  // A plain `true` asks for the defaults; an object replaces just the shares that it names.
  if (backGlass) addBackGlass(build, backGlass === true ? {} : backGlass);
  if (bed?.bar) addBedBar(build, bed);
  if (spare) addSpareWheel(build, spare);
}
