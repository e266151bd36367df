// Writes the three cars of the landing page's garage, with their wheels and parts, into public/baixartiktok/3d/. They
// come out of the game's own car builder. Run `npx tsx scripts/models/landingCars.ts` after a change to a car.
import { gzipSync } from 'node:zlib';
import { Color, Mesh, Vector3 } from 'three';
import { keysOf } from '@/base/fields';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { PAINTS } from '@/cars/cosmetics/paints';
import { CALIPER_COLORS, RIM_STYLES } from '@/cars/cosmetics/wheels';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { colorPaintMat } from '@/cars/paint/carMaterials';
import { specialPaintMat } from '@/cars/paint/specialPaints';
import { PART_SLOTS, UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import type { CarHead, CarShape, Finish } from '@/site/landing/garage/carFile';
import { writePublicFile } from '../projectFiles';
import { FinishTable, finishOfMaterial, MARKER_COLOURS, TriangleList, wheelPieces } from './landing/TriangleList';

const FOLDER = 'baixartiktok/3d';
/** With the paint that each comes in. */
const CARS = { falke8: 'white', vento: 'black', desafio: 'red' } as const;
/** The page's names for special paints, and the game's. */
const SPECIALS = {
  pearl: 'ghost',
  chrome: 'chrome',
  chrome2: 'chrome2',
  chameleon: 'chameleon',
  rgb: 'rgb',
  matte: 'matte',
};
/**
 * Padding keeps leading zeros: 0x00ff00 prints as "ff00" and becomes "#00ff00".
 */
const hexText = (hex: number) => `#${hex.toString(16).padStart(6, '0')}`;

/**
 * Paint and rims wear the marker colours, by which finishOfMaterial knows them and gives them a
 * role. A look passed to `build` overrides single fields of this one.
 */
const PLAIN_LOOK: CarLook = {
  ...LOOK_DEFAULTS,
  paint: hexText(MARKER_COLOURS.paint),
  wheels: hexText(MARKER_COLOURS.rim),
  tint: 'clear',
  stance: 'stock',
  neon: 'off',
  laser: 'violet',
  plates: 'off',
};

type Triple = [number, number, number];
/**
 * Metres to the nearest millimetre: 1.23456 becomes 1.235.
 */
const tripleOf = (point: Vector3): Triple =>
  point.toArray().map((metres) => Math.round(metres * 1000) / 1000) as Triple;

function build(look: Partial<CarLook>): BuiltCar {
  const car = buildPlayerModel({ ...PLAIN_LOOK, ...look }, 'mid');
  // The tips join the group before its matrices are updated, so bodyOf finds them among the meshes
  // and in their right place.
  if (car.pipes.length > 0) car.group.add(new PipeTips(car.pipes, FULL_SIDES).group);
  // TriangleList.add and wheelPieces read world matrices without refreshing them, so a car that
  // skipped this step would be stored with its parts out of place.
  car.group.updateMatrixWorld(true);
  return car;
}

function meshesOf(root: { traverse: BuiltCar['group']['traverse'] } | null): Mesh[] {
  const meshes: Mesh[] = [];
  root?.traverse((object) => {
    if (object instanceof Mesh) meshes.push(object);
  });
  return meshes;
}

function bodyOf(car: BuiltCar, table: FinishTable): TriangleList {
  // Glow, reflection and laser are no part of the stored body, and the calipers become a mesh of
  // their own in writeBody. An entry that is null matches no mesh and does no harm.
  const others = new Set([car.glow, car.reflection, car.laser, ...meshesOf(car.spacer.calipers)]);
  const list = new TriangleList(table);
  for (const mesh of meshesOf(car.group)) if (!others.has(mesh) && mesh.name !== 'wheels') list.add(mesh);
  // Besides drawing order, this fixes the numbers by which a part's file names the triangles it
  // replaces, so it has to come before `encode` and keepOnlyNew.
  list.sort();
  return list;
}

function wheelsOf(car: BuiltCar, table: FinishTable) {
  // The place in this list is also the index into `car.wheels`: 0 is written as wheelLeft and 1 as
  // wheelRight.
  return (['wheelLeft', 'wheelRight'] as const).map((name, wheel) => {
    const list = new TriangleList(table);
    for (const { mesh, place } of wheelPieces(car, wheel, meshesOf(car.group))) list.add(mesh, place);
    return list.encode(name);
  });
}

/** The middle of the right lamp. */
function lampOf(lamps: readonly Mesh[]): Triple {
  // Points are taken in the lamp's own coordinates, without its world matrix.
  const points = lamps.flatMap((lamp) => {
    const { position } = lamp.geometry.attributes;
    return Array.from({ length: position.count }, (_, i) => new Vector3().fromBufferAttribute(position, i));
  });
  const right = points.filter(({ x }) => x > 0.3);
  // The mean of the vertices, so a corner shared by several faces weighs as often as it is stored.
  // Dividing by at least 1 gives [0, 0, 0] instead of NaN when no point lies beyond x = 0.3.
  return tripleOf(right.reduce((sum, at) => sum.add(at), new Vector3()).divideScalar(Math.max(1, right.length)));
}

function shapeOf(car: BuiltCar): CarShape {
  // The laser is described by its first vertex alone; a car without one gets the origin.
  const laser = car.laser?.geometry.attributes.position;
  return {
    length: car.length,
    width: car.width,
    wheels: car.wheels.map(({ position }) => tripleOf(position)),
    wheelR: car.wheelR,
    head: lampOf(car.headLights),
    tail: lampOf(car.tailLights),
    laser: laser ? tripleOf(new Vector3().fromBufferAttribute(laser, 0)) : [0, 0, 0],
  };
}

const pipesOf = ({ pipes }: BuiltCar) => pipes.map(({ x, y, z }) => tripleOf(new Vector3(x, y, z)));

function paintFinishes(own: string): Record<string, Finish> {
  // These materials are in their real colours, which match no marker, so the role is given
  // outright.
  const plain = PAINTS.map(({ id, hex }) => [id, finishOfMaterial(colorPaintMat(hex), 'paint')]);
  const special = Object.entries(SPECIALS).map(([name, id]) => {
    const material = specialPaintMat(id);
    if (!material) throw new Error(`The game has no paint "${id}".`);
    return [name, finishOfMaterial(material, 'paint')];
  });
  // Later entries win, so a special paint replaces a plain one of the same name.
  const paints: Record<string, Finish> = Object.fromEntries([...plain, ...special]);
  // `own` has to be an id of PAINTS or a key of SPECIALS. Any other would make `stock` undefined,
  // and JSON.stringify would drop it without a word.
  return { ...paints, stock: paints[own] };
}

type Encoded = ReturnType<TriangleList['encode']>;

/**
 * Before compression a file holds the length of the head as four bytes, the head, the bytes of
 * each mesh in the order of `entries`, and then the replaced numbers. A head of 101 bytes is
 * filled with spaces to 104, so the first mesh begins at byte 108.
 */
function write(name: string, head: Omit<CarHead, 'meshes' | 'replaces'>, meshes: Encoded[], replaces: number[] = []) {
  const entries = meshes.map(({ entry }) => entry);
  const text = JSON.stringify({ ...head, meshes: entries, replaces: replaces.length } satisfies CarHead);
  // What follows the head has to begin at a multiple of four.
  const headBytes = Buffer.from(text.padEnd(4 * Math.ceil(Buffer.byteLength(text) / 4)));
  // Four bytes a number, in the byte order of the machine that runs the script.
  const numbers = (list: number[]) => Buffer.from(Uint32Array.from(list).buffer);
  const bytes = meshes.map((mesh) => mesh.bytes);
  const file = Buffer.concat([numbers([headBytes.length]), headBytes, ...bytes, numbers(replaces)]);
  writePublicFile(`${FOLDER}/${name}.bin`, gzipSync(file, { level: 9 }));
}

function writeBody(model: keyof typeof CARS): void {
  const car = build({ model });
  // One table for body, calipers and wheels, since the file has a single list of finishes and the
  // vertices of all its meshes point into it.
  const table = new FinishTable();
  const calipers = new TriangleList(table);
  // The calipers' colours match no marker, so the role has to be named here for the page to
  // recolour them.
  for (const mesh of meshesOf(car.spacer.calipers)) calipers.add(mesh, mesh.matrixWorld, 'caliper');
  const meshes = [bodyOf(car, table).encode('body'), calipers.encode('calipers'), ...wheelsOf(car, table)];
  const { finishes } = table;
  // Runs after all lists are filled, when the table is complete, and before the car is disposed
  // of, as shapeOf still reads its geometry.
  write(model, { finishes, shape: shapeOf(car), paints: paintFinishes(CARS[model]), pipes: pipesOf(car) }, meshes);
  disposeCarModel(car);
}

function writeWheels(model: string): void {
  for (const { id: rim } of RIM_STYLES) {
    // The stock rims are already in the model's own file, which writeBody makes.
    if (rim === 'stock') continue;
    const car = build({ model, rim });
    const table = new FinishTable();
    const wheels = wheelsOf(car, table);
    write(`rodas/${model}-${rim}`, { finishes: table.finishes }, wheels);
    disposeCarModel(car);
  }
}

/** The options of a slot that change this car. The page calls the game's usual part "base", and the factory's "stock". */
function writeParts(model: string): Record<string, string[]> {
  // Built in the same way as the body in writeBody, because the numbers in `replaces` count
  // triangles in that file. A change to the build, the filter or the sorting there has to reach
  // both.
  const plain = bodyOf(build({ model }), new FinishTable());
  const parts: Record<string, string[]> = {};
  for (const { key, options } of PART_SLOTS) {
    if (key === 'plates') continue;
    const hasFactoryPart = UNICA_SLOTS.some((slot) => slot === key);
    // The option "stock" is left out because the plain car already wears it. The name is then free
    // for UNICA, which is written as "stock" further down.
    const ids = options.map(({ id }) => id).filter((id) => id !== 'stock');
    parts[key] = [...(hasFactoryPart ? [UNICA] : []), ...ids].flatMap((id) => {
      const car = build({ model, [key]: id });
      const table = new FinishTable();
      const body = bodyOf(car, table);
      // Leaves in `body` what the option adds and answers what it takes away. An option that moves
      // a spoiler, say, has the old triangles in `replaces` and the new ones in `body`.
      const replaces = body.keepOnlyNew(plain);
      const option = id === UNICA ? 'stock' : id;
      disposeCarModel(car);
      // An option that adds and removes nothing gets no file, and the empty array keeps it out of
      // the slot's list.
      if (body.size + replaces.length === 0) return [];
      // Pipe positions are written for this slot alone; files of other slots leave them out of the
      // head.
      const pipes = key === 'exhaust' ? { pipes: pipesOf(car) } : {};
      write(`pecas/${model}-${key}-${option}`, { finishes: table.finishes, ...pipes }, [body.encode('body')], replaces);
      return [option];
    });
  }
  // A caliper colour changes no triangle, so its file is a head without meshes. Color turns the
  // hex into linear shares, the same space as the colours of the finishes.
  parts.caliperColor = CALIPER_COLORS.map(({ id, hex }) => {
    const { r, g, b } = new Color(hex);
    write(`pecas/${model}-caliperColor-${id}`, { finishes: [], caliper: [r, g, b] }, []);
    return id;
  });
  return parts;
}

// Cars are built without waiting for anything, so the simplifier and the unique parts have to be
// loaded before the first `build`.
await Promise.all([loadSimplifier(), loadUniqueParts()]);
const parts: Record<string, Record<string, string[]>> = {};
for (const model of keysOf(CARS)) {
  writeBody(model);
  writeWheels(model);
  parts[model] = writeParts(model);
  console.log(model, JSON.stringify(parts[model]));
}
writePublicFile(`${FOLDER}/baixar-pecas.json`, JSON.stringify(parts));
