/*
 * Drives the engine events step by step on a game that has only the fields they read, and checks
 * which turbo and shift sounds were asked for. Each test builds its own game and then calls
 * `drive` for stretches of time, whose state carries over from one to the next. The sound
 * functions are spied on, so their recorded arguments are the result.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BackfireGenerator } from '@/player/BackfireGenerator';
import { PlayerCar } from '@/player/PlayerCar';
import { loadSettings, type Settings } from '@/shell/settings/settings';
import { playShiftPops } from '@/sound/engine/exhaustSounds';
import { playTurboStyle } from '@/sound/engine/turboRelease';
import { SoundEngine } from '@/sound/SoundEngine';
import type { Game } from '../Game';
import { resetEngineEvents, updateEngineEvents } from './engineEvents';
import { SoundState } from './stepSound';

// With `spy` the real functions still run and their calls are recorded.
vi.mock('@/sound/engine/exhaustSounds', { spy: true });
vi.mock('@/sound/engine/turboRelease', { spy: true });

const DT = 1 / 50;

beforeEach(() => void vi.clearAllMocks());

function raceWith(changes: Partial<Settings>) {
  const settings = { ...loadSettings(), pops: 'off' as const, liftFlames: false, ...changes };
  const game = {
    state: 'running',
    settings,
    player: new PlayerCar(),
    audio: new SoundEngine(true),
    backfire: new BackfireGenerator(settings),
    sound: new SoundState(),
  } as unknown as Game;
  const drive = (seconds: number, car: Partial<PlayerCar>) => {
    // Every stretch starts from these defaults, so nitro or a lifted throttle ends with the next
    // call unless it is passed again.
    Object.assign(game.player, { speed: 55, throttle: true, boosting: false }, car);
    for (let step = 0; step < Math.round(seconds / DT); step++) updateEngineEvents(game, DT);
  };
  return { game, drive };
}

// After 2 s of nitro the length is 0.45 + 0.55 * 2 = 1.55; after 4 s it is 2.65, past 2.6, so 0
// plays the recording whole. A pause of 2 s is beyond the 1.5 s window and gives the usual 1. The
// cone style already sounds when the nitro ends, and its cooldown of 2.5 s silences both lifts.
test.each([
  { turbo: 'real', nitro: 4, pause: 1, holds: [0] },
  { turbo: 'real', nitro: 2, pause: 1, holds: [1.55] },
  { turbo: 'real', nitro: 4, pause: 2, holds: [1] },
  { turbo: 'cone', nitro: 4, pause: 1, holds: [0] },
  { turbo: 'off', nitro: 4, pause: 1, holds: [] },
] as const)('$turbo turbo, a lift $pause s after $nitro s of nitro: $holds', ({ turbo, nitro, pause, holds }) => {
  const { drive } = raceWith({ turbo });
  drive(nitro, { boosting: true });
  drive(pause, {});
  drive(0.1, { throttle: false });
  // Too soon for another.
  drive(0.1, {});
  // For the real turbo, pressing the gas cut the cooldown to 0.6 s, and about 0.5 s of it is left
  // here.
  drive(0.1, { throttle: false });
  // The synthetic styles pass no length, which counts as 0 here.
  const played = vi.mocked(playTurboStyle).mock.calls.map(([, , , hold = 0]) => hold);
  expect(played).toEqual(holds.map((hold) => expect.closeTo(hold)));
});

test('shifts pop, but not when the gearbox hunts between two gears, nor on a new road', () => {
  const { game, drive } = raceWith({ shiftPops: true });
  // The first reading is no shift, and the first change up pops. The next two reverse it after 1
  // s, within the 1.2 s limit, and stay silent.
  for (const speed of [62, 64, 62, 64]) drive(1, { speed });
  // One more second at this speed makes the next change down come 2 s after the last shift, so it
  // pops.
  drive(1, { speed: 64 });
  drive(1, { speed: 62 });
  // Forgets the last gear, so the drop to 20 m/s counts as a first reading; without this it would
  // pop as another shift down.
  resetEngineEvents(game);
  drive(1, { speed: 20 });
  expect(vi.mocked(playShiftPops).mock.calls.map(([, direction]) => direction)).toEqual([1, -1]);
});
