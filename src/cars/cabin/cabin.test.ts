/*
 * Checks the cabin's geometry against the real catalogue instead of fixed measurements. Each spec
 * goes through `cabinFrame`, and the frame through `planSeats`; the tests then compare the order
 * of heights and depths, the number of seats, and the shift between two stances.
 */
import { expect, test } from 'vitest';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { cabinFrame, windscreenYAt } from './cabinFrame';
import { pedalZ, planSeats, rideSeats } from './seatPlan';

const CLOSED_CARS = Object.values(CAR_SPECS).filter(({ fixedPaint }) => !fixedPaint);

test('in every car the driver sees over the dash, reaches the pedals and fits under the roof', () => {
  for (const spec of CLOSED_CARS) {
    const frame = cabinFrame(spec);
    const { eye, hip, wheelC, dashRearZ, glassBase } = frame;
    // Compares the values with a sorted copy, so equal neighbours pass. Depths grow towards the
    // rear.
    const inOrder = (...values: number[]) => expect(values, spec.id).toEqual([...values].sort((a, b) => a - b));
    inOrder(frame.floorY, hip.y, wheelC.y, eye.y, frame.roofY);
    inOrder(frame.wsBase.z, glassBase.z, eye.z);
    inOrder(wheelC.z, eye.z, hip.z, frame.rearZ);
    inOrder(hip.z - 0.95, pedalZ(frame), hip.z - 0.4);
    inOrder(dashRearZ, wheelC.z);
    inOrder(frame.dashTopY, eye.y, windscreenYAt(frame, eye.z));
    for (const seat of planSeats(spec, frame).seats) {
      inOrder(0.6, seat.fit, 1);
      // The fallback of 0 makes a seat without a wall fail, since its hip lies off the centre
      // line.
      inOrder(Math.abs(seat.hip.x), seat.wallX?.(seat.hip.y, seat.hip.z) ?? 0, spec.width / 2);
      inOrder(seat.hip.y + 0.4, seat.roofAt?.(seat.hip.x, seat.hip.z) ?? 0, frame.roofY);
    }
  }
});

test('who can ride along', () => {
  expect(['nothing', 'carriola', 'aero'].map((model) => rideSeats(model))).toEqual([0, 1, 1]);
  const roomy = CLOSED_CARS.filter(({ id }) => rideSeats(id) === 3);
  // Also fails if no car takes three passengers, as the set would be empty.
  expect(new Set(roomy.map(({ doors }) => doors))).toEqual(new Set([4]));

  // A car 1.8 m wide without a `tubWidth` gets a half-width of 0.52, below the 0.6 that a
  // passenger needs.
  const narrow = { ...roomy[0], cabinWidth: 0.6 };
  expect(planSeats(narrow, cabinFrame(narrow))).toMatchObject({ soloOnly: true, seats: [{ midX: Number.NaN }] });
});

test('a low stance sinks all that is seated, and nothing of the frame', () => {
  const heights = (low: boolean) => {
    const frame = cabinFrame(CAR_SPECS.falke, low);
    const [{ hip, wheel, pedals, dashTopY, roofAt, console }] = planSeats(CAR_SPECS.falke, frame).seats;
    // A missing part becomes NaN here and so fails the comparison.
    return [frame.eye.y, hip.y, wheel?.c.y, pedals?.gas.y, dashTopY, roofAt?.(0, hip.z), console?.top(hip.z)].map(
      Number,
    );
  };
  const low = heights(true);
  expect(heights(false).map((y, i) => Math.round(100 * (y - low[i])))).toEqual([0, 5, 5, 5, 5, 5, 5]);
});
