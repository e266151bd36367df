/*
 * Checks how a raw relay message is read into an action, and how the driver's hands follow the
 * rim. A table of messages goes through parsePassengerAction, which answers null for what it
 * refuses. One grip is then led through several wheel angles on a fake clock, each reading
 * starting where the last one left the hands.
 */
import { Group, Quaternion, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { SteeringWheel } from '../steeringWheel/wheelRecords';
import { parsePassengerAction } from './passengerAction';
import { makeGrip } from './wheelGrip';

afterEach(() => void vi.useRealTimers());

test.each([
  ['an emote', { a: 'emo', f: 3, k: 'joinha', to: 5 }, { a: 'emo', f: 3, k: 'joinha' }],
  ['a slap, which carries nothing', { a: 'tap', f: 3, k: 'x', to: 5 }, { a: 'tap', f: 3, to: 5 }],
  ['a phrase', { a: 'fr', f: 3, k: 11 }, { a: 'fr', f: 3, k: 11 }],
  ['nobody', { a: 'emo', f: 0, k: 'joinha' }, null],
  ['half a person', { a: 'tap', f: 3, to: 1.5 }, null],
  ['a slap for nobody', { a: 'tap', f: 3 }, null],
  ['a phrase too many', { a: 'fr', f: 3, k: 12 }, null],
  ['a dance that is not ready', { a: 'dan', f: 3, k: 'tuvak' }, null],
  ['a gadget that the car lacks', { a: 'gad', f: 3, k: 'constructor' }, null],
])('reads %s', (_, raw, action) => expect(parsePassengerAction(raw)).toEqual(action));

test('the hands turn with the rim, let go when the arms are at their end, and rest again on a straight wheel', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const spin = new Group();
  const grip = makeGrip({ spin } as unknown as SteeringWheel, { wheelR: 0.18 } as CabinFrame);
  const [at, turn] = [new Vector3(), new Quaternion()];
  /** The right hand's angle as the driver sees it, from the top towards the right, in degrees. */
  const seenAt = (wheelDeg: number, seconds: number) => {
    for (let frame = 0; frame < seconds * 60 + 1; frame++) {
      vi.advanceTimersByTime(1000 / 60);
      spin.rotation.z = (wheelDeg * Math.PI) / 180;
      spin.updateMatrixWorld();
      // The left side comes first because that call moves both hands; the call for the right only
      // reads.
      grip(-1, at, turn);
      grip(1, at, turn);
    }
    return Math.round((Math.atan2(at.x, at.y) * 180) / Math.PI);
  };
  expect([seenAt(0, 0), seenAt(90, 0), seenAt(-60, 0)]).toEqual([72, -18, 132]);
  // Held on, the hand would be seen at 72 − 150 = −78, but 150° is past the 2.45 rad (about 140°)
  // at which it lets go, so it has already slid a little.
  expect(seenAt(150, 0)).toBeGreaterThan(-78);
  expect([seenAt(150, 2), seenAt(0, 2)]).toEqual([72, 72]);
});
