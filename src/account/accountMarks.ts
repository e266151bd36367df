/** What this device remembers of its accounts: that it has had one, and how often each was asked for its country. */
import { amountOr0, asRecord } from '@/base/fields';
import { isReadable, readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { validCountry } from '@/social/countryCodes';

const KEYS = { hadAccount: 'corvena.hadAcc', asks: 'corvena.ccAsk', probe: 'corvena.ccAsk.t' } as const;
const COUNTRY_ASK = { firstAtRace: 10, racesBetween: 30, times: 2, accountsKept: 8 } as const;

interface CountryAsks {
  /** Asks so far, and the race count at the last one. */
  n: number;
  at: number;
  /** 1 once the player has chosen. */
  done?: 1;
}

export function markHadAccount(): void {
  writeText(KEYS.hadAccount, '1');
}

/** Then the account screen opens on signing in, not on signing up. Blocked storage cannot say that it has not. */
export function hadAccount(): boolean {
  return !isReadable(KEYS.hadAccount) || readText(KEYS.hadAccount) !== null;
}

const askKey = (name: string): string => name.trim().toLowerCase();

function countryAskState(name: string): CountryAsks {
  const { n, at, done } = asRecord(readRecord(KEYS.asks)[askKey(name)]);
  return { n: amountOr0(n), at: amountOr0(at), done: done ? 1 : undefined };
}

function keepAsks(name: string, asks: CountryAsks): void {
  const others = Object.entries(readRecord(KEYS.asks)).filter(([key]) => key !== askKey(name));
  writeJson(KEYS.asks, Object.fromEntries([...others, [askKey(name), asks]].slice(-COUNTRY_ASK.accountsKept)));
}

/** A device that cannot count its asks would ask after every race. */
function storageWritable(): boolean {
  const written = writeText(KEYS.probe, '1');
  removeKey(KEYS.probe);
  return written;
}

export function shouldAskCountry(
  user: { name: string; cc?: string; ccLast?: string },
  races: number,
  flagsOn: boolean,
): boolean {
  if (!flagsOn || validCountry(user.cc) || validCountry(user.ccLast) || races < COUNTRY_ASK.firstAtRace) return false;
  const { n, at, done } = countryAskState(user.name);
  return !done && n < COUNTRY_ASK.times && (n === 0 || races >= at + COUNTRY_ASK.racesBetween) && storageWritable();
}

export function recordCountryAsk(name: string, races: number): void {
  const asks = countryAskState(name);
  keepAsks(name, { ...asks, n: asks.n + 1, at: races });
}

export function markCountryDone(name: string): void {
  keepAsks(name, { ...countryAskState(name), done: 1 });
}
