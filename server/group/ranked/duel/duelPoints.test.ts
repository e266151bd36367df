/*
 * Pins the points of wins and losses to worked numbers.
 */
import { expect, test } from 'vitest';
import { pointsOfLoss, pointsOfWin } from './duelPoints';

const PLAIN = { mvp: false, team: [] };
const CRASH = { share: 0, standout: false };

// In the last row the loser stands 600 points higher, past the 250 of a mismatch, so the loss
// stops at 0.6 of 25, which is 15.
test.each([
  // own points, the rival's, a win, a loss at the start, a loss just before the line
  [1000, 1000, 25, -14, -10],
  [1000, 1400, 32, -3, -2],
  [1550, 1550, 25, -25, -18],
  [1900, 1700, 12, -25, -18],
  [1900, 1300, 8, -15, -11],
])('%i against %i', (mine, theirs, win, earlyLoss, lateLoss) => {
  expect([
    pointsOfWin(mine, theirs, PLAIN).points,
    pointsOfLoss(mine, theirs, CRASH),
    pointsOfLoss(mine, theirs, { ...CRASH, share: 1 }),
  ]).toEqual([win, earlyLoss, lateLoss]);
});

test('the best of a winning team gets 15 % more, a party 20 %, and driving on or a clan 10 % each', () => {
  // An even win is 25: times 1.15 gives 28.75, rounded to 29, and the party's 20 % adds 5.
  expect(pointsOfWin(1000, 1000, { mvp: true, team: ['group'] })).toEqual({ points: 29 + 5, add: 5 });
  expect(pointsOfWin(1000, 1000, { mvp: false, team: ['alive', 'group', 'clan'] })).toEqual({
    points: 25 + 10,
    add: 10,
  });
});
