/*
 * Runs the stream routes and the socket service together against a TestServer. Most tests unlock a
 * player, trade a code for the bridge's token and open a bridge, an overlay and a game on one
 * session, each played by an End that records what it is sent. Frames go in through the
 * conversation and are read back from those records, while the tests move time with server.advance
 * and let the service do its periodic work with tick. The follower tests go through the routes
 * alone, one of them with a small local HTTP server as the provider.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { expect, onTestFinished, test } from 'vitest';
import { CLOSE_CODES, type OverlayState, type StreamEvent, type StreamRole } from '@/site/stream/streamProtocol';
import type { Conversation } from '../../sockets/service';
import { TEST_PASSWORD, TEST_TIME, type TestPlayer, TestServer } from '../../testing/TestServer';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { StreamService } from './StreamService';
import { StreamTally } from './StreamTally';

const NANDA = { id: '7001', handle: 'nanda.drift', name: 'Nanda' };
const BASE = { src: 'tikfinity', at: TEST_TIME, user: NANDA } as const;

const follow = (id: string, fields: object = {}) => ({ ...BASE, id, kind: 'follow', ...fields }) as StreamEvent;
/**
 * count is the running total of a streak, not what this message adds, and end marks its last
 * message.
 */
const gift = (id: string, count: number, end = false, fields: object = {}) =>
  ({ ...BASE, id, kind: 'gift', gift: { id: 5, name: 'Rosa', type: 1, count, end }, ...fields }) as StreamEvent;

/** One end of a session, without a socket. */
class End {
  readonly frames: Record<string, unknown>[] = [];
  closedWith: number | undefined;
  private readonly conversation: Conversation;

  constructor(
    { backEnd }: TestServer,
    sid: string,
    role: StreamRole,
    readonly token: string,
    re?: 1,
  ) {
    const link = {
      address: '192.0.2.1',
      send: (text: string) => this.frames.push(JSON.parse(text)),
      // Keeps the first close code, then reports the closing back to the conversation. It needs
      // this.conversation, so connect must return before anything closes the link.
      close: (code?: number) => {
        this.closedWith ??= code;
        this.conversation.closed();
      },
    };
    this.conversation = backEnd.streams.connect(link, new URL(`ws://localhost/streamer?s=${sid}`));
    // The tests look at closedWith and frames straight after opening an end, so hello has to take
    // effect without being awaited. An undefined re is dropped by JSON.stringify, so the frame
    // goes without it.
    void this.send({ t: 'hello', role, token, re });
  }

  all(type: string) {
    return this.frames.filter(({ t }) => t === type);
  }

  get picture() {
    // The latest picture. The cast hides that it is undefined until a first ov frame has come, so
    // the tests call tick before they read it.
    return this.all('ov').at(-1)?.d as OverlayState;
  }

  /** What its game was told of, as "gift 2": the kind, and how many it adds. */
  get heard() {
    return this.all('ev').flatMap(({ list }) => (list as { kind: string; n: number }[]).map((e) => `${e.kind} ${e.n}`));
  }

  send(frame: unknown) {
    return this.conversation.hear(typeof frame === 'string' ? frame : JSON.stringify(frame));
  }

  events(...list: StreamEvent[]) {
    return this.send({ t: 'ev', list });
  }
}

async function streamer(server: TestServer, name = 'Ana'): Promise<TestPlayer> {
  const player = await server.signUp(name);
  await server.admin('streamer', name, 'unlock');
  return player;
}

async function pairing(server: TestServer, player: TestPlayer) {
  const { code, session } = await player.ok('POST /api/streamer/code');
  const { sid, token } = await server.guest.ok('POST /api/streamer/pair', { code });
  return { code, sid, token, overlay: session?.overlay ?? '' };
}

