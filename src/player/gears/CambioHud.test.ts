// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { installPage } from '../../../tests/support/game/page';
import { PadState } from '../input/pad/GamepadReader';
import { PlayerCar } from '../PlayerCar';
import { afterCarStep, beforeCarStep, CambioHud, configureCambio, setCambioAvailable, showCambio } from './CambioHud';
import { cambioState } from './Gearbox';
import { gearTable } from './gearTables';

/**
 * The box keeps its six gears because the model '' given below equals the initial one. Indexes are
 * one behind the display: TOPS[1] belongs to the gear shown as 2.
 */
const TOPS = gearTable(6);
const card = () => document.querySelector('.cambio-tut');

function manualCar() {
  const heard: string[] = [];
  const cambio = new CambioHud({
    shift: (direction, perfect) => heard.push(perfect ? 'perfect' : String(direction)),
    denied: () => heard.push('denied'),
    toast: (message) => heard.push(String(message)),
    racing: () => true,
    pad: () => ({ connected: false, wheel: false }),
  });
  const [car, pad] = [new PlayerCar(), new PadState()];
  setCambioAvailable(true);
  configureCambio(cambio, { active: true, hint: true, touch: false, model: '' });
  /** One step at that speed, after those keys. Answers the gear as it is shown. */
  const step = (speed: number, ...keys: string[]) => {
    for (const code of keys) dispatchEvent(new KeyboardEvent('keydown', { code }));
    car.speed = speed;
    // 100 ms is also the longest sample the limiter watch accepts, so a step on the limiter counts
    // in full.
    vi.advanceTimersByTime(100);
    showCambio(cambio, true);
    beforeCarStep(cambio, car, pad);
    afterCarStep(cambio);
    return elById('hg-n').textContent;
  };
  return { cambio, car, pad, heard, step };
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  installPage();
});

test('it takes over in the gear for the speed, judges upshifts and refuses to over-rev', () => {
  const { cambio, car, pad, heard, step } = manualCar();
  expect([step(0.92 * TOPS[1]), elById('hud-gear').dataset.z]).toEqual(['2', 'go']);
  // Two presses in one step go from 3 straight to 5 as a single shift, so the streak is 2 and
  // `heard` gains one entry.
  expect([step(0.92 * TOPS[1], 'KeyR'), step(0.92 * TOPS[2], 'KeyR', 'KeyR')]).toEqual(['3', '5']);
  expect(elById('hg-pop').textContent).toBe('Perfeita×2');
  // Fourth gear would over-rev at 1.05 of its top speed, so the box stays in fifth.
  expect(step(1.05 * TOPS[3], 'KeyB')).toBe('5');
  pad.gear.h = 3;
  // The H-shifter's 3 is used up by the first step. At 1 m/s the box falls back to first without
  // announcing a shift, and a downshift from first is ignored rather than denied.
  expect([step(TOPS[1]), step(TOPS[1]), step(1), step(3, 'KeyB')]).toEqual(['3', '3', '1', '1']);
  elById('gp-up').dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  expect([step(3), heard]).toEqual(['2', ['perfect', 'perfect', 'denied', '-1', '1']]);

  configureCambio(cambio, { ...cambio, active: false });
  // The car lets go of its gearbox only in the next step, not when the settings change.
  step(30);
  expect([car.gearbox, cambioState.on]).toEqual([null, false]);
});

test('a player who stays on the limiter is told once how to shift', () => {
  const { heard, step } = manualCar();
  // Seeds the box in first at low speed, so that TOPS[0] then holds it on the limiter.
  step(5);
  // At most 35 × 100 = 3500 ms, and the warning needs more than that.
  for (let tenth = 0; tenth < 35; tenth++) step(TOPS[0]);
  expect([heard, elById('hud-gear').dataset.z]).toEqual([[], 'lim']);
  for (let tenth = 0; tenth < 80; tenth++) step(TOPS[0]);
  expect(heard).toEqual([expect.stringMatching(/aperte R ou .+ para subir a marcha/)]);
});

test('the card outlives a quick first shift, and returns until it has been up long enough', () => {
  const { cambio, step } = manualCar();
  showCambio(cambio, false, true);
  step(5, 'KeyR');
  // The shift came after only 100 ms, too soon to close the card.
  expect(card()).not.toBeNull();
  showCambio(cambio, false);
  expect([card(), localStorage.getItem('corvena.cambioTut')]).toEqual([null, null]);
  step(5);
  // With the next step's 100 ms the card has been up for 2600 ms, so this shift closes it for
  // good, even for a new HUD.
  vi.advanceTimersByTime(2500);
  step(5, 'KeyR');
  showCambio(manualCar().cambio, false, true);
  expect(card()).toBeNull();
});
