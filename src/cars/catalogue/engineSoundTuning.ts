/**
 * What an induction upgrade and the V8 engine kit do to an engine's sound. The sound engine compares by identity, so the
 * same inputs always give the very same record.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { type CarPerf, INDUCTIONS, type Induction, PART_MAX_LEVEL } from '@/cars/upgrades/carPerf';
import type { EngineKitBits } from '@/cars/upgrades/engineKit';
import { type EngineSound, type TurboSound, V8_KIT_SOUND } from './engineSounds';

/** Derived records by source record and variant number. */
type Memo = WeakMap<EngineSound, EngineSound[]>;

/**
 * Kept apart from kitMemo because the variant numbers of both overlap: a shared array would return
 * an induction record for a kit with the same number.
 */
const inductionMemo: Memo = new WeakMap();
const kitMemo: Memo = new WeakMap();

/** The turbo that a car without one is given. */
const FITTED_TURBO: TurboSound = { volume: 0.55, rate: 30, pitch: 1.1, spool: 0.35 };

const TURBO_GAIN = {
  volumePerLevel: 0.06,
  spoolPerLevel: 0.12,
  ownSpool: 0.1,
  fittedSpool: 0.3,
  fittedSpoolPerLevel: 0.08,
} as const;
const WHINE = { base: 0.3, perLevel: 0.14 } as const;
const INTAKE = { base: 0.45, perLevel: 0.1, leastRasp: 0.5 } as const;

const WHOLE_KIT = 0b1111;

function variantsOf(memo: Memo, profile: EngineSound): EngineSound[] {
  return getOrMake(memo, profile, () => []);
}

/**
 * A turbo of the car's own keeps its character and gains by level: volume 1.35 and spool 1.4 at
 * level 3 become 1.35 * 1.18 = 1.593 and 1.4 * 1.36 + 0.1 = 2.004. A fitted one starts quieter but
 * gets a larger extra spool that also grows with the level.
 */
function boostedTurbo(own: TurboSound | null, level: number): TurboSound {
  const turbo = own ?? FITTED_TURBO;
  const extraSpool = own ? TURBO_GAIN.ownSpool : TURBO_GAIN.fittedSpool + TURBO_GAIN.fittedSpoolPerLevel * level;
  return {
    ...turbo,
    volume: turbo.volume * (1 + TURBO_GAIN.volumePerLevel * level),
    spool: turbo.spool * (1 + TURBO_GAIN.spoolPerLevel * level) + extraSpool,
  };
}

function withInduction(profile: EngineSound, type: Induction, level: number): EngineSound {
  if (type === 'turbo') return { ...profile, turbo: boostedTurbo(profile.turbo, level) };
  if (type === 'sc') return { ...profile, turbo: null, whine: WHINE.base + WHINE.perLevel * level };
  // A floor, not a gain: rasp 0.4 rises to 0.5, while 0.6 stays.
  const rasp = Math.max(profile.rasp, INTAKE.leastRasp);
  return { ...profile, turbo: null, intake: INTAKE.base + INTAKE.perLevel * level, rasp };
}

/**
 * The V8 bit picks the record for every other field, then each part picks its own source, so these
 * lines must follow the spread. The whine stays the car's.
 */
function withKit(profile: EngineSound, bits: EngineKitBits): EngineSound {
  return {
    ...(bits.v8 ? V8_KIT_SOUND : profile),
    turbo: (bits.turbo ? V8_KIT_SOUND : profile).turbo,
    intake: (bits.filtro ? V8_KIT_SOUND : profile).intake,
    pops: (bits.ecu ? V8_KIT_SOUND : profile).pops,
    whine: profile.whine,
  };
}

export function soundForPerf(profile: EngineSound, perf: CarPerf): EngineSound;
export function soundForPerf(profile: EngineSound | undefined, perf: CarPerf): EngineSound | undefined;
export function soundForPerf(profile: EngineSound | undefined, perf: CarPerf): EngineSound | undefined {
  if (!profile || perf.type === 'stock') return profile;
  const variants = variantsOf(inductionMemo, profile);
  // Each induction type gets a block of PART_MAX_LEVEL + 1 numbers, so types cannot collide as
  // long as the level is a whole number from 0 to PART_MAX_LEVEL.
  const variant = INDUCTIONS.indexOf(perf.type) * (PART_MAX_LEVEL + 1) + perf.ind;
  variants[variant] ??= withInduction(profile, perf.type, perf.ind);
  return variants[variant];
}

export function engineKitSound(profile: EngineSound, bits: EngineKitBits): EngineSound;
export function engineKitSound(profile: EngineSound | undefined, bits: EngineKitBits): EngineSound | undefined;
export function engineKitSound(profile: EngineSound | undefined, bits: EngineKitBits): EngineSound | undefined {
  // One bit per part, so turbo and ecu together give 4 + 1 = 5.
  const variant = (Number(bits.v8) << 3) | (Number(bits.turbo) << 2) | (Number(bits.filtro) << 1) | Number(bits.ecu);
  if (variant === 0) return profile;
  if (!profile) return bits.v8 ? V8_KIT_SOUND : undefined;
  // The complete kit gives one record for all cars, which also drops a supercharger's whine.
  if (variant === WHOLE_KIT) return V8_KIT_SOUND;
  const variants = variantsOf(kitMemo, profile);
  variants[variant] ??= withKit(profile, bits);
  return variants[variant];
}
