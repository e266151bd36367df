// The check of a password that somebody may be guessing. Guessing is slowed down where it happens, and hardly for the
// nickname that it is about: or whoever knows a nickname could lock its owner out.
import { nameKey } from '@/account/nameCheck';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import type { Count } from '../http/Tally';
import { type Caller, passwordMatches } from '../secrets';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../time/calendar';
import { type Account, accountById, accountByName } from './accounts';
import { formerHolder } from './profile/formerNames';
import { type Session, wasSignedIn } from './sessions';

/** After so many misses comes a wait of a minute, and of twice as long after each further one. */
const MISSES = {
  /** At one nickname, from one address or known device. */
  here: { max: 8, perMs: DAY_MS },
  /** At one nickname, from everywhere. */
  atName: { max: 100, perMs: DAY_MS },
  /** From one address, which a whole phone network may share. */
  fromAddress: { max: 600, perMs: DAY_MS, ofAddress: true },
} as const;
const LONGEST_WAIT_MS = HOUR_MS;

const reason = defineReasons({
  'password.wrong': 'Senha incorreta.',
  'password.wait': 'Muitas tentativas erradas. Tente de novo em {min} min.',
});

/** Somebody whose nickname was taken away may not know yet what they are called now. */
function accountToOpen(backEnd: BackEnd, name: string): Account | null {
  const formerId = formerHolder(backEnd, name);
  return accountByName(backEnd, name) ?? (formerId === undefined ? null : accountById(backEnd, formerId));
}

/** Who types a password, and on which device; empty for none. */
interface Guesser extends Caller {
  dev: string;
}

const missesAt = (name: string, place = '') => `password for ${nameKey(name)} ${place}`;

/** What a miss counts toward. Where the player was signed in before, nobody else's misses keep the owner out. */
function missCounts({ backEnd, address, dev }: Guesser, name: string): [here: Count, ...others: Count[]] {
  const account = accountToOpen(backEnd, name);
  if (account && wasSignedIn(backEnd, account.id, dev)) return [[missesAt(name, `on ${dev}`), MISSES.here]];
  const here: Count = [missesAt(name, `from ${address}`), MISSES.here];
  return [here, [missesAt(name), MISSES.atName], [`passwords from ${address}`, MISSES.fromAddress]];
}

/**
 * The account of that name when the password is its own, else null; an unknown name fares exactly like a wrong
 * password. Throws the refusal while there is a wait.
 */
export async function tryPassword(guesser: Guesser, name: string, password: string): Promise<Account | null> {
  const { backEnd } = guesser;
  const counts = missCounts(guesser, name);
  for (const count of counts) checkWait(backEnd, count);

  const hash = accountToOpen(backEnd, name)?.passHash;
  if (!(await backEnd.tally.guess(counts, () => passwordMatches(guesser, password, hash)))) return null;
  const [[here]] = counts;
  backEnd.tally.forget(here);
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
export function forgiveMisses({ tally }: BackEnd, name: string, address: string): void {
  for (const key of [missesAt(name, `from ${address}`), missesAt(name)]) tally.forget(key);
}

function checkWait({ tally, clock }: BackEnd, [key, limit]: Count): void {
  if (!tally.isSpent(key, limit)) return;
  const { max, perMs } = limit;
  const misses = tally.recent(key, perMs);
  const waitMs = Math.min(MINUTE_MS * 2 ** (misses.length - max), LONGEST_WAIT_MS);
  const leftMs = misses[misses.length - 1] + waitMs - clock.now();
  if (leftMs > 0) throw refuse(reason('password.wait', { min: Math.ceil(leftMs / MINUTE_MS) }), { status: 429 });
}
