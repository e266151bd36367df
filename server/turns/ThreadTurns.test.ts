import { expect, onTestFinished, test, vi } from 'vitest';
import { ThreadTurns } from './ThreadTurns';

test('a flood is refused beyond measure, and holds up nobody else', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const turns = new ThreadTurns();
  const answered: string[] = [];
  const ask = (caller: string) =>
    turns.answer(caller, () => {
      vi.advanceTimersByTime(2);
      answered.push(caller);
      return 200;
    });
  const flood = Array.from({ length: 2010 }, () => ask('flood').catch(({ status }) => status));
  expect(answered).toHaveLength(3);
  await Promise.all([ask('ana'), ask('bia')]);
  expect(answered).toEqual([...Array(4).fill('flood'), 'ana', 'bia']);
  expect((await Promise.all(flood)).filter((answer) => answer === 429)).toHaveLength(7);
});
