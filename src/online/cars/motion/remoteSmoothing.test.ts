/*
 * Drives one RemoteMotion with invented states and bounds how far it is drawn from the true
 * motion. `follow` plays a random, uneven link and keeps the errors of the frames, while the later
 * tests feed single states by hand and check where the car ends up. Arrivals and frames share one
 * simulated clock.
 */
import { expect, it } from 'vitest';
import { randRange } from '@/base/maths';
import { feedRemoteState, interpStats, RemoteMotion, stepRemoteDisplay } from './remoteSmoothing';

const DT = 1 / 60;
const LAG = 0.08;
/** Between 40 and 60 m/s, weaving over a lane. */
const truth = (t: number) => ({ d: 50 * t - 10 * Math.cos(t), v: 50 + 10 * Math.sin(t), x: 2 * Math.sin(t) });

/** Twelve seconds of 15 states a second over an uneven link. Answers the frames after the first two seconds. */
function follow(isStamped: (t: number) => boolean) {
  const car = new RemoteMotion(truth(0).d, 0);
  const frames: { error: number; sideError: number; speedError: number }[] = [];
  let sentAt = 0;
  // The first state, sent at 0, takes 0.16 s, which equals the lead that two lags of 0.08 s add up
  // to.
  let arrival = 2 * LAG;
  for (let t = 0; t < 12; t += DT) {
    while (arrival <= t) {
      const ka = isStamped(t) ? arrival - sentAt : null;
      feedRemoteState(car, arrival, { ...truth(sentAt), l: LAG * 1000, ka }, true, true, LAG);
      sentAt += 1 / 15;
      // States leave 0.067 s apart but their travel time varies by up to 0.12 s, so one could
      // overtake another; the maximum keeps arrivals in order.
      arrival = Math.max(arrival, sentAt + 2 * LAG + randRange(-0.06, 0.06));
    }
    const before = car.vis.d;
    stepRemoteDisplay(car, t, DT, true, false);
    const { d, x, v } = truth(t);
    if (t > 2)
      frames.push({ error: car.vis.d - d, sideError: car.vis.x - x, speedError: (car.vis.d - before) / DT - v });
  }
  const worst = (figure: keyof (typeof frames)[0]) => Math.max(...frames.map((frame) => Math.abs(frame[figure])));
  return { car, worst };
}

it.each([
  ['stamped', () => true, 0.3, 2],
  ['of unknown age', () => false, 4, 25],
  ['now one, now the other', (t: number) => t % 2 < 1, 5, 35],
])('draws a car where it is, at its speed, from states that are %s', (_, isStamped, metres, metresPerSecond) => {
  const { worst } = follow(isStamped);
  expect(worst('error')).toBeLessThan(metres);
  expect(worst('sideError')).toBeLessThan(1.1);
  expect(worst('speedError')).toBeLessThan(metresPerSecond);
});

it.each([
  ['silence', { d: 100, v: 50, ka: null }, true, 130],
  ['silence on stamps', { d: 100, v: 50, ka: 0.092 }, true, 155],
  ['a crash', { d: 100, v: 50, ka: 0.1 }, false, 100],
])('comes to rest after %s', (_, state, running, restsAt) => {
  const car = new RemoteMotion(95, 0);
  feedRemoteState(car, 0, { ...state, x: 1, l: 0 }, running, true, 0);
  // Dropped whole, because the sum of its numbers is not finite; the state before it stays in
  // force.
  feedRemoteState(car, 0, { d: NaN, x: 0, v: Infinity, l: 0, ka: 0 }, true, true, 0);
  for (let t = 0; t < 8; t += DT) stepRemoteDisplay(car, t, DT, running, false);
  // The follower goes on leaning against its target with the last speed.
  const lean = running && state.ka === null ? 12 : 0;
  // In silence without stamps the target stops at 100 + 50 * 0.6 = 130 and the follower settles
  // near 142. The replay stops at 130 too, so the leash draws the car 1.5 m short of the follower,
  // which the tolerance of 1.6 allows.
  expect(Math.abs(car.vis.d - lean - restsAt)).toBeLessThan(1.6);
  expect(car.vis.x).toBeCloseTo(1);
});

it('shows a respawn as one jump, and a car on the grid exactly where it stands', () => {
  const { car } = follow(() => true);
  feedRemoteState(car, 12.3, { d: 2000, x: 0, v: 0, l: 0, ka: 0.1 }, true, true, LAG);
  stepRemoteDisplay(car, 12.3, DT, true, false);
  expect([car.vis.d, interpStats([car])?.resets]).toEqual([2000, 2]);
  feedRemoteState(car, 12.4, { d: 2001, x: 0, v: 9, l: 0, ka: 0.1 }, true, true, LAG);
  // Held, the car stands at 2001 although 0.1 s have passed at 9 m/s.
  stepRemoteDisplay(car, 12.5, DT, true, true);
  expect(car.vis.d).toBe(2001);
});
