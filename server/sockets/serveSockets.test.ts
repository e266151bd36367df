import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { CROWDED_CODE } from '@/online/roomRules';
import { listen } from '../listen';
import { TestServer } from '../testing/TestServer';
import { serveSockets } from './serveSockets';
import type { Conversation, Link, SocketService } from './service';

const { app, sockets } = new TestServer();
const server = await listen(app, 0, undefined, sockets);
if (!server.ok) throw new Error(server.error);
const { url } = server;
afterAll(() => server.close());

async function open(path = '/?m=free&s=8', origin = url): Promise<WebSocket> {
  const socket = new WebSocket(url.replace('http', 'ws') + path, { origin });
  await once(socket, 'open');
  return socket;
}

test('another site and an unknown address are turned away', async () => {
  await expect(open(undefined, 'https://other.example')).rejects.toThrow('403');
  await expect(open('/nothing')).rejects.toThrow('404');
});

test('whose network has too many sockets is told so by the one that closes', async () => {
  const { app, sockets } = new TestServer({ env: { STAND_INS: '', BEHIND_PROXY: '1', SOCKETS_BY_ADDRESS: '1' } });
  const crowded = await listen(app, 0, undefined, sockets);
  if (!crowded.ok) throw new Error(crowded.error);
  onTestFinished(() => void crowded.close());
  /** Answers the code of the socket that is refused, or none. */
  const connect = async (from: string) => {
    const headers = { 'X-Forwarded-For': from };
    const socket = new WebSocket(`${crowded.url.replace('http', 'ws')}/?m=free&s=8`, { headers });
    const restart = once(socket, 'message').then(() => undefined);
    await once(socket, 'open');
    socket.send('{"t":"ping","c":1}');
    return Promise.race([restart, once(socket, 'close').then(([code]) => code)]);
  };
  expect(await connect('192.0.2.1')).toBeUndefined();
  expect(await connect('192.0.2.1')).toBe(CROWDED_CODE);
  // A line of IPv6 has thousands of networks, but not for as many sockets.
  for (const network of [1, 2, 3, 4]) expect(await connect(`2001:db8:1:${network}::1`)).toBeUndefined();
  expect(await connect('2001:db8:1:5::1')).toBe(CROWDED_CODE);
});

test('an oversized frame or endless nonsense ends that socket; of a flood no more is read than a game sends', async () => {
  const [honest, large, flooding, babbling] = await Promise.all([open(), open(), open(), open()]);
  large.send('x'.repeat(40_000));
  for (let count = 0; count < 300; count++) babbling.send('{}');
  await Promise.all([large, babbling].map((socket) => once(socket, 'close')));
  let heard = 0;
  flooding.on('message', () => heard++);
  for (let count = 0; count < 20_000; count++) flooding.send('{"t":"ping","c":1}');
  while (heard < 1500) await once(flooding, 'message');
  honest.send(Buffer.from('{"t":"ping","c":1}'));
  honest.send('{"t":"ping","c":2}');
  const [answer] = await once(honest, 'message');
  expect(JSON.parse(String(answer))).toMatchObject({ t: 'pong', c: 2 });
  expect(heard).toBeLessThan(10_000);
  expect(flooding.readyState).toBe(WebSocket.OPEN);
});

/** A server with one made-up service, whose beats the test sets off. */
async function serve(service: Partial<SocketService>, noteStream?: (stream: Duplex) => void) {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] });
  const { backEnd } = new TestServer();
  const relay = { serves: () => true, due: () => [], ...service };
  const http = createServer();
  const stop = serveSockets(Object.assign(backEnd, { relay }) as typeof backEnd)(http);
  http.on('upgrade', (_, stream) => noteStream?.(stream));
  await once(http.listen(0), 'listening');
  onTestFinished(() => {
    stop();
    http.close();
    vi.useRealTimers();
  });
  return `ws://localhost:${(http.address() as AddressInfo).port}`;
}

const echo = (link: Link): Conversation => ({
  async hear(text) {
    link.send(text);
    return true;
  },
  closed() {},
});

