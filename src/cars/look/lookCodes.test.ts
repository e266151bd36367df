/*
 * Holds the short codes of a look to exact values: decals, stripes, sound kits and accessories are
 * written, read back and compared, often by way of `lookFrom`, so that the repair of looks is
 * tested along with the codes. The wheel and headlight tests check numbers instead, such as how
 * far a wheel may lean. The launch switches are shared by the whole module; the sound kit test
 * sets them itself and leaves them empty.
 */
import { existsSync } from 'node:fs';
import { Color } from 'three';
import { describe, expect, test } from 'vitest';
import { lookFrom } from '@/cars/owned/pageLooks';
import {
  CAMBER_STEPS,
  camberInset,
  effectiveCamber,
  maxCamber,
  offsetAmount,
  wheelSpacer,
} from '@/cars/wheels/wheelFit';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import {
  gapcamArmAngle,
  gapcamArmLength,
  gapcamCode,
  ownedTowColors,
  parseGapcam,
  parseTape,
  parseTow,
  takesRoofLadder,
  tapeCode,
  tapeColor,
  towCode,
  towColor,
} from './accessoryCodes';
import {
  DECAL_COLORS,
  DECAL_FIELDS,
  DECAL_FONTS,
  DECAL_KITS,
  decalKitDefault,
  decodeStickers,
  ownedDecalKits,
  readDecals,
  writeDecals,
} from './decals';
import {
  flameKitOf,
  lookEcuCode,
  lookFilterCode,
  lookKitColors,
  lookTurboCode,
  lookTurboLevel,
} from './fittedSoundKit';
import { setHeadlightColor } from './headlightColours';
import {
  FILTER_BASE_COLORS,
  KIT_SLOT,
  SOUND_KITS,
  setSoundKitColor,
  setSoundKitSlot,
  soundKitByItem,
  TURBO_BASE_COLORS,
} from './soundKits';
import {
  readStripes,
  STRIPE_COLORS,
  STRIPE_PARTS,
  STRIPE_TYPES,
  stripeCode,
  stripeDefaults,
  stripeOwned,
  writeStripes,
} from './stripes';

describe('decals', () => {
  const kit = decalKitDefault('tovan01');
  // Besides stopping early with a clear message, this narrows the type, so that the tests below
  // can use `kit` without a check.
  if (!kit) throw new Error('The kit is missing');

  test('a kit as it comes stores no text and no style, and its picture exists', () => {
    const fields = writeDecals(kit);
    // Each sticker takes nine characters, so `d1` and `d2` hold two apiece. A kit without changes
    // leaves `dt` and `ds` empty.
    expect(fields).toEqual({ dk: 'tovan01', d1: '0323g1a5022i3g1a50', d2: 'a2y0s0k50c2m0s0k50', dt: '', ds: '' });
    expect(readDecals(fields)).toEqual(kit);
    expect(existsSync(new URL(DECAL_KITS.tovan01.art))).toBe(true);
    expect(ownedDecalKits(['decal:tovan01', 'decal:other'])).toEqual(['tovan01']);
  });

  test('every colour and font of the editor survives the trip through a look', () => {
    for (const [index, { hex }] of DECAL_COLORS.entries()) {
      // The index walks the colours while the modulo wraps round the fonts. Every font gets its
      // turn only as long as there are at least as many colours as fonts.
      const edited = {
        ...kit,
        text: 'Olá',
        color: hex,
        font: DECAL_FONTS[index % DECAL_FONTS.length].id,
        outlineOn: false,
      };
      expect(readDecals(lookFrom(writeDecals(edited)))).toEqual(edited);
    }
  });

  test('stickers are held in range, and an inherited key is no kit', () => {
    // The first nine characters push the numbers to their ends: `zz` comes out as 100, 120 or 180
    // by its place, and `00` as -100. The second sticker begins with `k`, which names no sticker,
    // and is dropped.
    expect(decodeStickers('jzz00zzzzk00000000')).toEqual([{ k: 'T', f: 'b', m: 1, x: 100, y: -100, s: 120, r: 180 }]);
    expect(readDecals({ ...writeDecals(kit), dk: 'constructor' })).toBeNull();
    // An unknown kit blanks every decal field instead of leaving some out, so nothing of an
    // earlier kit can stay behind when the fields are spread over a look.
    expect(writeDecals({ ...kit, kit: 'constructor' })).toEqual(
      Object.fromEntries(DECAL_FIELDS.map((field) => [field, ''])),
    );
  });
});

describe('stripes', () => {
  test('a new layer of every type, in any colour of the editor, survives the trip through a look', () => {
    for (const [index, { hex }] of STRIPE_COLORS.entries()) {
      const layer = { ...stripeDefaults(STRIPE_TYPES[index % STRIPE_TYPES.length].code), c1: hex };
      const stripes = readStripes(lookFrom(writeStripes({ layers: [layer], text: 'Rio' })));
      // The text lives only with a layer whose `m` is `h`. For the other types `Rio` is dropped
      // and comes back empty.
      expect(stripes).toEqual({ layers: [layer], text: layer.m === 'h' ? 'Rio' : '' });
    }
  });

  test('a layer is limited to what its type allows', () => {
    const wild = { parts: STRIPE_PARTS.roof | STRIPE_PARTS.sides, w: 99, p: Number.NaN, x: 5, c1: 'red' };
    // Even NaN, a step of 99 and a colour given by name must yield a code of the usual 19
    // characters, because the readers go by position.
    expect(stripeCode({ ...stripeDefaults('b'), ...wild })).toBe('bkz0100e11d48111111');
    expect(stripeDefaults('g').x).toBe(7);
  });

  test('the bundle leaves out the theme lines', () => {
    // The filter keeps the types that `fx:jdm` does not open, in the order of `STRIPE_TYPES`.
    expect(STRIPE_TYPES.filter(({ code }) => !stripeOwned(code, ['fx:jdm'])).map(({ id }) => id)).toEqual([
      'galho',
      'respingo',
      'raio',
    ]);
  });
});

