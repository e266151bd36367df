// Google and Apple vouch for a person with a signed token. This is where such a token is believed, or not.
import { createRemoteJWKSet, errors, type JWTPayload, jwtVerify } from 'jose';
import { once } from '@/base/loading/once';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { sameSecret, sha256 } from '../../secrets';
import { STAND_IN_CLIENT_ID, standInKeys } from '../../standIns/identityKeys';

export const PROVIDERS = {
  google: {
    name: 'Google',
    issuers: ['https://accounts.google.com', 'accounts.google.com'],
    keys: once(() => createRemoteJWKSet(new URL('https://www.googleapis.com/oauth2/v3/certs'))),
  },
  apple: {
    name: 'Apple',
    issuers: ['https://appleid.apple.com'],
    keys: once(() => createRemoteJWKSet(new URL('https://appleid.apple.com/auth/keys'))),
  },
};

export type Provider = keyof typeof PROVIDERS;

export interface Identity {
  provider: Provider;
  /** The provider's own, lasting id of the person. */
  subject: string;
  /** Empty unless the provider has verified it. */
  email: string;
}

const reason = defineReasons({
  'provider.off': 'Entrar com {provider} não está disponível agora.',
  'provider.away': 'Não deu para falar com {provider} agora. Tente de novo.',
  'provider.token': 'Não deu para confirmar o login com {provider}. Entre de novo.',
});

/** Whom a token must be made out to; empty while the provider is not set up. */
export function clientIdOf({ settings }: BackEnd, provider: Provider): string {
  return settings.standIns ? STAND_IN_CLIENT_ID : settings.clientIds[provider];
}

export async function verifyGoogle(backEnd: BackEnd, credential: string): Promise<Identity> {
  return identityOf('google', await verifiedClaims(backEnd, 'google', credential));
}

/** Apple signs the digest of a nonce, and only the device that asked knows the nonce itself. */
export async function verifyApple(backEnd: BackEnd, identityToken: string, nonce: string): Promise<Identity> {
  const claims = await verifiedClaims(backEnd, 'apple', identityToken);
  if (!sameSecret(String(claims.nonce), sha256(nonce))) throw badToken('apple');
  return identityOf('apple', claims);
}

function badToken(provider: Provider) {
  return refuse(reason('provider.token', { provider: PROVIDERS[provider].name }), { status: 403 });
}

async function verifiedClaims(backEnd: BackEnd, provider: Provider, token: string): Promise<JWTPayload> {
  const { name, issuers, keys } = PROVIDERS[provider];
  const audience = clientIdOf(backEnd, provider);
  if (!audience) throw refuse(reason('provider.off', { provider: name }), { status: 403 });

  const keyOf = backEnd.settings.standIns ? async () => (await standInKeys()).publicKey : keys();
  try {
    const { payload } = await jwtVerify(token, keyOf, {
      algorithms: ['RS256'],
      issuer: issuers,
      audience,
      requiredClaims: ['sub', 'exp'],
      currentDate: new Date(backEnd.clock.now()),
    });
    return payload;
  } catch (error) {
    if (error instanceof errors.JOSEError && !(error instanceof errors.JWKSTimeout)) throw badToken(provider);
    throw refuse(reason('provider.away', { provider: name }), { status: 503 });
  }
}

function identityOf(provider: Provider, { sub, email, email_verified }: JWTPayload): Identity {
  // Apple writes the flag as a text.
  const verified = String(email_verified) === 'true' && typeof email === 'string';
  return { provider, subject: String(sub), email: verified ? email : '' };
}
