// `vi.waitFor` and `vi.waitUntil` by themselves give up after one second, which a busy machine may not keep.

/** A little under a test's own limit, so that a wait in vain says what it waited for. */
export const PATIENTLY = { timeout: 200_000, interval: 1 } as const;
