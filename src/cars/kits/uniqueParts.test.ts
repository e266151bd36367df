/*
 * Builds real models with factory kits and checks what reaches the body: which slots are filled,
 * where the meshes stand, which way their faces look and what a failure costs. Most cases run a
 * whole build through `fitted` and pick the kit meshes out by name, while the look cases call
 * `uniqueLook` alone. The recipes must be loaded and the `s2` switch set before any case runs. The
 * switches and `uniqueFailures` are shared by all cases, so a case that changes either puts it
 * back.
 */
import { Box3, type Mesh, Raycaster, Vector3 } from 'three';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import type { BuildContext } from '@/cars/build/buildContext';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { loadUniqueParts, uniqueFailures } from '@/cars/build/uniquePartsLoader';
import { EXCLUSIVE_CARS } from '@/cars/catalogue/exclusiveCars';
import { plateHeight } from '@/cars/fittings/numberPlates';
import { probeOver } from '@/cars/fittings/shapes/placing';
import { evenly } from '@/cars/fittings/shapes/solids';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { CAR_MATS, colorPaintMat } from '@/cars/paint/carMaterials';
import { FACTORY_KITS } from '@/cars/parts/factoryKits';
import { UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { fitted, loosePieces } from '../../../tests/support/cars/fittedCar';
import { slats } from './parts/faceParts';
import { UNIQUE_RECIPES } from './recipes/uniqueRecipes';
import { UniquePartBuilder } from './UniquePartBuilder';
import { uniqueLook } from './uniqueParts';

/**
 * A slot that a model has no recipe for falls back to `stock` in `uniqueLook`, so these fields
 * suit every model.
 */
const EVERY_PART = Object.fromEntries(UNICA_SLOTS.map((slot) => [slot, UNICA]));
const lookWith = (fields: Partial<CarLook>): CarLook => ({ ...LOOK_DEFAULTS, ...fields });
/**
 * An empty slot matches the bare `kit:` prefix and so answers the pieces of all slots.
 */
const kitOf = ({ body }: BuildContext, slot = '') =>
  body.children.filter((child): child is Mesh => child.name.startsWith(`kit:${slot}`));
const boxOf = (meshes: Mesh[]) => meshes.reduce((box, mesh) => box.expandByObject(mesh, true), new Box3());

beforeAll(async () => {
  await loadUniqueParts();
  takeLaunchSwitches({ s2: true });
});

test('there is a recipe for exactly the parts that the garage offers', () => {
  for (const slot of UNICA_SLOTS) {
    // The catalogue and the recipes are separate tables. A part listed in only one would be
    // offered without a recipe, or built for nobody.
    const offered = Object.keys(FACTORY_KITS).filter((model) => FACTORY_KITS[model][slot]);
    expect(Object.keys(UNIQUE_RECIPES[slot]).sort(), slot).toEqual(offered.sort());
  }
});

test.each(Object.keys(FACTORY_KITS))('%s gets every part, joined to the body and clear of the plate', (model) => {
  const build = fitted(model, EVERY_PART);
  // An exhaust is judged by the pipes it answers, the other slots by their meshes; an empty list
  // counts as not filled.
  const filled = UNICA_SLOTS.filter((slot) => (slot === 'exhaust' ? build.uniquePipes : kitOf(build, slot))?.length);
  expect(filled).toEqual(UNICA_SLOTS.filter((slot) => FACTORY_KITS[model][slot]));
  // `buildUniqueParts` catches what a recipe throws, so a broken recipe shows only here and as an
  // empty slot.
  expect(uniqueFailures).toEqual([]);
  expect(kitOf(build).every(({ geometry }) => geometry.attributes.position.array.every(Number.isFinite))).toBe(true);
  expect(loosePieces(build)).toEqual([]);

  const rear = runSync(probeOver(build, kitOf(build, 'bumperR')));
  // The rays run along z at the middle of the car, from 6 cm below the plate's height to 6 cm
  // above it. Null means that nothing of the rear kit is in the way.
  const acrossPlate = evenly(-0.06, 0.06, 6).map((up) => rear.hit(0, plateHeight(build, TAIL) + up, 9, -1));
  expect(acrossPlate.filter((z) => z !== null)).toEqual([]);
});

describe('a look', () => {
  test('without factory parts comes back as it is', () => {
    // `toBe` asks for the very same object: with no `unica` slot nothing is copied.
    expect(uniqueLook(LOOK_DEFAULTS).look).toBe(LOOK_DEFAULTS);
  });

  // biome-ignore format: one case a line
  test.each<[string, Partial<CarLook>, Partial<CarLook>, string[] | undefined]>([
    ['takes the stock wing and splitter off', { model: 'aero', wing: UNICA, bumperF: UNICA, skirts: UNICA }, { wing: 'none', bumperF: UNICA, skirts: 'stock' }, ['wing', 'bumperF', 'skirts']],
    ['keeps the stock wing of a model that has no other', { model: 'perua', wing: UNICA }, { wing: 'stock' }, undefined],
    ['gets a carbon bonnet with its vents', { model: 'falke2', hood: UNICA }, { hood: 'stock', hoodColor: 'carbon' }, ['hood']],
    ['keeps a bonnet colour that was chosen', { model: 'falke2', hood: UNICA, hoodColor: 'red' }, { hoodColor: 'red' }, ['hood']],
    ['keeps a painted bonnet without them', { model: 'falke2', wing: UNICA }, { hoodColor: 'stock' }, ['wing']],
  ])('%s', (_, asked, resolved, keys) => {
    // Writing to a frozen object throws in a module, so this also proves that the asked look is
    // left alone.
    const { look, state } = uniqueLook(Object.freeze(lookWith(asked)));
    expect(look).toMatchObject(resolved);
    // The keys come in the order of the slot table in `uniqueLook`, not in that of the asked
    // fields. A null state gives undefined.
    expect(state?.keys).toEqual(keys);
  });

  test("of an edition wears its base car's parts, and a switched-off model none", () => {
    const edition = EXCLUSIVE_CARS.find(({ base }) => base === 'aero');
    expect(uniqueLook(lookWith({ model: edition?.id, wing: UNICA })).state?.base).toBe('aero');
    // With the switch off the model is granted no slot, hence the null state. The switch goes back
    // on afterwards for the cases that follow.
    takeLaunchSwitches({});
    expect(uniqueLook(lookWith({ model: 's2_albion', wing: UNICA })).state).toBeNull();
    takeLaunchSwitches({ s2: true });
  });
});

test('a recipe that throws halfway costs its own slot and no other, and the last 20 are remembered', () => {
  const whole = UNIQUE_RECIPES.bumperR.kaze;
  const broken = vi.spyOn(UNIQUE_RECIPES.bumperR, 'kaze').mockImplementation((kit) => {
    // The real recipe runs first, so the throw comes before `flush` and the next `begin` must not
    // inherit its pieces.
    whole(kit);
    throw new Error('no room');
  });
  // Twenty old entries and one new make 21, so the oldest drops out and 19 remain before the new
  // one.
  uniqueFailures.push(...Array(20).fill('older'));
  const slots = new Set(kitOf(fitted('kaze', EVERY_PART)).map(({ name }) => name));
  broken.mockRestore();
  // The names follow the build order, in which only the rear bumper is missing.
  expect([...slots]).toEqual(['kit:bumperF', 'kit:skirts', 'kit:hood', 'kit:wing']);
  // `splice(0)` reads the list and empties it, so these entries cannot fail another case.
  expect(uniqueFailures.splice(0)).toEqual([...Array(19).fill('older'), 'kaze:bumperR']);
});

test('a chosen colour reaches the plane of a wing and not its mounts', () => {
  const materials = kitOf(fitted('vento', { wing: UNICA, wingColor: '#2060c0' })).map(({ material }) => material);
  // Both must occur: carbon would be missing if the colour had spread to the mounts, and the paint
  // if it had reached nothing.
  expect(new Set(materials)).toEqual(new Set([colorPaintMat(0x2060c0), CAR_MATS.carbon]));
});

test("factory pipes replace the model's own, sink with the stance, and push a diffuser's fins aside", () => {
  const [stock, low] = (['stock', 'low'] as const).map((stance) => fitted('rb_c180', { ...EVERY_PART, stance }));
  expect(stock.pipes).toHaveLength(4);
  expect(low.pipes[0].y).toBeCloseTo(stock.pipes[0].y - 0.05);
  // The x parts of the two directions are opposite, so one pipe points left and the other right.
  expect(fitted('barra70', EVERY_PART).pipes.map(({ dir }) => dir?.[0])).toEqual([-0.96, 0.96]);

  const corners = (exhaust: string) =>
    kitOf(fitted('falke9', { bumperR: UNICA, exhaust })).reduce(
      (sum, { geometry }) => sum + (geometry.index?.count ?? 0),
      0,
    );
  // Fewer index entries mean fewer triangles: the fins in the way of central pipes are left out.
  expect(corners('center')).toBeLessThan(corners('hood'));
});

test('the far hull keeps a wing and drops the small parts', () => {
  const hull = (fields: Partial<CarLook>) =>
    buildPlayerModel(lookWith({ model: 'carga69', wing: 'none', ...fields }), 'low', { far: true }).far;
  // A missing plain hull counts as infinitely many triangles, so the comparison fails instead of
  // passing by accident.
  expect(hull({ wing: UNICA })?.tris.far).toBeGreaterThan(hull({})?.tris.far ?? Infinity);
  const near = kitOf(fitted('aero', EVERY_PART)).filter(({ userData }) => userData.nearOnly);
  expect(new Set(near.map(({ name }) => name))).toEqual(
    new Set(['kit:bumperR', 'kit:bumperF', 'kit:skirts', 'kit:hood']),
  );
});

test.each(['aero', 'aero930', 'gemass', 'quadrado', 'rb_amarok'])('the parts of %s all face outwards', (model) => {
  const build = fitted(model, EVERY_PART, 'mid');
  const kit = kitOf(build);
  const { min, max } = boxOf(kit);
  // A ray passes through a face that is turned away, and the reverse ray then finds it further out than any other.
  const holes = evenly(min.z, max.z, 60).flatMap((z) =>
    evenly(min.x, max.x, 12).filter((x) => {
      // The first ray starts at y = 3 and looks down, the second at y = −3 and looks up. The
      // millimetre in x keeps them off edges that lie exactly on the sampled lines.
      const [down, up] = [-1, 1].map((way) =>
        new Raycaster(new Vector3(x + 0.001, -3 * way, z), new Vector3(0, way, 0)).intersectObjects(kit),
      );
      // If a top at 0.90 is turned away, the ray from above misses it but the one from below ends
      // there. With the body at 0.80, 0.90 exceeds 0.802 and the place counts as a hole.
      return (
        (up.at(-1)?.point.y ?? 0) > Math.max(down[0]?.point.y ?? 0, build.entry.probeY.hit(x, z, 4, -1) ?? 0) + 0.002
      );
    }),
  );
  expect(holes).toEqual([]);
});

test('slats stand out of the face on both sides', () => {
  const build = fitted('aero', {}, 'mid');
  const kit = new UniquePartBuilder(build);
  kit.begin('bumperF');
  slats(kit, { front: true, mat: 'dark', x: 0.2, y: 0.4, w: 0.2, h: 0.1, n: 3, mirror: true });
  kit.flush();
  const { min, max } = boxOf(kitOf(build));
  // The middle at 0.2 plus half the width of 0.2 gives 0.3, and the mirrored copy gives −0.3.
  expect([min.x, max.x]).toEqual([expect.closeTo(-0.3), expect.closeTo(0.3)]);
  // Ahead is −z, so a smaller z stands further out; the face is measured at the slats' inner edge,
  // 0.2 − 0.1.
  expect(min.z).toBeLessThan(kit.body.faceZ(NOSE, 0.1, 0.4) - 0.01);
});
