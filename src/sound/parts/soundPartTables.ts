/** How each sound part of the garage sounds, by its letter in a look's sound-kit code. */
import { KIT_SLOT, soundKitSlot, turboLevelOf } from '@/cars/look/soundKits';
import type { BlowOff, EcuCode } from '../synth/partSamples';

/** The recorded flutter at `rate`, cut to `long` or `short` seconds by the pressure; 0 plays it whole. */
interface Flutter {
  readonly kind: 'flutter';
  readonly rate: number;
  readonly long: number;
  readonly short: number;
}

export interface TurboType {
  /** The whistle's pitch with the shaft at rest, in Hz. */
  readonly f0: number;
  /** The whistle's pitch with the shaft at full speed, in Hz. */
  readonly f1: number;
  /** The time constant of spooling up, in seconds. */
  readonly tau: number;
  readonly vol: number;
  readonly rel: Flutter | BlowOff;
  /** A second whistle, slightly sharp. */
  readonly twin?: boolean;
  /** The turbo surges under load. */
  readonly chatter?: boolean;
}

export interface IntakeType {
  /** The centre of the roar at idle, in Hz. */
  readonly f0: number;
  /** The centre of the roar at the redline, in Hz. */
  readonly f1: number;
  /** How narrow the roar is: the filter's Q. */
  readonly q: number;
  /** Its level at idle, and what full revs add. */
  readonly base: number;
  readonly top: number;
  /** How deeply it pulses with the firings. */
  readonly pulse: number;
}

export const TURBO_TYPES: Readonly<Partial<Record<string, TurboType>>> = {
  a: { f0: 3000, f1: 7600, tau: 0.45, vol: 0.85, rel: { kind: 'flutter', rate: 1.09, long: 0.95, short: 0.55 } },
  b: { f0: 2200, f1: 5400, tau: 1, vol: 1.1, rel: { kind: 'flutter', rate: 0.92, long: 0, short: 1.1 } },
  c: { f0: 2600, f1: 5200, tau: 0.7, vol: 0.8, rel: { kind: 'bov', hi: 3400, mid: 900, dur: 0.5 }, twin: true },
  d: { f0: 1500, f1: 4300, tau: 1.2, vol: 1, rel: { kind: 'bov', hi: 2600, mid: 600, dur: 0.85 } },
  e: { f0: 2400, f1: 6000, tau: 0.8, vol: 1, rel: { kind: 'flutter', rate: 1, long: 0, short: 0.9 }, chatter: true },
};

const TURBO_LEVEL_GAIN: readonly number[] = [1, 1.35, 1.8, 2.4];

const INTAKE_TYPES: Readonly<Partial<Record<string, IntakeType>>> = {
  a: { f0: 600, f1: 2400, q: 1.3, base: 0.014, top: 0.11, pulse: 0.25 },
  b: { f0: 420, f1: 1800, q: 1, base: 0.016, top: 0.13, pulse: 0.4 },
  c: { f0: 280, f1: 1400, q: 0.8, base: 0.02, top: 0.16, pulse: 0.6 },
  d: { f0: 500, f1: 2000, q: 4, base: 0.024, top: 0.2, pulse: 0.45 },
};

export const ECU_GAIN: Readonly<Record<EcuCode, number>> = { a: 1.15, b: 1.1, c: 1, d: 1.05, e: 1.05, f: 1.6 };

/** The ECUs whose take is a long rattle, which can be cut to the length of a burst. */
export const ECU_HOLD_CODES: readonly EcuCode[] = ['c', 'e'];

/** In metres. */
export const REMOTE_PARTS_RANGE = 90;

export function isEcuCode(code: string): code is EcuCode {
  return Object.hasOwn(ECU_GAIN, code);
}

export function turboTypeOf(sx: string | undefined): TurboType | undefined {
  return TURBO_TYPES[soundKitSlot(sx, KIT_SLOT.turbo)];
}

export function intakeTypeOf(sx: string | undefined): IntakeType | undefined {
  return INTAKE_TYPES[soundKitSlot(sx, KIT_SLOT.filter)];
}

/** The factor on every sound of a kit's turbo: its type's volume and its size. */
export function turboGainOf(sx: string | undefined): number {
  return (turboTypeOf(sx)?.vol ?? 0) * (TURBO_LEVEL_GAIN[turboLevelOf(sx)] ?? 1);
}
