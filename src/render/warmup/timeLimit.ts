/** Preparation on the GPU may hang or fail, and neither may ever stop the game: every wait for it goes through here. */

/** Completes when `work` has ended, however it ended, or after `limitMs`. */
export function settledWithin(work: Promise<unknown>, limitMs: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, limitMs);
    const settle = (): void => {
      clearTimeout(timer);
      resolve();
    };
    work.then(settle, settle);
  });
}
