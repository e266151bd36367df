import { beforeEach, describe, expect, test } from 'vitest';
import { TERMS_VERSION } from '@/account/terms/terms';
import type { BodyOf } from '../../api';
import { readOutbox } from '../../standIns/outbox';
import { TEST_PASSWORD, type TestPlayer, TestServer } from '../../testing/TestServer';
import { drive } from '../../testing/testRuns';
import { DAY_MS, MINUTE_MS } from '../../time/calendar';
import { accountById, updateAccount } from '../accounts';
import { keepRemovedName } from '../profile/formerNames';

type Act = BodyOf<'POST /api/recovery'>;

let server: TestServer;
let ana: TestPlayer;
beforeEach(async () => {
  server = new TestServer();
  ana = await server.signUp('Ana');
});

const act = (body: Act, player = ana) => player.call('POST /api/recovery', { password: TEST_PASSWORD, ...body });
const reset = (code: string, name = 'Ana') =>
  server.guest.call('POST /api/recovery/reset', { name, code, password: 'senha-nova' });
const lastMail = () => readOutbox(server.backEnd).at(-1);
const mailedCode = () => /: (\d{6})/.exec(lastMail()?.text ?? '')?.[1] ?? '';

async function addAddress(email: string, player = ana) {
  await act({ act: 'email-set', email }, player);
  return act({ act: 'email-verify', code: mailedCode() }, player);
}

async function ownCode(): Promise<string> {
  return (await ana.ok('POST /api/recovery', { act: 'codes', password: TEST_PASSWORD })).codes?.[0] ?? '';
}

async function sentCode(): Promise<string> {
  await server.guest.ok('POST /api/recovery/send', { name: 'ana' });
  return mailedCode();
}

async function codeByMail(): Promise<string> {
  await addAddress('ana@example.com');
  return sentCode();
}

const supportCode = async () => (await server.admin('reset-code', 'Ana')).slice(-14);

describe('a forgotten password', () => {
  test.each([
    ['a recovery code', ownCode, { via: 'self', codesLeft: 7 }],
    ['a code by e-mail', codeByMail, { via: 'support' }],
    ["support's code", supportCode, { via: 'support' }],
  ])('is replaced with %s, once, and only for its account', async (_, getCode, expected) => {
    await server.signUp('Bia');
    const code = await getCode();
    server.backEnd.store.run`DELETE FROM outbox`;
    const stored = server.backEnd.store.db.serialize().toString('latin1');
    if (code.includes('-')) for (const clear of [code, code.replaceAll('-', '')]) expect(stored).not.toContain(clear);

    expect((await reset(code, 'Bia')).ok).toBe(false);
    const both = await Promise.all([reset(code.toLowerCase()), reset(code)]);
    expect(both.filter(({ ok }) => ok)).toMatchObject([expected]);
    expect((await ana.call('GET /api/me')).status).toBe(401);
    await server.guest.ok('POST /api/login', { name: 'Ana', password: 'senha-nova' });
  });

  test.each([
    ['a code by e-mail after 10 minutes', codeByMail, 10 * MINUTE_MS],
    ["support's code after 30 minutes", supportCode, 30 * MINUTE_MS],
  ])('is not replaced with %s', async (_, getCode, waitMs) => {
    const code = await getCode();
    server.advance(waitMs);
    expect((await reset(code)).ok).toBe(false);
  });

  test('is replaced under a nickname that staff has taken away, too', async () => {
    const own = await ownCode();
    await addAddress('ana@example.com');
    keepRemovedName(server.backEnd, accountById(server.backEnd, ana.id));
    updateAccount(server.backEnd, ana.id, { name: 'Piloto 7', nameBlocked: true });
    for (const getCode of [async () => own, supportCode, sentCode]) {
      expect(await reset(await getCode())).toMatchObject({ user: { name: 'Piloto 7' } });
    }
  });

  test('bears five guesses an hour at a code by e-mail, and any number before a valid long code', async () => {
    const code = await ownCode();
    await addAddress('ana@example.com');
    const send = (name: string) => server.guest.call('POST /api/recovery/send', { name });
    // A name without an account is answered like any other.
    expect(await send('Ninguém')).toEqual(await send('Ana'));
    for (const wrong of ['AAAA', '000000']) {
      for (let tries = 0; tries < 6; tries++) expect(await reset(wrong, 'Ninguém')).toEqual(await reset(wrong));
    }
    expect((await reset(mailedCode())).status).toBe(429);
    expect((await reset(code)).ok).toBe(true);
  });
});

test('a line of IPv6 has hundreds of networks, but no more guesses at a code', async () => {
  const { app } = new TestServer({ env: { STAND_INS: '', BEHIND_PROXY: '1' } });
  const body = JSON.stringify({ name: 'Ana', code: '000000', password: 'senha-nova' });
  const statuses: number[] = [];
  for (let network = 0; network < 6; network++) {
    const headers = { 'X-Forwarded-For': `2001:db8:1:${network}::1`, 'Content-Type': 'application/json' };
    const answer = await app.request('/api/recovery/reset', { method: 'POST', headers, body });
    statuses.push((await answer.json()).status);
  }
  expect(statuses).toEqual([403, 403, 403, 403, 403, 429]);
});