async function openLive() {
  const server = new TestServer();
  const ana = await streamer(server);
  const keys = await pairing(server, ana);
  // Tied to the first sid, so it also serves a later pairing as long as the session itself has not
  // ended.
  const open = (role: StreamRole, token: string, re?: 1) => new End(server, keys.sid, role, token, re);
  const ends = {
    bridge: open('bridge', keys.token),
    overlay: open('overlay', keys.overlay),
    game: open('game', ana.token),
  };
  // Both keys and ends have an overlay. The later spread wins, so callers get the End and not its
  // token, while token is the bridge's.
  return { server, ana, ...keys, ...ends, open };
}

test('what viewers do reaches the game once, and what came of it the overlay', async () => {
  const { server, bridge, overlay, game } = await openLive();
  void bridge.send({ t: 'tf', on: true });
  expect(game.all('st').at(-1)).toMatchObject({ bridge: true, tf: true, overlays: 1 });
  void overlay.send({ t: 'ping' });
  expect(overlay.all('pong')).toHaveLength(1);

  // The counts 1 to 5 add one each. The second copy of the streak repeats the ids and adds
  // nothing.
  const streak = [gift('a', 1), gift('b', 2), gift('c', 3), gift('d', 4), gift('e', 5, true)];
  void bridge.events(...streak, ...streak, follow('f'));
  // The closing message once more under a new id: its count of 5 is no growth, so the game hears
  // nothing.
  void bridge.events(...streak.map((event) => ({ ...event, id: `again ${event.id}` })).slice(-1));
  expect(game.heard).toEqual(['gift 1', 'gift 1', 'gift 1', 'gift 1', 'gift 1', 'follow 1']);

  const alert = { key: 'fogos', a: '#f3c552', b: '#ff4fd8', who: '<b>', what: 'x', badge: '', tier: 0, big: false };
  void game.send({ t: 'show', alerts: [alert, alert], paused: true });
  server.backEnd.streams.tick();
  expect(overlay.picture).toMatchObject({
    top: [{ label: '@nanda.drift', n: 10 }],
    streak: { who: '@nanda.drift', n: 5, tier: 2 },
    alerts: [{ k: 1, who: '<b>' }, { k: 2 }],
    paused: true,
  });
  // Seven seconds without a gift are enough for the streak to leave the picture at the next tick.
  server.advance(7 * SECOND_MS);
  server.backEnd.streams.tick();
  expect(overlay.picture.streak).toBeNull();
});

test('a streak adds only what it grows by, however its messages come', () => {
  const added = (...events: StreamEvent[]) => {
    const tally = new StreamTally();
    // Each event gets its own id, so that none is dropped as a repeat and the counts decide. No
    // result reads as 0.
    return events.map((event, i) => tally.count({ ...event, id: String(i) })?.n ?? 0);
  };
  const later = { at: TEST_TIME + MINUTE_MS };
  // The end repeats the total and adds 0. The gift after it opens a new streak, so its 1 counts
  // afresh.
  expect(added(gift('', 1), gift('', 1, true), gift('', 1), gift('', 1, true))).toEqual([1, 0, 1, 0]);
  // From 3 to 7 adds 4. The late 5 is below the 7 already counted and adds 0, as does the end at
  // 7. The last 2 is lower still, but dated a minute later, so it starts a new streak and adds 2.
  expect(added(gift('', 3), gift('', 7), gift('', 5), gift('', 7, true), gift('', 2, false, later))).toEqual([
    3, 4, 0, 0, 2,
  ]);
  expect(added(gift('', 5), gift('', 5, false, { user: { ...NANDA, id: '2' } }))).toEqual([5, 5]);
});

test('tests reach the game as such, and put nobody at the top', async () => {
  const { server, bridge, overlay, game } = await openLive();
  void bridge.events(follow('t', { src: 'simulado' }));
  server.backEnd.streams.tick();
  expect(game.all('ev')[0].list).toMatchObject([{ src: 'simulado' }]);
  // The same follow from tikfinity would put its viewer in this list, as the next test shows.
  expect(overlay.picture.top).toEqual([]);
});

