/**
 * A slider that shows every step as it is dragged, and sets only the last. A repaint must not pull the thumb from under
 * the finger, so the answer tells whether it is held.
 */
export function followDrag(input: HTMLInputElement, on: Record<'move' | 'release', (value: number) => void>) {
  const drag = { held: false };
  input.addEventListener('input', () => {
    drag.held = true;
    on.move(Number(input.value));
  });
  // A drag that ends where it began brings no change.
  for (const type of ['change', 'pointerup', 'blur']) {
    input.addEventListener(type, () => {
      if (!drag.held) return;
      drag.held = false;
      on.release(Number(input.value));
    });
  }
  return drag;
}
