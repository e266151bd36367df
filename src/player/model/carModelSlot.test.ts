/*
 * Checks look changes, detail switching, lights, phasing and wheel previews on a real `PlayerCar`,
 * with only the body fetch and the model builder mocked. The mocks log their work in `built` and
 * `bodies`, and `body` decides when a fetched body arrives; the tests share all three, and they
 * are reset before each one. A look request makes its job in a microtask after that body settles,
 * so a test sets `body` before it calls `setLook`, then lets `finishBuilds` run the job. Tests
 * that need a finished car at once take it from `mounted`, whose own build is the first entry in
 * `built`.
 */
import { BoxGeometry, Color, Group, Mesh, MeshBasicMaterial, PerspectiveCamera, Vector3 } from 'three';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { finishAllJobs, runSync } from '@/base/loading/slicedJobs';
import type { BuiltCar } from '@/cars/build/builtCar';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { brakeMat, headOffMat, tailOffMat } from '@/cars/paint/lampMaterials';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { hold } from '../../../tests/support/driving/bareCar';
import {
  setFarolClaridade,
  setFlash,
  setHeadColor,
  setLampFacing,
  setLightDim,
  setLightsOff,
  setLobbyGlare,
  setShown,
  setStudio,
  showLaserOnly,
  tickLights,
} from '../carLights';
import { PlayerCar } from '../PlayerCar';
import { completeShown, flushLook, mountCar, setBuildPace, setLook, showing, wearNewLook } from './carModelSlot';
import { raceSpare, syncDetail } from './raceCopy';
import { previewCamber, previewSpacer } from './wheelPreview';
import { phaseMaterial, setPhasing } from './wornModel';

/**
 * Model, paint and tier of each box car in build order. A build that fails throws before it gets
 * here, so it leaves no entry.
 */
const built: string[] = [];
let bodies = 0;

/**
 * The offset is baked into the vertices while the mesh itself stays at the origin, so positions
 * must be read from the geometry. The first vertex lies at x + 0.1.
 */
function box(x: number, z: number): Mesh {
  return new Mesh(new BoxGeometry(0.2, 0.2, 0.2).translate(x, 0, z), new MeshBasicMaterial());
}

/** A few boxes in place of the real builder; the paint `broken` fails. */
function* boxCar(look: CarLook, tier: string): Generator<void, BuiltCar> {
  // Splits the build into two steps, so that a test can stop between them and the paint failure
  // comes from a job already under way.
  yield;
  if (look.paint === 'broken') throw new Error('no such paint');
  const [body, tail, glow, reflection] = [0, 2, 2, 3].map((z) => box(0, z));
  // Lopsided on purpose of the beam test: the middle of -0.6 and 0.8 is 0.1, so a beam merely
  // centred on the car would not pass. The front faces lie at z = -1.9 - 0.1 = -2.
  const headLights = [box(-0.6, -1.9), box(0.8, -1.9)];
  // Front axle first and left before right, so `wheels[0]` is the front left wheel at x = -0.8.
  const wheels = [-1.3, 1.3].flatMap((z) => [-0.8, 0.8].map((x) => new Group().translateX(x).translateZ(z)));
  const calipers = new Group().add(box(0.8, 1.3));
  const group = new Group().add(body, tail, glow, reflection, calipers, ...headLights, ...wheels);
  group.name = `${look.model} ${look.paint} ${tier}`;
  built.push(group.name);
  const neon = { neonColor: new Color(0, 0, 1), neonRgb: false, neonFx: 0 } as const;
  const sizes = { wheelR: 0.33, length: 4.3, width: 2, spacer: { now: 0, max: 0.05, calipers } };
  return {
    group,
    paintMeshes: [body],
    headLights,
    tailLights: [tail],
    glow,
    reflection,
    wheels,
    pipes: [],
    ...neon,
    ...sizes,
  };
}

// Vitest hoists this call above the imports, so the factory may touch `bodies`, `boxCar` and
// `runSync` only inside functions that run later.
vi.mock('@/cars/build/buildPlayerModel', () => ({
  *buildBodySteps() {
    // Counts when the first step runs, not when the generator is made, so a job cancelled before
    // its first step adds nothing.
    bodies++;
    yield;
  },
  buildPlayerModelSteps: (look: CarLook, tier: string) => boxCar(look, tier),
  buildPlayerModel: (look: CarLook, tier: string) => runSync(boxCar(look, tier)),
}));
let body = Promise.resolve();
// Reads `body` at each call, so a promise assigned by a test counts for the requests made after
// it.
vi.mock('@/cars/body/bodyCache', () => ({ hasBody: () => false, preloadBody: () => body }));

