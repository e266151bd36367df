/*
 * Tries `sanitizeLook` from both ends: a look with every field filled must pass untouched, and
 * junk must come out as something that the other readers accept. A property test mixes valid,
 * nearly valid and random fields, and a table then fixes single repairs by example. The last tests
 * turn to the plate and label cleaners and to `paintOf`. The sound kit switch is set anew before
 * each test, because the kit fields would otherwise be dropped.
 */
import fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import { MODEL_IDS } from '@/cars/catalogue/modelIds';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { clampLookFree, lookFrom, lookUsesPaid } from '@/cars/owned/pageLooks';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { LOOK_DEFAULTS, paintOf } from './carLook';
import { readDecals } from './decals';
import { cleanLabelText, cleanPlateText } from './plateText';
import { sanitizeLook } from './sanitizeLook';
import { readStripes } from './stripes';

const ART_STICKER = '0323g1a50';
const TEXT_STICKER = 'a2y0s0k50';
const TWIN_STRIPES = 'arah200f3efe6111111';
const BANNER = 'h0gh100111111f3efe6';

/** A look with something in every optional field, in the sanitiser's order. */
const EXTRAS = {
  fx: 'pa',
  esc: 1,
  cb: 7,
  nc: 'gold',
  sx: 'abb2c',
  sxc: '30',
  k3: 1,
  k3s: '10101',
  gc: '45ck',
  gt: 's',
  ts: 'fla',
};
/**
 * The parts depend on one another: `dt` survives only because a text sticker stands in `d1`, and
 * `fat` only because `fa2` is a banner.
 */
const ARTWORK = {
  dk: 'tovan01',
  d1: ART_STICKER + TEXT_STICKER,
  d2: ART_STICKER,
  dt: 'Noite',
  ds: '22d3ee11111121',
  fa1: TWIN_STRIPES,
  fa2: BANNER,
  fa3: TWIN_STRIPES,
  fat: 'São Paulo',
};
/**
 * The model must be one that may wear the rainbow paint, and the plate is already in its cleaned
 * form, or the look would not pass unchanged.
 */
const FULL_LOOK = {
  ...LOOK_DEFAULTS,
  model: 'rb_m5',
  paint: 'rainbow_s1',
  wing: 'unica',
  plateText: 'ABC-123',
  ...EXTRAS,
  ...ARTWORK,
};
/**
 * A lookup by plain indexing would find these on any object and take them for known ids.
 */
const INHERITED_KEYS = ['constructor', '__proto__', 'toString', 'hasOwnProperty', 'valueOf'];

// `void` keeps the hook from returning a value, since Vitest treats a returned function as a
// cleanup.
beforeEach(() => void takeLaunchSwitches({ escape2: true }));

test('a valid look passes unchanged, its extras between the laser and the plate', () => {
  const look = sanitizeLook(FULL_LOOK, lookSwitches());
  expect(look).toEqual(FULL_LOOK);
  // `laser` is the twelfth field, at index 11. With the eleven extras and `plateText` that makes
  // 13 names, so the slice ends at 24.
  expect(Object.keys(look).slice(11, 24)).toEqual(['laser', ...Object.keys(EXTRAS), 'plateText']);
  // Compared as text because `toEqual` ignores the order of keys.
  expect(JSON.stringify(sanitizeLook({}, lookSwitches()))).toBe(JSON.stringify(LOOK_DEFAULTS));
});

test('what is no look at all, or names only inherited keys, gives the default look', () => {
  // Reading `paint` runs a parse that fails, which leads into the catch of `sanitizeLook`.
  const throwing = Object.defineProperty({}, 'paint', { enumerable: true, get: () => JSON.parse('{') });
  // `JSON.parse` makes `__proto__` an own key, which an object literal would not do.
  const polluting = JSON.parse('{"__proto__": {"model": "ryu"}, "admin": true}');
  for (const junk of [null, undefined, 42, 'ryu', ['ryu'], throwing, polluting]) {
    expect(sanitizeLook(junk, lookSwitches())).toEqual(LOOK_DEFAULTS);
  }
  for (const key of INHERITED_KEYS) {
    const everywhere = Object.fromEntries(Object.keys(FULL_LOOK).map((field) => [field, key]));
    // The plate is blanked because `constructor` is a fair text for it and would survive,
    // shortened. The valid `d1` leaves the unknown kit as the reason to drop the decals.
    expect(sanitizeLook({ ...everywhere, plateText: '', d1: ART_STICKER }, lookSwitches())).toEqual(LOOK_DEFAULTS);
  }
});

