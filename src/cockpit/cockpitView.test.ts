// Driving from inside, in the real game: what comes with the view, and that all of it goes again.
import { Group } from 'three';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import type { Game } from '@/core/Game';
import { updateRig } from '@/player/camera/CameraRig';
import { flushLook, setLook } from '@/player/model/carModelSlot';
import { programIdOf } from '@/render/engineInternals';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { laneX } from '@/track/tuning';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import type { CockpitDirector } from './director/CockpitDirector';
import { displayValues } from './displays/displayMaterials';
// A download takes real time, and would be late on the workbench's clock.
import './passengers/passengerKit';

/**
 * The view from inside is switched on and off in a headless game, and each test checks one thing
 * about it: the state outside the cabin, compiled programs, gauges, head and mirror, or memory.
 * One game and one cockpit director, both fetched in beforeAll, are shared by all tests, so
 * whatever a test changes by hand has to be put back. Before each test the view goes off and the
 * game returns to the menu. Every test then starts with race(), and those that need the player's
 * own cabin call sitDown() after it.
 */
const headless = useHeadlessGame({ params: { tier: 'medium' } });
let game: Game;
let cockpit: CockpitDirector;

const press = (code: string, type = 'keydown') => dispatchEvent(new KeyboardEvent(type, { code }));

/**
 * Geometry ids stand for the body, so exchanged meshes are noticed even when they look alike.
 * Without a model the body is null and the wheels are undefined.
 */
const carState = (model: BuiltCar | null) => ({
  body: model && meshesUnder(model.group).map(({ geometry }) => geometry.id),
  wheels: model?.group.getObjectByName('wheelSet')?.visible,
});

/** All that the view changes outside the cabin. */
function outside() {
  const { player, effects, renderer, rig, audio } = game;
  return {
    ...carState(player.model),
    exhaust: player.exhaust?.inside,
    effects: effects.outside.visible,
    mirrors: renderer.beforeScene,
    camera: rig.cockpit,
    cabin: renderer.cabin,
    muffled: audio.muffle.cabinOn,
  };
}

async function race(): Promise<void> {
  const drive = headless();
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  // The lane to keep clear and the car get the same x; a change of lane has to reach both.
  drive.keepClearAt = game.player.x = laneX(2);
  game.player.speed = 40;
  await drive.advance(0.5);
}

async function sitDown(): Promise<void> {
  cockpit.setEnabled(true);
  // Enabling is only the wish. The cabin is shown some frames later, so tests have to wait for
  // this flag before they look inside.
  await headless().until(() => cockpit.shown);
}

beforeAll(async () => {
  const drive = headless();
  game = drive.game;
  // Both switches are set before the launch configuration is fetched, because the gate exists only
  // if the fetched answer has the cockpit switched on.
  drive.backEnd.setSwitch('cockpit', true);
  drive.backEnd.setSwitch('passageiros', true);
  await fetchLaunch();
  if (!game.ckGate) throw new Error('The switch did not bring the gate.');
  cockpit = await drive.clock.runUntil(game.ckGate.load());
});

beforeEach(async () => {
  cockpit.setEnabled(false);
  if (game.state !== 'menu') game.commands.toMenu();
  await headless().advance(0.1);
});

test('the chase goes on until the cabin is ready, and afterwards all is as it was', async () => {
  const drive = headless();
  await race();
  const before = outside();
  press('KeyI');
  // Compared in every frame of the wait, so a change that comes too early fails even if it would
  // look right once the cabin is there.
  while (!cockpit.shown) {
    expect(outside()).toEqual(before);
    await drive.frame(true);
  }
  await drive.frame(true);
  const inside = outside();
  expect(inside).toMatchObject({ wheels: false, exhaust: true, effects: false, cabin: true, muffled: true });
  expect(inside.body).not.toEqual(before.body);
  expect(game.rig.inCockpit).toBe(true);
  press('KeyI');
  await drive.advance(0.1);
  // The ids of the geometries are part of the comparison: the car must get its former meshes back,
  // and equal copies would not pass.
  expect(outside()).toEqual(before);
});

test('once the cabin is seen nothing of it is left to compile, also when rain begins', async () => {
  const drive = headless();
  await race();
  await sitDown();
  await drive.frame(true);
  // A mesh may carry one material or an array of them, hence the flattening. The result keeps the
  // order of the walk, so a later list can be compared with it entry by entry.
  const programs = () =>
    drawablesOf(cockpit.cabin.parts?.root ?? game.scene).flatMap(({ material }) =>
      [material].flat().map((each) => programIdOf(game.renderer.renderer, each)),
    );
  const compiled = programs();
  expect(cockpit.own.dolls).toHaveLength(1);
  expect(compiled).not.toContain(0);
  for (let frame = 0; frame < 60; frame++) {
    // Set anew before each frame, so the rain stays at its full value whatever the weather does by
    // itself in between.
    game.weather.rainK = 1;
    await drive.frame(true);
  }
  expect(cockpit.rain?.mesh.visible).toBe(true);
  // Equality of the whole list rules out an added material as well as a program that was exchanged
  // for another.
  expect(programs()).toEqual(compiled);
});

test('the needle shows the revs that the engine sounds with, also on the limiter', async () => {
  await race();
  await sitDown();
  const { gauge } = game.audio.engine;
  for (const rpm of [0.3, 0.965]) {
    // The gauge is written by hand and afterCamera is called directly, so no game step comes
    // between to overwrite the revs. The exact comparison below leaves no room for smoothing or
    // rounding.
    Object.assign(gauge, { rpm, limiter: true, n: gauge.n + 1 });
    cockpit.afterCamera(1 / 60);
    expect(displayValues.uDispVals.value.y).toBe(rpm);
  }
});

