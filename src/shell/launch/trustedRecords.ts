/**
 * Switches are kept on the device so that the next start knows them before the server answers. This owns the rule by
 * which such a record is trusted.
 */
import { HOUR_MS } from '@/base/durations';
import { asRecord, isFiniteNumber, type RawRecord } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';

const TRUST_MS = 6 * HOUR_MS;

/** The stored record while it is fresh; otherwise no fields. One from the future means that the clock was set back. */
export function readTrusted(key: string, trustMs = TRUST_MS): RawRecord {
  const record = readRecord(key);
  const ageMs = isFiniteNumber(record.at) ? Date.now() - record.at : Infinity;
  return ageMs >= 0 && ageMs < trustMs ? record : asRecord(null);
}

/** Stores the fields with the time of writing. */
export function writeStamped(key: string, fields: object): void {
  writeJson(key, { at: Date.now(), ...fields });
}
