/*
 * Checks the trunk's lid, interior and props against real car models, without drawing anything. A
 * car's state is recorded, its trunk is cut open, furnished, moved and put through its render
 * hooks by hand, and after disposal the state must match the record. A plain object with one flag
 * stands in for the renderer, since the tests read nothing else from it. The last two tests cover
 * the lid's travel and the number of props laid out for given belongings.
 */
import { readFileSync } from 'node:fs';
import { type BufferAttribute, type Material, PerspectiveCamera, Scene, type WebGLRenderer } from 'three';
import { expect, test, vi } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { NO_STUFF, type TrunkStuff } from '../trunkStuff';
import { TrunkInterior } from './TrunkInterior';
import { buildTrunkCase } from './trunkCase';
import { cutTrunkLid, type TrunkLid } from './trunkLid';
import { arrangeProps, loadTrunkModels } from './trunkProps';

/**
 * Exceeds the display limits: five paints for four cans, four containers for three crates.
 * 'toString' is among the first three tiers, so the colour lookup meets a name that every plain
 * object inherits.
 */
const PLENTY: TrunkStuff = {
  rims: 9,
  paints: [0xff0000, 0x00ff00, 0x0000ff, 0xffffff, 0x101010],
  parts: 4,
  neon: 0x3ad8ff,
  plate: true,
  cars: 40,
  extras: 2,
  containers: ['caixote', 'cheio', 'toString', 'mochila'],
};

const build = (model: string): BuiltCar =>
  buildPlayerModel({ ...LOOK_DEFAULTS, ...CAR_SPECS[model].signature, model }, 'low');

/** Everything about the car that opening its trunk could change. */
function stateOf({ group }: BuiltCar) {
  // The snapshot holds live objects, and a change made inside one would show on both sides of the
  // comparison. Visibility, index length and clipping settings are therefore read out at once.
  return meshesUnder(group).map((mesh) => ({
    mesh,
    parent: mesh.parent,
    visible: mesh.visible,
    geometry: mesh.geometry,
    index: mesh.geometry.index,
    order: (mesh.geometry.index as BufferAttribute | null)?.array.length,
    material: mesh.material,
    clipping: [mesh.material].flat().map(({ clippingPlanes, clipIntersection }) => [clippingPlanes, clipIntersection]),
  }));
}

// The path is relative to the working directory, so the tests must start from the project's root.
// Each call makes a new Response because a body can be read only once.
vi.stubGlobal('fetch', async () => new Response(readFileSync('src/economy/trunk/model/portamalas.glb')));

/** What the engine calls for each mesh that it draws. */
function draw({ group }: BuiltCar, engine: WebGLRenderer): void {
  const [scene, camera] = [new Scene(), new PerspectiveCamera()];
  for (const mesh of meshesUnder(group)) {
    mesh.onBeforeRender(engine, scene, camera, mesh.geometry, mesh.material as Material, null as never);
  }
}

function open(
  car: BuiltCar,
  lid: TrunkLid,
  engine: WebGLRenderer,
  models: Awaited<ReturnType<typeof loadTrunkModels>>,
) {
  const interior = TrunkInterior.create(car, lid, models, { low: false, calm: true });
  interior?.setStuff(PLENTY);
  interior?.focus('pecas');
  // Shut, part open, then past the end at 1.03, as an overshooting movement would give.
  for (const k of [0, 0.4, 1.03]) {
    lid.setOpen(k);
    interior?.setOpen(k);
    draw(car, engine);
  }
  return interior;
}

test.each([
  ['a lid under a wing', 'ryu', cutTrunkLid],
  ['a plain lid', 'falke', cutTrunkLid],
  ['a case', 'quadrado', buildTrunkCase],
])('%s leaves the car as it was', async (_, model, makeLid) => {
  const models = await loadTrunkModels();
  const engine = { localClippingEnabled: false } as WebGLRenderer;
  const car = build(model);
  const before = stateOf(car);
  // Taken before the cut, so that the check below looks at the material the car wore at the start.
  const paint = car.paintMeshes[0].material as Material;

  const lid = makeLid(car) as TrunkLid;
  const interior = open(car, lid, engine, models);
  expect(engine.localClippingEnabled).toBe(true);
  const skins = meshesUnder(car.group).filter(({ name }) => name === 'trunk-lid');
  expect(skins.length).toBeGreaterThan(1);
  // The lid's own skins must stay unclipped while a cut car's paint carries six planes, or the lid
  // would vanish along with the hole.
  expect(skins.flatMap(({ material }) => [material].flat()).every(({ clippingPlanes }) => !clippingPlanes)).toBe(true);
  if (!lid.isCase) expect(paint.clippingPlanes).toHaveLength(6);

  interior?.dispose();
  lid.dispose();
  expect(stateOf(car)).toEqual(before);
  expect(engine.localClippingEnabled).toBe(false);
});

test('a car that is replaced while its trunk is open gives back what others wear too', async () => {
  const models = await loadTrunkModels();
  const engine = { localClippingEnabled: false } as WebGLRenderer;
  // The second car is never opened, so a difference in it can only come through something that
  // both cars share.
  const [old, next] = [build('ryu'), build('ryu')];
  const before = stateOf(next);
  const lid = cutTrunkLid(old) as TrunkLid;
  const interior = open(old, lid, engine, models);
  // The car goes first here, so the interior and the lid must cope with a model that is already
  // disposed.
  disposeCarModel(old);
  interior?.dispose();
  lid.dispose();
  expect(stateOf(next)).toEqual(before);
});

test('the lid stops at its end, and the interior takes the place of the dark opening', () => {
  const car = build('falke');
  const lid = cutTrunkLid(car) as TrunkLid;
  const shown = () =>
    meshesUnder(car.group).filter(
      ({ name, parent, visible }) => name === 'trunk-lid' && visible && parent === car.group,
    );
  expect(shown()).toEqual([]);
  lid.setOpen(1.03);
  expect(lid.pivot.rotation.x).toBe(-lid.openAngle);
  expect(shown()).toHaveLength(2);
  lid.hideBase();
  // Moving the lid again must not bring back the base that was just hidden.
  lid.setOpen(0.5);
  expect(shown()).toEqual([]);
});

test('the trunk shows a few of many things, and plain ones where nothing is owned', () => {
  // Width gives 0.9 / 0.95 = 0.947 and depth 0.4 / 0.42 = 0.952, so the scale is 0.947. The rims
  // then have 0.28 / 0.947 = 0.296 m, which fits two of the nine owned.
  const box = { x0: -0.45, x1: 0.45, z0: 1.5, z1: 1.9, yB: 0.6, yT: 0.95, roomM: 0.28 };
  const counts = (stuff: TrunkStuff, low = false) => {
    const names = arrangeProps(stuff, box, low).props.map(({ name }) => name);
    return Object.fromEntries([...new Set(names)].map((name) => [name, names.filter((one) => one === name).length]));
  };
  const always = { quadro: 1, extintor: 1, triangulo: 1, lampada: 1 };
  // One key hangs there even with no cars.
  expect(counts(NO_STUFF)).toEqual({ ...always, chave: 1, bolsa: 1, galao: 2, ferramentas: 1 });
  const owned = { roda: 2, lata: 4, caixa: 1, minicx: 3, neon: 1, placa: 1, trofeu: 1 };
  expect(counts(PLENTY)).toEqual({ ...always, ...owned, chave: 6 });
  expect(counts(PLENTY, true).chave).toBe(3);
});
