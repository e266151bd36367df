import { Group } from 'three';
import { expect, test, vi } from 'vitest';
import { CameraRig } from '@/player/camera/CameraRig';
import { SkidMarks } from '@/render/effects/smoke/SkidMarks';
import { effectCar } from '../../../tests/support/cars/effectCar';
import { carAt, hold } from '../../../tests/support/driving/bareCar';
import { handleBangs } from '../audio/engineEvents';
import type { Game } from '../Game';
import { BurnoutState } from './burnout';
import { markRemoteTyres } from './remoteTyres';
import { measureTyreWork, TyreMarks, updateSkid } from './tyreMarks';

vi.mock('../audio/engineEvents', () => ({ handleBangs: vi.fn() }));
// The game built below has no audio, so the squeal must not reach the real voice.
vi.mock('@/sound/world/worldVoices', () => ({ setTireSlip: vi.fn() }));

/**
 * Holds just what these tests touch. `perfRun` makes `updateSkid` active without drift tyres, and
 * the car gets a model because `markRoad` lays nothing without one.
 */
function crawling(): Game {
  const game = {
    state: 'running',
    run: { perfRun: true },
    settings: { threeStep: true },
    tick: { rpmOverride: null },
    player: Object.assign(carAt(11), { model: { ...effectCar(), headLights: [], tailLights: [] } }),
    rig: new CameraRig(2),
    remotes: { cars: [] },
    effects: { skid: new SkidMarks(), tyres: new TyreMarks(), burn: new BurnoutState() },
  };
  return game as unknown as Game;
}

function press(game: Game, seconds: number, brake: boolean, boost: boolean): void {
  // A burnout is asked for by brake and nitro together; letting go of the brake alone is what
  // launches it.
  game.effects.burn.burnIn = brake && boost;
  const afterStep = (dt: number) => updateSkid(game, dt, game.player.speed);
  hold(game.player, seconds, { brake, boost }, { target: 46, afterStep });
}

// Worked from the constants: nitro at 40 m/s gives (58 - 40) / 38 = 0.474 smoke, 0.35 of that as
// marks and 0.8 of it as squeal. Braking at 60 m/s locks by 0.7, so the smoke is 0.8 * 0.7 = 0.56.
test.each([
  { doing: 'cruising', car: { speed: 50, pedal: 1 }, smoke: 0, mark: 0, squeal: 0 },
  { doing: 'nitro at 40 m/s', car: { speed: 40, boosting: true }, smoke: 0.474, mark: 0.166, squeal: 0.379 },
  { doing: 'nitro at speed', car: { speed: 80, boosting: true }, smoke: 0.06, mark: 0, squeal: 0 },
  { doing: 'pulling away', car: { speed: 15, pedal: 1 }, smoke: 0.3, mark: 0.105, squeal: 0.21 },
  { doing: 'braking hard', car: { speed: 60, braking: true }, smoke: 0.56, mark: 0.245, squeal: 0 },
])('the tyres of a car $doing', ({ car, smoke, mark, squeal }) => {
  const work = new TyreMarks();
  measureTyreWork(Object.assign(carAt(0), car), new BurnoutState(), work);
  expect([work.smoke, work.mark, work.squeal]).toEqual([smoke, mark, squeal].map((value) => expect.closeTo(value)));
});

test.each([
  [0.4, 0],
  [1, 0.85],
])('a burnout held for %f s launches at %f, for as long as the nitro is held', (heldS, level) => {
  const game = crawling();
  press(game, heldS, true, true);
  press(game, 0.5, false, true);
  expect(game.effects.burn.burnLaunch).toBeCloseTo(level);
  press(game, 0.4, false, false);
  expect(game.player.body.burnout).toBe(0);
});

test('a burnout smokes, revs and pops, and ends with the race', () => {
  const game = crawling();
  // Calls counted in the burnouts of earlier tests would otherwise pass for pops of this one.
  vi.mocked(handleBangs).mockClear();
  press(game, 1, true, true);
  expect(game.effects.skid.smoke.mesh.count).toBeGreaterThan(30);
  expect(game.tick.rpmOverride).toBeGreaterThan(0.84);
  expect(vi.mocked(handleBangs).mock.calls.length).toBeGreaterThan(3);

  // Any state but running or countdown ends the burnout, even with both pedals still held.
  Object.assign(game, { state: 'crashing' });
  press(game, 0.1, true, true);
  expect([game.player.body.burnout, game.effects.burn.burnHeld]).toEqual([0, 0]);
});

// Losing 1 m/s in 1/60 s is 60 m/s², well over the limit of 14, so the wheels lock. The nitro case
// starts at 40 because a drop from 60 would count as braking and hide the nitro's smoke.
test.each([
  { doing: 'cruises', car: { showV: 60 }, smoke: 0, mark: 0 },
  { doing: 'brakes hard', car: { showV: 59 }, smoke: 0.48, mark: 0.21 },
  { doing: 'burns nitro at 40 m/s', car: { showV: 40, boosting: true }, from: 40, smoke: 0.474, mark: 0.166 },
  { doing: 'launches on drift tyres', car: { showV: 60, w: 55 }, smoke: 0.667, mark: 0.194 },
  { doing: 'is out of sight', car: { showV: 59, group: new Group() }, hidden: true },
])('another car that $doing', ({ car, from = 60, hidden, smoke, mark }) => {
  const game = crawling();
  const other = { showV: from, w: 0, boosting: false, outAt: -1, group: new Group() };
  Object.assign(game.remotes, { cars: [other] });
  const emit = vi.spyOn(game.effects.skid, 'emit');
  // The first step only records the car's speed; the second has something to compare it with.
  markRemoteTyres(game, 1 / 60, 50);
  emit.mockClear();
  Object.assign(other, car);
  other.group.visible = !hidden;
  markRemoteTyres(game, 1 / 60, 50);
  // `markRemoteTyres` hands the same object to both wheels, and the spy keeps a reference to it.
  // The first call therefore shows the right wheel's x, 0.75, and not -0.75.
  const [sample] = emit.mock.calls.map((call) => call[1]);
  if (!smoke) expect(sample).toBeUndefined();
  else
    expect(sample).toMatchObject({ smoke: expect.closeTo(smoke, 2), mark: expect.closeTo(mark, 2), x: 0.75, z: 1.4 });
});
