/*
 * Runs the roster, the incoming states and the frame update together on one RemoteCars and checks
 * what ends up in the scene. Players are set up first, `report` then feeds states, and `run` steps
 * frames until the effect should show. Several tests look just before and just after a time limit,
 * so the length of each `run` matters. Work that waits for a promise moves on only when a test
 * yields to the event loop.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { lookFrom } from '@/cars/owned/pageLooks';
import { ENGINE_KIT_ITEM } from '@/cars/upgrades/engineKitCode';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import type { RemoteCarState, RosterEntry } from '../relay/relayRecords';
import { playerGlowColor } from './look/playerGlow';
import { RemoteCars } from './RemoteCars';
import { updateRemotes } from './remoteFrame';
import { addRemote, clearRemotes, rejoinRemotes, removeRemote, setupRemotes } from './remoteRoster';
import { findRemote, markOut, receiveState, remoteObstacles, setHazard } from './remoteStates';

installCanvas();

const ME = 1;
const DT = 1 / 60;

let remotes: RemoteCars;

// Tests change settings such as `lite`, `watchId` and `fadeLevel` on this object, so a shared one
// would carry them into the next test.
beforeEach(() => {
  remotes = new RemoteCars();
});

function player(id: number, more: Partial<RosterEntry> = {}): RosterEntry {
  return { id, name: `P${id}`, look: lookFrom({ model: 'aero' }), owned: [], slot: id - 1, ...more };
}

/**
 * With `v` at 0 a car has no speed to be carried on by, so the distances in the tests stay as
 * reported.
 */
const still = { x: 0, v: 0, b: false, st: 'run', f: false, hc: 0, w: 0, a: 0, h: 0, l: 0, ka: null } as const;

function report(id: number, d: number, more: Partial<RemoteCarState> = {}): void {
  receiveState(remotes, { ...still, id, d, ...more });
}

/** By the page's clock, in a pause of which nothing moves. */
function run(seconds: number, myD = 0): void {
  // Stopping at half a frame absorbs the rounding of repeated subtraction: `run(DT)` is exactly
  // one frame, where a comparison with 0 could add a stray one to longer runs.
  for (let left = seconds; left > DT / 2; left -= DT) updateRemotes(remotes, DT, myD, Number.NaN);
}

/**
 * The ids come in the order of `remotes.cars`, not by distance, which is why a car that wins a
 * place late can still be listed last.
 */
const idsOf = (shown: (car: RemoteCars['cars'][number]) => boolean) => remotes.cars.filter(shown).map(({ id }) => id);
const shownIds = () => idsOf(({ group }) => group.visible);

/** One player every ten metres, the first one nearest. */
function lineUp(count: number): void {
  // One player more than `count`, because player 1 is this client and gets no car. Player 2 then
  // stands at 10 m, player 3 at 20 m, and so on.
  setupRemotes(
    remotes,
    Array.from({ length: count + 1 }, (_, nth) => player(nth + 1)),
    ME,
    0,
  );
  for (let nth = 1; nth <= count; nth++) report(nth + 1, 10 * nth);
  run(0.5);
}

describe('which cars are drawn', () => {
  test('the nearest eight, and the one that is watched wherever it is', () => {
    lineUp(9);
    expect(shownIds()).toEqual([2, 3, 4, 5, 6, 7, 8, 9]);
    expect(idsOf(({ listed }) => listed)).not.toContain(10);
    remotes.watchId = 10;
    run(DT);
    expect(shownIds()).toContain(10);
  });

  test('four in the lite mode, where a place goes to another car only for 15 m, and not at once', () => {
    remotes.lite = true;
    lineUp(5);
    expect(shownIds()).toEqual([2, 3, 4, 5]);
    // Player 5 holds the last place at 40 m. At 30 m player 6 is only 10 m nearer, so even two
    // seconds change nothing; at 20 m it gains 20 m and takes the place after a wait.
    report(6, 30);
    run(2);
    expect(shownIds()).toEqual([2, 3, 4, 5]);
    report(6, 20);
    run(0.2);
    expect(shownIds()).toEqual([2, 3, 4, 5]);
    run(1.5);
    expect(shownIds()).toEqual([2, 3, 4, 6]);
    markOut(remotes, 2);
    run(1.6);
    expect(shownIds()).toEqual([3, 4, 5, 6]);
  });

  test('none beyond the horizon, nor one that has been out for a moment, until it runs again', () => {
    lineUp(3);
    report(2, 520);
    report(3, -330);
    run(1);
    expect(shownIds()).toEqual([4]);
    // A crashed car stays for a moment: it is still drawn after 1.4 s and gone after 1.6 s. One
    // running state brings it back in the next frame.
    report(4, 30, { st: 'crash' });
    run(1.4);
    expect(shownIds()).toEqual([4]);
    run(0.2);
    expect(shownIds()).toEqual([]);
    report(4, 30);
    run(DT);
    expect(shownIds()).toEqual([4]);
  });
});