describe('sound kits', () => {
  // The places in `sx` are ECU, filter, turbo, turbo level and flame. In `sxc` the filter comes
  // first and the turbo second, and 0 means no colour.
  const look = { sx: 'abc2m', sxc: '30' };
  // A function and not a constant, since the readers ask for the switch at each call and the test
  // changes it in between.
  const read = () =>
    [lookEcuCode, lookFilterCode, lookTurboCode, lookTurboLevel, flameKitOf].map((reader) => reader(look));

  test('every option can be fitted, and the visible ones have a colour', () => {
    for (const kit of SOUND_KITS) {
      expect(soundKitByItem(kit.item)).toBe(kit);
      // The values of `KIT_SLOT` are positions in the code, so a slot can index the string
      // directly.
      expect(setSoundKitSlot('', kit.slot, kit.code)[kit.slot]).toBe(kit.code);
      if (kit.slot === KIT_SLOT.filter) expect(FILTER_BASE_COLORS).toHaveProperty(kit.code);
      if (kit.slot === KIT_SLOT.turbo) expect(TURBO_BASE_COLORS).toHaveProperty(kit.code);
    }
  });

  test('taking the turbo off takes its level, and an empty kit is no kit', () => {
    // Taking the turbo `b` off also clears the 2 behind it. In the next line nothing else is left,
    // and five zeros are stored as an empty text.
    expect(setSoundKitSlot('a0b20', KIT_SLOT.turbo, '0')).toBe('a0000');
    expect(setSoundKitSlot('00b20', KIT_SLOT.turbo, '0')).toBe('');
    // 9 is no turbo colour, so it counts as 0. That makes both places 0, which is again stored as
    // an empty text.
    expect([setSoundKitColor('', 'turbo', '4'), setSoundKitColor('04', 'turbo', '9')]).toEqual(['04', '']);
  });

  test('a car carries its kit only while kits are on, and shows colours only with a turbo level', () => {
    takeLaunchSwitches({ escape2: true });
    expect(read()).toEqual(['a', 'b', 'c', 2, 'm']);
    expect(lookKitColors(look)).toEqual({ filter: 0x1f6bff, turbo: null });
    expect(lookKitColors({ ...look, sx: 'abc0m' })).toEqual({ filter: null, turbo: null });
    takeLaunchSwitches({});
    // With the switch off the readers get no kit at all, and answer with the code `0` and level 0
    // although the look still holds `abc2m`.
    expect(read()).toEqual(['0', '0', '0', 0, '0']);
  });
});

test('accessories read back what was written', () => {
  expect(parseTape(tapeCode({ color: 'p', tails: true }))).toEqual({ color: 'p', tails: true });
  // The length has one digit, so 12 is held at 9, and the angle of 3.5 is rounded to 4.
  expect(parseGapcam(gapcamCode({ len: 12, ang: 3.5, side: 'l', base: 'k' }))).toEqual({
    len: 9,
    ang: 4,
    side: 'l',
    base: 'k',
  });
  expect(parseTow(towCode({ where: 'a', side: 'b', color: 'a' }))).toEqual({ where: 'a', side: 'b', color: 'a' });
  expect([tapeColor('?').name, towColor('5')?.name]).toEqual(['Preta', 'Roxo neon']);
  expect(ownedTowColors(['tow:neon', 'tow:pink']).map(({ code }) => code)).toEqual(['6', '5']);
  expect([gapcamArmLength(20), gapcamArmAngle(9)]).toEqual([expect.closeTo(2.2), expect.closeTo(Math.PI / 3)]);
  expect(['unico', 'aero'].filter(takesRoofLadder)).toEqual(['unico']);
});

test('a wheel leans and stands out only as far as the car has room', () => {
  const wheel = [0.35, 0.27] as const;
  expect(camberInset(10, ...wheel)).toBeCloseTo(0.01541, 5);
  expect(CAMBER_STEPS.map((step) => effectiveCamber(step, ...wheel, false))).toEqual([0, 3, 6, 10]);
  // The last argument sets a tighter limit, which here touches only the widest step: 10 becomes 7.
  expect(CAMBER_STEPS.map((step) => effectiveCamber(step, ...wheel, true))).toEqual([0, 3, 6, 7]);
  expect(maxCamber(0.35, 2, true)).toBe(0);
  expect(offsetAmount(5, wheelSpacer(1.98, 0.845, 0.27))).toBeCloseTo(0.03);
  // 99 lies far past the last step, yet the wheel moves out by no more than 0.07.
  expect(offsetAmount(99, wheelSpacer(1.98, 0.5, 0.27))).toBeCloseTo(0.07);
});

test('a headlight index from a stranger that names no colour lights the halogen', () => {
  const lit = (index: number) => {
    const material = { color: new Color() };
    setHeadlightColor(material, index);
    return material.color;
  };
  expect(lit(17)).toEqual(lit(0));
  // The blue of `0x8ec5ff` is already full, so mixing in white leaves it at 1, and the gain of 2.6
  // is all that shows.
  expect(lit(2).b).toBeCloseTo(2.6);
  expect(lit(2).r).toBeLessThan(lit(0).r);
});
