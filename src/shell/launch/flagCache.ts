/**
 * Switches are kept on the device so that the next start knows them before the server answers. This owns the rule
 * by which such a record is trusted, and the overrides that a developer may put in the address.
 */
import { HOUR_MS } from '@/base/durations';
import { asRecord, isFiniteNumber, type RawRecord } from '@/base/fields';
import { once } from '@/base/loading/once';
import { readRecord, removeKey, writeJson } from '@/base/storage';

const TRUST_MS = 6 * HOUR_MS;
const DEVELOPMENT_HOSTS = ['localhost', '127.0.0.1'];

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

/** A stored record of switches: one called `on`, or several with names. It is read on first use and then held. */
export class FlagCache<Name extends string = 'on'> {
  private held: RawRecord | null = null;

  constructor(
    private readonly key: string,
    private readonly trustMs = TRUST_MS,
  ) {}

  get(name: Name): boolean {
    this.held ??= readTrusted(this.key, this.trustMs);
    return this.held[name] === true;
  }

  /** The switches change for this page even when storage refuses them. */
  set(switches: Readonly<Record<Name, boolean>>): void {
    this.held = switches;
    writeStamped(this.key, switches);
  }

  /** Turns every switch off and removes the record. */
  clear(): void {
    this.held = {};
    removeKey(this.key);
  }
}

const developmentQuery = once((): Partial<Record<string, string>> => {
  const local = typeof location !== 'undefined' && DEVELOPMENT_HOSTS.includes(location.hostname);
  return Object.fromEntries(new URLSearchParams(local ? location.search : ''));
});

/** A parameter of the page's address. There are none but on a developer's own machine. */
export function devParam(name: string): string | undefined {
  return developmentQuery()[name];
}

/** "1" in the address forces a switch on and "0" off; anything else leaves it to the server. */
export function devOverride(name: string): boolean | undefined {
  const value = devParam(name);
  return value === '1' || value === '0' ? value === '1' : undefined;
}