test('nobody who watches reads a name that no player could have', async () => {
  const { server, bridge, overlay, game } = await openLive();
  const named = (id: string, handle: string, name: string) => follow(id, { user: { id, handle, name } });
  void bridge.events(
    named('a', 'bia.na_pista', 'Bia'),
    named('b', 'puta_velha', 'Carol'),
    named('c', 'm3rd4', 'p.u.t.a'),
  );
  server.backEnd.streams.tick();
  // The handle is shown if it passes, then the name, then a neutral word. The third viewer fails
  // twice, by digits in place of letters and by dots between them.
  expect(overlay.picture.top?.map(({ label }) => label)).toEqual(['@bia.na_pista', 'Carol', 'alguém']);
  expect(JSON.stringify(game.frames)).not.toMatch(/puta|m3rd4|p\.u/);
});

test('a restart forgets no session and counts nothing twice', async () => {
  const { server, bridge, game, open, token, overlay, ana } = await openLive();
  const goal = { id: 'festival', name: 'Festival', have: 7, need: 9, phase: 'build', dur: 20 };
  void bridge.events(gift('a', 3));
  void game.send({ t: 'show', goal, alerts: [] });
  server.advance(5 * SECOND_MS);
  // The new service is given nothing but the back end, so the tally and the goal must be stored by
  // now.
  server.backEnd.streams.tick();

  Object.assign(server.backEnd, { streams: new StreamService(server.backEnd) });
  const [secondBridge, secondGame] = [open('bridge', token), open('game', ana.token)];
  expect(secondGame.frames[0]).toMatchObject({ t: 'ok', goal });
  // Gift a is known from before the restart and adds nothing. Gift b carries the streak on from 3
  // to 5, which adds 2.
  void secondBridge.events(gift('a', 3), gift('b', 5));
  expect(secondGame.heard).toEqual(['gift 2']);
  expect(overlay.closedWith).toBeUndefined();
});

test('the game of a phone that only wakes up does not take the live from the one that the streamer plays', async () => {
  const { server, game, open } = await openLive();
  const { token } = await server.guest.ok('POST /api/login', { name: 'Ana', password: TEST_PASSWORD });
  const computer = open('game', token);
  expect(game.closedWith).toBe(CLOSE_CODES.replaced);
  // With re set, a game yields to one that holds another token. Without it, like the computer
  // above, it takes over.
  const phone = open('game', game.token, 1);
  expect([phone.closedWith, computer.closedWith]).toEqual([CLOSE_CODES.replaced, undefined]);
  // The same device may be back before its old line is known to be dead.
  expect([open('game', token, 1).closedWith, computer.closedWith]).toEqual([undefined, CLOSE_CODES.replaced]);
});

test('a second bridge takes over, and the end ends all', async () => {
  const { server, ana, bridge, overlay, game, open, token } = await openLive();
  const second = open('bridge', token);
  expect(bridge.closedWith).toBe(CLOSE_CODES.replaced);
  expect(await bridge.events(follow('x'))).toBe(false);

  await ana.ok('POST /api/streamer/close', { what: 'bridge' });
  expect(second.closedWith).toBe(CLOSE_CODES.unpaired);
  expect(open('bridge', token).closedWith).toBe(CLOSE_CODES.refused);

  // newCode finds the session still there and keeps its sid, which is why open still reaches it.
  const third = await pairing(server, ana);
  const last = open('bridge', third.token);
  expect((await ana.ok('POST /api/streamer/close', { what: 'session' })).session).toBeNull();
  expect(last.all('closed')).toHaveLength(1);
  expect([last, overlay, game].map(({ closedWith }) => closedWith)).toEqual(Array(3).fill(CLOSE_CODES.ended));
  // The overlay's token is derived from the sid and would still match, but the session's row is
  // gone.
  expect(open('overlay', third.overlay).closedWith).toBe(CLOSE_CODES.unknown);
});

