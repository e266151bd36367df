// Getting back into an account without its password, and preparing for that day. Whoever is not signed in gets the
// same answers for every name, whether or not it has an account.
import * as v from 'valibot';
import { nameKey } from '@/account/nameCheck';
import type { BackEnd } from '../../BackEnd';
import { nameField, passwordField, text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { mailOn, sendMail } from '../../mail/sendMail';
import { removeSubscriptions } from '../../push/pushStore';
import { hashPassword } from '../../secrets';
import { HOUR_MS } from '../../time/calendar';
import { type Account, accountByName, updateAccount } from '../accounts';
import { checkNewPassword, forgiveMisses } from '../credentials';
import { signIn } from '../newAccount';
import { revokeSessions } from '../sessions';
import { dropUntrustedLogins, trustedGoogleEmail } from '../signIn/logins';
import { ACT_BODY, ACTS, recoveryReason } from './recoveryActs';
import { dropRecoveryCodes, recoveryCodeCounts, spendRecoveryCode } from './recoveryCodes';
import { codeLetter, passwordChangedLetter } from './recoveryLetters';
import { recoveryMailOf, updateRecoveryMail } from './recoveryMail';
import { codeWaits, dropCodes, isMailCode, keepCode, newMailCode, spendCode, tryCode } from './shortCodes';

const RESETS_BY_NAME = { max: 5, perMs: HOUR_MS } as const;
const RESETS_BY_ADDRESS = { max: 30, perMs: HOUR_MS } as const;
const CODE_MAILS_BY_NAME = { max: 3, perMs: HOUR_MS } as const;
const CODE_MAILS_BY_ADDRESS = { max: 10, perMs: HOUR_MS } as const;

const reason = defineReasons({
  'reset.sent': 'Se essa conta tem um e-mail, mandamos um código de 6 números para ele. Vale por 10 minutos.',
  'reset.wrong': 'Apelido ou código incorreto. O código também pode estar vencido, já usado ou ainda não valer.',
  'reset.tooMany': 'Muitas tentativas. Tente de novo daqui a uma hora.',
});

const resetTries = (name: string) => `reset ${nameKey(name)}`;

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
  removeSubscriptions(backEnd, id);
  dropUntrustedLogins(backEnd, id);
  dropCodes(backEnd, id, 'reset', 'support', 'verify', 'remove', 'change');
  updateRecoveryMail(backEnd, id, { pendingEmail: null, changeOpen: 0, rmWaitUntil: null });
  forgiveMisses(backEnd, name);
  backEnd.tally.forget(resetTries(name));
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
    prepare({ backEnd, body }) {
      if (!mailOn(backEnd)) throw refuse(recoveryReason('recovery.mailOff'), { off: true });
      // Before the slow hash, which a refused request would otherwise get for free, without end.
      if (!backEnd.tally.take(`reset mail ${nameKey(body.name)}`, CODE_MAILS_BY_NAME)) {
        throw refuse(recoveryReason('recovery.manyMails'), { status: 429 });
      }
      return newMailCode(backEnd);
    },
    handle({ backEnd, body }, { code, hash }) {
      const account = accountByName(backEnd, body.name);
      const mailbox = account && mailboxOf(backEnd, account.id);
      if (mailbox) {
        keepCode(backEnd, account.id, 'reset', hash);
        sendMail(backEnd, mailbox, codeLetter(account.name, 'reset', code));
      }
      return worded({ msg: reason('reset.sent') });
    },
  }),

  'POST /api/recovery/reset': route({
    access: 'anyone',
    body: v.object({ name: nameField, code: text(32), password: passwordField }),
    prepare({ backEnd, body, address }) {
      const { tally, settings } = backEnd;
      checkNewPassword(body.password);
      const addressMay = settings.standIns || tally.take(`reset from ${address}`, RESETS_BY_ADDRESS);
      if (!addressMay || !tally.take(resetTries(body.name), RESETS_BY_NAME)) {
        throw refuse(reason('reset.tooMany'), { status: 429 });
      }
      const purpose = isMailCode(body.code) ? 'reset' : 'support';
      const accountId = accountByName(backEnd, body.name)?.id ?? null;
      return Promise.all([tryCode(backEnd, accountId, purpose, body.code), hashPassword(backEnd, body.password)]);
    },
    handle({ backEnd, body }, [codeHash, passHash]) {
      const account = accountByName(backEnd, body.name);
      const ownCode = account !== null && spendRecoveryCode(backEnd, account.id, body.code);
      if (!account || !(ownCode || spendCode(backEnd, account.id, codeHash))) {
        throw refuse(reason('reset.wrong'), { status: 403 });
      }
      // A player who needed another code has none of their own, so the set may well be an intruder's.
      if (!ownCode) dropRecoveryCodes(backEnd, account.id);
      resetPassword(backEnd, account, passHash);
      const { codesLeft } = recoveryCodeCounts(backEnd, account.id);
      return { ...signIn(backEnd, account.id), via: ownCode ? 'self' : 'support', codesLeft };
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