const lookOf = (changes: Partial<CarLook>): CarLook => ({ ...LOOK_DEFAULTS, ...changes });

/**
 * Without `deferred` the mount flushes the build before it returns, which is why `car.model` can
 * be taken as present. A broken paint ends in the default car here.
 */
function mounted(changes: Partial<CarLook> = {}) {
  const car = new PlayerCar();
  mountCar(car, lookOf(changes), { headlight: true });
  return { car, model: car.model as BuiltCar };
}

/**
 * The job does not exist until the settled body's callback has run, so one microtask must pass
 * first; otherwise there would be nothing to finish.
 */
async function finishBuilds(): Promise<void> {
  await Promise.resolve();
  finishAllJobs();
}

beforeEach(() => {
  built.length = bodies = 0;
  // Some tests leave a body that never settles, which would block the builds of the next test.
  body = Promise.resolve();
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

describe('changing the look', () => {
  test('a deferred car is unseen and unlit until its shaders are ready, and then slides in', async () => {
    const car = new PlayerCar();
    let compiled = () => {};
    mountCar(car, LOOK_DEFAULTS, { headlight: true, deferred: true });
    car.slot.prepare = () => new Promise<void>((resolve) => (compiled = resolve));
    setBuildPace(car, true);
    await finishBuilds();
    expect([car.visual.parent, car.lights.spot.intensity]).toEqual([null, 0]);
    compiled();
    // `ready` settles at the end of `show`, so after this wait the car is in the scene and its
    // arrival has been set to begin.
    expect(await car.slot.ready).toBe(true);
    hold(car, 0.55);
    expect([car.visual.position.z, car.lights.spot.intensity]).toEqual([expect.closeTo(7 / 8), 30]);
  });

  test('a colour tapped while the body is being built does not begin it anew, and is the one that comes', async () => {
    const car = new PlayerCar();
    mountCar(car, lookOf({ paint: 'red' }), { headlight: true, deferred: true });
    await Promise.resolve();
    // A deadline of 0 runs a single step, which leaves the body half built. Green and blue then
    // only replace `slot.want`, and the build reads that once the body is done.
    wearNewLook(car, 0);
    for (const paint of ['green', 'blue']) setLook(car, lookOf({ paint }));
    await finishBuilds();
    expect([bodies, built]).toEqual([1, ['aero blue high']]);
    expect(showing(car, lookOf({ paint: 'blue' }))).toBe(true);
  });

  test('only the last of two requests is built, the old model is released, and a tow strap needs no build', async () => {
    const { car, model } = mounted();
    const released = vi.spyOn(model.paintMeshes[0].geometry, 'dispose');
    setLook(car, lookOf({ paint: 'red' }));
    await Promise.resolve();
    setLook(car, lookOf({ paint: 'blue' }));
    await finishBuilds();
    // Only the strap differs from the blue car on screen, so the shown order is relabelled and no
    // job is made.
    setLook(car, lookOf({ paint: 'blue', ts: 'f01' }));
    expect(showing(car, lookOf({ paint: 'blue', ts: 'f01' }))).toBe(true);
    expect(built).toEqual(['aero black high', 'aero blue high']);
    expect([released.mock.calls.length, model.group.parent]).toEqual([1, null]);
  });

  test('a car that stood before its sound kit was switched on is built once more', async () => {
    const { car } = mounted({ sx: 'a0a20' });
    // With the switch off the car still lacks its kit, so nothing happens. Turning it on lowers
    // the count from 1 to 0 and causes the one rebuild; the third pass finds nothing lacking.
    for (const on of [false, true, true]) {
      takeLaunchSwitches({ escape2: on });
      completeShown(car);
      await finishBuilds();
    }
    expect(built).toHaveLength(2);
  });

  test('a run that starts before a new car has its body waits for it, and never cuts it on the spot', async () => {
    const { car, model } = mounted();
    let arrive = () => {};
    body = new Promise((resolve) => (arrive = resolve));
    setLook(car, lookOf({ paint: 'red' }));
    expect([wearNewLook(car), car.model]).toEqual([false, model]);
    arrive();
    // `setLook` attached its callback to this promise first, so the job exists by the time the
    // test goes on.
    await body;
    // Now that the race has its frames.
    expect(car.slot.job).toMatchObject({ sliceMs: 8 });
    // One step for the body, and two for the box car.
    expect([1, 2, 3].map(() => wearNewLook(car, 0))).toEqual([false, false, true]);
    expect(showing(car, lookOf({ paint: 'red' }))).toBe(true);
  });

  test('a run that starts while the first car arrives and another is on its way has a car on the road', async () => {
    const car = new PlayerCar();
    // Shaders that never finish keep the first model built but out of the scene, and the red car's
    // body never comes either. `wearNewLook` must then show the model it has.
    car.slot.prepare = () => new Promise(() => {});
    mountCar(car, LOOK_DEFAULTS, { headlight: true, deferred: true });
    await finishBuilds();
    body = new Promise(() => {});
    setLook(car, lookOf({ paint: 'red' }));
    expect([wearNewLook(car), car.visual.parent]).toEqual([false, car.root]);
  });

  test('a first car that comes after the start is at once in its place', async () => {
    const car = new PlayerCar();
    mountCar(car, LOOK_DEFAULTS, { headlight: true, deferred: true });
    setBuildPace(car, true);
    // Marks the order as late before its job exists. That cancels the slide-in which the visible
    // menu would otherwise give, so `arriveT` stays at 1.
    expect(wearNewLook(car)).toBe(false);
    await finishBuilds();
    expect([await car.slot.ready, car.body.arriveT]).toEqual([true, 1]);
  });

  test('a car has its own power again when its player thinks better of a stronger one', () => {
    const { car } = mounted();
    // Nothing is built here: power follows the wanted car at once, and asking for the shown model
    // again drops the want and falls back to that car's power.
    const powers = ['hiperion', 'aero'].map((model) => {
      setLook(car, lookOf({ model }));
      return car.power.hyper;
    });
    expect(powers).toEqual([true, false]);
  });

  test('a failed build keeps the current model, and a failed first build gives the default car', async () => {
    const { car, model } = mounted({ paint: 'red' });
    setLook(car, lookOf({ paint: 'broken' }));
    await finishBuilds();
    setLook(car, lookOf({ paint: 'broken' }));
    // Lets the job be made, so that `flushLook` meets the failure in a running job. The first
    // failure came through the sliced run, and the last one below comes from the direct build in
    // `mounted`.
    await Promise.resolve();
    flushLook(car);
    expect(car.model).toBe(model);
    expect(showing(car, lookOf({ paint: 'red' }))).toBe(true);
    expect(showing(mounted({ paint: 'broken' }).car, LOOK_DEFAULTS)).toBe(true);
  });
});

test('the race copy takes over below 400 px, once its shaders are ready, and leaves at 440', async () => {
  const { car } = mounted();
  // At 90 degrees and 1 m away the view is 2 m high, just the width of the box car, so
  // `viewportHeight` equals the car's width in pixels.
  const camera = new PerspectiveCamera(90);
  camera.position.set(0, 0.6, 1);
  const wornAt = async (...widthsPx: number[]) => {
    const tiers = [];
    for (const widthPx of widthsPx) {
      car.raceCopy.viewportHeight = widthPx;
      syncDetail(car, camera, true);
      await finishBuilds();
      tiers.push(car.model?.group.name.split(' ')[2]);
    }
    return tiers;
  };
  car.raceCopy.raceHold = () => true;
  expect(await wornAt(420, 390, 390)).toEqual(['high', 'high', 'high']);
  expect(raceSpare(car)?.name).toBe('aero black mid');
  car.raceCopy.raceHold = () => false;
  // Between 400 and 440 the car keeps whichever model it wears: 430 stays on the copy when coming
  // from 390, and 410 stays on the full model when coming from 441.
  expect(await wornAt(390, 430, 441, 410, 390)).toEqual(['mid', 'mid', 'high', 'high', 'mid']);
  setLook(car, lookOf({ paint: 'red' }));
  flushLook(car);
  expect(car.visual.getObjectsByProperty('name', 'aero black mid')).toEqual([]);
  // Black high, black mid and red high: going back and forth between the two black models built
  // nothing new.
  expect(built).toHaveLength(3);
});

describe('lights', () => {
  test('the beam starts at the lamps and stays flat while the body dives under braking', () => {
    const { car, model } = mounted();
    const { beam } = car.lights;
    expect([beam.position.x, beam.position.z]).toEqual([expect.closeTo(0.1), expect.closeTo(-2 - 13.5)]);
    car.speed = 50;
    hold(car, 0.5, { brake: true });
    expect(model.tailLights[0].material).toBe(brakeMat);
    expect(car.visual.rotation.x).toBeLessThan(-0.02);
    // Two points 28 m apart at the same height. If the beam took on the body's dive of at least
    // 0.02 rad, they would differ by more than half a metre.
    for (const z of [-14, 14]) expect(beam.localToWorld(new Vector3(0, 0, z)).y).toBeCloseTo(0.05, 6);
  });

  test('the flasher blinks at 6 Hz even with the lights off, and leaves them as they were', () => {
    const { car, model } = mounted();
    setFarolClaridade(car, { ...car.lights.farol, dist: 120 });
    setLightsOff(car, true);
    setLampFacing(car, 1);
    setFlash(car, true);
    const blink = () => {
      tickLights(car, 0.05);
      return car.lights.spot.intensity;
    };
    // At 6 Hz a half period is about 0.083 s, so samples at 0.05, 0.10, 0.15 and 0.20 s fall on,
    // off, off and on again.
    expect(Array.from({ length: 4 }, blink)).toEqual([70, 0, 0, 70]);
    setFlash(car, false);
    expect(car.lights).toMatchObject({ spot: { intensity: 0, distance: 120 }, beam: { visible: false } });
    expect([model.headLights[0].material, model.tailLights[0].material]).toEqual([headOffMat, tailOffMat]);
  });

  test('the laser goes off with the lights, can come back alone, and only on a car that has one', () => {
    const { car, model } = mounted();
    setLightsOff(car, true);
    expect(showLaserOnly(car)).toBe(false);
    model.laser = box(0.6, -2);
    // The laser was added after the first call, so the lights are switched off again to reach it.
    // The array below is read from left to right, before and after the laser comes back.
    setLightsOff(car, true);
    expect([model.laser.visible, showLaserOnly(car), model.laser.visible]).toEqual([false, true, true]);
    expect([car.lights.spot.intensity, showLaserOnly(car)]).toEqual([0, false]);
  });

  test('a hidden car and one in the studio give no light, and dimming comes back with them', () => {
    const { car } = mounted();
    const light = () => car.lights.spot.intensity + car.lights.rearFill.intensity;
    setLightDim(car, 0.5);
    setShown(car, false);
    expect(light()).toBe(0);
    setShown(car, true);
    // The spot gives 15, half of its full 30, so the dimming set before the car was hidden has
    // survived.
    expect(light()).toBe(15 + 9);
    setStudio(car, true);
    expect([light(), car.lights.beam.visible]).toEqual([0, false]);
  });

  test('in the lobby two short beams replace the headlight, and the lamps are dimmed', () => {
    const { car } = mounted();
    setHeadColor(car, 0xffffff);
    setLobbyGlare(car, true);
    const { beam, headLampMat, lobbyBeams, spot } = car.lights;
    expect([spot.intensity, beam.visible, lobbyBeams.right.visible]).toEqual([0, false, true]);
    expect(headLampMat.color.r).toBeCloseTo(2.6 * 0.27);
  });
});

test('only the phantom phases, and it gets its own materials back', () => {
  // Answers for the body first and the tail light second; on the phantom only the body changes
  // material.
  const phased = (model: BuiltCar) =>
    [...model.paintMeshes, ...model.tailLights].map((mesh) => mesh.material === phaseMaterial);
  const [plain, phantom] = [mounted(), mounted({ model: 'fantasma' })];
  for (const { car } of [plain, phantom]) setPhasing(car, true);
  expect([phased(plain.model), phased(phantom.model)]).toEqual([
    [false, false],
    [true, false],
  ]);
  setPhasing(phantom.car, false);
  expect(phased(phantom.model)).toEqual([false, false]);
});

test('wheel previews do not add up, and the calipers go with the wheels', () => {
  const { model } = mounted();
  // The repeated 10 would show any adding up. The wheel must end at -0.8 - 0.05, the spacer's
  // maximum, tilted by 10 degrees or 0.1745 rad, and the caliper's first vertex moves from 0.9 to
  // 0.95.
  for (const offset of [4, 10, 10]) {
    previewSpacer(model, offset);
    previewCamber(model, offset, 0.01);
  }
  const [left] = model.wheels;
  const caliper = model.spacer.calipers?.children[0] as Mesh;
  expect([left.position.x, left.position.y, left.rotation.z, caliper.geometry.attributes.position.getX(0)]).toEqual(
    [-0.85, 0.34, -0.1745, 0.95].map((value) => expect.closeTo(value, 3)),
  );
});
