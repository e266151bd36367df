// @vitest-environment happy-dom
// The slipstream, the detector and the speed cameras, on the real HUD and without a renderer.
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { CareerRun } from '@/career/race/CareerRun';
import { Hud } from '@/hud/Hud';
import { OnlineMatch } from '@/online/match/OnlineMatch';
import { CameraRig } from '@/player/camera/CameraRig';
import { PlayerCar } from '@/player/PlayerCar';
import { playDetector, playDetectorAlert } from '@/sound/cues/gameCues';
import { PoliceManager } from '@/traffic/police/PoliceManager';
import { TrafficManager } from '@/traffic/TrafficManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { installPage } from '../../../tests/support/game/page';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import type { Game } from '../Game';
import { RunState } from '../run/RunState';
import { DetectorState, updateDetector, updateRachaRadar } from './police/radarDetector';
import { DraftState, updateDraft } from './slipstream';

// Mocked so that the detector's sounds can be counted, and because the game below has no audio.
vi.mock('@/sound/cues/gameCues');
installCanvas();

const DT = 0.05;

let game: Game;
let leader: { name: string; x: number; z: number; speed: number; build: { width: number; length: number } };

beforeEach(() => {
  // The mocks are shared by the whole file, and the detector tests count their calls.
  vi.clearAllMocks();
  installPage();
  // The name is markup on purpose: if the toast parsed it, it would be missing from the text that
  // is read back.
  leader = { name: '<img src=x>', x: 0, z: 0, speed: 50, build: { width: 2, length: 4.3 } };
  game = {
    state: 'running',
    worldDistance: 0,
    settings: { detector: true },
    powers: { lightsOff: false },
    route: { blitzes: [5000] },
    rivals: { active: [leader] },
    hud: new Hud(),
    rig: new CameraRig(1),
    player: Object.assign(new PlayerCar(), { x: 0, speed: 62 }),
    run: new RunState(),
    draft: new DraftState(),
    online: new OnlineMatch(),
    detector: new DetectorState(),
    careerRun: new CareerRun(),
    treino: { obstacles: true },
    lenda: { inst: null },
    onb: { active: false },
    traffic: new TrafficManager(),
    police: new PoliceManager(),
  } as unknown as Game;
});

describe('the slipstream', () => {
  /** Answers the speed that the car is pulled to afterwards. */
  function follow(gap: number, seconds: number): number {
    // The gap leaves out the leader's length: a gap of 11 puts it at `z` -15.3, ahead of the
    // player.
    leader.z = -gap - leader.build.length;
    // Rounded, because dividing such fractions may not give a whole number of steps.
    for (let step = 0; step < Math.round(seconds / DT); step++) updateDraft(game, DT, 46);
    return game.player.draftSpeed;
  }

  test('catches after 0.45 s within 26 m, holds to 34 m, and says whose it is as plain text', () => {
    // The calls build on each other. 27 m is too far to catch anything; 0.4 s at 11 m is too
    // short, and 0.1 s more passes 0.45 s. Once caught, the pull survives at 33 m and is gone
    // after a single step at 35 m.
    expect([follow(27, 1), follow(11, 0.4), follow(11, 0.1), follow(33, 1), follow(35, DT)]).toEqual([
      0, 0, 51.8, 57, 0,
    ]);
    expect(elById('toast').textContent).toBe('Vácuo de <img src=x>');
  });

  test.each([
    ['racha', undefined, 0.2],
    ['finish', { rf: 1 }, 0.06],
    ['finish', undefined, 0],
  ])('of another player in a match (%s, ranked %j) fills the nitro by %f a second', (mode, rk, perSecond) => {
    // This rival takes the place of the leader, so the gap given to `follow` has no effect here.
    // At `z` -15 and with a length of 4, it is 11 m away by the same reckoning.
    const group = { position: { x: 0, z: -15 } };
    const rival = { st: 'run', name: 'Bia', group, model: { length: 4 }, showV: 50 };
    Object.assign(game, { online: { mode, match: { mode, rk } }, remotes: { cars: [rival] }, rivals: { active: [] } });
    follow(7, 1);
    // The first second includes the time needed to catch the slipstream. Emptying the nitro here
    // makes the next one a full second of filling.
    game.player.boost = 0;
    follow(7, 1);
    expect(game.player.boost).toBeCloseTo(perSecond);
  });

  test('starts over behind another car, and outlasts the brake by a quarter of a second', () => {
    follow(7, 1);
    // A new name is enough to count as another car, so the 0.45 s start again: 0.4 s gives
    // nothing, and the following second does.
    leader.name = 'outro';
    expect([follow(7, 0.4), follow(7, 1)]).toEqual([0, 50]);
    game.player.braking = true;
    // The entries are worked out from left to right, so `draftSeen` is read after 0.2 s of
    // braking, while the pull still holds. At 0.3 s the quarter of a second is over.
    expect([follow(7, 0.2), game.draft.draftSeen, follow(7, 0.1)]).toEqual([50, false, 0]);
  });
});

// In the last row the roadblock at 5000 m is 200 m away, against 300 m for the cruiser, and it
// decides both band and strength. In the others it is 5000 m off and plays no part.
test.each([
  ['a cruiser 300 m ahead', -300, 0, 'Ka', 0.5],
  ['a cruiser 150 m behind', 150, 0, 'Ka', 0.5],
  ['a roadblock nearer than the cruiser', -300, 4800, 'K', 0.75],
])('the detector alerts once to %s, then beeps', (_, z, worldDistance, band, strength) => {
  spawnAt(game.traffic, 'police', 0, z, 30);
  game.worldDistance = worldDistance;
  // Half a second in all: enough for the alert and one beep, too short for a second one.
  for (let step = 0; step < 10; step++) updateDetector(game, DT);
  expect(playDetectorAlert).toHaveBeenCalledOnce();
  // The first argument is the game's audio, which is not set here.
  expect(playDetector).toHaveBeenCalledExactlyOnceWith(undefined, band, strength);
  expect(elById('det-band').textContent).toBe(band);
});

// The camera stands at 1000 m, and what counts is going from before it to beyond it, here between
// 990 and 1010. The step to 1020 calls no second unit.
test.each([
  ['a fast car', {}, [10, 990, 1010, 1020], 1],
  ['a car without lights', { powers: { lightsOff: true } }, [10, 990, 1010], 0],
  ['a run that starts beyond it', {}, [1010, 1020], 0],
])('a speed camera and %s', (_, fields, distances, units) => {
  // Replaces whole fields, so the second row swaps the `powers` set up before each test.
  Object.assign(game, fields);
  game.run.rachaRadars = [1000];
  for (const distance of distances) {
    game.worldDistance = distance;
    updateRachaRadar(game);
  }
  expect(game.police.count).toBe(units);
});
