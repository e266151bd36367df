/** What this device remembers of its accounts: that it has had one, and how often each was asked for its country. */
import { amountOr0, asRecord } from '@/base/fields';
import { isReadable, readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { validCountry } from './names/countryCodes';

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

function countryAskState(player: string): CountryAsks {
  const { n, at, done } = asRecord(readRecord(KEYS.asks)[player]);
  return { n: amountOr0(n), at: amountOr0(at), done: done ? 1 : undefined };
}

function keepAsks(player: string, asks: CountryAsks): void {
  const others = Object.entries(readRecord(KEYS.asks)).filter(([key]) => key !== player);
  writeJson(KEYS.asks, Object.fromEntries([...others, [player, asks]].slice(-COUNTRY_ASK.accountsKept)));
}

/** A device that cannot count its asks would ask after every race. */
function storageWritable(): boolean {
  const written = writeText(KEYS.probe, '1');
  removeKey(KEYS.probe);
  return written;
}

export function shouldAskCountry(
  player: string,
  user: { cc?: string; ccLast?: string },
  races: number,
  flagsOn: boolean,
): boolean {
  if (!flagsOn || validCountry(user.cc) || validCountry(user.ccLast) || races < COUNTRY_ASK.firstAtRace) return false;
  const { n, at, done } = countryAskState(player);
  return !done && n < COUNTRY_ASK.times && (n === 0 || races >= at + COUNTRY_ASK.racesBetween) && storageWritable();
}

export function recordCountryAsk(player: string, races: number): void {
  const asks = countryAskState(player);
  keepAsks(player, { ...asks, n: asks.n + 1, at: races });
}

export function markCountryDone(player: string): void {
  keepAsks(player, { ...countryAskState(player), done: 1 });
}
