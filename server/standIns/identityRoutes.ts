// Where the stand-ins of Google and Apple get their tokens: anybody may be anybody, but the token is real, and has to
// pass the same checks as the providers' own.
import { SignJWT } from 'jose';
import * as v from 'valibot';
import { PROVIDERS } from '../account/signIn/providers';
import { text } from '../http/fields';
import { route } from '../http/route';
import { sha256 } from '../secrets';
import { STAND_IN_CLIENT_ID, standInKeys } from './identityKeys';

const TOKEN_LIFE_S = 3600;

export const identityRoutes = {
  'POST /api/stand-ins/token': route({
    access: 'anyone',
    body: v.object({
      provider: v.picklist(['google', 'apple']),
      email: text(120),
      givenName: v.optional(text(64)),
      nonce: v.optional(text(128)),
    }),
    async prepare({ body: { provider, email, givenName, nonce }, now }) {
      return new SignJWT({ email, email_verified: true, given_name: givenName, nonce })
        .setProtectedHeader({ alg: 'RS256' })
        .setIssuer(PROVIDERS[provider].issuers[0])
        .setAudience(STAND_IN_CLIENT_ID)
        .setSubject(sha256(`${provider} ${email}`).slice(0, 20))
        .setExpirationTime(Math.floor(now / 1000) + TOKEN_LIFE_S)
        .sign((await standInKeys()).privateKey);
    },
    handle: (_, token) => ({ token }),
  }),
};
