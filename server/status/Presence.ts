// Counts the pages that have the game open: each asks for the online count now and then, with an id of its own.

const PRESENCE = { lifetimeMs: 90_000, mostPages: 10_000, pageId: /^[\w-]{1,64}$/ } as const;

export class Presence {
  /** Page id → when it last asked; the oldest stands first. */
  private readonly seenAt = new Map<string, number>();

  note(pageId: string, now: number): void {
    if (!PRESENCE.pageId.test(pageId)) return;
    this.seenAt.delete(pageId);
    if (this.seenAt.size < PRESENCE.mostPages) this.seenAt.set(pageId, now);
  }

  count(now: number): number {
    for (const [pageId, at] of this.seenAt) {
      if (now - at < PRESENCE.lifetimeMs) break;
      this.seenAt.delete(pageId);
    }
    return this.seenAt.size;
  }
}
