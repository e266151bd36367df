import { beforeEach, expect, test } from 'vitest';
import { TERMS_VERSION } from '@/account/terms/terms';
import { block } from '../../social/blocks';
import { TestMember } from '../../testing/TestMember';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import { TestServer } from '../../testing/TestServer';

const HELLO = { hi: true, v: 2, tx: 1, rx: 1, n: 'abc' } as const;
let relay: TestRelay;
const heardBy = (client: TestClient) => client.all('rtc').map(({ from, data }) => [from, data]);

beforeEach(() => {
  relay = new TestRelay();
});

test('a signal reaches whom it is for in the same room, and nobody else', async () => {
  const [ana, beto, caio] = await Promise.all(['Ana', 'Beto', 'Caio'].map((name) => relay.enter({ name })));
  const stranger = await relay.enter({ name: 'Duda', priv: { act: 'create', pw: 'x' } });
  await ana.send({ t: 'rtc', to: 'all', data: HELLO });
  await ana.send({ t: 'rtc', to: caio.id ?? 0, data: { bye: true } });
  await ana.send({ t: 'rtc', to: stranger.id ?? 0, data: { bye: true } });
  expect(heardBy(beto)).toEqual([[ana.id, HELLO]]);
  expect(heardBy(caio)).toEqual([
    [ana.id, HELLO],
    [ana.id, { bye: true }],
  ]);
  expect([heardBy(ana), heardBy(stranger)]).toEqual([[], []]);
});

test('only a hello is for all, and nobody is told more than a connection takes', async () => {
  const [ana, beto, caio] = await Promise.all(['Ana', 'Beto', 'Caio'].map((name) => relay.enter({ name })));
  const data = { sdp: { type: 'offer', sdp: 'x'.repeat(6000) } } as const;
  await ana.send({ t: 'rtc', to: 'all', data });
  for (let count = 0; count < 60; count++) await ana.send({ t: 'rtc', to: beto.id ?? 0, data });
  await ana.send({ t: 'rtc', to: caio.id ?? 0, data });
  expect([heardBy(beto).length, heardBy(caio).length]).toEqual([5, 1]);
});

test('a blocked player gets no signal, and one whom the staff silenced only listens', async () => {
  const { backEnd } = relay.server;
  const [ana, beto, caio] = await Promise.all(['Ana', 'Beto', 'Caio'].map((name) => relay.server.signUp(name)));
  const [first, second, third] = await Promise.all([ana, beto, caio].map(({ token }) => relay.enter({ token })));
  block(backEnd, beto.id, ana.id);
  backEnd.store.run`INSERT INTO silences (account_id, kind, at, reason) VALUES (${ana.id}, 'voz', 0, '')`;
  await first.send({ t: 'rtc', to: 'all', data: HELLO });
  expect([heardBy(second), heardBy(third)]).toEqual([[], [[first.id, { ...HELLO, tx: 0 }]]]);
  expect(first.all('terms')).toEqual([]);
});

test('before accepting the terms a player listens, and is asked for them', async () => {
  const { server } = relay;
  const player = await server.signUp('Ana');
  server.backEnd.store.run`UPDATE accounts SET terms = '2020-01-01' WHERE name = 'Ana'`;
  const ana = await relay.enter({ token: player.token });
  const beto = await relay.enter({ name: 'Beto' });
  await ana.send({ t: 'rtc', to: 'all', data: HELLO });
  expect([heardBy(beto), ana.all('terms')]).toEqual([[[ana.id, { ...HELLO, tx: 0 }]], [{ t: 'terms' }]]);
  await player.ok('POST /api/terms', { terms: TERMS_VERSION });
  await ana.send({ t: 'rtc', to: 'all', data: HELLO });
  expect(heardBy(beto).at(-1)).toEqual([ana.id, HELLO]);
});

test('a party shows who talks, and passes signals among its members alone', async () => {
  const server = new TestServer();
  const [ana, beto, caio] = await Promise.all(['Ana', 'Beto', 'Caio'].map((name) => server.signUp(name)));
  const host = new TestMember(server, ana).send({ t: 'create' });
  const guest = new TestMember(server, beto).join(host);
  const other = new TestMember(server, caio).send({ t: 'create' });
  guest.send({ t: 'vc', on: true }, { t: 'rtc', to: 'all', data: HELLO });
  expect(host.party?.members?.map(({ voice }) => voice)).toEqual([false, true]);
  expect([host.last('rtc')?.from, other.last('rtc'), guest.last('rtc')]).toEqual([
    guest.party?.me,
    undefined,
    undefined,
  ]);
});

test('hosts are named only by the settings, and a relay with a pass that ends', async () => {
  expect(await new TestServer().guest.ok('GET /api/turn')).toMatchObject({ iceServers: [] });
  const env = { STUN_URLS: 'stun:a:3478', TURN_URLS: 'turn:b, turns:b', TURN_SECRET: 'segredo' };
  const { iceServers } = await new TestServer({ env }).guest.ok('GET /api/turn');
  expect(iceServers).toMatchObject([{ urls: ['stun:a:3478'] }, { urls: ['turn:b', 'turns:b'] }]);
  expect(JSON.stringify(iceServers)).not.toContain('segredo');
});
