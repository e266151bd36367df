import { once } from 'node:events';
import { afterAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { listen } from '../listen';
import { TestServer } from '../testing/TestServer';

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

test('an oversized frame or a flood ends that socket and no other; a binary frame is not read', async () => {
  const [honest, large, flooding] = await Promise.all([open(), open(), open()]);
  large.send('x'.repeat(40_000));
  for (let count = 0; count < 10_000; count++) flooding.send('{}');
  await Promise.all([once(large, 'close'), once(flooding, 'close')]);
  honest.send(Buffer.from('{"t":"ping","c":1}'));
  honest.send('{"t":"ping","c":2}');
  const [answer] = await once(honest, 'message');
  expect(JSON.parse(String(answer))).toMatchObject({ t: 'pong', c: 2 });
});
