// How secrets are kept: passwords under scrypt, tokens and codes as hashes, and all compared in constant time.
import { createHash, scrypt, timingSafeEqual } from 'node:crypto';
import type { BackEnd } from './BackEnd';
import { networksOf } from './http/callerAddress';
import { defineReasons, type Refusal, refuse } from './http/reasons';
import type { Misses } from './http/Tally';
import { storedValue, storeValue } from './store/storedValues';
import { FewAtOnce } from './turns/FewAtOnce';

const SCRYPT = { saltDigits: 32, keyBytes: 32, maxmem: 256 * 1024 * 1024 } as const;
/** Each takes a core for 50 ms: half of the threads that Node has beside that of the races. They wait five seconds. */
const HASHES = { atOnce: 2, waiting: 200 } as const;
const SIGNING_KEY_DIGITS = 64;

const reason = defineReasons({
  'password.busy': 'Muita gente está entrando ao mesmo tempo. Tente de novo em alguns segundos.',
});

/** For secrets that chance made long enough; one that a person could guess takes `hashPassword`. */
export function sha256(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}

export function sameSecret(a: string, b: string): boolean {
  return timingSafeEqual(Buffer.from(sha256(a)), Buffer.from(sha256(b)));
}

/** Whose password it is that has to be hashed. */
export interface Caller {
  backEnd: BackEnd;
  address: string;
  account?: { id: number } | null;
}

/** The line in which all passwords wait to be hashed. */
export const passwordLine = () => new FewAtOnce(HASHES, () => refuse(reason('password.busy'), { status: 429 }));

/** Runs on Node's worker pool: the main thread, which every race shares, never waits for it. */
function derive(password: string, salt: string, cost: number): Promise<string> {
  return new Promise((resolve, reject) => {
    scrypt(password.normalize(), salt, SCRYPT.keyBytes, { cost, maxmem: SCRYPT.maxmem }, (error, key) =>
      error ? reject(error) : resolve(`scrypt:${cost}:${salt}:${key.toString('hex')}`),
    );
  });
}

/** Those behind one address take turns too. */
const placeOf = ({ address, account }: Caller, who = String(account?.id ?? 'guests')) => [...networksOf(address), who];

/** Throws the refusal when too many passwords wait; so do the checks below. */
export function hashPassword(caller: Caller, password: string): Promise<string> {
  const { random, passwordCost, passwordHashes } = caller.backEnd;
  return passwordHashes.run(placeOf(caller), () => derive(password, random.hex(SCRYPT.saltDigits), passwordCost));
}

/**
 * Compares what was typed with the hash of a secret. It takes as long without a hash as with one, so the time of an answer
 * does not tell whether an account exists.
 */
export type Compare = (typed: string, hash?: string | null) => Promise<boolean>;

/** @param check begins when the caller's turn has come */
export function checkSecret<Verdict>(
  caller: Caller,
  check: (matches: Compare) => Promise<Verdict>,
  place = placeOf(caller),
): Promise<Verdict> {
  const { passwordCost, passwordHashes } = caller.backEnd;
  return passwordHashes.run(place, () =>
    check(async (typed, hash) => {
      const [, cost = passwordCost, salt = ''] = hash?.split(':') ?? [];
      return sameSecret(await derive(typed, salt, Number(cost)), hash ?? '');
    }),
  );
}

/**
 * The same for a secret that somebody may be guessing: see `Tally.guess`. Whose misses are counted apart has turns apart
 * too, so nobody else who signs in from there, or under that name, can use them up.
 */
export function guessSecret<Verdict>(
  caller: Caller,
  misses: Misses,
  check: (matches: Compare) => Promise<Verdict>,
  whenSpent: (waitMs: number) => Refusal,
): Promise<Verdict> {
  const [[here]] = misses.own;
  const guess = (matches: Compare) => caller.backEnd.tally.guess(misses, () => check(matches), whenSpent);
  return checkSecret(caller, guess, placeOf(caller, here));
}

/** The key with which this server signs one kind of thing. It is made at first use and survives a restart. */
export function signingKey({ store, random }: BackEnd, purpose: string): string {
  const name = `key.${purpose}`;
  const known = storedValue<string>(store, name);
  if (known) return known;
  const key = random.hex(SIGNING_KEY_DIGITS);
  storeValue(store, name, key);
  return key;
}
