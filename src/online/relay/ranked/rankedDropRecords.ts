/**
 * What the device remembers of a ranked duel from one start of the page to the next: that one was on, and how the link
 * to it was lost. The next search for a duel tells the relay.
 */
import { MINUTE_MS } from '@/base/durations';
import { asRecord, isFiniteNumber, oneOf } from '@/base/fields';
import { readJson, readRecord, removeKey, writeJson } from '@/base/storage';
import { connection } from '@/shell/device';
import { numberOf, optionalNumber } from '../frameFields';
import type { RankedDrop } from './RankedLink';

const LIVE = { key: 'corvena.rkLive', id: /^[0-9a-f]{16}$/, oldestMs: 30 * MINUTE_MS } as const;
const DROP_KEY = 'corvena.rkDq';
const NETWORK_NAME = /^[a-z0-9-]{1,12}$/;

export function markRankedLive(id: string): void {
  writeJson(LIVE.key, { id, at: Date.now() });
}

export function clearRankedLive(): void {
  removeKey(LIVE.key);
}

/** A duel that still counts as running was cut short with the whole app, and is reported as such. */
export function takeStaleRankedLive(): void {
  const { id, at } = readRecord(LIVE.key);
  clearRankedLive();
  const ageMs = isFiniteNumber(at) ? Date.now() - at : Number.POSITIVE_INFINITY;
  if (typeof id !== 'string' || !LIVE.id.test(id) || ageMs >= LIVE.oldestMs || readRankedDq()?.id === id) return;
  writeRankedDq({ id, why: 'morto', e: Math.max(0, Math.floor(ageMs / 1000)) });
}

export function writeRankedDq(drop: RankedDrop): void {
  writeJson(DROP_KEY, drop);
}

export function clearRankedDq(): void {
  removeKey(DROP_KEY);
}

/** The relay drops a whole request for one bad field, so each is read with care. */
export function readRankedDq(): RankedDrop | undefined {
  const raw = asRecord(readJson(DROP_KEY));
  if (typeof raw.id !== 'string') return undefined;
  const ms = (value: unknown): number | undefined => (isFiniteNumber(value) ? Math.max(0, value) : undefined);
  const flag = (value: unknown): number | undefined =>
    optionalNumber(value) === undefined ? undefined : value ? 1 : 0;
  return {
    id: LIVE.id.test(raw.id) ? raw.id : '',
    why: oneOf(raw.why, ['close', 'mudo'], 'morto'),
    c: Math.min(9999, Math.floor(Math.max(0, numberOf(raw.c)))) || undefined,
    cl: flag(raw.cl),
    on: flag(raw.on),
    h: flag(raw.h),
    hm: ms(raw.hm),
    g: ms(raw.g),
    lg: ms(raw.lg),
    i: ms(raw.i),
    e: ms(raw.e),
    net: typeof raw.net === 'string' && NETWORK_NAME.test(raw.net) ? raw.net : undefined,
    b: flag(raw.b),
  };
}

export function takeRankedDq(): RankedDrop | undefined {
  const drop = readRankedDq();
  clearRankedDq();
  return drop;
}

/** "wifi", "cellular" or "4g", where the browser tells. */
export function connectionType(): string | undefined {
  const { type, effectiveType } = connection();
  const name = (type && type !== 'unknown' ? type : effectiveType)?.toLowerCase();
  return name && NETWORK_NAME.test(name) ? name : undefined;
}
