/*
 * Checks the table of engine sounds and the two functions that derive records from it. Where
 * sharing matters the tests compare with toBe, since equal numbers in a new object would still
 * count as another sound. Upgraded cars start from STOCK_PERF, and kits are built from a
 * five-digit code whose first four digits switch the V8, turbo, filter and ECU parts; the fifth
 * leaves the sound alone.
 */
import { expect, test } from 'vitest';
import { type InductionType, STOCK_PERF } from '@/cars/upgrades/carPerf';
import { engineKitFromLook } from '@/cars/upgrades/engineKit';
import { DUEL_ENGINE_SOUND, ENGINE_SOUNDS, POLICE_ENGINE_SOUND, V8_KIT_SOUND, waveKey } from './engineSounds';
import { engineKitSound, soundForPerf } from './engineSoundTuning';
import { MODEL_IDS } from './modelIds';
import { S2_CAR_IDS } from './passS2Cars';

const upgraded = (model: string, type: InductionType, ind: number) =>
  soundForPerf(ENGINE_SOUNDS[model], { ...STOCK_PERF, type, ind });
const kit = (k3s: string) => engineKitFromLook({ k3s });

test('all 98 cars have an engine, and they share their records and waveforms', () => {
  expect(Object.keys(ENGINE_SOUNDS).sort()).toEqual([...MODEL_IDS, ...S2_CAR_IDS, 'carriola'].sort());
  const records = new Set([...Object.values(ENGINE_SOUNDS), POLICE_ENGINE_SOUND, DUEL_ENGINE_SOUND, V8_KIT_SOUND]);
  // The 98 ids hold 83 distinct records, as 11 editions and 4 borrowers reuse others; the police,
  // duel and kit sounds make 86. Their layout and lope pairs give 46 waveforms.
  expect([Object.keys(ENGINE_SOUNDS).length, records.size, new Set([...records].map(waveKey)).size]).toEqual([
    98, 86, 46,
  ]);
  expect(ENGINE_SOUNDS.s2_cascavel).toBe(ENGINE_SOUNDS.desafio);
  expect(ENGINE_SOUNDS.constructor).toBeUndefined();
});

test('the same inputs give the very same record, and other inputs another', () => {
  expect(upgraded('aero', 'stock', 5)).toBe(ENGINE_SOUNDS.aero);
  // Both are editions of aero, so they start from one record and reach the same memo entry.
  expect(upgraded('aero_ouro', 'turbo', 3)).toBe(upgraded('rk_s1_chall', 'turbo', 3));
  expect(engineKitSound(upgraded('aero', 'sc', 2), kit('10100'))).toBe(
    engineKitSound(upgraded('aero', 'sc', 2), kit('10101')),
  );
  const variants = (['na', 'turbo', 'sc'] as const).flatMap((type) =>
    [0, 1, 2, 3, 4, 5].map((level) => upgraded('aero', type, level)),
  );
  expect(new Set(variants).size).toBe(18);
});

test.each<[string, InductionType, number, object]>([
  ['falke12', 'turbo', 3, { turbo: { volume: expect.closeTo(1.593, 5), rate: 25, spool: expect.closeTo(2.004, 5) } }],
  ['duna', 'turbo', 5, { turbo: { volume: expect.closeTo(0.715, 5), rate: 30, spool: expect.closeTo(1.26, 5) } }],
  ['kaze', 'sc', 5, { turbo: null, whine: expect.closeTo(1) }],
  ['aero', 'na', 2, { intake: expect.closeTo(0.65), rasp: 0.6 }],
  ['falke8', 'na', 0, { turbo: null, intake: 0.45, rasp: 0.5 }],
])('%s with %s at level %d', (model, type, level, expected) => {
  // Fields that a row leaves out, such as the turbo's pitch, are not checked.
  expect(upgraded(model, type, level)).toMatchObject(expected);
});

test('the engine kit replaces only the parts that are switched on', () => {
  const car = upgraded('kaze', 'sc', 1);
  expect(engineKitSound(car, kit('00001'))).toBe(car);
  expect(engineKitSound(car, kit('11110'))).toBe(V8_KIT_SOUND);
  // The V8 alone brings no turbo, intake or pops of its own; those still come from the
  // supercharged car.
  expect(engineKitSound(car, kit('10000'))).toEqual({
    ...V8_KIT_SOUND,
    turbo: null,
    intake: undefined,
    pops: car.pops,
    whine: car.whine,
  });
  expect(engineKitSound(car, kit('01010'))).toEqual({ ...car, turbo: V8_KIT_SOUND.turbo, pops: V8_KIT_SOUND.pops });
  expect(['10000', '01000'].map((code) => engineKitSound(undefined, kit(code)))).toEqual([V8_KIT_SOUND, undefined]);
});
