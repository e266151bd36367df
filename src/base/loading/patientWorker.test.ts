/*
 * Starts stub workers that fail or answer as a row lists, and compares the orders they got with
 * what the caller heard. The rows depend on their order: the second leaves `isLineDead` set in the
 * module, so the third gets one start instead of three.
 */
import { expect, test, vi } from 'vitest';
import { patientWorker } from './patientWorker';

const LOST = new Event('error');
const BROKEN = Object.assign(new Event('error'), { message: 'out of memory' });

test.each([
  ['is lost once gets its orders again', [LOST], ['1 2', '1 2'], ['done']],
  ['is lost for good is asked for three times', [LOST, LOST, LOST], ['1 2', '1 2', '1 2'], [null]],
  ['is lost after that one is asked for once', [LOST], ['1 2'], [null]],
  ['breaks is not asked for again', [BROKEN], ['1 2'], [null]],
])('a worker whose script %s', async (_fault, errors, posted, heard) => {
  vi.useFakeTimers();
  const started: number[][] = [];
  const start = () => {
    const orders: number[] = [];
    started.push(orders);
    const worker = { postMessage: (order: number) => orders.push(order) } as unknown as Worker;
    const error = errors.shift();
    // Fires from a timer, because the handlers are set only after `start` has returned.
    setTimeout(() => (error ? worker.onerror?.(error as ErrorEvent) : worker.onmessage?.({ data: 'done' } as never)));
    return worker;
  };
  const answers: unknown[] = [];
  const worker = patientWorker(start, (answer) => answers.push(answer));
  for (const order of [1, 2]) worker.send(order);
  await vi.runAllTimersAsync();
  expect([started.map((orders) => orders.join(' ')), answers]).toEqual([posted, heard]);
});
