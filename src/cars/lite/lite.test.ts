/*
 * Checks the two cheap forms of a built car. `liteSwapMerge` and `liteSimplify` change the car
 * itself and are generators, which `runSync` runs through, while `liteCar` reads the car and
 * resolves to separate arrays. The materials, the palette and the last bake are shared by all the
 * tests here.
 */
import { Box3, BoxGeometry, Group, Mesh, MeshPhysicalMaterial, MeshStandardMaterial, Triangle, Vector3 } from 'three';
import { beforeAll, expect, test } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { buildStandInModel } from '@/cars/build/standInModel';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { CAR_MATS, colorPaintMat, plainPaintMat, rimMetalMat } from '@/cars/paint/carMaterials';
import { RGB_PAINT } from '@/cars/paint/paintClock';
import { applyPalette, paletteSlot } from '@/cars/paint/paletteAtlas';
import { discMat } from '@/cars/wheels/brakes';
import { liteCar } from './liteCar';
import { liteKeepSet, liteMat, liteSimplify, liteSwapMerge } from './liteMaterials';

/**
 * Pure red is easy to recognise in both forms: 0xff0000 as a material, and red near 1 with green
 * near 0 as a linear vertex colour.
 */
const RED = { ...LOOK_DEFAULTS, paint: '#ff0000', laser: 'red' };

// `liteSimplify` never awaits the simplifier, unlike the bake, so it has to be loaded beforehand.
beforeAll(() => loadSimplifier());

// Parent and geometry ids would reveal a light that was merged or simplified. The single expected
// paint shows that merging left one paint mesh, which `liteSwapMerge` finds again by its material.
test('the lite form has no clearcoat and fewer triangles, and its lights are untouched', () => {
  const car = buildPlayerModel(RED, 'low', { density: 'micro' });
  const corners = () => meshesUnder(car.group).reduce((sum, { geometry }) => sum + elementCount(geometry), 0);
  const lights = () => [...liteKeepSet(car)].map((mesh) => [mesh.parent?.id, mesh.geometry.id, mesh.material]);
  const before = { corners: corners(), lights: lights() };
  runSync(liteSwapMerge(car));
  runSync(liteSimplify(car));
  expect(corners()).toBeLessThan(before.corners);
  expect(lights()).toEqual(before.lights);
  expect(meshesUnder(car.group).filter(({ material }) => material instanceof MeshPhysicalMaterial)).toEqual([]);
  expect(car.paintMeshes.map(({ material }) => material)).toEqual([plainPaintMat(0xff0000)]);
});

// `liteMat` looks for the disc before it looks at metalness, so disc and rim end up with different
// materials.
test('a painted rim keeps its colour, and stands out from the brake disc behind it', () => {
  const { chrome, darkLite, metalLite } = CAR_MATS;
  const bronze = rimMetalMat(0x8a6a3a);
  const worn = [bronze, discMat(), chrome].map((material) => liteMat(material).uuid);
  expect(worn).toEqual([bronze.uuid, darkLite.uuid, metalLite.uuid]);
});

// A plain paint would freeze the colour, so `liteMat` hands an animated one back as the same
// object.
test('the RGB paint keeps cycling on a coarse and lite car', () => {
  const car = buildPlayerModel({ ...LOOK_DEFAULTS, paint: 'rgb' }, 'low', { density: 'micro' });
  runSync(liteSwapMerge(car));
  expect(car.paintMeshes.map(({ material }) => material)).toEqual([RGB_PAINT]);
});

// 4600 is the budget of 4000 times the accepted overshoot of 1.15. The car is moved first because
// the bake must not depend on where it stands. Positions are read through `idx`, since thinning
// leaves unused vertices in `pos`. In `glowCol`, `at + 2` is the blue of the vertex whose x is at
// `at`.
test('a bake is near its budget, red, on the ground and facing +x, and is made once', async () => {
  const car = buildPlayerModel(RED, 'low');
  car.group.position.set(5, 1, -30);
  const bake = await liteCar(car, 'red');
  if (!bake) throw new Error('nothing was baked');
  expect(bake.idx.length / 3).toBeLessThanOrEqual(4600);
  const box = new Box3().setFromPoints([...bake.idx].map((vertex) => new Vector3().fromArray(bake.pos, 3 * vertex)));
  expect(box.min.y).toBeCloseTo(0);
  expect(box.max.x).toBeCloseTo(bake.length / 2);
  expect(Math.abs(bake.length - car.length)).toBeLessThan(0.4);
  expect(bake.idx.some((vertex) => bake.col[3 * vertex] > 0.9 && bake.col[3 * vertex + 1] < 0.05)).toBe(true);
  const headLampXs = bake.glowPos.filter((_, at) => at % 3 === 0 && bake.glowCol[at + 2] > 2);
  expect(headLampXs.length > 0 && headLampXs.every((x) => x > 1)).toBe(true);
  expect(await liteCar(car, 'red')).toBe(bake);
});

// A negative scale reverses the winding, so the normal computed from the corners is compared with
// the stored one. The second bake needs a new key, or the kept result would come back.
test('a mirrored piece still faces outwards, and faint glass is left out', async () => {
  const piece = new Mesh(new BoxGeometry(), new MeshStandardMaterial());
  piece.scale.x = -1;
  const car = { ...buildStandInModel(LOOK_DEFAULTS), group: new Group().add(piece) };
  const { pos, nor, idx } = (await liteCar(car, 'mirrored')) ?? { pos: [], nor: [], idx: [] };
  const [a, b, c] = [0, 1, 2].map((corner) => new Vector3().fromArray(pos, 3 * idx[corner]));
  expect(new Triangle(a, b, c).getNormal(new Vector3()).dot(new Vector3().fromArray(nor, 3 * idx[0]))).toBeCloseTo(1);
  piece.material.setValues({ transparent: true, opacity: 0.5 });
  expect(await liteCar(car, 'faint')).toBeNull();
});

// Different u coordinates show that the two joined trims have separate slots.
test('the palette joins plain trim of one intensity, never a paint, and stops when it is full', () => {
  const { trimGloss, grille, chrome } = CAR_MATS;
  const paint = colorPaintMat(0x00ff00);
  const meshes = [trimGloss, grille, chrome, paint].map((material) => new Mesh(new BoxGeometry(), material));
  applyPalette(new Group().add(...meshes), () => false);
  expect(meshes.map(({ material }) => material.name || material)).toEqual(['paleta', 'paleta', chrome, paint]);
  expect(meshes[0].geometry.attributes.uv.getX(0)).not.toBe(meshes[1].geometry.attributes.uv.getX(0));

  // The 65 colours cannot all fit in slots 0 to 63, so the last gets null, while a known colour
  // still finds its slot. The palette stays full afterwards, so tests that need a free slot belong
  // above this.
  const known = paletteSlot(grille, 0);
  const slots = Array.from({ length: 65 }, (_, hex) => paletteSlot(grille, 0, hex));
  expect([slots.at(-1), slots.includes(63), paletteSlot(grille, 0)]).toEqual([null, true, known]);
});
