/*
 * Builds whole cabins without a renderer and checks their numbers, who owns what, and that the
 * player's choices show. `cabinOf` drives the build generator to its end in one call, and
 * `freedBy` listens for dispose events while a piece of work runs, so ownership is read from what
 * fires. The later tests put a finished cabin through `joinSurfaces` or `lightenInterior` and
 * compare it with its own state beforehand, so that state has to be taken first: both passes
 * change the cabin in place.
 */
import { Box3, type Material, Mesh, type Object3D, Texture } from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { joinedSurface } from '../materials/interiorMaterials';
import { buildInterior } from './buildInterior';
import { joinSurfaces } from './finish/joinSurfaces';
import { factoryInterior, type InteriorPick } from './interiorChoice';
import type { InteriorParts } from './interiorRecords';
import { buildKartInterior } from './kartInterior';
import { lightenInterior } from './lightCabin';

// The simplifier is awaited here because `runSync` gives a build no chance to wait for it once
// `thinOut` calls it.
beforeAll(async () => {
  installCanvas();
  await loadSimplifier();
});

/**
 * The picks are laid over the factory look, so `{ item: 'bag' }` changes that one field and leaves
 * the other choices as they were.
 */
function cabinOf(model: string, picks: InteriorPick = {}, lowered = false): InteriorParts {
  const spec = CAR_SPECS[model];
  return runSync(buildInterior(spec, lowered, { ...factoryInterior(spec), ...picks }, 'low'));
}

interface Disposable {
  addEventListener(type: 'dispose', listener: () => void): void;
}

/** Everything under `root` that was disposed while `work` ran. */
function freedBy(root: Object3D, work: () => void): Set<unknown> {
  const freed = new Set<unknown>();
  for (const mesh of meshesUnder(root)) {
    const material = mesh.material as Material;
    // Textures are found among the material's own properties, such as `map`; one held deeper,
    // inside another object, would not be watched.
    const textures = Object.values(material).filter((value) => value instanceof Texture);
    const things: Disposable[] = [mesh.geometry, material, ...textures];
    // A material shared by several meshes gets several listeners, and the set folds their calls
    // into one entry.
    for (const thing of things) thing.addEventListener('dispose', () => freed.add(thing));
  }
  work();
  return freed;
}

test('every car has a cabin of sound numbers, with its dashboard under the glass', () => {
  for (const model of Object.keys(CAR_SPECS).filter((id) => !isCarriola(id))) {
    const cabin = cabinOf(model);
    const { layout, root, glows } = cabin;
    root.updateMatrixWorld(true);
    for (const { geometry } of meshesUnder(root)) {
      // A single NaN or infinity in an attribute fails the test, and the message names the car.
      for (const { array } of Object.values(geometry.attributes))
        expect(array.every(Number.isFinite), model).toBe(true);
    }
    expect(glows.length, model).toBeLessThanOrEqual(10);
    expect(layout.cluster.c.y + layout.cluster.h / 2, model).toBeLessThan(layout.eye.y);
    expect(cabin.center.position.y, model).toBeLessThan(layout.topY(cabin.center.position.z));
    // The keys are sides: a cabin without a passenger seat has just the driver's '-1', and in text
    // order '-1' comes before '1'.
    expect(Object.keys(root.userData.belts).sort(), model).toEqual(layout.passenger ? ['-1', '1'] : ['-1']);
    cabin.dispose();
  }
});

test('a cabin frees all that is its own, and nothing that cabins share', () => {
  const light = cabinOf('falke');
  lightenInterior(light);
  for (const cabin of [cabinOf('falke', { item: 'bag' }), light, runSync(buildKartInterior('low'))]) {
    // Hung up after the cabin has listed its meshes, so its geometry must be the one thing left
    // over after `dispose`.
    const guest = new Mesh();
    cabin.root.add(guest);
    const meshes = meshesUnder(cabin.root);
    const freed = freedBy(cabin.root, () => cabin.dispose());
    expect(meshes.filter(({ geometry }) => !freed.has(geometry))).toEqual([guest]);
    const kept = meshes.map(({ material }) => material as Material).filter((material) => !freed.has(material));
    expect(kept).toContain(cabin.cluster.material);
    expect(freed.has(cabin.mirrorGlass.material)).toBe(true);
  }
});

