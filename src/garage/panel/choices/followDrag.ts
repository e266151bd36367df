/**
 * A slider that shows every step as it is dragged, and sets only the last: what was asked for, though the car may show
 * less. A repaint must not pull the thumb from under the finger, so the answer tells whether it is held.
 */
export function followDrag(input: HTMLInputElement, on: Record<'move' | 'release', (value: number) => void>) {
  const drag = { held: false };
  let wanted = 0;
  input.addEventListener('input', () => {
    drag.held = true;
    wanted = Number(input.value);
    on.move(wanted);
  });
  // A drag that ends where it began brings no change.
  for (const type of ['change', 'pointerup', 'blur']) {
    input.addEventListener(type, () => {
      if (!drag.held) return;
      drag.held = false;
      on.release(wanted);
    });
  }
  return drag;
}
