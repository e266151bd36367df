/*
 * Holds a first action open through `fail`, to ask for a second meanwhile and a third after the
 * failure.
 */
import { expect, it } from 'vitest';
import { OneAtATime } from './OneAtATime';

it('runs one action at a time, and the next one also after a failure', async () => {
  const action = new OneAtATime();
  // Replaced before `run` returns: the work and its promise's executor start synchronously.
  let fail = () => {};
  const first = action.run(
    () =>
      new Promise((_, reject) => {
        fail = () => reject(new Error('lost'));
      }),
  );
  expect([action.busy, await action.run(async () => 'meanwhile')]).toEqual([true, undefined]);
  fail();
  await expect(first).rejects.toThrow('lost');
  expect([action.busy, await action.run(async () => 'later')]).toEqual([false, 'later']);
});