test('a socket that does not answer is cut off, and one that answers is kept', async () => {
  const address = await serve({ connect: echo });
  const [alive, dead] = [new WebSocket(address), new WebSocket(address, { autoPong: false })];
  const closed = once(dead, 'close');
  await Promise.all([once(alive, 'open'), once(dead, 'open')]);
  for (let beat = 0; beat < 3; beat++) {
    vi.advanceTimersByTime(10_000);
    if (beat < 2) await once(alive, 'ping');
    // Its answer to the ping has gone before this.
    alive.send('');
    await once(alive, 'message');
  }
  await closed;
  expect(alive.readyState).toBe(WebSocket.OPEN);
});

test('a socket that says nothing at first, or never ends a message, is cut off', async () => {
  const address = await serve({ connect: echo });
  const [silent, endless, honest] = [new WebSocket(address), new WebSocket(address), new WebSocket(address)];
  await Promise.all([silent, endless, honest].map((socket) => once(socket, 'open')));
  for (let part = 0; part < 20; part++) endless.send('x', { fin: false });
  await once(endless, 'close');
  honest.send('hello');
  await once(honest, 'message');
  vi.advanceTimersByTime(15_000);
  await once(silent, 'close');
  expect(honest.readyState).toBe(WebSocket.OPEN);
});

test('what the clock sets off is done piece by piece: each once, in a turn of its own, and a fault stops nothing else', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const done: string[] = [];
  const duty = (work: () => void) => ({ of: {}, links: [], work });
  const broken = () => {
    throw new Error('The disk is full.');
  };
  const duties = [duty(broken), duty(() => done.push('race')), duty(() => done.push('room'))];
  await serve({ due: () => duties });
  // The server is behind: it has been asked three times before any turn comes.
  vi.advanceTimersByTime(300);
  expect(done).toEqual([]);
  for (let turn = 0; turn < 5; turn++) await new Promise(setImmediate);
  expect(done).toEqual(['race', 'room']);
  vi.advanceTimersByTime(100);
  for (let turn = 0; turn < 5; turn++) await new Promise(setImmediate);
  expect(done).toEqual(['race', 'room', 'race', 'room']);
});

test('what thousands are told waits for a turn, but is heard before all that is said later', async () => {
  const hear = (link: Link) => async () => {
    link.sendInTurn?.('to all');
    link.sendInTurn?.('and more');
    link.send('to you');
    link.sendInTurn?.('to all again');
    return true;
  };
  const socket = new WebSocket(await serve({ connect: (link) => ({ hear: hear(link), closed() {} }) }));
  const heard: string[] = [];
  socket.on('message', (text) => heard.push(String(text)));
  await once(socket, 'open');
  socket.send('hello');
  while (heard.length < 4) await new Promise(setImmediate);
  expect(heard).toEqual(['to all', 'and more', 'to you', 'to all again']);
});

test('what was sent before a line broke is heard in its order, and then its end', async () => {
  const heard: string[] = [];
  const hear = async (text: string) => heard.push(text) > 0;
  const socket = new WebSocket(await serve({ connect: () => ({ hear, closed: () => heard.push('end') }) }));
  await once(socket, 'open');
  const frames = Array.from({ length: 350 }, (_, nth) => `${nth}`.padEnd(200));
  for (const frame of frames) socket.send(frame);
  socket.terminate();
  while (heard.at(-1) !== 'end') await new Promise(setImmediate);
  expect(heard).toEqual([...frames, 'end']);
});

test('a socket that does not read is cut off before its frames fill the memory', async () => {
  const closed = vi.fn();
  const line = 'x'.repeat(100_000);
  let sent = 0;
  let talk = () => {};
  let stream: Duplex | undefined;
  const connect = (link: Link): Conversation => {
    talk = () => {
      sent++;
      link.send(line);
    };
    return { hear: async () => true, closed };
  };
  const address = await serve({ connect }, (its) => (stream = its));
  const socket = new WebSocket(address);
  await once(socket, 'open');
  socket.pause();
  while (closed.mock.calls.length === 0) {
    for (let count = 0; count < 10; count++) talk();
    await new Promise(setImmediate);
  }
  expect(sent * line.length).toBeLessThan(50e6);
  // Or each frame that was still unread would get one of its own, which takes seconds.
  expect(stream?.errored).toBeInstanceOf(Error);
});
