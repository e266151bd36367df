/** The tuning record that each of a player's cars carries, and the one gate through which it enters the game. */
import { asRecord, isOneOf, type RawRecord } from '@/base/fields';

export const PERF_PARTS = ['motor', 'ind', 'tank', 'brakes', 'susp'] as const;
export const INDUCTIONS = ['na', 'turbo', 'sc'] as const;
export const PERF_TIRES = ['rua', 'drift', 'semi', 'slick'] as const;

export type PerfPart = (typeof PERF_PARTS)[number];
export type Induction = (typeof INDUCTIONS)[number];
export type InductionType = 'stock' | Induction;
export type PerfTire = (typeof PERF_TIRES)[number];

export const PART_MAX_LEVEL = 5;
export const PERF_MAX = PERF_PARTS.length * PART_MAX_LEVEL;

/** A level from 0 to 5 for every part, and what is fitted. `ind` powers whichever induction is in use. */
export interface CarPerf extends Record<PerfPart, number> {
  /** The induction in use. */
  type: InductionType;
  /** Inductions bought for this car; the factory one is always there and never listed. */
  aspOwn: readonly Induction[];
  /** The tyre in use. */
  tire: PerfTire;
  /** Tyres bought for this car; the street tyre is always there and never listed. */
  tireOwn: readonly PerfTire[];
}

export const STOCK_PERF: Readonly<CarPerf> = Object.freeze({
  motor: 0,
  ind: 0,
  tank: 0,
  brakes: 0,
  susp: 0,
  type: 'stock',
  aspOwn: Object.freeze([]),
  tire: 'rua',
  tireOwn: Object.freeze([]),
});

export function isPerfTire(value: unknown): value is PerfTire {
  return isOneOf(value, PERF_TIRES);
}

function readLevel(value: unknown): number {
  const level = typeof value === 'number' || typeof value === 'string' ? Math.floor(Number(value)) : 0;
  return level > 0 ? Math.min(level, PART_MAX_LEVEL) : 0;
}

function readInductions(raw: RawRecord): Pick<CarPerf, 'type' | 'aspOwn'> {
  const listed = raw.aspOwn;
  // Records from before inductions were sold have no list: they keep the one they had paid for.
  const hadPaid = raw.type === 'sc' || (raw.type === 'turbo' && readLevel(raw.ind) > 0);
  const aspOwn = INDUCTIONS.filter((type) =>
    Array.isArray(listed) ? listed.includes(type) : hadPaid && type === raw.type,
  );
  return { type: aspOwn.find((type) => type === raw.type) ?? 'stock', aspOwn };
}

function readTires(raw: RawRecord): Pick<CarPerf, 'tire' | 'tireOwn'> {
  // Tyres used to be a part with levels; whoever had bought one gets the semi-slicks.
  const hadTireLevel = !Array.isArray(raw.tireOwn) && readLevel(raw.tires) > 0;
  const listed: unknown[] = Array.isArray(raw.tireOwn) ? raw.tireOwn : hadTireLevel ? ['semi'] : [];
  const tireOwn = PERF_TIRES.filter((tire) => tire !== 'rua' && listed.includes(tire));
  const wanted = hadTireLevel && !isPerfTire(raw.tire) ? 'semi' : raw.tire;
  return { tire: tireOwn.find((tire) => tire === wanted) ?? 'rua', tireOwn };
}

/** Makes a valid record of anything stored or received. */
export function normalizePerf(value: unknown): CarPerf {
  const raw = asRecord(value);
  return {
    motor: readLevel(raw.motor),
    ind: readLevel(raw.ind),
    tank: readLevel(raw.tank),
    brakes: readLevel(raw.brakes),
    susp: readLevel(raw.susp),
    ...readInductions(raw),
    ...readTires(raw),
  };
}

export function perfLevelSum(perf: CarPerf): number {
  return perf.motor + perf.ind + perf.tank + perf.brakes + perf.susp;
}

/** An induction without a level changes the sound only, so its type does not count here. */
export function isStockPerf(perf: CarPerf): boolean {
  return perfLevelSum(perf) === 0 && perf.tire === 'rua';
}

export function inductionOwned(perf: CarPerf, type: InductionType): boolean {
  return type === 'stock' || perf.aspOwn.includes(type);
}

export function tireOwned(perf: CarPerf, tire: PerfTire): boolean {
  return tire === 'rua' || perf.tireOwn.includes(tire);
}
