// What a nickname and a password must be like, and the check of a password that somebody may be guessing.
import { nameKey } from '@/account/nameCheck';
import { NICK_RULE, tidyNickname } from '@/account/nickname';
import { hasPasswordLength, PASSWORD_LENGTH } from '@/account/password/passwordRule';
import type { BackEnd } from '../BackEnd';
import { commonReason, defineReasons, refuse } from '../http/reasons';
import { passwordMatches } from '../secrets';
import { checkNameWords } from '../social/wordCheck';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../time/calendar';
import { type Account, accountById, accountByName } from './accounts';
import { formerHolder, isResting } from './profile/formerNames';

/** After the free misses a name waits a minute, and twice as long after each further one. */
const MISSES = { free: 8, rememberedMs: DAY_MS, longestWaitMs: HOUR_MS } as const;
const MISSES_BY_ADDRESS = { max: 60, perMs: HOUR_MS } as const;

const reason = defineReasons({
  'name.shape': 'O apelido precisa ter de 3 a 16 caracteres: letras, números, espaço, ponto, hífen ou _.',
  'name.taken': 'Esse apelido já está em uso. Escolha outro.',
  'password.length': 'A senha precisa ter de {min} a {max} caracteres.',
  'password.wrong': 'Senha incorreta.',
  'password.wait': 'Muitas tentativas erradas. Tente de novo em {min} min.',
});

/**
 * The name as it will be stored; throws the refusal when it cannot be had.
 * @param ownerId the account that is being renamed, which may keep its own name in another spelling
 */
export function checkNewName(backEnd: BackEnd, typed: string, ownerId?: number): string {
  const name = tidyNickname(typed);
  if (!NICK_RULE.test(name)) throw refuse(reason('name.shape'));
  checkNameWords(name);
  const holder = accountByName(backEnd, name);
  if (holder ? holder.id !== ownerId : isResting(backEnd, name, ownerId))
    throw refuse(reason('name.taken'), { status: 409 });
  return name;
}

export function checkNewPassword(password: string): void {
  if (!hasPasswordLength(password)) throw refuse(reason('password.length', PASSWORD_LENGTH));
}

/** Somebody whose nickname was taken away may not know yet what they are called now. */
function accountToOpen(backEnd: BackEnd, name: string): Account | null {
  const formerId = formerHolder(backEnd, name);
  return accountByName(backEnd, name) ?? (formerId === undefined ? null : accountById(backEnd, formerId));
}

const missesKey = (name: string) => `password for ${nameKey(name)}`;

/**
 * The account of that name when the password is its own, else null; an unknown name fares exactly like a wrong
 * password. Throws the refusal while the name or the address has to wait.
 */
export async function tryPassword(
  { backEnd, address }: { backEnd: BackEnd; address: string },
  name: string,
  password: string,
): Promise<Account | null> {
  const { tally, settings } = backEnd;
  const addressKey = `password from ${address}`;
  checkWait(backEnd, name);
  if (!settings.standIns && !tally.take(addressKey, MISSES_BY_ADDRESS)) {
    throw refuse(commonReason('http.tooMany'), { status: 429 });
  }
  // A try counts as a miss until it is known to be right, or many at once would all be free.
  tally.add(missesKey(name), MISSES.rememberedMs);

  const hash = accountToOpen(backEnd, name)?.passHash;
  if (!(await passwordMatches(backEnd, password, hash))) return null;
  forgiveMisses(backEnd, name);
  tally.giveBack(addressKey);
  const account = accountToOpen(backEnd, name);
  return account && account.passHash === hash ? account : null;
}

/** Throws the refusal unless a signed-in player has typed the account's password. One without a password passes. */
export async function confirmPassword(
  caller: { backEnd: BackEnd; address: string; account: Account },
  password: string,
): Promise<void> {
  const { name, passHash } = caller.account;
  if (passHash === null || (await tryPassword(caller, name, password))) return;
  throw refuse(reason('password.wrong'), { status: 403 });
}

export function forgiveMisses({ tally }: BackEnd, name: string): void {
  tally.forget(missesKey(name));
}

function checkWait({ tally, clock }: BackEnd, name: string): void {
  const misses = tally.recent(missesKey(name), MISSES.rememberedMs);
  if (misses.length < MISSES.free) return;
  const waitMs = Math.min(MINUTE_MS * 2 ** (misses.length - MISSES.free), MISSES.longestWaitMs);
  const leftMs = misses[misses.length - 1] + waitMs - clock.now();
  if (leftMs > 0) throw refuse(reason('password.wait', { min: Math.ceil(leftMs / MINUTE_MS) }), { status: 429 });
}
