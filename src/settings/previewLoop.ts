/** The frames of a live preview. They run only while it can be seen: not in another tab, nor scrolled out of view. */

const LONGEST_STEP_S = 0.1;

/** `step` gets the seconds since its last frame, and 0 after every break. */
export function animateWhileSeen(element: Element, step: (dt: number) => void, onStop?: () => void): void {
  let request = 0;
  let lastAt: number | null = null;
  const frame = (now: number): void => {
    request = requestAnimationFrame(frame);
    step(Math.min(LONGEST_STEP_S, (now - (lastAt ?? now)) / 1000));
    lastAt = now;
  };
  new IntersectionObserver((changes) => {
    cancelAnimationFrame(request);
    lastAt = null;
    if (changes.at(-1)?.isIntersecting) request = requestAnimationFrame(frame);
    else onStop?.();
  }).observe(element);
}
