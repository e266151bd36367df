// @vitest-environment happy-dom
import { Group } from 'three';
import { expect, it, vi } from 'vitest';
import { rebindKey, resetBindings } from '@/player/input/keyBindings';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { playHornAt } from '@/sound/cues/gameCues';
import { SoundEngine } from '@/sound/SoundEngine';
import { EnfeitesControls, padHorn, updateEnfeites } from './EnfeitesControls';

vi.mock('@/sound/cues/gameCues');

function drive() {
  takeLaunchSwitches({ enfeites: true });
  // The step reads race.on and the options afresh, so a test can change them midway.
  const race = { on: true };
  const opts = { hornButton: true, hazardButton: true };
  const player = { root: new Group(), model: null };
  const controls = new EnfeitesControls({ audio: new SoundEngine(false), player, opts, racing: () => race.on });
  /** Answers how often the horn sounded. */
  const run = (seconds: number) => {
    vi.mocked(playHornAt).mockClear();
    for (let step = 0; step < seconds * 100; step++) updateEnfeites(controls, 0.01);
    return vi.mocked(playHornAt).mock.calls.length;
  };
  // One step takes over the switch and the options; until then optHorn is false and padHorn would
  // ignore the button.
  run(0.01);
  return { controls, race, opts, run };
}

const key = (type: string, code: string, target: EventTarget = window) =>
  target.dispatchEvent(new KeyboardEvent(type, { code, bubbles: true }));

it('repeats a held horn back to back, but not for typing or with its option or switch off', () => {
  const { controls, opts, run } = drive();
  key('keydown', 'KeyH');
  // With at least 0.4 s between honks, no more than three fit into the second: at about 0, 0.4 and
  // 0.8 s.
  expect(run(1)).toBe(3);
  key('keyup', 'KeyH');
  key('keydown', 'KeyH', document.body.appendChild(document.createElement('input')));
  expect(run(1)).toBe(0);

  padHorn(controls, true);
  // The run is shorter than the least gap, so it holds a single honk.
  expect(run(0.1)).toBe(1);
  opts.hornButton = false;
  expect(run(1)).toBe(0);
  // With the option back on, the silence below is down to the switch.
  opts.hornButton = true;
  takeLaunchSwitches({});
  key('keydown', 'KeyH');
  expect(run(1)).toBe(0);
});

it('falls silent with its key, also when that has been given to another action meanwhile', () => {
  const { run } = drive();
  key('keydown', 'KeyH');
  // KeyH no longer stands for the horn when it comes up, yet its release must still end the
  // honking.
  rebindKey('horn', 0, 'KeyN');
  key('keyup', 'KeyH');
  resetBindings();
  expect(run(1)).toBe(0);
});

it('blinks the hazard lights until the race ends', () => {
  const { controls, race, run } = drive();
  const litAfter = (seconds: number) => {
    run(seconds);
    return controls.hazLights?.group.visible;
  };
  key('keydown', 'KeyJ');
  // The runs add up, so the lamps are looked at about 0.1, 0.4 and 0.7 s after the press.
  expect([litAfter(0.1), litAfter(0.3), litAfter(0.3)]).toEqual([true, false, true]);
  // One step outside the race clears the hazard flag, and racing again does not bring it back.
  race.on = false;
  run(0.01);
  race.on = true;
  expect(litAfter(0.05)).toBe(false);
});
