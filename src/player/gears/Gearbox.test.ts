/*
 * Pins the gear tables, the automatic's gear choice and the manual gearbox to worked numbers.
 * `boxIn` puts a box in a gear at a speed, and the cases read the revs, hints and shift answers
 * that follow. Gears count from 0, so gear 3 of eight is the one that tops out at 50. The
 * automatic's tops derive from the stock top speed, so a change to the car's tuning moves them
 * too.
 */
import { describe, expect, test } from 'vitest';
import { accelFactor, Gearbox } from './Gearbox';
import { autoGear, autoGearTops, gearCountOf, gearForSpeed, gearTable } from './gearTables';

const rounded = (values: readonly number[], digits: number) => values.map((value) => +value.toFixed(digits));

function boxIn(gear: number, speed: number, gears = 8): Gearbox {
  const box = new Gearbox(gears);
  // Set directly, since `goto` could refuse the gear and would leave a shift to report.
  box.gear = gear;
  box.step(speed);
  return box;
}

describe('gear tables', () => {
  test.each([
    [6, [17.26, 27.1, 40.92, 59.33, 82.46, 109.68]],
    [8, [11.64, 17.47, 25.5, 36.21, 49.97, 66.96, 87.05, 109.68]],
    [10, [8.04, 11.89, 17.19, 24.24, 33.32, 44.65, 58.27, 74.01, 91.4, 109.68]],
  ])('the automatic with %i gears', (count, tops) => {
    expect(rounded(autoGearTops(count), 2)).toEqual(tops);
  });

  test('odd counts, close top speeds and unknown models fall on a known table', () => {
    expect([7, 9].map((count) => gearTable(count).length)).toEqual([6, 10]);
    // Both round to 204 half-unit steps, so `toBe` finds the same cached array.
    expect(autoGearTops(8, 101.8)).toBe(autoGearTops(8, 102.2));
    expect(autoGearTops(8, 5)).toBe(autoGearTops(8, 40));
    expect(['fantasma', 'aero', 'rb_m5', 'rb_civic', 'constructor'].map(gearCountOf)).toEqual([10, 8, 8, 6, 6]);
  });

  test('a gear is left at 94 %, the automatic never red-lines, and junk is a standstill', () => {
    // First gear tops out at 20, so it is left at 18.8.
    expect([18.7, 18.9].map((speed) => gearForSpeed(speed).gear)).toEqual([0, 1]);
    expect(autoGear(500)).toEqual({ gear: 7, rpm: 0.96 });
    for (const junk of [0, -3, Number.NaN]) expect(autoGear(junk)).toEqual({ gear: 0, rpm: 0 });
  });
});

describe('the manual gearbox', () => {
  test.each([
    { rpm: 0.1, gear: 0, top: false, pull: 1 },
    { rpm: 0.1, gear: 2, top: false, pull: 0.45 },
    { rpm: 0.35, gear: 2, top: false, pull: 0.725 },
    { rpm: 0.985, gear: 2, top: false, pull: 0.5 },
    { rpm: 1.1, gear: 2, top: false, pull: 0 },
    { rpm: 1.2, gear: 7, top: true, pull: 1 },
  ])('pulls $pull at $rpm in gear $gear', ({ rpm, gear, top, pull }) => {
    expect(accelFactor(rpm, gear, top)).toBeCloseTo(pull);
  });

  test('refuses a downshift that would over-rev, and reports only the last shift, once', () => {
    // Gear 3 tops out at 50, just under 51.
    expect(boxIn(4, 51).down()).toBe(false);
    expect([boxIn(0, 5).down(), boxIn(7, 90).up()]).toEqual([false, false]);
    const box = boxIn(4, 45);
    // 2.6 rounds to gear 3, and this downshift overwrites the unreported upshift.
    expect([box.up(), box.goto(2.6), box.gear, box.takeShift(), box.takeShift()]).toEqual([true, true, 3, -1, 0]);
  });

  test('hints when the next gear would take over cleanly', () => {
    const box = new Gearbox(6);
    expect(
      rounded(
        [0, 1, 2, 3, 4].map((gear) => box.upOk(gear)),
        3,
      ),
    ).toEqual([0.875, 0.786, 0.737, 0.739, 0.733]);
    // Revs of 0.4, 0.6, 0.8 and 0.98; the upshift hint starts at 0.55 × 62 / 50 = 0.682.
    expect([20, 30, 40, 49].map((speed) => boxIn(3, speed).zone)).toEqual(['low', '', 'go', 'cut']);
    expect([30, 40, 49].map((speed) => boxIn(3, speed).perfectNow)).toEqual([false, true, false]);
  });

  test('the top gear has no limiter, and a shorter box keeps the gear in range', () => {
    expect(boxIn(7, 500)).toMatchObject({ rpm: 1.2, limiter: false, accelK: 1, zone: '' });
    const box = boxIn(8, 500, 10);
    expect(box.limiter).toBe(true);
    box.setGears(6);
    expect(box.gear).toBe(5);
  });
});
