import { Group } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { lookFrom } from '@/cars/owned/pageLooks';
import { PlayerCar } from '@/player/PlayerCar';
import { loadSettings } from '@/shell/settings/settings';
import { type OtherCar, playShiftPops } from '@/sound/engine/exhaustSounds';
import { playTurboStyle } from '@/sound/engine/turboRelease';
import { setOtherTireSlip } from '@/sound/world/worldVoices';
import { runningAudio } from '../../../tests/support/standIns/fakeAudio';
import type { Game } from '../Game';
import { OtherEngines, updateOtherEngines } from './otherEngines';
import { updateRemoteEngines, watchedSound } from './remoteEngineEvents';

// With `spy` the real functions still run, so the calls are recorded without changing what they
// do.
vi.mock('@/sound/engine/exhaustSounds', { spy: true });
vi.mock('@/sound/engine/turboRelease', { spy: true });
vi.mock('@/sound/world/worldVoices', { spy: true });

const DT = 1 / 60;
const ON_GAS = 3;
const OFF_GAS = 1;

beforeEach(() => void vi.clearAllMocks());

function carAt(id: number, z: number) {
  const group = new Group();
  group.position.set(0, 0, z);
  const exhaust = { afterFire: vi.fn(), shiftFire: vi.fn(), bang: vi.fn() };
  const driving = { st: 'run', showV: 55, boosting: false, snd: ON_GAS, w: 0 };
  return { id, look: lookFrom({ model: 'falke12' }), group, exhaust, ...driving };
}

async function roomOf(...cars: ReturnType<typeof carAt>[]) {
  const game = {
    state: 'running',
    audio: (await runningAudio()).audio,
    settings: { ...loadSettings(), pops: 'off', turbo: 'cone', shiftPops: true, othersCars: true, othersCarsVol: 100 },
    sound: { e2a: null, others: new OtherEngines() },
    player: new PlayerCar(),
    run: { perfRun: true },
    graphics: { micro: false },
    traffic: { cars: [] },
    rivals: { active: [] },
    remotes: { cars, lite: false, watchId: null as number | null },
  };
  const drive = (seconds: number) => {
    // Part of a step counts as a whole one: `drive(DT / 2)` runs exactly one step.
    for (let step = 0; step < seconds / DT; step++) updateRemoteEngines(game as unknown as Game, DT);
  };
  return { game, drive };
}

/**
 * These sound functions take the car's record as their last argument. It is the live record, so
 * its level is read after the drive, not at the call.
 */
const heardIn = (calls: unknown[][]) => calls.map((call) => call.at(-1) as OtherCar);

test('a turbo lets go when its driver lifts, as loud as the car is near, and at 70 m not at all', async () => {
  const cars = [carAt(1, 0), carAt(2, -35), carAt(3, 70)];
  const { drive } = await roomOf(...cars);
  drive(0.5);
  for (const car of cars) car.snd = OFF_GAS;
  drive(0.5);
  // Half the range leaves (1 - 35 / 70) ** 1.5 * 0.85, about 0.3; at 70 m the level is 0 and the
  // release is skipped.
  expect(heardIn(vi.mocked(playTurboStyle).mock.calls).map(({ key, level }) => [key, level])).toEqual([
    ['mp:1', expect.closeTo(0.85)],
    ['mp:2', expect.closeTo(0.3, 2)],
  ]);
});

test('a car that does not report its pedals is on the gas until it slows down, and for a while after its nitro', async () => {
  const car = { ...carAt(1, -10), snd: 0 };
  const { game, drive } = await roomOf(car);
  game.remotes.watchId = 1;
  // Takes `slowing` m/s² off the speed, one step at a time, and returns the last guess about the
  // throttle.
  const onGas = (seconds: number, slowing = 0) => {
    for (let step = 0; step < seconds / DT; step++) {
      car.showV -= slowing * DT;
      drive(DT / 2);
    }
    return watchedSound(game as unknown as Game)?.now.throttle;
  };
  // Slowing by 5 m/s² is beyond the 1.9 that still counts as keeping up, and the last nitro is
  // over 2 s ago.
  expect([onGas(3), onGas(0.5, 5)]).toEqual([true, false]);
  car.boosting = true;
  expect(onGas(0.1, 5)).toBe(true);
  car.boosting = false;
  // The nitro's 2 s of grace cover the first second; after 2.2 s the slowing decides again.
  expect([onGas(1, 5), onGas(1.2, 5)]).toEqual([true, false]);
  expect(car.exhaust.afterFire).toHaveBeenCalledOnce();
});

test('shifts pop and spit fire, burning tyres squeal, and a car that is out does neither', async () => {
  const car = carAt(1, -10);
  const { drive } = await roomOf(car);
  // The first step only notes the gear, since a car without a known last gear cannot shift.
  drive(0.1);
  car.showV = 75;
  car.w = 9;
  drive(0.3);
  expect([playShiftPops, car.exhaust.shiftFire].map((played) => vi.mocked(played).mock.calls.length)).toEqual([1, 1]);
  expect(car.exhaust.bang).toHaveBeenCalled();
  expect(vi.mocked(setOtherTireSlip).mock.lastCall?.[1]).toBeGreaterThan(0.5);
  car.st = 'crash';
  drive(0.1);
  expect(vi.mocked(setOtherTireSlip).mock.lastCall?.[1]).toBe(0);
});

test('in the lite mode only the two nearest engines are heard, and never the watched one twice', async () => {
  const { game, drive } = await roomOf(carAt(1, -50), carAt(2, 5), carAt(3, -20), carAt(4, 90));
  const heard = () => {
    drive(DT / 2);
    // The events step comes first, because the engine list reads the throttle and spool that it
    // works out.
    updateOtherEngines(game as unknown as Game, DT);
    const { list, count } = game.sound.others;
    return list.slice(0, count).map(({ key }) => key);
  };
  expect(heard()).toEqual(['mp:1', 'mp:2', 'mp:3', 'mp:4']);
  game.remotes.watchId = 3;
  expect(heard()).toEqual(['mp:1', 'mp:2', 'mp:4']);
  game.remotes.watchId = null;
  game.remotes.lite = true;
  expect(heard()).toEqual(['mp:2', 'mp:3']);
  game.remotes.watchId = 2;
  // The watched car 2 is nearest but takes no place, so 20 m and 50 m win. The order is that of
  // the room, not of the distance.
  expect(heard()).toEqual(['mp:1', 'mp:3']);
});
