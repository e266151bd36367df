// The check of a password that somebody may be guessing. Guessing is slowed down where it happens, and hardly for the
// nickname that it is about: or whoever knows a nickname could lock its owner out.
import { nameKey } from '@/account/nameCheck';
import type { BackEnd } from '../BackEnd';
import { networksOf } from '../http/callerAddress';
import { defineReasons, type Refusal, refuse } from '../http/reasons';
import { type Count, countsFrom } from '../http/Tally';
import { type Caller, guessSecret } from '../secrets';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../time/calendar';
import type { Account } from './accounts';
import { accountToOpen } from './profile/formerNames';
import { type Session, wasSignedIn } from './sessions';

/** After so many misses comes a wait, which grows with each further one. */
const MISSES = {
  /** At one nickname, from one address or known device. */
  here: { max: 8, perMs: DAY_MS, longestWaitMs: HOUR_MS },
  /** At one nickname, from everywhere. */
  atName: { max: 100, perMs: DAY_MS, longestWaitMs: HOUR_MS },
  /** From one address, which a whole phone network may share. */
  fromAddress: { max: 600, perMs: DAY_MS, longestWaitMs: HOUR_MS, ofAddress: true },
} as const;

const reason = defineReasons({
  'password.wrong': 'Senha incorreta.',
  'password.wait': 'Muitas tentativas erradas. Tente de novo em {min} min.',
});

/** Who types a password, and on which device; empty for none. */
interface Guesser extends Caller {
  dev: string;
}

// What a stranger has typed stands last, or it could pass for an address.
const missesOn = (dev: string, name: string) => `password on ${dev} for ${nameKey(name)}`;
const missesFrom = (address: string, name: string) => `password from ${address} for ${nameKey(name)}`;
const missesAt = (name: string) => `password for ${nameKey(name)}`;

/** What a miss counts toward, first here. Where the player was signed in before, nobody else's misses keep them out. */
function missCounts({ backEnd, address, dev }: Guesser, name: string): Count[] {
  const account = accountToOpen(backEnd, name);
  if (account && wasSignedIn(backEnd, account.id, dev)) return [[missesOn(dev, name), MISSES.here]];
  return [
    ...countsFrom(address, MISSES.here, (network) => missesFrom(network, name)),
    [missesAt(name), MISSES.atName],
    ...countsFrom(address, MISSES.fromAddress, (network) => `passwords from ${network}`),
  ];
}

/**
 * The account of that name when the password is its own, else null; an unknown name fares exactly like a wrong
 * password. Throws the refusal while there is a wait.
 */
export async function tryPassword(guesser: Guesser, name: string, password: string): Promise<Account | null> {
  const { backEnd } = guesser;
  const { tally } = backEnd;
  const [here, ...others] = missCounts(guesser, name);
  const hash = accountToOpen(backEnd, name)?.passHash;
  // Those at the name hold for every stranger: each of a thousand addresses would have a guess of its own.
  const misses = { own: [here, ...others], ofAll: null };
  const isRight = await guessSecret(guesser, misses, (matches) => matches(password, hash), manyMisses);
  if (!isRight) return null;
  // The misses before were the owner's own, and are not held against anybody behind the same address.
  const [key, { perMs }] = here;
  for (const [other] of others) tally.giveBack(other, tally.recent(key, perMs).length);
  tally.forget(key);
  const account = accountToOpen(backEnd, name);
  return account && account.passHash === hash ? account : null;
}

/** Throws the refusal unless a signed-in player has typed the account's password. One without a password passes. */
export async function confirmPassword(
  { backEnd, address, account, session }: { backEnd: BackEnd; address: string; account: Account; session: Session },
  password: string,
): Promise<void> {
  const { name, passHash } = account;
  if (passHash === null || (await tryPassword({ backEnd, address, dev: session.dev }, name, password))) return;
  throw refuse(reason('password.wrong'), { status: 403 });
}

/** Of whoever has just proved to be the owner. */
export function forgiveMisses({ backEnd: { tally }, address, dev }: Guesser, name: string): void {
  const fromHere = networksOf(address).map((network) => missesFrom(network, name));
  for (const key of [missesOn(dev, name), missesAt(name), ...fromHere]) tally.forget(key);
}

function manyMisses(waitMs: number): Refusal {
  return refuse(reason('password.wait', { min: Math.ceil(waitMs / MINUTE_MS) }), { status: 429 });
}