test('what the staff takes back ends the session in the running server', async () => {
  const { server, ana, bridge } = await openLive();
  // Leaves the card but takes away the staff's unlock, and Ana has no followers on record to make
  // up for it. The running service acts on this by the tick below.
  await server.admin('streamer', 'Ana', 'card');
  server.advance(5 * SECOND_MS);
  server.backEnd.streams.tick();
  expect(bridge.closedWith).toBe(CLOSE_CODES.ended);
  expect(await ana.call('POST /api/streamer/code')).toMatchObject({ ok: false });
});

test('a code is good once, for five minutes and five tries, and wrong ones shut nobody else out', async () => {
  const server = new TestServer();
  const ana = await streamer(server);
  const pair = (code: string) => server.guest.call('POST /api/streamer/pair', { code });
  const { code } = await ana.ok('POST /api/streamer/code');
  expect(await pair(`${code.slice(0, 4)}-${code.slice(4).toLowerCase()}`)).toMatchObject({ ok: true });
  expect(await pair(code)).toMatchObject({ ok: false });

  const late = await ana.ok('POST /api/streamer/code');
  server.advance(5 * MINUTE_MS + 1);
  expect(await pair(late.code)).toMatchObject({ ok: false });

  const good = await ana.ok('POST /api/streamer/code');
  // Five wrong endings to the right first four characters use up the tries for that beginning.
  for (let guess = 0; guess < 5; guess++) await pair(`${good.code.slice(0, 4)}000${guess}`);
  expect(await pair(good.code)).toMatchObject({ ok: false, status: 429 });
  const neighbour = await streamer(server, 'Bia');
  // The same guest asks, but with another beginning and far below the 300 misses allowed to an
  // address. The test counts on Bia's code starting differently.
  expect(await pair((await neighbour.ok('POST /api/streamer/code')).code)).toMatchObject({ ok: true });
});

test('a token opens one role of its own session, and nonsense opens nothing', async () => {
  const { server, ana, open, overlay, token, bridge, game } = await openLive();
  const { session } = await ana.ok('GET /api/streamer');
  const bia = await streamer(server, 'Bia');
  // Each token here is genuine, but belongs to another role or, in Bia's case, to another player's
  // account.
  const intruders = [
    open('bridge', session?.overlay ?? ''),
    open('overlay', token),
    open('bridge', ana.token),
    open('game', bia.token),
    open('game', session?.overlay ?? ''),
  ];
  expect(intruders.map(({ closedWith }) => closedWith)).toEqual(Array(5).fill(CLOSE_CODES.refused));

  // The first three are well-formed frames from the wrong role. The rest come from the bridge and
  // break the format: too many events, a kind that is also the name of an inherited property, a
  // count over the bound, a bad user id, an object posing as an array, and cut-off JSON.
  const heard = await Promise.all([
    overlay.events(follow('a')),
    game.events(follow('b')),
    bridge.send({ t: 'show', paused: true }),
    bridge.send({ t: 'ev', list: Array(21).fill(follow('c')) }),
    bridge.send({ t: 'ev', list: [{ ...follow('d'), kind: 'constructor' }] }),
    bridge.events(gift('e', 100_001)),
    bridge.events(follow('f', { user: { ...NANDA, id: '<b>' } })),
    bridge.send('{"t":"ev","list":{"length":1}}'),
    bridge.send('['),
  ]);
  expect(heard).toEqual(heard.map(() => false));
  expect(game.heard).toEqual([]);
});

