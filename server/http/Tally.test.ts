import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { HOUR_MS } from '../time/calendar';
import { commonReason, refuse } from './reasons';

test.each([
  ['right', 20, 0],
  ['wrong', 0, 12],
])('of a crowd with the %s answer %i get in, and %i are refused unheard', async (answer, right, refused) => {
  const { tally } = new TestServer().backEnd;
  const check = async () => {
    await new Promise(setImmediate);
    return answer === 'right';
  };
  const guess = () =>
    tally.guess([['door', { max: 8, perMs: HOUR_MS }]], check, () => refuse(commonReason('http.tooMany')));
  const verdicts = await Promise.all(Array.from({ length: 20 }, () => guess().catch(() => 'refused')));
  const count = (wanted: unknown) => verdicts.filter((verdict) => verdict === wanted).length;
  expect([count(true), count('refused')]).toEqual([right, refused]);
});
