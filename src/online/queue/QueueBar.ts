/** A search that has been folded away: a bar at the top of the page with its time, its way back and its end. */
import type { Game } from '@/core/Game';

export class QueueBar {
  constructor(protected readonly game: Game) {}

  get visible(): boolean {
    return false;
  }
  /** `since` is the start of the search, on the wall clock. */
  show(_since: number): void {}
  /** The search has ended without a match: says so for a moment, and goes. */
  lost(_text: string): void {}
  hide(): void {}
}