test('followers unlock the mode, for the player who asked and for one account', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  for (const name of ['Ana', 'Bia']) await server.admin('streamer', name, 'card');
  const begin = async (player: TestPlayer) =>
    new URL((await player.ok('POST /api/streamer/tiktok')).url, 'http://x').searchParams.get('state') ?? '';
  const back = (player: TestPlayer, code: string, state: string) =>
    player.call('POST /api/streamer/tiktok/callback', { code, state });

  const stateOfAna = await begin(ana);
  // Ana's state does not match Bia's row, so it is refused without being spent and still works for
  // Ana next.
  expect(await back(bia, 'channel.ana.5000', stateOfAna)).toMatchObject({ ok: false });
  expect(await back(ana, 'channel.ana.5000', stateOfAna)).toMatchObject({ granted: true, followers: 5000 });
  expect(await back(ana, 'channel.ana.5000', stateOfAna)).toMatchObject({ ok: false });
  expect(await back(bia, 'channel.ana.5000', await begin(bia))).toMatchObject({ ok: false });
  expect(await back(bia, 'made up', await begin(bia))).toMatchObject({ ok: false });
  // An unknown count still links the channel but unlocks nothing.
  expect(await back(bia, 'channel.bia.', await begin(bia))).toMatchObject({ granted: false, followers: null });

  await ana.ok('POST /api/streamer/code');
  // Ana was unlocked by followers alone, so unlinking locks the mode and ends the session just
  // opened.
  expect(await ana.ok('POST /api/streamer/tiktok/unlink')).toMatchObject({ unlocked: null, session: null });
});

test('the count comes from the provider, under our own secret', async () => {
  const asked: string[] = [];
  const provider = createServer(async (request, response) => {
    const form = new URLSearchParams(await text(request));
    // The token request carries the secret in its form. The request for the count has no form, so
    // its Authorization header is noted instead.
    asked.push(`${request.url} ${form.get('client_secret') ?? request.headers.authorization}`);
    // For an unknown code access_token is undefined, which JSON.stringify leaves out, so channelOf
    // finds no token and gives null.
    const isKnown = form.get('code') === 'good' || request.headers.authorization === 'Bearer pass';
    const channel = { data: { user: { open_id: 'ana', follower_count: 2500 } } };
    response.end(JSON.stringify(request.method === 'POST' ? { access_token: isKnown ? 'pass' : undefined } : channel));
  }).listen(0);
  onTestFinished(() => void provider.close());
  const api = `http://localhost:${(provider.address() as AddressInfo).port}`;
  const env = {
    STAND_INS: '',
    TIKTOK_CLIENT_KEY: 'key',
    TIKTOK_CLIENT_SECRET: 'secret',
    TIKTOK_SIGN_IN_URL: 'https://provider.example/authorize',
    TIKTOK_API_URL: api,
    TIKTOK_RETURN_URL: 'https://game.example/ponte/tiktok.html',
  };
  const server = new TestServer({ env });
  const ana = await server.signUp('Ana');
  await server.admin('streamer', 'Ana', 'card');
  const check = async (code: string) => {
    const { searchParams } = new URL((await ana.ok('POST /api/streamer/tiktok')).url);
    expect(searchParams.get('client_key')).toBe('key');
    return ana.call('POST /api/streamer/tiktok/callback', { code, state: searchParams.get('state') ?? '' });
  };
  expect(await check('channel.ana.5000')).toMatchObject({ ok: false });
  expect(await check('good')).toMatchObject({ granted: true, followers: 2500 });
  // The refused code stopped after one request, so the last two belong to the good one: the token
  // first, then the count.
  expect(asked.at(-2)).toBe('/v2/oauth/token/ secret');
  expect(asked.at(-1)).toBe('/v2/user/info/?fields=open_id,follower_count Bearer pass');
});

test('without the stand-ins and without settings nobody is sent to a sign-in', async () => {
  const server = new TestServer({ env: { STAND_INS: '' } });
  const ana = await server.signUp('Ana');
  await server.admin('streamer', 'Ana', 'card');
  expect(await ana.ok('GET /api/streamer')).toMatchObject({ canCheck: false, unlocked: null });
  expect(await ana.call('POST /api/streamer/tiktok')).toMatchObject({ ok: false });
  const forged = { code: 'channel.ana.5000', state: '' };
  // canCheckFollowers turns this down before the state or the code is looked at.
  expect(await ana.call('POST /api/streamer/tiktok/callback', forged)).toMatchObject({ ok: false });
});