test('a rejoin keeps the cars that look the same, wherever they now start, and no others', () => {
  setupRemotes(remotes, [player(ME), player(2), player(3), player(4)], ME);
  expect(remotes.cars.map(({ vis }) => vis.d)).toEqual([0, 0, 0]);
  // The objects themselves are kept for comparison, since equal ids would not tell a kept car from
  // one built anew.
  const [second, third] = remotes.cars;
  const repainted = player(3, { look: lookFrom({ model: 'aero', paint: 'red' }) });
  rejoinRemotes(remotes, [player(ME), player(2, { slot: 9 }), repainted, player(5, { slot: 5 })], ME, null);
  expect(remotes.cars.map(({ id }) => id)).toEqual([2, 3, 5]);
  expect([findRemote(remotes, 2) === second, findRemote(remotes, 3) === third]).toEqual([true, false]);
  // The cars of the first setup all start at 0 whatever their slot; the rejoin passes null, and
  // slot 5 then puts the new car at -10.
  expect(findRemote(remotes, 5)?.vis.d).toBe(-10);
});

test('somebody wears only what they own', () => {
  // Both players send the same look, so any difference comes from `owned`.
  const look = lookFrom({ model: 'aero', plateText: 'MEU', neon: 'sakura' });
  addRemote(remotes, player(2, { look }));
  addRemote(remotes, player(3, { look, owned: ['plate:custom', 'neon:sakura'] }));
  expect(remotes.cars.map((car) => [car.look.plateText, car.model.neonFx])).toEqual([
    ['', 0],
    ['MEU', 1],
  ]);
});

test('a computer driver that looks like a player is shown where the road lets it be', () => {
  remotes.botLim = (_, x) => Math.min(x, 1);
  const bot = true;
  setupRemotes(remotes, [player(ME), player(2, { bot }), player(3, { bot, hb: true })], ME, 0);
  // Both report 3, but only the driver that also has `hb` goes through `botLim`, which gives
  // min(3, 1) = 1.
  for (const id of [2, 3]) report(id, 10 * id, { x: 3 });
  run(1);
  expect(remotes.cars.map(({ group }) => Math.round(group.position.x))).toEqual([3, 1]);
});

test('an engine kit smokes for everybody, except in the lite mode', () => {
  const look = lookFrom({ model: 'aero', k3s: '00001' });
  setupRemotes(remotes, [player(ME), player(2, { look, owned: [ENGINE_KIT_ITEM] }), player(3)], ME, 0);
  // Undefined means that the car has no smoke at all, false that its smoke exists but is hidden.
  const smoking = () => remotes.cars.map(({ smoke }) => smoke?.group.visible);
  for (const id of [2, 3]) report(id, 10 * id);
  run(0.5);
  expect(smoking()).toEqual([true, undefined]);
  remotes.lite = true;
  run(DT);
  expect(smoking()).toEqual([false, undefined]);
});

