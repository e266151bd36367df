/*
 * Expands compact rows and compares the outlines, defaults and lamp positions that come out. The
 * expanded cars all start from the one `SUV` row with a few keys overridden, so changing a
 * dimension there shifts expected numbers in several tests.
 */
import { describe, expect, test } from 'vitest';
import { type CompactCarDef, expandCarDef, expandRainbowCar, fitLamps } from './compactCars';
import { boxLamp, lightLine, roundLamp } from './models/drawing';

// biome-ignore format: a row of the catalogue
const SUV: CompactCarDef = {
  id: 'suv', name: 'SUV', style: 'SUV', pack: 'de', shape: 'hatch', L: 5.112, W: 2.016, H: 1.638, wb: 3.003, fo: 0.98, wr: 0.39,
  cl: 0.2, ws: 0.72, rf: 0.05, rr: -1.9, rg: -2.2, hood: 1.15, nose: 0.98, tail: 1.2,
};

/**
 * The JSON round trip reaches numbers at any depth; four decimals keep floating-point noise out of
 * the exact matches.
 */
const rounded = (value: unknown): unknown =>
  JSON.parse(JSON.stringify(value, (_, entry) => (typeof entry === 'number' ? Number(entry.toFixed(4)) : entry)));

describe('expandCarDef', () => {
  test('generates outline and greenhouse from the dimensions', () => {
    // biome-ignore format: points side by side
    expect(rounded(expandCarDef(SUV))).toMatchObject({
      wheelShift: 0.0745,
      body: [
        [-2.476, 0.27], [-2.546, 0.4], [-2.556, 1], [-2.526, 1.14], [-2.426, 1.192], [-2.2, 1.2], [0.72, 1.15],
        [1.5462, 1.0854], [2.316, 0.997], [2.476, 0.965], [2.546, 0.87], [2.556, 0.74], [2.536, 0.37], [2.476, 0.27],
      ],
    });
    // Its extra deck point lies at max(-1.58 - 0.3, (-1.58 - 2.343) / 2 + 0.05) = max(-1.88,
    // -1.9115) = -1.88.
    const saloon = expandCarDef({
      ...SUV,
      shape: 'sedan',
      L: 4.686,
      H: 1.442,
      ws: 0.95,
      rf: 0.24,
      rr: -0.84,
      rg: -1.58,
      hood: 0.955,
      tail: 1.06,
    });
    // biome-ignore format: points side by side
    expect(rounded(saloon.cabin)).toEqual([[-1.58, 1.055], [-0.84, 1.42], [-0.6024, 1.438], [-0.3, 1.442], [0.078, 1.439], [0.24, 1.426], [0.95, 0.945]]);
    // biome-ignore format: points side by side
    expect(rounded(saloon.body.slice(5, 7))).toEqual([[-1.88, 1.064], [-1.58, 1.066]]);
  });

  test.each([
    [false, -2.396],
    [true, -2.456],
  ])('leaves some deck behind the rear glass (boxy: %s)', (boxy, foot) => {
    // The row's -2.55 is too near the rear end at -2.556, so the foot moves forward to -2.556 +
    // 0.16, or + 0.1 when boxy.
    expect(expandCarDef({ ...SUV, boxy, rg: -2.55 }).cabin[0][0]).toBeCloseTo(foot);
  });

  test('fills in what a row leaves out, and keeps what it says', () => {
    // The overhangs total 2.2, of which 45% (0.99) goes in front: 2.5 - 0.99 - 1.4 = 0.11.
    const bare = expandCarDef({ ...SUV, shape: 'wagon', L: 5, wb: 2.8, cl: undefined, fo: undefined });
    expect(rounded(bare)).toMatchObject({
      clearance: 0.14,
      wheelShift: 0.11,
      doors: 4,
      caliperHex: 0x2a2c30,
      wing: 'none',
    });
    for (const key of ['pack', 'shape', 'boxy', 'dlo', 'spokes']) expect(bare).not.toHaveProperty(key);
    // Null, false and 0 are stated values; only undefined counts as left out.
    const said = { doors: 2, caliperHex: null, diffuser: false, hipsRear: 0 } as const;
    expect(expandCarDef({ ...SUV, shape: 'wagon', ...said })).toMatchObject(said);
  });

  test('lets only a car with its own lamps and windows carry them out to its corners', () => {
    const head = [roundLamp(0.95, 0.8, 0.05)];
    // The lamp's edge is 0.95 + 0.05 = 1, so the ratio equals the limit: 1.008 - 0.13 here, 1.008
    // - 0.03 once `dlo` is present, even empty.
    expect(expandCarDef({ ...SUV, head }).head[0].x).toBeCloseTo(0.95 * 0.878);
    expect(expandCarDef({ ...SUV, head, dlo: [] }).head[0].x).toBeCloseTo(0.95 * 0.978);
  });
});

test('fitLamps narrows drawn lamps, moves round ones, and only clips a centred bar', () => {
  const bar = boxLamp(0, 0.8, 1.9, 0.05, { mirror: false });
  // biome-ignore format: points side by side
  const lamps = [roundLamp(0.9, 0.8, 0.1), lightLine(0.02, [[0.5, 0.7], [0.9, 0.7]]), bar];
  // The outermost mirrored edge, 0.9 + 0.1, just meets the limit, so the same array comes back.
  expect(fitLamps(lamps, 1)).toBe(lamps);
  expect(fitLamps([bar], 0.5)).toEqual([bar]);
  // biome-ignore format: points side by side
  expect(rounded(fitLamps(lamps, 0.8))).toMatchObject([{ x: 0.72, r: 0.1 }, { w: 0.02, pts: [[0.4, 0.7], [0.72, 0.7]] }, { x: 0, w: 1.6 }]);
});

test('a RAINBOW car wears the paint of the season, no badges, and the fittings that others drop', () => {
  const def: CompactCarDef = { ...SUV, backGlass: true, badges: [{ shape: 'shield', at: 'top' }] };
  const car = expandRainbowCar(def);
  expect(car).toMatchObject({ signature: { paint: 'rainbow_s1' }, badges: [], backGlass: true });
  expect(car).not.toHaveProperty('spare');
  // `backGlass` is copied only by `expandRainbowCar`, after the shared expansion.
  expect(expandCarDef(def)).not.toHaveProperty('backGlass');
});
