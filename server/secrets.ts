// How secrets are kept: passwords under scrypt, tokens and codes as hashes, and all compared in constant time.
import { createHash, scrypt, timingSafeEqual } from 'node:crypto';
import type { BackEnd } from './BackEnd';
import { storedValue, storeValue } from './store/storedValues';

const SCRYPT = { saltDigits: 32, keyBytes: 32, maxmem: 256 * 1024 * 1024 } as const;
const SIGNING_KEY_DIGITS = 64;

/** For secrets that chance made long enough; one that a person could guess takes `hashPassword`. */
export function sha256(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}

export function sameSecret(a: string, b: string): boolean {
  return timingSafeEqual(Buffer.from(sha256(a)), Buffer.from(sha256(b)));
}

/** Whose password it is that has to be hashed: callers take turns by their address. */
export interface Caller {
  backEnd: BackEnd;
  address: string;
}

/** Runs on Node's worker pool: the main thread, which every race shares, never waits for it. */
function derive({ backEnd, address }: Caller, password: string, salt: string, cost: number): Promise<string> {
  const hash = () =>
    new Promise<string>((resolve, reject) => {
      scrypt(password.normalize(), salt, SCRYPT.keyBytes, { cost, maxmem: SCRYPT.maxmem }, (error, key) =>
        error ? reject(error) : resolve(`scrypt:${cost}:${salt}:${key.toString('hex')}`),
      );
    });
  return backEnd.passwordHashes.run(address, hash);
}

/** Throws the refusal when too many passwords wait; so does `passwordMatches`. */
export function hashPassword(caller: Caller, password: string): Promise<string> {
  const { random, passwordCost } = caller.backEnd;
  return derive(caller, password, random.hex(SCRYPT.saltDigits), passwordCost);
}

/** Takes as long without a hash as with one, so the time of an answer does not tell whether an account exists. */
export async function passwordMatches(caller: Caller, password: string, hash?: string | null): Promise<boolean> {
  const [, cost = caller.backEnd.passwordCost, salt = ''] = hash?.split(':') ?? [];
  return sameSecret(await derive(caller, password, salt, Number(cost)), hash ?? '');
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