test('a live picture on the mirror belongs to whoever put it there', () => {
  const cabin = cabinOf('falke');
  const picture = new Mesh().material as Material;
  const dispose = vi.spyOn(picture, 'dispose');
  // `dispose` works from the list of materials made during the build, not from what the meshes
  // wear when it is called, so a later swap stays out of it.
  cabin.mirrorGlass.material = picture;
  cabin.dispose();
  expect(dispose).not.toHaveBeenCalled();
});

test('choices reach the cabin', () => {
  const names = (picks: InteriorPick) =>
    meshesUnder(cabinOf('falke', picks).root).map(({ material }) => (material as Material).name);
  expect(names({})).toContain('interior:aviso');
  // A missing plaque still shows one, as the line above proves; it takes the explicit 'none' to
  // remove it.
  expect(names({ plaque: 'none' })).not.toContain('interior:aviso');
  expect(names({ trim: 'wood' })).toContain('interior:wood');
  // The factory look has no `item`, so the second cabin's seat is bare and the helmet has to show
  // up as extra triangles.
  expect(cabinOf('falke', { item: 'helmet' }).tris).toBeGreaterThan(cabinOf('falke').tris);
});

test('joined surfaces are drawn together, and each keeps its place, colour and kind', () => {
  const cabin = cabinOf('falke', {}, true);
  const floorY = () => new Box3().setFromObject(cabin.root).min.y;
  const moves = (mesh: Mesh) => meshesUnder(cabin.wheel.spin).includes(mesh);
  // Describes each surface by whether it turns with the wheel, its colour and its look. Before
  // joining these come from the material, afterwards from the vertices, and the set drops repeats,
  // so both states can give the same list.
  const surfaces = () => {
    const told = new Set<string>();
    for (const mesh of meshesUnder(cabin.root)) {
      const surface = joinedSurface(mesh.material as Material);
      const { ckColor, ckLook } = mesh.geometry.attributes;
      // Rounded to 32 bits as vertex data is, or 0.1 here would not match the 0.10000000149011612
      // read back from a vertex.
      if (surface)
        told.add([moves(mesh), ...Object.values(surface.attributes).map((v) => Float32Array.from(v))].join());
      // Without `ckLook` the count is undefined, the comparison is false and the mesh is passed
      // over.
      for (let at = 0; at < ckLook?.count; at++) {
        told.add(
          [moves(mesh), ...[ckColor, ckLook].map((v) => v.array.slice(at * v.itemSize, (at + 1) * v.itemSize))].join(),
        );
      }
    }
    // Sorted because merging changes the order in which meshes are met.
    return [...told].sort();
  };
  const [before, pieces, floorBefore] = [surfaces(), meshesUnder(cabin.root).length, floorY()];
  runSync(joinSurfaces(cabin));
  expect(floorY()).toBeCloseTo(floorBefore, 4);
  expect(surfaces()).toEqual(before);
  expect(meshesUnder(cabin.root).length).toBeLessThan(pieces - 12);
  // `dispose` is looked up when the work runs, so this calls the one that `joinSurfaces` has put
  // in place, which must free the merged pieces too.
  const freed = freedBy(cabin.root, () => cabin.dispose());
  expect(meshesUnder(cabin.root).filter(({ geometry }) => !freed.has(geometry))).toEqual([]);
});

test('a lightened cabin is drawn in fewer pieces, and still lives', () => {
  const light = cabinOf('stallion');
  const pieces = meshesUnder(light.root).length;
  lightenInterior(light);
  expect(meshesUnder(light.root).length).toBeLessThan(pieces);
  for (const part of [light.wheel.spin, light.mirror, light.cluster, light.center, ...light.ledMeshes]) {
    // A part that a merge had taken out would have no parent, and the climb would end at the part
    // itself instead of the root.
    let top: Object3D = part;
    while (top.parent) top = top.parent;
    expect(top).toBe(light.root);
  }
});
