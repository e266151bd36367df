import { EventEmitter } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { Punctuality } from './Punctuality';

test('a client is late once its answer takes half a second more than the way, until it has read on', () => {
  vi.useFakeTimers({ toFake: ['performance'], now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const ping = vi.fn();
  const socket = Object.assign(new EventEmitter(), { ping });
  const punctuality = new Punctuality(socket as unknown as WebSocket);
  const isLateAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return punctuality.isLate(performance.now());
  };
  expect([1000, 900, 200, 9000].map(isLateAfter)).toEqual([false, false, true, true]);
  expect(ping).toHaveBeenCalledOnce();
  socket.emit('pong');
  expect(isLateAfter(0)).toBe(false);
  expect(ping).toHaveBeenCalledTimes(2);

  vi.advanceTimersByTime(50);
  socket.emit('pong');
  expect([501, 540, 20].map(isLateAfter)).toEqual([false, false, true]);
});
