// Getting back into an account without its password, and preparing for that day. Whoever is not signed in gets the
// same answers for every name, whether or not it has an account.
import * as v from 'valibot';
import { nameKey } from '@/account/nameCheck';
import { MAIL_CODE } from '@/account/recovery/codeRules';
import type { BackEnd } from '../../BackEnd';
import { networksOf } from '../../http/callerAddress';
import { deviceField, nameField, passwordField, text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import type { Count } from '../../http/Tally';
import { mailOn, sendMail } from '../../mail/sendMail';
import { guessSecret, hashPassword } from '../../secrets';
import { HOUR_MS } from '../../time/calendar';
import { type Account, updateAccount } from '../accounts';
import { checkNewPassword } from '../credentials';
import { signIn } from '../newAccount';
import { forgiveMisses } from '../passwordTries';
import { accountToOpen } from '../profile/formerNames';
import { revokeSessions } from '../sessions';
import { dropUntrustedLogins, trustedGoogleEmail } from '../signIn/logins';
import { ACT_BODY, ACTS, recoveryReason } from './recoveryActs';
import { dropRecoveryCodes, hashOfLongCode, recoveryCodeCounts, spendRecoveryCode } from './recoveryCodes';
import { codeLetter, passwordChangedLetter } from './recoveryLetters';
import { recoveryMailOf, updateRecoveryMail } from './recoveryMail';
import {
  codeWaits,
  dropCodes,
  isLongCode,
  isMailCode,
  keepCode,
  newMailCode,
  spendCode,
  tryMailCode,
} from './shortCodes';

/** Of codes by e-mail, which somebody else may ask for, or try, only so often that the owner still can. */
const WRONG_CODES = { max: 5, perMs: HOUR_MS } as const;
const CODE_MAILS = { fromHere: { max: 3, perMs: HOUR_MS }, toName: { max: 12, perMs: HOUR_MS } } as const;
const CODE_MAILS_BY_ADDRESS = { max: 30, perMs: HOUR_MS } as const;

const reason = defineReasons({
  'reset.sent':
    'Se essa conta tem um e-mail, mandamos um código de {digits} números para ele. Vale por {minutes} minutos.',
  'reset.wrong': 'Apelido ou código incorreto. O código também pode estar vencido, já usado ou ainda não valer.',
  'reset.tooMany': 'Muitas tentativas. Tente de novo daqui a uma hora.',
});

const wrongCode = () => refuse(reason('reset.wrong'), { status: 403 });

/**
 * Where tries at one nickname come from: the widest network, since one customer of IPv6 has hundreds of the narrow ones.
 * What a stranger has typed stands last, or it could pass for an address.
 */
const fromHere = (address: string, name: string) => `from ${networksOf(address)[0]} for ${nameKey(name)}`;

const codeMailCounts = (name: string, address: string): Count[] => [
  [`code mail ${fromHere(address, name)}`, CODE_MAILS.fromHere],
  [`code mail for ${nameKey(name)}`, CODE_MAILS.toName],
];

/** Answers what `spendCode` needs, or throws the refusal. */
async function guessMailCode(request: RouteRequest<{ name: string; code: string }, 'anyone'>): Promise<string> {
  const { backEnd, body, address } = request;
  const counts: Count[] = [[`wrong code ${fromHere(address, body.name)}`, WRONG_CODES]];
  const accountId = accountToOpen(backEnd, body.name)?.id ?? null;
  const hash = await guessSecret(
    request,
    { own: counts, ofAll: null },
    (matches) => tryMailCode(backEnd, accountId, 'reset', body.code, matches),
    () => refuse(reason('reset.tooMany'), { status: 429 }),
  );
  if (!hash) throw wrongCode();
  return hash;
}

/** Where a code for a new password goes; empty when there is no such place. */
function mailboxOf(backEnd: BackEnd, accountId: number): string {
  return recoveryMailOf(backEnd, accountId).email ?? trustedGoogleEmail(backEnd, accountId);
}

function recoveryStatus(backEnd: BackEnd, { id, passHash }: Account) {
  const { email, changeOpen, rmWaitUntil } = recoveryMailOf(backEnd, id);
  return {
    ...recoveryCodeCounts(backEnd, id),
    /** The times of this record are to be read against it, not against the device's clock. */
    now: backEnd.clock.now(),
    hasPassword: passHash !== null,
    mail: mailOn(backEnd),
    email: email ?? '',
    googleEmail: trustedGoogleEmail(backEnd, id),
    emailPending: codeWaits(backEnd, id, 'verify'),
    changeOpen,
    rmWaitUntil: rmWaitUntil ?? 0,
    gate: (['remove', 'change'] as const).find((gate) => codeWaits(backEnd, id, gate)) ?? '',
  };
}

/** Whoever held the account before is signed out, and the ways in that they had begun are undone. */
function resetPassword(backEnd: BackEnd, { id, name }: Account, passHash: string): void {
  updateAccount(backEnd, id, { passHash });
  revokeSessions(backEnd, id);
  dropUntrustedLogins(backEnd, id);
  dropCodes(backEnd, id, 'reset', 'support', 'verify', 'remove', 'change');
  updateRecoveryMail(backEnd, id, { pendingEmail: null, changeOpen: 0, rmWaitUntil: null });
  const mailbox = mailboxOf(backEnd, id);
  if (mailbox) sendMail(backEnd, mailbox, passwordChangedLetter(name));
}

export const recoveryRoutes = {
  'POST /api/recovery/config': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({ mail: mailOn(backEnd) }),
  }),

  'POST /api/recovery/send': route({
    access: 'anyone',
    body: v.object({ name: nameField }),
    limit: CODE_MAILS_BY_ADDRESS,
    check({ backEnd, body, address }) {
      if (!mailOn(backEnd)) throw refuse(recoveryReason('recovery.mailOff'), { off: true });
      if (backEnd.tally.isAnySpent(codeMailCounts(body.name, address))) {
        throw refuse(recoveryReason('recovery.manyMails'), { status: 429 });
      }
    },
    prepare: newMailCode,
    handle({ backEnd, body, address }, { code, hash }) {
      backEnd.tally.addAll(codeMailCounts(body.name, address));
      const account = accountToOpen(backEnd, body.name);
      const mailbox = account && mailboxOf(backEnd, account.id);
      if (mailbox) {
        keepCode(backEnd, account.id, 'reset', hash);
        sendMail(backEnd, mailbox, codeLetter(account.name, 'reset', code));
      }
      return worded({ msg: reason('reset.sent', MAIL_CODE) });
    },
  }),

  'POST /api/recovery/reset': route({
    access: 'anyone',
    body: v.object({ name: nameField, code: text(32), password: passwordField, dev: deviceField }),
    check({ backEnd, body: { name, code, password } }) {
      checkNewPassword(password);
      // Nobody guesses a long code, so no count of tries stands between it and its owner.
      if (!isMailCode(code) && !isLongCode(backEnd, accountToOpen(backEnd, name), code)) throw wrongCode();
    },
    async prepare(request) {
      const mailCodeHash = isMailCode(request.body.code) ? await guessMailCode(request) : null;
      return { mailCodeHash, passHash: await hashPassword(request, request.body.password) };
    },
    handle({ backEnd, body, address }, { mailCodeHash, passHash }) {
      const account = accountToOpen(backEnd, body.name);
      if (!account) throw wrongCode();
      const ownCode = spendRecoveryCode(backEnd, account.id, body.code);
      const given = mailCodeHash ?? hashOfLongCode(account.id, body.code);
      if (!ownCode && !spendCode(backEnd, account.id, given)) throw wrongCode();
      // A player who needed another code has none of their own, so the set may well be an intruder's.
      if (!ownCode) dropRecoveryCodes(backEnd, account.id);
      resetPassword(backEnd, account, passHash);
      forgiveMisses({ backEnd, address, dev: body.dev }, body.name);
      const { codesLeft } = recoveryCodeCounts(backEnd, account.id);
      return { ...signIn(backEnd, account.id, body.dev), via: ownCode ? 'self' : 'support', codesLeft };
    },
  }),

  'POST /api/recovery': route({
    body: ACT_BODY,
    prepare: (request) => ACTS[request.body.act](request),
    handle({ backEnd, account }, write) {
      const { msg, ...made } = write();
      return { ...recoveryStatus(backEnd, account), ...made, ...(msg && worded({ msg })) };
    },
  }),
};