test('the full car takes its place once it is compiled, and one whose driver has left never does', async () => {
  let compiled = (): void => {};
  setupRemotes(remotes, [player(ME), player(2), player(3)], ME, 0);
  const [staying, leaving] = remotes.cars;
  remotes.prepare = () =>
    new Promise<void>((resolve) => {
      // Each call chains its resolver behind the earlier ones, so one `compiled()` settles all
      // promises handed out so far, and none settles before that.
      const before = compiled;
      compiled = () => {
        before();
        resolve();
      };
    });
  const settle = async () => {
    // Every turn lets waiting promise callbacks run, then draws a frame, finishes the queued jobs
    // and releases the compiling, as each stage may start the next.
    for (let turn = 0; turn < 20; turn++) {
      await new Promise(setImmediate);
      updateRemotes(remotes, DT, 0, Number.NaN);
      finishAllJobs();
      compiled();
    }
  };
  await vi.waitFor(() => expect(remotes.builds.jobs).toHaveLength(2));
  updateRemotes(remotes, DT, 0, Number.NaN);
  finishAllJobs();
  expect([staying.pending, staying.standIn]).toEqual([true, null]);
  // The driver leaves while the compiling is still held back, so its result arrives for a car that
  // is already gone.
  removeRemote(remotes, 3);
  await settle();
  expect([staying.pending, staying.standIn?.group.visible, staying.model.far !== undefined]).toEqual([
    false,
    false,
    true,
  ]);
  expect([leaving.standIn, leaving.group.parent]).toEqual([null, null]);
  clearRemotes(remotes);
  expect(remotes.group.children).toEqual([]);
});

test('the running cars are in the way of the traffic', () => {
  lineUp(3);
  run(2);
  markOut(remotes, 3);
  const obstacles = remoteObstacles(remotes, 5);
  // Seen from 5 m, z is 5 - d: the cars at 10 and 30 m give -5 and -25, and the one at 20 m is
  // out.
  expect(obstacles.map(({ z }) => Math.round(z))).toEqual([-5, -25]);
  clearRemotes(remotes);
  // The array from before is checked again on purpose: clearing empties that same array, so a
  // caller does not hold a copy.
  expect(obstacles).toEqual([]);
});

test('hazard lights go out by themselves, and headlights flash in the colour that was reported', () => {
  lineUp(1);
  const [{ lights }] = remotes.cars;
  setHazard(remotes, 2, false);
  expect(lights.hazard).toBeNull();
  setHazard(remotes, 2, true);
  run(4.9);
  expect(lights.hazard?.on).toBe(true);
  run(0.2);
  expect(lights.hazard?.on).toBe(false);

  // Cloned because the lamp's colour object is changed in place, which would change the reference
  // value too.
  const plain = lights.lamp.color.clone();
  report(2, 10, { f: true, hc: 5 });
  const brightness = new Set<number>();
  for (let frame = 0; frame < 30; frame++) {
    run(DT);
    brightness.add(lights.lamp.color.g);
  }
  // Exactly two values in half a second mean that the flash switches between two levels without
  // fading.
  expect(brightness.size).toBe(2);
  report(2, 10, { hc: 5 });
  run(DT);
  expect(lights.lamp.color.g).toBeGreaterThan(plain.g - 0.5);
  expect(lights.lamp.color.r).toBeLessThan(plain.r);
  expect([1, 2, 3].map((id) => playerGlowColor(id).toString(16))).toEqual(['2fe0ff', 'ffa13d', '4f7bff']);
});

test('a car in the way fades once its see-through materials are compiled, and gets its own ones back', async () => {
  lineUp(1);
  report(2, 0);
  remotes.fadeLevel = 0.5;
  const [car] = remotes.cars;
  const [paint] = car.model.paintMeshes;
  // The car's own material is remembered so that the end can prove it is the same object again,
  // not a lookalike.
  const own = paint.material;
  run(1);
  // `run` never yields, so no promise can settle within it and the car stays at step 4, however
  // long it has been in the way.
  expect(car.fade.step).toBe(4);
  await new Promise(setImmediate);
  run(0.2);
  expect([car.fade.step, paint.material]).toEqual([2, expect.objectContaining({ opacity: 0.5, transparent: true })]);
  report(2, 40);
  run(1);
  expect([car.fade.step, paint.material === own]).toEqual([4, true]);
});
