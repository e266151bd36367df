// Signing up, in and out with a password, the user record, and the staff's gift of VIP days.
import * as v from 'valibot';
import { deviceField, featuresField, nameField, passwordField, text, wholeNumber } from '../http/fields';
import { commonReason, defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { type Count, countsFrom } from '../http/Tally';
import { hashPassword, sameSecret } from '../secrets';
import { HOUR_MS } from '../time/calendar';
import { accountByName, addVipDays, updateAccount } from './accounts';
import { checkNewPassword } from './credentials';
import { checkSignUp, createAccount, SIGN_UP_FIELDS, signIn } from './newAccount';
import { tryPassword } from './passwordTries';
import { endSession, noteSeen } from './sessions';
import { userRecord } from './userRecord';

const WRONG_STAFF_KEYS = {
  ofPlayer: { max: 10, perMs: HOUR_MS },
  /** Which a whole phone network may share. */
  fromAddress: { max: 100, perMs: HOUR_MS, ofAddress: true },
} as const;
const MOST_VIP_DAYS = 3650;

const reason = defineReasons({
  'login.wrong': 'Apelido ou senha incorretos.',
  'staff.key': 'Chave da equipe incorreta.',
  'staff.noPlayer': 'Jogador não encontrado.',
});

export const accountRoutes = {
  'POST /api/register': route({
    access: 'anyone',
    body: v.object({ name: nameField, password: passwordField, ...SIGN_UP_FIELDS }),
    check(request) {
      checkSignUp(request, request.body);
      checkNewPassword(request.body.password);
    },
    prepare: (request) => hashPassword(request, request.body.password),
    handle: (request, passHash) =>
      signIn(request.backEnd, createAccount(request, request.body, passHash), request.body.dev),
  }),

  'POST /api/login': route({
    access: 'anyone',
    body: v.object({ name: nameField, password: passwordField, dev: deviceField }),
    prepare: ({ backEnd, address, body: { name, password, dev } }) =>
      tryPassword({ backEnd, address, dev }, name, password),
    handle({ backEnd, body }, account) {
      if (!account) throw refuse(reason('login.wrong'), { status: 403 });
      return signIn(backEnd, account.id, body.dev);
    },
  }),

  'POST /api/logout': route({
    handle({ backEnd, session }) {
      endSession(backEnd, session);
      return {};
    },
  }),

  'GET /api/me': route({
    onlyNotes: true,
    body: v.object({ ft: featuresField }),
    answersUser: true,
    handle({ backEnd, session, now }) {
      noteSeen(backEnd, session, now);
      return {};
    },
  }),

  'POST /api/pf': route({
    body: v.object({ c: v.picklist(['m', 'p', 'c', 'v']) }),
    handle({ backEnd, account, body }) {
      updateAccount(backEnd, account.id, { pf: body.c });
      return {};
    },
  }),

  /** 0 days end the membership. The answer's user is the player who was named. */
  'POST /api/admin/vip': route({
    body: v.object({ key: text(256), name: nameField, days: wholeNumber(0, MOST_VIP_DAYS) }),
    handle({ backEnd, account, body, address }) {
      const { settings, tally } = backEnd;
      const counts: Count[] = [
        [`staff key by ${account.id}`, WRONG_STAFF_KEYS.ofPlayer],
        ...countsFrom(address, WRONG_STAFF_KEYS.fromAddress, (network) => `staff keys from ${network}`),
      ];
      if (tally.isAnySpent(counts)) throw refuse(commonReason('http.tooMany'), { status: 429 });
      if (!settings.staffKey || !sameSecret(body.key, settings.staffKey)) {
        tally.addAll(counts);
        throw refuse(reason('staff.key'), { status: 403 });
      }

      const player = accountByName(backEnd, body.name);
      if (!player) throw refuse(reason('staff.noPlayer'));
      if (body.days > 0) addVipDays(backEnd, player.id, body.days);
      else updateAccount(backEnd, player.id, { vipUntil: 0 });
      return { user: userRecord(backEnd, player.id) };
    },
  }),
};