test('any junk comes out as a look that is stable, and that every reader can take', () => {
  // Swaps one character at a position from 0 to 18, enough to reach each place of a 19-character
  // stripe code. Past the end it appends: `pa` with `0` at 5 becomes `pa0`.
  const nearMiss = (valid: unknown) =>
    fc.tuple(fc.nat(18), fc.constantFrom(...'0479afjkz#')).map(([at, character]) => {
      const text = String(valid);
      return text.slice(0, at) + character + text.slice(at + 1);
    });
  const field = (valid: unknown) =>
    fc.oneof(
      fc.constant(valid),
      nearMiss(valid),
      fc.constantFrom(...INHERITED_KEYS),
      fc.string({ unit: 'binary' }),
      fc.anything({ maxDepth: 1 }),
    );
  const fields = Object.fromEntries(Object.entries(FULL_LOOK).map(([name, valid]) => [name, field(valid)]));

  // Five draws in six are records with the right field names, so most runs get past the first
  // check.
  fc.assert(
    fc.property(fc.oneof({ arbitrary: fc.record(fields), weight: 5 }, fc.anything()), (junk) => {
      const look = sanitizeLook(junk, lookSwitches());
      expect(MODEL_IDS).toContain(look.model);
      // Only known names may come out. The order is not checked here.
      expect(Object.keys(FULL_LOOK)).toEqual(expect.arrayContaining(Object.keys(look)));
      for (const [name, value] of Object.entries(LOOK_DEFAULTS))
        expect(look).toHaveProperty(name, expect.any(value.constructor));
      // A plate is cut after it is trimmed, so it may end in a space that the next pass takes away.
      expect(sanitizeLook(JSON.parse(JSON.stringify(look)), lookSwitches())).toEqual({
        ...look,
        plateText: look.plateText.trim(),
      });
      // The optional fields stand or fall as a group: `dk` is present exactly when the decals can
      // be read, and `fa1` does the same for the stripes.
      expect(readDecals(look) !== null).toBe('dk' in look);
      expect(readStripes(look) !== null).toBe('fa1' in look);
      expect(lookUsesPaid(clampLookFree(look))).toBe(false);
    }),
    { numRuns: 500, seed: 1 },
  );
});

// Each row gives a name, the raw fields, and what remains of them on top of the default look. An
// empty last object means that nothing survived.
test.each<[string, object, object]>([
  ['an item is no model', { model: 'car:ryu' }, {}],
  ['the rainbow paint needs its car', { paint: 'rainbow_s1' }, {}],
  ['a custom colour stays as written, but is no neon', { paint: '#AB12CD', neon: '#AB12CD' }, { paint: '#AB12CD' }],
  ['panels take base paints only', { hoodColor: 'chrome', roofColor: 'lava' }, { roofColor: 'lava' }],
  ['steps are rounded and clamped', { rimSize: 2.5, offset: '99' }, { rimSize: 3, offset: 10 }],
  ['blank and negative steps are 0', { rimSize: ' ', offset: -4 }, {}],
  ['camber may be text, the ladder may not', { cb: '7', esc: '1' }, { cb: 7 }],
  ['camber is whole', { cb: 3.5 }, {}],
  ['unknown choices leave the sound kit', { sx: 'a0b9z' }, { sx: 'a0b00' }],
  ['an empty sound kit takes its colours along', { sx: 'z0000', sxc: '12' }, {}],
  ['a camera skin needs the camera', { gt: 's' }, {}],
  ['mirrors have no factory part', { mirrors: 'unica', hood: 'unica' }, { hood: 'unica' }],
  ['a repaint is of this model', { repaint: 'ryu' }, {}],
  [
    'art stickers move up and carry no text',
    { dk: 'tovan01', d1: `${ART_STICKER}0`, d2: ART_STICKER, dt: 'Oi' },
    { dk: 'tovan01', d1: ART_STICKER },
  ],
  [
    'stripes are renumbered and kept to their parts',
    { fa1: 'akah200f3efe6111111', fa3: 'a7ah2zzf3efe6111111', fat: 'Oi' },
    { fa1: 'a3ah200f3efe6111111' },
  ],
  ['a rude banner is left blank', { fa1: BANNER, fat: 'm3rda' }, { fa1: BANNER }],
])('%s', (_, given, kept) => {
  expect(sanitizeLook(given, lookSwitches())).toEqual({ ...LOOK_DEFAULTS, ...kept });
});

test('what the server has switched off does not survive', () => {
  const models = () => ['carriola', 's2_albion'].map((model) => lookFrom({ model }).model);
  expect(models()).toEqual(['aero', 'aero']);
  // Replaces the whole set, so `escape2` from the hook is off from here on, and the sound kit
  // below is dropped.
  takeLaunchSwitches({ carriola: true, s2: true });
  expect(models()).toEqual(['carriola', 's2_albion']);
  expect(lookFrom({ sx: 'abb2c', sxc: '30' })).toEqual(LOOK_DEFAULTS);
});

// In the second row the run of spaces and hyphens shrinks to one space before the cut at seven
// characters. `c u` is refused because the words are also checked joined, and `80ST4` because its
// digits are read as letters. `CUBO` passes, as `CU` counts only as a whole word.
test.each([
  ['pô <b>1', 'PO B1'],
  ['ab - - cdefgh', 'AB CDEF'],
  ['c u', ''],
  ['80ST4', ''],
  ['CUBO', 'CUBO'],
])('the plate %j reads %j', (given, plate) => {
  expect(cleanPlateText(given)).toBe(plate);
});

test('a label keeps its script, and never ends in half a letter', () => {
  // The tilde comes as a separate mark, which the filter would remove. Composing first turns it
  // into one letter with its `a`.
  expect(cleanLabelText('  夜の  Sa\u0303o <3! ')).toBe('夜の São 3!');
  expect(cleanLabelText('?!...')).toBe('');
  // The last character takes two code units, at 15 and 16. The cut at 16 splits it, and the half
  // that is left is removed.
  expect(cleanLabelText(`${'a'.repeat(15)}𠮷`)).toBe('a'.repeat(15));
});

test('a fixed paint holds until that model is repainted', () => {
  // The look keeps `red` although the car shows its fixed paint; `paintOf` chooses between them by
  // whether `repaint` names the model.
  const look = lookFrom({ model: 'aero_ouro', paint: 'red' });
  expect([paintOf(look, 'excl-gold'), paintOf({ ...look, repaint: 'aero_ouro' }, 'excl-gold')]).toEqual([
    'excl-gold',
    'red',
  ]);
});
