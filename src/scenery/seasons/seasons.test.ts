import { Group, Mesh, Raycaster, Scene, Vector3 } from 'three';
import { describe, expect, test, vi } from 'vitest';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import type { QualityTier } from '@/render/quality/gfxOptions';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import type { RouteSegment } from '@/track/routeModel';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { HalloweenDecor } from './halloween/HalloweenDecor';
import { FACE } from './halloween/halloweenShapes';
import { makeDecor } from './makeDecor';
import type { DecorRecord, SeasonDecor } from './SeasonDecor';
import type { Surprise, VisitContext } from './visits';

installCanvas();

const DT = 1 / 20;
const SETS = ['halloween', 'criancas'];
const RECORD: DecorRecord = { set: 'halloween', density: 1, lowDensity: 0.5, particles: 1, lightning: true };
/**
 * The cast hides that only two fields are filled in: a decor that reads any other gets undefined
 * unless the test supplies it.
 */
const OPEN = { type: 'open', shoulder: 1.4 } as RouteSegment;

/**
 * The cast also drops the null that `makeDecor` answers for an unknown set, so pass only names
 * from `SETS`.
 */
const decorOf = (set: string, quality: QualityTier = 'high') =>
  makeDecor({ ...RECORD, set }, quality, 1) as SeasonDecor;
/**
 * Built directly to keep the concrete type, through which tests reach `geo`, `mats`, `riders` and
 * `moonWitch`.
 */
const halloween = () => new HalloweenDecor('high', RECORD, 1, false);

function dress(decor: SeasonDecor, segment: Partial<RouteSegment> = {}, skip = false): Mesh[] {
  const chunks = new Group();
  for (let index = 0; index < 24; index++) decor.decorate(chunks, index, { ...OPEN, ...segment }, skip);
  return drawablesOf(chunks).filter((object) => object instanceof Mesh);
}

/** Drives one race, and answers what was heard when, and the brightest lightning. */
function race(decor: SeasonDecor, seconds: number, at: (time: number) => Partial<VisitContext> = () => ({})) {
  const heard: { sound: Surprise; time: number }[] = [];
  let flash = 0;
  // The clock starts at 0 on each call. After an earlier race on the same decor it therefore jumps
  // back, which is how `RaceWatch` notices a new one.
  for (let time = 0; time < seconds; time += DT) {
    const usual = {
      running: true,
      raceTime: time,
      speed: 60,
      playerX: 0,
      tunnel: 0,
      clearSky: 1,
      calm: false,
      cars: [],
      siren: false,
    };
    // The test's values come last and win. Distance below is taken from the merged speed, so
    // overriding `speed` also changes how far the car travels.
    const ctx = { ...usual, ...at(time) };
    const sound = decor.visit(DT, ctx.speed * DT, ctx);
    if (sound) heard.push({ sound, time });
    flash = Math.max(flash, decor.update(DT, ctx.speed * DT, ctx.tunnel, ctx.calm));
  }
  const timesOf = (wanted: Surprise) => heard.filter(({ sound }) => sound === wanted).map(({ time }) => time);
  // Each sound once and sorted, so a comparison does not depend on the order in which they were
  // heard.
  return { sounds: [...new Set(heard.map(({ sound }) => sound))].sort(), timesOf, flash };
}

const oneTunnel = (time: number) => ({ tunnel: time > 35 && time < 40 ? 1 : 0 });

