/** The map is built in many small steps. Pausing after each of them would take longer than the building. */

/** Answers a pause that only waits once `sliceMs` of work have been done since the last time. */
export function paced(sliceMs: number, pause: () => Promise<unknown>): () => Promise<void> {
  let resumedAt = performance.now();
  return async () => {
    if (performance.now() - resumedAt < sliceMs) return;
    await pause();
    resumedAt = performance.now();
  };
}
