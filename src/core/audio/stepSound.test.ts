/*
 * Runs the sound step on a hand-built race and checks what it leaves audible. The game gives each
 * loop under test a cause to sound, and a helper reads back the names of those whose gain is
 * headed above zero. One test changes nothing but the game's state between two steps, so loops
 * already running have to be turned down. The other reads the turbo's level from the sound frame.
 */
import { expect, test, vi } from 'vitest';
import { PlayerCar } from '@/player/PlayerCar';
import { loadSettings } from '@/shell/settings/settings';
import { DEFAULT_VOICE } from '@/sound/engine/engineVoice';
import { fakeParam, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { BurnoutState } from '../car/burnout';
import type { Game } from '../Game';
import { SoundState, stepSound } from './stepSound';

// Vitest hoists this above the imports, so stepSound calls an empty stepRadio.
vi.mock('./policeRadio', () => ({ stepRadio() {} }));

/** Against the wall on the shoulder, in rain and snow, with a police car alongside. */
async function noisyRace(): Promise<Game> {
  const cruiser = { kind: 'police', x: 2, z: 5, speed: 50 };
  const driving = { speed: 50, throttle: true, braking: true, scraping: true, onShoulder: true };
  // With sirenVol at -1 and the chase inactive, chooseSiren falls through to the nearest police
  // car: at z 5 the level is 1 - 5 / 170, about 0.97.
  return {
    state: 'running',
    audio: (await runningAudio()).audio,
    sound: new SoundState(),
    settings: loadSettings(),
    player: Object.assign(new PlayerCar(), driving),
    tick: { dt: 0.02, liveDt: 0.02, rpmOverride: null },
    effects: { burn: new BurnoutState() },
    draft: { draftK: 0 },
    kit: { voice: DEFAULT_VOICE },
    fantasma: { voice: null },
    rev: { previewInd: false },
    zone: { tunnelK: 0 },
    weather: { rainK: 1, snowK: 1 },
    traffic: { cars: [cruiser] },
    rivals: { active: [] },
    remotes: { cars: [], lite: false, watchId: null },
    police: { status: 'pursuit', nearest: cruiser },
    chase: { active: false },
    film: { phase: 'off', sirenVol: -1 },
    siege: { cerco: null },
  } as unknown as Game;
}

/**
 * Loops not yet made are dropped, and the names keep the order of the literal, on which the
 * expected list depends.
 */
function soundingLoops({ audio: { engine, world, others } }: Game): string[] {
  const { wind, rumble, screech } = engine.loops ?? {};
  const loops = { wind, rumble, screech, siren: world.siren, rain: world.rainLoop, snow: world.snowLoop };
  return Object.entries({ ...loops, cruiser: others.voices[0] })
    .filter(([, loop]) => loop && fakeParam(loop.gain.gain).target > 0)
    .map(([name]) => name);
}

test.each(['gameover', 'menu'] as const)('the loops of a race fall silent in the state %s', async (state) => {
  const game = await noisyRace();
  stepSound(game);
  expect(soundingLoops(game)).toEqual(['wind', 'rumble', 'screech', 'siren', 'rain', 'snow', 'cruiser']);
  Object.assign(game, { state });
  stepSound(game);
  expect(soundingLoops(game)).toEqual([]);
});

test('a burnout spins the turbo up although the car stands, unless the turbo is switched off', async () => {
  const game = await noisyRace();
  // Off the throttle turboSpool would give 0, so the 1 comes from burnK being above 0.05; 'off'
  // returns before that check.
  Object.assign(game.player, { speed: 0, throttle: false });
  game.effects.burn.burnK = 1;
  const spools = (['real', 'off'] as const).map((turbo) => {
    game.settings.turbo = turbo;
    stepSound(game);
    return game.sound.frame.spool;
  });
  expect(spools).toEqual([1, 0]);
});