describe.each(SETS)('the roadside of %s', (set) => {
  test('is the same on every device, and takes none of a run’s random numbers', () => {
    // The first three vertices of each mesh are enough to show a different placement.
    const corners = (meshes: Mesh[]) => meshes.map(({ geometry }) => geometry.attributes.position.array.slice(0, 9));
    const first = corners(dress(decorOf(set)));
    // The spy still calls the real function, and it is set only after the first decor was built,
    // so it counts the second build alone. Three.js draws four numbers for one id.
    const random = vi.spyOn(Math, 'random');
    const decor = decorOf(set);
    const chunks = dress(decor);
    // Only the group that this test hangs the chunks in draws its id.
    expect(random).toHaveBeenCalledTimes(4);
    random.mockRestore();
    expect(corners(chunks)).toEqual(first);
  });

  test.each(['open', 'autobahn', 'city', 'beach'] as const)('keeps every solid thing off the %s road', (type) => {
    const meshes = dress(decorOf(set), { type, shoulder: 3.2 }).filter(({ name }) => !name.startsWith('glow'));
    // Positions are x, y, z in turn, so every third number is an x. Glows were filtered out above,
    // as they are not solid.
    const xs = meshes.flatMap(({ geometry }) => [...geometry.attributes.position.array].filter((_, i) => i % 3 === 0));
    // Without this an empty roadside would pass, since the least of no numbers is Infinity.
    expect(meshes.length).toBeGreaterThan(20);
    expect(xs.reduce((least, x) => Math.min(least, Math.abs(x)), Infinity)).toBeGreaterThan(7.2 + 3.2);
  });

  test('leaves alone tunnels, biomes, lane profiles and chunks with a special', () => {
    const decor = decorOf(set);
    const segments: Partial<RouteSegment>[] = [
      { type: 'tunnel' },
      { type: 'viaduct' },
      { biome: 'neve' },
      { prof: [1] },
    ];
    // The last call uses an ordinary open segment, so only the `skip` flag can keep it empty.
    expect([...segments.flatMap((segment) => dress(decor, segment)), ...dress(decor, {}, true)]).toEqual([]);
  });

  test('has no specks, bulbs or mist at low quality', () => {
    const decor = decorOf(set, 'low');
    expect(drawablesOf(decor.fx)).toEqual([]);
    expect(dress(decor).filter(({ name }) => /^(bulb.|b[PBG]|mist)$/.test(name))).toEqual([]);
  });

  test('warms every material that it shows, and frees all that it made', () => {
    const decor = decorOf(set);
    // Both groups hang in a scene so that the end of the test can see `dispose` take them out
    // again.
    const scene = new Scene().add(decor.fx, decor.extra);
    const shown = [...dress(decor), ...drawablesOf(scene)];
    const warmed = drawablesOf(decor.warm()).map(({ material }) => material);
    expect(shown.filter(({ material }) => !warmed.includes(material))).toEqual([]);

    // `flat` also unpacks a mesh with several materials, and the set counts a shared resource
    // once. The spies must be in place before `dispose` runs.
    const resources = new Set(shown.flatMap(({ geometry, material }) => [geometry, material].flat()));
    const disposals = [...resources].map((resource) => vi.spyOn(resource, 'dispose'));
    decor.dispose();
    expect(disposals.filter(({ mock }) => mock.calls.length === 0)).toEqual([]);
    expect(scene.children).toEqual([]);
  });
});

test('an unknown set is none, and a density is kept within bounds', () => {
  expect(makeDecor({ ...RECORD, set: 'natal' }, 'high', 1)).toBeNull();
  // A density of 0 counts as 1, 5 is cut to 2, and 0.01 is raised to 0.1.
  expect([0, 5, 0.01].map((density) => makeDecor({ ...RECORD, density }, 'high', 1)?.density)).toEqual([1, 2, 0.1]);
});

test('a pumpkin’s face lies outside it, however the pumpkin is turned', () => {
  const { geo } = halloween();
  const [pumpkin, face] = [new Mesh(geo.pumpkinBig), new Mesh(geo.face.translate(0, FACE.y, FACE.forwardM))];
  // Sixteen turns of 0.1 reach 1.6 radians, just past a quarter turn, after which the ribs repeat.
  for (let yaw = 0; yaw < 1.6; yaw += 0.1) {
    pumpkin.rotateY(0.1).updateMatrixWorld();
    for (const [x, y] of [
      [0.09, 0.38],
      [0.01, 0.26],
    ]) {
      // The ray comes from in front and hits are sorted nearest first, so the face must be the
      // first thing met. Without `updateMatrixWorld` the ray would test the pumpkin in its old
      // position.
      const [first] = new Raycaster(new Vector3(x, y, 5), new Vector3(0, 0, -1)).intersectObjects([pumpkin, face]);
      expect(first.object).toBe(face);
    }
  }
});

