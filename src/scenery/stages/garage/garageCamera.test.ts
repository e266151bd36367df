/*
 * Checks the garage camera's arithmetic without a renderer: where `placeCamera` puts the eye for a
 * view, where `aimPoint` centres the picture, and how GarageFlight moves from one pose to another.
 * Each case changes a few fields of one common view, and `flight.step` writes its progress into
 * the pose `now`.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { aimPoint, GarageFlight, type GarageView, placeCamera } from './garageCamera';

const VIEW: GarageView = {
  W: 1280,
  H: 720,
  cat: 'destaques',
  pv: null,
  stageR: null,
  focusR: null,
  uAz: 0,
  uEl: 0,
  uZoom: 1,
  carLen: 4.4,
  carH: 1.3,
};

const newPose = () => ({ at: new Vector3(), look: new Vector3() });

function poseFor(view: Partial<GarageView>) {
  const pose = newPose();
  placeCamera({ ...VIEW, ...view }, pose);
  return pose;
}

test.each([
  ['to the next corner', 'diamantes', 0.784, 0.51, 0.7],
  ['through the whole hall', 'passe', 1.1, 1.2, 3.5],
] as const)('a flight %s takes its time, and rises and draws back half way', (_, cat, seconds, up, back) => {
  const [now, target] = [poseFor({}), poseFor({ cat })];
  const flight = new GarageFlight();
  flight.start(now, target);
  expect(flight.dur).toBeCloseTo(seconds);
  const steps = 20;
  for (let step = 0; step < steps / 2; step++) flight.step(seconds / steps, target, now);
  expect([now.at.x, now.at.y, now.at.z]).toEqual(
    [target.at.x / 2, 2.8 + up, 10.5 + back].map((v) => expect.closeTo(v, 5)),
  );
  // One step more than the half that is left, since rounding could leave the flight just short of
  // its end. The distance must then be exactly 0, so the flight has to land on the target itself.
  for (let step = 0; step <= steps / 2; step++) flight.step(seconds / steps, target, now);
  expect([flight.moving, now.at.distanceTo(target.at)]).toEqual([false, 0]);
});

test('a flight that is called elsewhere bends without a jerk', () => {
  const [now, first, second] = [poseFor({}), poseFor({ cat: 'passe' }), poseFor({ cat: 'destaques' })];
  const flight = new GarageFlight();
  flight.start(now, first);
  for (let step = 0; step < 30; step++) flight.step(1 / 60, first, now);
  const before = now.at.x;
  flight.step(0.001, first, now);
  // Speed is taken over one millisecond, half a second into a flight of 1.1. After the turn back
  // it must agree within 0.05 of the ratio, so `start` has to carry the motion over.
  const speed = (now.at.x - before) / 0.001;
  flight.start(now, second);
  const from = now.at.x;
  flight.step(0.001, second, now);
  expect((now.at.x - from) / 0.001 / speed).toBeCloseTo(1, 1);
});

test('the car fills its slot, and is drawn in its middle', () => {
  const slot = { cx: 700, cy: 200, w: 900, h: 240, show: true };
  const pixelsPerMetre = (cat: GarageView['cat']) => {
    const { at, look } = poseFor({ cat, stageR: slot });
    return 720 / (2 * Math.tan((17 * Math.PI) / 180) * (at.z - look.z));
  };
  // The height decides here: 0.86 × 240 / 2.4 = 86 pixels per metre, at which a car of 4.4 m takes
  // 378 of the 900 pixels of width.
  expect(pixelsPerMetre('destaques')).toBeCloseTo((0.86 * 240) / 2.4);
  expect(pixelsPerMetre('carros')).toBeCloseTo((0.86 * 240) / 1.62);
  const point = { x: 0, y: 0 };
  aimPoint({ ...VIEW, stageR: slot }, point);
  expect(point).toEqual({ x: 700, y: 200 });
  aimPoint({ ...VIEW, stageR: slot, cat: 'visual' }, point);
  expect(point.x / 1280).toBeCloseTo(0.76);
});

test('a part is looked at from its own side, and from farther off where there is little room', () => {
  const wing = poseFor({ pv: 'wing' });
  expect([wing.at.x, wing.at.y, wing.at.z]).toEqual([-4.719, 1.6, 4.323].map((v) => expect.closeTo(v, 3)));
  // The area is a tenth of the canvas wide, yet the eye goes off by 1 / 0.45, about 2.2 times, and
  // not by ten.
  const beside = poseFor({ pv: 'wing', focusR: { cx: 0, cy: 0, w: 128, h: 720 } });
  expect(beside.at.x / wing.at.x).toBeCloseTo(1 / 0.45);
});
