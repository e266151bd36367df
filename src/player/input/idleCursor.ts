/** Takes a resting mouse cursor off the road. */

const HIDES_AFTER_MS = 1000;

/**
 * `movedAt` starts at 0, the time origin of the page, so a mouse that has not moved since counts
 * as resting from then on.
 */
const cursor = { watched: false, hidden: false, movedAt: 0 };

function noteMove(): void {
  cursor.movedAt = performance.now();
}

/** Called in every step. */
export function hideIdleCursor(racing: boolean): void {
  // The listeners are added on the first call and then stay for good.
  if (!cursor.watched) {
    cursor.watched = true;
    for (const type of ['pointermove', 'pointerdown'])
      addEventListener(type, noteMove, { capture: true, passive: true });
  }
  const hidden = racing && performance.now() - cursor.movedAt > HIDES_AFTER_MS;
  if (hidden === cursor.hidden) return;
  cursor.hidden = hidden;
  document.documentElement.classList.toggle('cursor-off', hidden);
}