test('after a reset the new password opens the account at once, also where the old one was missed for long', async () => {
  const code = await ownCode();
  const dev = 'anasphone00';
  const login = async (password: string) =>
    (await server.guest.call('POST /api/login', { name: 'Ana', password, dev })).status;
  await login(TEST_PASSWORD);
  for (let miss = 0; miss < 9; miss++) await login('errada');
  expect(await login(TEST_PASSWORD)).toBe(429);
  await server.guest.ok('POST /api/recovery/reset', { name: 'Ana', code, password: 'senha-nova', dev });
  expect(await login('senha-nova')).toBe(200);
});

test('new codes need the password, replace the old ones, and wait a day when the sign-in is not recent', async () => {
  const first = await ownCode();
  expect((await act({ act: 'codes', password: 'errada' })).ok).toBe(false);
  server.advance(15 * MINUTE_MS);
  const second = await ownCode();
  expect([(await reset(first)).ok, (await reset(second)).ok]).toEqual([false, false]);
  server.advance(DAY_MS);
  expect((await reset(second)).ok).toBe(true);
});

describe('an intruder', () => {
  const credential = async (email: string) =>
    (await server.guest.ok('POST /api/stand-ins/token', { provider: 'google', email })).token;

  test("in an old session gets no code through their own Google login, which the owner's reset unlinks", async () => {
    const code = await ownCode();
    server.advance(15 * MINUTE_MS);
    const proof = { credential: await credential('intruso@example.com') };
    await ana.ok('POST /api/google/link', proof);
    await server.guest.ok('POST /api/google', proof);
    await server.guest.ok('POST /api/recovery/send', { name: 'Ana' });
    expect(lastMail()).toBeUndefined();
    expect(await reset(code)).toMatchObject({ user: { google: false } });
  });

  test('in an old session cannot add an address to an account without a password', async () => {
    const form = { credential: await credential('bia@example.com'), name: 'Bia', terms: TERMS_VERSION };
    const made = await server.guest.ok('POST /api/google', form);
    const bia = server.withToken('token' in made ? made.token : '');
    const setAddress = () => bia.call('POST /api/recovery', { act: 'email-set', email: 'outro@example.com' });
    expect((await setAddress()).ok).toBe(true);
    server.advance(15 * MINUTE_MS);
    expect(await setAddress()).toMatchObject({ ok: false, fresh: true });
  });

  test('loses the codes they made when support gives the account back', async () => {
    const code = await ownCode();
    await reset(await supportCode());
    expect((await reset(code)).ok).toBe(false);
  });
});

describe('the recovery address', () => {
  test('is confirmed within five tries, and protects one account', async () => {
    await act({ act: 'email-set', email: 'ana@example.com' });
    const code = mailedCode();
    for (let tries = 0; tries < 5; tries++) await act({ act: 'email-verify', code: 'x' });
    expect((await act({ act: 'email-verify', code })).ok).toBe(false);

    expect(await addAddress(' Ana@Example.com')).toMatchObject({ email: 'ana@example.com', emailPending: false });
    expect((await addAddress('ana@example.com', await server.signUp('Bia'))).status).toBe(409);
  });

  test('is changed only through a code sent to the old one, which holds until the new one is confirmed', async () => {
    await addAddress('ana@example.com');
    expect(await act({ act: 'email-set', email: 'nova@example.com' })).toMatchObject({ ok: false, needCode: true });

    expect(await act({ act: 'email-change-ask' })).toMatchObject({ gate: 'change' });
    expect(lastMail()?.recipient).toBe('ana@example.com');
    expect((await act({ act: 'email-remove-ok', code: mailedCode() })).ok).toBe(false);
    await act({ act: 'email-change-ok', code: mailedCode() });
    expect(await act({ act: 'email-set', email: 'nova@example.com' })).toMatchObject({ email: 'ana@example.com' });
    expect(await act({ act: 'email-verify', code: mailedCode() })).toMatchObject({
      email: 'nova@example.com',
      changeOpen: 0,
    });

    await act({ act: 'email-remove-ask' });
    expect(await act({ act: 'email-remove-ok', code: mailedCode() })).toMatchObject({ email: '' });
  });

  test('leaves without its mailbox after seven days, unless that is cancelled', async () => {
    await addAddress('ana@example.com');
    await act({ act: 'email-wait', kind: 'remove' });
    expect(lastMail()).toMatchObject({ recipient: 'ana@example.com', text: expect.stringContaining('21/10/2026') });
    await act({ act: 'email-wait-cancel' });
    server.advance(DAY_MS);

    await act({ act: 'email-wait', kind: 'remove' });
    server.advance(7 * DAY_MS - 1);
    expect(await act({ act: 'status' })).toMatchObject({ email: 'ana@example.com' });
    server.advance(1);
    expect(await act({ act: 'status' })).toMatchObject({ email: '', rmWaitUntil: 0 });
    expect((await addAddress('ana@example.com', await server.signUp('Bia'))).ok).toBe(true);
  });
});

test('who has raced often without an address is asked for one, once', async () => {
  const bia = await server.signUp('Bia');
  await addAddress('bia@example.com', bia);
  const asksFor = async (player: TestPlayer) =>
    (await player.ok('GET /api/mail')).mail.filter(({ action }) => action === 'link-email').length;
  const race = async (times: number, player = ana) => {
    for (let i = 0; i < times; i++) await player.ok('POST /api/progress/run', await drive(server, player, 600));
  };
  await race(9);
  expect(await asksFor(ana)).toBe(0);
  await race(2);
  await race(10, bia);
  expect([await asksFor(ana), await asksFor(bia)]).toEqual([1, 0]);
});
