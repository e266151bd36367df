import { expect, test } from 'vitest';
import { BACK_KIND, BackCandidate, BackPick } from './BackPick';

function car(label: keyof typeof BACK_KIND, z: number, x = 0): BackCandidate {
  return Object.assign(new BackCandidate(), { key: {}, kind: BACK_KIND[label], label, x, z });
}

function pickAmong(cars: BackCandidate[]) {
  const pick = new BackPick();
  pick.step(0, cars, cars.length, 0, true);
  const after = (seconds: number) => {
    for (let step = 0; step < Math.round(seconds * 60); step++) pick.step(1 / 60, cars, cars.length, 0);
    return pick.label;
  };
  return { pick, after };
}

test.each([
  ['the police count for more', [car('racer', 32), car('pursuer', 40)], 'pursuer', 40],
  ['any chaser beats near traffic', [car('traffic', 5), car('racer', 200)], 'racer', 200],
  ['traffic will do', [car('racer', 230), car('traffic', 3), car('traffic', 60)], 'traffic', 60],
  ['the empty road', [car('pursuer', 20, Number.NaN), car('racer', -5)], '', 70],
])('the first look: %s', (_name, cars, label, az) => {
  expect(pickAmong(cars).pick).toMatchObject({ label, az, w: label ? 1 : 0 });
});

test('a chaser takes over from traffic quickly, from another chaser slowly, and the aim glides', () => {
  const cars = [car('traffic', 20)];
  const { pick, after } = pickAmong(cars);
  cars.push(car('racer', 100));
  expect([after(0.2), after(0.1)]).toEqual(['traffic', 'racer']);
  expect(pick.az).toBeLessThan(25);
  cars.push(car('pursuer', 95));
  expect([after(3), pick.az]).toEqual(['racer', expect.closeTo(100, 0)]);
  cars[2].z = 50;
  expect([after(1.1), after(0.2)]).toEqual(['racer', 'pursuer']);
});

test('a car that overtakes is dropped at once, one that vanishes after a moment', () => {
  const cars = [car('racer', 2), car('traffic', 30)];
  const { pick, after } = pickAmong(cars);
  cars[0].z = -3;
  expect(after(1 / 60)).toBe('traffic');
  cars.pop();
  expect([after(0.6), after(4), pick.w]).toEqual(['traffic', '', expect.closeTo(0)]);
});
