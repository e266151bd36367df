import { createHash } from 'node:crypto';
import { generateKeyPair, type JWTPayload, SignJWT } from 'jose';
import { beforeEach, describe, expect, test } from 'vitest';
import { TERMS_VERSION } from '@/account/terms/terms';
import { sha256 } from '../../secrets';
import { STAND_IN_CLIENT_ID, standInKeys } from '../../standIns/identityKeys';
import { TestServer } from '../../testing/TestServer';
import { MINUTE_MS } from '../../time/calendar';

const NEWCOMER = { name: 'Ana', terms: TERMS_VERSION };

let server: TestServer;
beforeEach(() => {
  server = new TestServer();
});

async function tokenOf(email: string, provider: 'google' | 'apple' = 'google', nonce?: string): Promise<string> {
  return (await server.guest.ok('POST /api/stand-ins/token', { provider, email, nonce })).token;
}

async function googleSession(email: string, fields = {}) {
  const reply = await server.guest.ok('POST /api/google', { credential: await tokenOf(email), ...fields });
  return server.withToken('token' in reply ? String(reply.token) : '');
}

describe('a token', () => {
  async function forged(claims: JWTPayload, ownKey = false): Promise<string> {
    const { privateKey } = await (ownKey ? generateKeyPair('RS256') : standInKeys());
    const exp = server.backEnd.clock.now() / 1000 + 60;
    return new SignJWT({ iss: 'accounts.google.com', aud: STAND_IN_CLIENT_ID, sub: '1', exp, ...claims })
      .setProtectedHeader({ alg: 'RS256' })
      .sign(privateKey);
  }

  test.each<[string, boolean, () => Promise<string>]>([
    ['that is sound', true, () => forged({})],
    ['signed by another key', false, () => forged({}, true)],
    ['for another game', false, () => forged({ aud: 'other' })],
    ['of another issuer', false, () => forged({ iss: 'https://appleid.apple.com' })],
    ['that has run out', false, () => forged({ exp: 1 })],
    ['that never runs out', false, () => forged({ exp: undefined })],
    ['without a signature', false, async () => `${btoa('{"alg":"none"}')}.${(await forged({})).split('.')[1]}.`],
  ])('%s: believed is %s', async (_, believed, credential) => {
    const reply = await server.guest.call('POST /api/google', { credential: await credential(), ...NEWCOMER });
    expect(reply.status).toBe(believed ? 200 : 403);
  });

  test("from Apple needs the device's nonce, which the token itself does not give away", async () => {
    const identityToken = await tokenOf('ana@example.com', 'apple', sha256('secret'));
    const tryNonce = (nonce: string) => server.guest.call('POST /api/apple', { identityToken, nonce, ...NEWCOMER });
    expect((await tryNonce(sha256('secret'))).ok).toBe(false);
    expect(await tryNonce('secret')).toMatchObject({ user: { apple: true, google: false, hasPassword: false } });
  });

  test('of a stand-in is neither issued nor believed by a server without stand-ins', async () => {
    const credential = await tokenOf('ana@example.com');
    const { guest, app } = new TestServer({ env: { STAND_INS: '' } });
    expect((await guest.call('POST /api/stand-ins/token', { provider: 'google', email: 'a@b.c' })).status).toBe(404);
    expect((await app.request('/api/stand-ins/appShell')).status).toBe(404);
    expect((await guest.call('POST /api/google', { credential, ...NEWCOMER })).ok).toBe(false);
    expect((await guest.ok('GET /api/google/config')).clientId).toBe('');
  });
});

test('an identity belongs to one account, and an account has one of each provider', async () => {
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  const credential = await tokenOf('ana@example.com');
  expect(await server.guest.ok('POST /api/google', { credential })).toMatchObject({ needName: true });

  await ana.ok('POST /api/google/link', { credential });
  expect((await bia.call('POST /api/google/link', { credential })).status).toBe(409);
  expect((await ana.call('POST /api/google/link', { credential: await tokenOf('b@example.com') })).status).toBe(409);
  expect(await server.guest.ok('POST /api/google', { credential, name: 'Outra', terms: TERMS_VERSION })).toMatchObject({
    user: { name: 'Ana', googleEmail: 'ana@example.com' },
  });
});

test('a first password needs a recent sign-in, ends the other sessions, and is never replaced this way', async () => {
  const old = await googleSession('ana@example.com', NEWCOMER);
  server.advance(15 * MINUTE_MS);
  const body = { password: 'segredo' };
  expect(await old.call('POST /api/password/set', body)).toMatchObject({ ok: false, fresh: true });

  const recent = await googleSession('ana@example.com');
  await recent.ok('POST /api/password/set', body);
  await server.guest.ok('POST /api/login', { name: 'Ana', ...body });
  expect((await old.call('GET /api/me')).status).toBe(401);
  expect(await recent.call('POST /api/password/set', body)).toMatchObject({
    error: expect.stringContaining('já tem senha'),
  });
});

test("the app's session goes to the holder of the verifier, once and within five minutes", async () => {
  const v = 'v'.repeat(43);
  const c = createHash('sha256').update(v).digest('base64url');
  const poll = (verifier: string) => server.guest.ok('POST /api/google/app/poll', { v: verifier });
  const bind = async (email: string, name: string) =>
    server.guest.call('POST /api/google/app', { credential: await tokenOf(email), c, name, terms: TERMS_VERSION });

  expect(await bind('ana@example.com', 'Ana')).toEqual({ ok: true, status: 200, done: true, user: { name: 'Ana' } });
  expect((await bind('bia@example.com', 'Bia')).ok).toBe(false);
  expect(await poll(c)).toMatchObject({ pending: true });
  expect(await poll(v)).toMatchObject({ token: expect.any(String), user: { name: 'Ana' } });
  expect(await poll(v)).toMatchObject({ pending: true });

  await bind('ana@example.com', '');
  server.advance(5 * MINUTE_MS);
  expect(await poll(v)).toMatchObject({ pending: true });
});
