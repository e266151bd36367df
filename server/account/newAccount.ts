// The making of an account and the start of a session, the same for every way of signing in.
import * as v from 'valibot';
import { TERMS_VERSION } from '@/account/terms/terms';
import type { FunnelOrigin } from '@/site/funnelTable';
import type { BackEnd } from '../BackEnd';
import { sendWelcomeLetter } from '../economy/welcomeLetter';
import { startBasicTrial } from '../garage/basicParts';
import { deviceField, nameField, text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { type Count, countsFrom } from '../http/Tally';
import type { Caller } from '../secrets';
import { noteSignUp } from '../site/funnel/funnelDevices';
import { originField } from '../site/funnel/originFields';
import { HOUR_MS, MINUTE_MS } from '../time/calendar';
import { insertAccount } from './accounts';
import { checkNewName } from './credentials';
import { accountOfLink } from './profile/formerNames';
import { openSession } from './sessions';
import { userRecord } from './userRecord';

const reason = defineReasons({
  'signup.terms': 'Para criar a conta, aceite os Termos de Uso.',
  'signup.wait': 'Muitas contas foram criadas nesta rede há pouco. Tente de novo em {min} min.',
});

/** What every request that may make an account carries beside the name. */
export const SIGN_UP_FIELDS = {
  /** The nickname of the player whose invitation was followed. */
  ref: v.optional(nameField, ''),
  dev: deviceField,
  /** Where the player came from. No account fails for it. */
  seg: v.fallback(v.optional(originField), undefined),
  terms: v.optional(text(32), ''),
};

interface SignUp {
  name: string;
  ref: string;
  dev: string;
  seg?: FunnelOrigin;
  terms: string;
}

function signUpsFrom({ backEnd: { settings }, address }: Caller): Count[] {
  const limit = { max: settings.ofAddress.signUpsAnHour, perMs: HOUR_MS, ofAddress: true } as const;
  return countsFrom(address, limit, (network) => `accounts ${network}`);
}

/** Throws the refusal when the account cannot be made, and answers the name as it would be stored. */
export function checkSignUp(caller: Caller, signUp: SignUp): string {
  const { backEnd } = caller;
  const name = checkNewName(backEnd, signUp.name);
  if (signUp.terms !== TERMS_VERSION) throw refuse(reason('signup.terms'));
  const waitMs = Math.max(...signUpsFrom(caller).map((count) => backEnd.tally.waitMs(...count)));
  if (waitMs > 0) throw refuse(reason('signup.wait', { min: Math.ceil(waitMs / MINUTE_MS) }), { status: 429 });
  return name;
}

/** Answers the new account's id. */
export function createAccount(caller: Caller, signUp: SignUp, passHash: string | null): number {
  const { backEnd } = caller;
  const { dev, terms } = signUp;
  const seg = signUp.seg ? JSON.stringify(signUp.seg) : '';
  const name = checkSignUp(caller, signUp);
  const invitedBy = accountOfLink(backEnd, signUp.ref)?.id ?? null;
  const id = insertAccount(backEnd, { name, passHash, terms, dev, seg, invitedBy });
  startBasicTrial(backEnd, id);
  sendWelcomeLetter(backEnd, id);
  noteSignUp(backEnd, dev);
  for (const [key] of signUpsFrom(caller)) backEnd.tally.add(key, HOUR_MS);
  return id;
}

/** The answer to every successful sign-in. */
export function signIn(backEnd: BackEnd, accountId: number, dev = '') {
  return { token: openSession(backEnd, accountId, dev), user: userRecord(backEnd, accountId) };
}