test('looking back shows the mirror, and the next time what is over the shoulder', async () => {
  const drive = headless();
  await race();
  await sitDown();
  const { camera } = game.rig;
  const ahead = camera.fov;
  press('KeyC');
  await drive.advance(1);
  // In the mirror mode the camera zooms in: its field of view falls below half of what it was when
  // looking ahead.
  expect([cockpit.back.mode, camera.fov < ahead / 2]).toEqual(['mirror', true]);
  press('KeyC', 'keyup');
  // The key is released and the head gets time to return, so that the next press counts as a new
  // look back and not as more of the first.
  await drive.advance(1.5);
  press('KeyC');
  await drive.advance(1);
  expect(cockpit.back.mode).toBe('shoulder');
  // The product is how far the camera points forwards: 1 is straight ahead and -1 straight back.
  // Below -0.5 means more than 120 degrees away from the road ahead; a yaw of 150 degrees without
  // pitch, for instance, gives about -0.87.
  expect(Math.cos(camera.rotation.y) * Math.cos(camera.rotation.x)).toBeLessThan(-0.5);
  press('KeyC', 'keyup');
});

test('the look keys turn the head, which comes back by itself', async () => {
  const drive = headless();
  await race();
  await sitDown();
  press('KeyZ');
  await drive.advance(1);
  // One decimal of precision accepts a difference below 0.05, so anything between about 1.10 and
  // 1.20 passes.
  expect(cockpit.look.yaw).toBeCloseTo(1.15, 1);
  press('KeyZ', 'keyup');
  await drive.advance(1);
  expect(cockpit.look.yaw).toBeCloseTo(0, 1);
});

test('a ride in another car gives that back as it was, too', async () => {
  const drive = headless();
  await race();
  const own = outside();
  const look = { ...game.look, model: 'falke4' };
  const model = buildPlayerModel(look);
  const target = { id: 7, name: 'Bia', look, model, speed: 40, boosting: false, steer: 0, exhaust: { inside: false } };
  const root = new Group().add(model.group);
  const before = carState(model);
  // The game itself goes on racing; only the camera is told that the player watches.
  const ride = () => {
    // The spread makes a new object in every step, but its exhaust is still the one of target.
    // That is why the flag which the cockpit sets can be read from target afterwards.
    cockpit.spectate({ ...target, root });
    // The rig is updated between the two cockpit calls, in the order that their names ask for.
    cockpit.beforeCamera('spectating', 1 / 60);
    updateRig(game.rig, 1 / 60, game.player, 0);
    cockpit.afterCamera(1 / 60);
    return cockpit.shown;
  };
  await drive.until(ride);
  // The last value belongs to the player's own car, whose exhaust must stay as it was while
  // another car is the one sat in.
  expect([target.exhaust.inside, carState(model).wheels, outside().exhaust]).toEqual([true, false, false]);
  expect(carState(model).body).not.toEqual(before.body);
  cockpit.spectate(null);
  expect([target.exhaust.inside, carState(model)]).toEqual([false, before]);
  await drive.advance(0.1);
  expect(outside()).toEqual(own);
});

test('on an upright screen every cabin has its mirror a little higher, also one that takes the place of another', async () => {
  const drive = headless();
  const { camera } = game.rig;
  const { aspect } = camera;
  // How far the mirror hangs above the height its layout gives it; undefined while there is no
  // cabin.
  const lift = () => {
    const { mirror, layout } = cockpit.cabin.parts ?? {};
    return mirror && layout && mirror.position.y - layout.mirrorY;
  };
  await race();
  await sitDown();
  camera.aspect = 0.5;
  await drive.frame(true);
  expect(lift()).toBeCloseTo(0.005, 4);
  const { parts } = cockpit.cabin;
  // Raising the version makes the director build the cabin anew. The wait compares the parts with
  // the old ones, since shown alone may still be true for the former cabin.
  cockpit.choices.overrideVer++;
  await drive.until(() => cockpit.cabin.parts !== parts && cockpit.shown);
  await drive.frame(true);
  expect(lift()).toBeCloseTo(0.005, 4);
  // The camera belongs to the shared game, so the next test would otherwise race on an upright
  // screen.
  camera.aspect = aspect;
});

test('cabins leave nothing behind, nor do cars that are changed around them', async () => {
  const drive = headless();
  await race();
  await sitDown();
  // The road stands still and takes up nothing new. The shared batches would: they grow with what the mirror shows.
  press('KeyP');
  for (const batcher of Object.values(game.batches)) batcher.enabled = false;
  const held = [];
  // Two paints take turns, so from the third round on nothing is new. The last count is held
  // against the second, which is also blue and comes after both paints have been built once.
  for (const paint of ['red', 'blue', 'red', 'blue', 'red', 'blue']) {
    setLook(game.player, { ...game.look, paint });
    flushLook(game.player);
    cockpit.choices.overrideVer++;
    // Two waits are needed: build is also null before the work begins, so waiting only for its end
    // could pass at once with the old cabin.
    await drive.until(() => cockpit.cabin.build !== null);
    await drive.until(() => cockpit.cabin.build === null && cockpit.shown);
    await drive.frame(true);
    const { geometries, textures } = game.renderer.renderer.info.memory;
    held.push(geometries + textures);
  }
  // The game may let go of something of its own meanwhile.
  expect(held.at(-1)).toBeLessThanOrEqual(held[1]);
});
