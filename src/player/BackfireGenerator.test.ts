/*
 * Plays scripted driving through a `BackfireGenerator` in steps of 0.01 s and checks which bangs
 * come out and when. Scripts list only what differs from coasting, and each bang is stamped with
 * the time of its step. The cases cover the plain exhaust under its settings, then single ECU kits
 * chosen by code.
 */
import { expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { BackfireGenerator } from './BackfireGenerator';
import type { BackfireFrame } from './backfire/bangs';

type Script = [seconds: number, frame: Partial<BackfireFrame>][];

const ON_LOAD: Script[number] = [0.1, { throttle: true }];
/**
 * The lift falls on step 10, so its effects count from 0.1 s.
 */
const LIFT: Script = [ON_LOAD, [3, {}]];
const LAUNCH: Script = [[1, { throttle: true, launch: true }]];

/**
 * `ecu` "0" matches no kit and so tests the plain exhaust.
 */
function bangsOf(script: Script, settings: Partial<BackfireGenerator['settings']> = {}, ecu = '0') {
  const generator = new BackfireGenerator({ threeStep: true, pops: 'soft', liftFlames: true, ...settings });
  generator.ecu = ecu;
  const frames = script.flatMap(([seconds, frame]) => Array.from({ length: seconds * 100 }, () => frame));
  // These revs lie above the 0.3 that a lift needs, and gear 1 is below the first gear that pops,
  // so the opening step counts as no shift.
  const coasting = { throttle: false, gear: 1, rpm: 0.8, launch: false, boosting: false };
  // The plain exhaust draws from `Math.random`; seeding it makes each call repeatable.
  return withRandom(seededRandom(1), () =>
    frames.flatMap((frame, step) =>
      generator.update(0.01, { ...coasting, ...frame }).map((bang) => ({ ...bang, at: step / 100 })),
    ),
  );
}

test('the settings choose sound and flame, but launch pops have a switch of their own', () => {
  const quiet = { pops: 'off', liftFlames: false } as const;
  expect(bangsOf(LIFT, quiet)).toEqual([]);
  // With pops off, a pop that draws no flame is dropped entirely, so what is left has flame and no
  // sound.
  expect(new Set(bangsOf(LIFT, { pops: 'off' }).map(({ flame, sound }) => `${flame} ${sound}`))).toEqual(
    new Set(['true false']),
  );
  expect(bangsOf(LAUNCH, quiet)[0]).toMatchObject({ source: 'launch', flame: true, sound: true });
  // Kit "a" has no launch pattern and falls back to the plain one, which `threeStep` switches off;
  // "d" brings its own and ignores the switch.
  expect(bangsOf(LAUNCH, { threeStep: false }, 'a')).toEqual([]);
  expect(bangsOf(LAUNCH, { threeStep: false }, 'd')[0]).toMatchObject({ source: 'launch', ecu: 'd' });
});

test('an overrun needs revs, is short after nitro, and stops on the throttle', () => {
  const lastAt = (script: Script) => bangsOf(script, { pops: 'hard' }).at(-1)?.at ?? 0;
  expect(lastAt(LIFT)).toBeGreaterThan(1.3);
  // The limit itself is too low: revs must exceed 0.3.
  expect(lastAt([ON_LOAD, [3, { rpm: 0.3 }]])).toBe(0);
  // Release and lift come in the same step, and the release wins: 0.5 s from 0.1 s on ends by 0.6
  // s.
  expect(
    lastAt([
      [0.1, { throttle: true, boosting: true }],
      [3, {}],
    ]),
  ).toBeLessThanOrEqual(0.6);
  expect(lastAt([ON_LOAD, [0.3, {}], [3, { throttle: true }]])).toBeLessThan(0.4);
});

test('shifts pop with hard pops and with the kits made for it', () => {
  const upAndDown: Script = [ON_LOAD, [0.1, { throttle: true, gear: 2 }], ON_LOAD];
  expect(bangsOf(upAndDown)).toEqual([]);
  expect(bangsOf(upAndDown, { pops: 'hard' })).toMatchObject([{ source: 'shift', at: 0.1 }]);
  // Kit "e" reacts to the downshift alone, at 0.2 s.
  expect(bangsOf(upAndDown, {}, 'e')).toMatchObject([{ source: 'shift', burst: 0.4, at: 0.2 }]);
});

test('the burst kit sounds once and then only flames; the bazooka fires once, late, unless the throttle returns', () => {
  const [first, ...rest] = bangsOf(LIFT, {}, 'c');
  expect(first).toMatchObject({ burst: -1, sound: true });
  expect(rest.length > 5 && rest.every((bang) => !bang.sound)).toBe(true);

  const shots = bangsOf(LIFT, {}, 'f');
  expect(shots).toMatchObject([{ power: 1 }]);
  expect(shots[0].at).toBeGreaterThan(1);
  // The throttle returns 0.9 s after the lift, before the shortest delay of 1 s.
  expect(bangsOf([ON_LOAD, [0.9, {}], [2, { throttle: true }]], {}, 'f')).toEqual([]);
});
