// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { Turntable } from './Turntable';

test('the side of the car that faces the visitor goes with the finger, and with the arrow keys', () => {
  const canvas = Object.assign(document.createElement('canvas'), { setPointerCapture() {} });
  // With the still flag set, an arrow key changes the angle at once, so no step() is needed before
  // looking.
  const table = new Turntable(canvas, true, () => {});
  /** How far to the right a point now stands that faced the visitor before. */
  const movedBy = (action: () => void): number => {
    // The eye's own x and z give a point on the near side. The matrix is stored by columns, so
    // entries 0, 8 and 12 yield its place across the picture; above 0 is right of the middle.
    const [x, , z] = table.view().eye;
    action();
    const { matrix } = table.view();
    return matrix[0] * x + matrix[8] * z + matrix[12];
  };
  const point = (type: string, clientX: number) =>
    canvas.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX }));
  const drag = (by: number) => () => {
    point('pointerdown', 100);
    point('pointermove', 100 + by);
    point('pointerup', 100 + by);
  };
  const press = (key: string) => () => canvas.dispatchEvent(new KeyboardEvent('keydown', { key }));
  // The actions share one table, each starting from the angle the last one left.
  const moves = [drag(40), drag(-40), press('ArrowRight'), press('ArrowLeft')].map((action) => movedBy(action) > 0);
  expect(moves).toEqual([true, false, true, false]);
});
