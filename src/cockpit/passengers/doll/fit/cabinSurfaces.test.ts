/*
 * Checks where a ball the size of a hand ends up once the surfaces of one catalogue car have
 * pushed on it. The seats are planned once, and each check starts a point relative to a seat,
 * sends it through keepPt and compares where it comes out.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { keepPt } from './cabinSurfaces';
import { roomOf, type SeatRoom } from './SeatRoom';

const spec = CAR_SPECS.falke8;
const [driver, front, rear] = planSeats(spec, cabinFrame(spec)).seats;
const HAND_R = 0.05;

/**
 * Belt and radius are written on every call, so neither depends on what the room held before.
 */
function kept(seat: SeatSpot, [x, y, z]: readonly number[], belt: SeatRoom['belt'] = null): Vector3 {
  const point = new Vector3(x, y, z);
  const room = roomOf(seat);
  keepPt(Object.assign(room, { belt, radius: HAND_R }), point);
  return point;
}

test('a hand in the air of the cabin stays where it is, and one in a surface comes out on the right side', () => {
  const { hip } = front;
  const free = [hip.x, hip.y + 0.4, hip.z - 0.3];
  expect(kept(front, free).toArray()).toEqual(free);

  const { x, y, z } = hip;
  expect(kept(front, [2, y + 0.4, z - 0.3]).x).toBeLessThan(spec.width / 2);
  expect(kept(front, [-0.2, y + 0.4, z - 0.3]).x).toBeGreaterThan(0);
  expect(kept(front, [x, 3, z - 0.3]).y).toBeLessThan(spec.roof[2]);
  expect(kept(front, [x, y - 0.1, z - 0.2]).y).toBeGreaterThan(y);
  expect(kept(front, [x, y + 0.3, z + 0.4]).z).toBeLessThan(z + 0.2);
  expect(kept(front, [x, front.dashTopY - 0.05, front.dashZ - 0.1]).z).toBeGreaterThan(front.dashZ);
  // Starts inside the back of the seat ahead, hence the front hip's height and depth.
  expect(kept(rear, [rear.hip.x, y + 0.4, z + 0.1]).z).toBeGreaterThan(z + 0.2);
});

test('what is behind the steering wheel comes out before it', () => {
  // Without a wheel both vectors are zero, so the distance is 0 and the check fails.
  const { c, n } = driver.wheel ?? { c: new Vector3(), n: new Vector3() };
  const behind = c.clone().addScaledVector(n, -0.1);
  expect(kept(driver, behind.toArray()).sub(c).dot(n)).toBeCloseTo(0.02);
});

test('a belt pushes only forward, and only what touches it', () => {
  const [x, y, z] = [front.hip.x, front.hip.y + 0.4, front.hip.z - 0.15];
  const belt = [new Vector3(x - 0.2, y + 0.2, z), new Vector3(x + 0.2, y - 0.2, z)];
  // The ball touches within 0.05 + 0.022 = 0.072 m, so both sides end at z - 0.072.
  for (const side of [-0.01, 0.01]) expect(kept(front, [x, y, z + side], belt).z).toBeLessThan(z - 0.06);
  expect(kept(front, [x, y, z - 0.1], belt).z).toBe(z - 0.1);
});
