/*
 * Feeds made-up pointer events to one set of fingers and follows what is reported as a drag or a
 * pinch.
 */
import { expect, test, vi } from 'vitest';
import { HeldFingers } from './HeldFingers';

test('one finger drags, two pinch, and fingers on one spot do neither', () => {
  const onDrag = vi.fn();
  const onPinch = vi.fn();
  const fingers = new HeldFingers(onDrag, onPinch);
  const at = (pointerId: number, clientX: number, clientY = 0) => ({ pointerId, clientX, clientY });

  fingers.move(at(1, 50));
  expect(onDrag).not.toHaveBeenCalled();
  fingers.press(at(1, 0));
  fingers.move(at(1, 3, -4));
  expect(onDrag).toHaveBeenLastCalledWith(3, -4);
  // |3| + |-4|: the sum of both axes, not the straight distance.
  expect(fingers.travelPx).toBe(7);

  fingers.press(at(2, 3, -4));
  fingers.move(at(2, 13, -4));
  expect(onPinch).not.toHaveBeenCalled();
  fingers.move(at(2, 23, -4));
  // The gap grew from 10 to 20 pixels, so the factor is 10 / 20.
  expect(onPinch.mock.calls).toEqual([[0.5]]);
  expect(onDrag).toHaveBeenCalledTimes(1);

  expect([fingers.release(at(1, 0)), fingers.release(at(1, 0)), fingers.none]).toEqual([true, false, false]);
  fingers.move(at(2, 24, -4));
  expect(onDrag).toHaveBeenLastCalledWith(1, 0);
});
