/** Waiting for the display, for work that must run between frames and not inside them. */

/** False under Node and in workers. */
export function hasFrames(): boolean {
  return typeof window !== 'undefined' && typeof requestAnimationFrame === 'function';
}

/** Calls back just after the next frame has been drawn; without a display, on the next timer. */
export function afterFrame(callback: () => void): void {
  if (hasFrames()) requestAnimationFrame(() => setTimeout(callback, 0));
  else setTimeout(callback, 0);
}

/** `afterFrame` for long asynchronous builds. */
export function nextFrame(): Promise<void> {
  return new Promise(afterFrame);
}

/** Calls back once the page has been painted as it is now, so that a style set then counts as a change. */
export function afterTwoFrames(callback: () => void): void {
  requestAnimationFrame(() => requestAnimationFrame(() => callback()));
}

/** However often it is asked, `act` runs at most once a frame. */
export function oncePerFrame(act: () => void): () => void {
  let queued = false;
  return () => {
    if (queued) return;
    queued = true;
    requestAnimationFrame(() => {
      queued = false;
      act();
    });
  };
}

export function sleep(ms: number): Promise<void> {
  return new Promise((wake) => setTimeout(wake, ms));
}