describe('visitors', () => {
  test('all of Halloween’s come in a long race, each at its time, and start over in the next', () => {
    const decor = halloween();
    for (const { sounds, timesOf, flash } of [race(decor, 200, oneTunnel), race(decor, 200, oneTunnel)]) {
      expect(sounds).toEqual(['bats', 'boo', 'ghost', 'laugh', 'thunder']);
      // One flight only, within half a second of 40, when `oneTunnel` lets the car out.
      expect(timesOf('bats')).toEqual([expect.closeTo(40, 0)]);
      expect(timesOf('ghost')[0]).toBeGreaterThan(90);
      expect(timesOf('ghost')[0]).toBeLessThan(150);
      expect(flash).toBeGreaterThan(0.9);
    }
  });

  test('nothing flashes, flickers or startles a player who asked for calm', () => {
    const decor = halloween();
    const { sounds, flash } = race(decor, 200, (time) => ({ ...oneTunnel(time), calm: true }));
    expect([sounds, flash]).toEqual([['ghost', 'laugh'], 0]);
    // The candles' colour is still exactly the base one after the whole race, so calm leaves no
    // flicker in it.
    expect(decor.mats.face.color.toArray()).toEqual(FACE.colour);
  });

  test.each(SETS)('nobody of %s comes into a tunnel or into the menu', (set) => {
    expect(race(decorOf(set), 200, () => ({ tunnel: 1 })).sounds).toEqual([]);
    expect(race(decorOf(set), 200, () => ({ running: false })).sounds).toEqual([]);
  });

  test('the police are laughed at once in a race at most, and the candles turn green at 300 km/h', () => {
    const decor = halloween();
    // The siren is on for the second half of every 2 s, about a hundred times in this race, yet
    // one laugh is allowed.
    const { timesOf } = race(decor, 200, (time) => ({ tunnel: 0.3, speed: 90, siren: time % 2 > 1 }));
    expect(timesOf('laugh')).toHaveLength(1);
    // The base colour has more red (2.4) than green (1.35), so this holds only if the colour was
    // changed.
    expect(decor.mats.face.color.g).toBeGreaterThan(decor.mats.face.color.r);
  });

  test.each([
    { clearSky: 1, tunnel: 0, shines: true },
    { clearSky: 0, tunnel: 0, shines: false },
    { clearSky: 1, tunnel: 1, shines: false },
  ])('the orange moon with a clear sky of $clearSky, $tunnel in a tunnel: $shines', ({ shines, ...sky }) => {
    const decor = halloween();
    // A race as long as `DT` is a single step.
    race(decor, DT, () => sky);
    expect(decor.moonWitch.moon.visible).toBe(shines);
  });

  test('the balloon is heard once a pass', () => {
    const [first, second] = race(decorOf('criancas'), 230).timesOf('balloon');
    expect(first).toBeGreaterThan(50);
    expect(second - first).toBeGreaterThan(60);
  });

  test('riders sit on the roofs of some cars, never on the police, and leave with the season', () => {
    const decor = halloween();
    // Sixty cars, twenty of each kind, make it likely that chance seats riders on both kinds
    // allowed.
    const kinds = Array.from({ length: 20 }, () => ['sedan', 'truck', 'police'] as const).flat();
    const cars = kinds.map((kind) => ({ kind, build: makeTrafficCar(kind, 0) }));
    race(decor, 2, () => ({ cars }));
    const riders = decor.riders?.riders.map(({ mesh }) => mesh) ?? [];
    const seats = riders.map((mesh) => [
      cars.find(({ build }) => build.group === mesh.parent)?.kind,
      mesh.position.y > 2.6,
    ]);
    // Strings, because a set compares arrays by identity. A rider on a police car, or on no car,
    // would add another entry, and the height shows that trucks seat theirs above 2.6 and sedans
    // do not.
    expect(new Set(seats.map(String))).toEqual(new Set(['sedan,false', 'truck,true']));
    expect(riders.length).toBeLessThan(16);
    decor.dispose();
    expect(riders.filter(({ parent }) => parent)).toEqual([]);
  });
});
