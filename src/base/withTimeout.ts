/**
 * Runs `work` with a signal that aborts after `ms`, for requests that must not hang. Older web views lack
 * `AbortSignal.timeout`.
 */
export async function withTimeout<Result>(ms: number, work: (signal: AbortSignal) => Promise<Result>): Promise<Result> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), ms);
  try {
    return await work(abort.signal);
  } finally {
    clearTimeout(timer);
  }
}
