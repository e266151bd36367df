import { Writable } from 'node:stream';
import { expect, test } from 'vitest';
import { Load, MemoryRoom } from '../turns/MemoryRoom';
import { Outbox } from './Outbox';

/** How many short frames a game is sent in turns of ten before it loses its line, or 10,000. */
async function framesSent(take: (frames: unknown[], done: () => void) => void): Promise<number> {
  const stream = new Writable({ writev: take, write: (frame, _, done) => take([frame], done) });
  const outbox = new Outbox(new MemoryRoom(1));
  let isEnded = false;
  const post = { stream, unread: new Load('10.0.0.1', () => (isEnded = true)), frames: 0 };
  let sent = 0;
  for (; sent < 10_000 && !isEnded; sent++) {
    outbox.hold(post);
    stream.write('{"t":"pong"}');
    if (sent % 10 === 9) await new Promise(setImmediate);
  }
  return sent;
}

test('a game that does not read loses its line once its frames fill the memory, however short they are', async () => {
  expect(await framesSent((_, done) => done())).toBe(10_000);
  expect(await framesSent(() => {})).toBeLessThan(3000);
});
