// Signing in with Google or Apple, linking them to an account, and giving such an account its first password.
import * as v from 'valibot';
import { FRESH_SIGN_IN } from '@/account/recovery/codeRules';
import { APP_CHALLENGE } from '@/account/signin/appSignInCode';
import { nameField, passwordField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { hashPassword } from '../../secrets';
import { accountById, updateAccount } from '../accounts';
import { checkNewPassword } from '../credentials';
import { createAccount, SIGN_UP_FIELDS, signIn } from '../newAccount';
import { isFresh, revokeSessions, trustedFrom } from '../sessions';
import { keepAppSignIn, takeAppSignIn } from './appSignIns';
import { accountOfIdentity, linkIdentity } from './logins';
import { clientIdOf, type Identity, verifyApple, verifyGoogle } from './providers';

const reason = defineReasons({
  'app.used': 'Este link já foi usado. Volte ao app e toque em Entrar com Google de novo.',
  'password.has': 'Esta conta já tem senha.',
  'password.fresh': 'Por segurança, saia da conta, entre de novo e crie a senha em até {minutes} minutos.',
});

const GOOGLE_PROOF = { credential: text(8192) };
const APPLE_PROOF = { identityToken: text(8192), nonce: text(128), code: v.optional(text(1024)) };
const NEWCOMER = v.object({ name: v.optional(nameField, ''), ...SIGN_UP_FIELDS });
const challengeField = v.pipe(v.string(), v.regex(APP_CHALLENGE));

type NewcomerRequest = RouteRequest<v.InferOutput<typeof NEWCOMER>, 'anyone'>;

/** The account of that identity, made now if a nickname came along; null when one is needed first. */
function accountFor(request: NewcomerRequest, identity: Identity): number | null {
  const { backEnd, body } = request;
  const known = accountOfIdentity(backEnd, identity);
  if (known === undefined && body.name === '') return null;
  const accountId = known ?? createAccount(request, body, null);
  linkIdentity(backEnd, accountId, identity);
  return accountId;
}

function signInWith(request: NewcomerRequest, identity: Identity) {
  const accountId = accountFor(request, identity);
  return accountId === null ? { needName: true } : signIn(request.backEnd, accountId, request.body.dev);
}

function link({ backEnd, account, session, now }: RouteRequest, identity: Identity) {
  linkIdentity(backEnd, account.id, identity, trustedFrom(session, now));
  return {};
}

/** A session that somebody found open must not be enough to add a way in. */
function checkMaySetPassword({ account, session, now }: RouteRequest): void {
  if (account.passHash !== null) throw refuse(reason('password.has'), { status: 409 });
  if (!isFresh(session, now)) throw refuse(reason('password.fresh', FRESH_SIGN_IN), { status: 403, fresh: true });
}

export const signInRoutes = {
  'GET /api/google/config': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({ clientId: clientIdOf(backEnd, 'google'), standIn: backEnd.settings.standIns }),
  }),

  'POST /api/google': route({
    access: 'anyone',
    body: v.object({ ...GOOGLE_PROOF, ...NEWCOMER.entries }),
    prepare: ({ backEnd, body }) => verifyGoogle(backEnd, body.credential),
    handle: signInWith,
  }),

  'POST /api/apple': route({
    access: 'anyone',
    body: v.object({ ...APPLE_PROOF, ...NEWCOMER.entries }),
    prepare: ({ backEnd, body }) => verifyApple(backEnd, body.identityToken, body.nonce),
    handle: signInWith,
  }),

  'POST /api/google/link': route({
    body: v.object(GOOGLE_PROOF),
    answersUser: true,
    prepare: ({ backEnd, body }) => verifyGoogle(backEnd, body.credential),
    handle: link,
  }),

  'POST /api/apple/link': route({
    body: v.object(APPLE_PROOF),
    answersUser: true,
    prepare: ({ backEnd, body }) => verifyApple(backEnd, body.identityToken, body.nonce),
    handle: link,
  }),

  /** From the site's page, which is never given the session. */
  'POST /api/google/app': route({
    access: 'anyone',
    body: v.object({ ...GOOGLE_PROOF, c: challengeField, ...NEWCOMER.entries }),
    prepare: ({ backEnd, body }) => verifyGoogle(backEnd, body.credential),
    handle(request, identity) {
      const { backEnd, body } = request;
      const accountId = accountFor(request, identity);
      if (accountId === null) return { needName: true };
      if (!keepAppSignIn(backEnd, body.c, { accountId, dev: body.dev }))
        throw refuse(reason('app.used'), { status: 409 });
      return { done: true, user: { name: accountById(backEnd, accountId).name } };
    },
  }),

  'POST /api/google/app/poll': route({
    access: 'anyone',
    body: v.object({ v: challengeField }),
    handle({ backEnd, body }) {
      const waiting = takeAppSignIn(backEnd, body.v);
      return waiting ? signIn(backEnd, waiting.accountId, waiting.dev) : { pending: true };
    },
  }),

  'POST /api/password/set': route({
    body: v.object({ password: passwordField }),
    answersUser: true,
    check(request) {
      checkMaySetPassword(request);
      checkNewPassword(request.body.password);
    },
    prepare: (request) => hashPassword(request, request.body.password),
    handle({ backEnd, account, session }, passHash) {
      updateAccount(backEnd, account.id, { passHash });
      revokeSessions(backEnd, account.id, session);
      return {};
    },
  }),
};
