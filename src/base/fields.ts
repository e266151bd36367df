/** Readers for data from outside (storage, the server, other players): each takes one field, or its default. */
import { clamp } from './maths';

/** An object from outside whose fields have not been checked. */
export type RawRecord = Readonly<Record<string, unknown>>;

export function isRecord(value: unknown): value is RawRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The own fields of an object, or no fields. It has no prototype, so a key like `constructor` finds nothing. */
export function asRecord(value: unknown): RawRecord {
  return Object.assign(Object.create(null), isRecord(value) ? value : null);
}

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value);
}

export function isOneOf<const T>(value: unknown, allowed: readonly T[]): value is T {
  return (allowed as readonly unknown[]).includes(value);
}

/** The value when it is one of the allowed ones. */
export function oneOf<const T, const Fallback = T>(
  value: unknown,
  allowed: readonly T[],
  fallback: Fallback,
): T | Fallback {
  return isOneOf(value, allowed) ? value : fallback;
}

export function booleanOr(value: unknown, fallback: boolean): boolean {
  return typeof value === 'boolean' ? value : fallback;
}

/** A finite number, clamped to `min`..`max`. */
export function numberIn(value: unknown, min: number, max: number, fallback: number): number {
  return isFiniteNumber(value) ? clamp(value, min, max) : fallback;
}

/** A whole number from 0 up; 0 for anything else. */
export function amountOr0(value: unknown): number {
  return Math.floor(numberIn(value, 0, Number.MAX_SAFE_INTEGER, 0));
}

/** A text, cut to `maxLength`. */
export function textOr(value: unknown, maxLength: number, fallback: string): string {
  return typeof value === 'string' ? value.slice(0, maxLength) : fallback;
}

/** `Object.keys` for a table of the game's own, keeping the type of its keys. */
export function keysOf<Table extends object>(table: Table): (keyof Table & string)[] {
  return Object.keys(table) as (keyof Table & string)[];
}
