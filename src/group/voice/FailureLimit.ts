/** A connection or a microphone that fails again and again is given up, or it would be tried for ever. */
const MOST = { failures: 3, withinMs: 60_000 } as const;

export class FailureLimit {
  /** When a connection to a player, or the microphone, has failed of late. */
  private readonly failures = new Map<number | 'mic', number[]>();

  /** Answers whether it is worth another try, and counts the failure if it is. */
  allowsRetry(what: number | 'mic', now: number): boolean {
    const lately = (this.failures.get(what) ?? []).filter((at) => now - at < MOST.withinMs);
    const isAllowed = lately.length < MOST.failures;
    if (isAllowed) lately.push(now);
    this.failures.set(what, lately);
    return isAllowed;
  }

  forget(what: number): void {
    this.failures.delete(what);
  }

  clear(): void {
    this.failures.clear();
  }
}
