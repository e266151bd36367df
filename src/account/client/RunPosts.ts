/** What the account client keeps for the results of runs: the ticket of the run under way, and the queue's bookkeeping. */
import type { Earner, LateAnswer } from './retryQueue';

/** What a run's results are sent with. Every run has a record of its own. */
export interface RunPapers {
  /** Null while the server could not be reached. A ticket that comes late takes this one's place. */
  ticket: Promise<string | null>;
  /** The server knows of the run, and takes its results. */
  isKnown?: boolean;
  /** When the run began, on the page's clock. */
  readonly startedAt: number;
  /** The model, while cars differ in performance. */
  readonly car?: string;
  /** Whose run it is; none for a guest's. */
  readonly earner?: Earner;
  /** No result is posted before. */
  readonly due?: number;
}

export class RunPosts {
  papers: RunPapers = { ticket: Promise.resolve(null), startedAt: 0 };

  /** The stamps of the queued results whose first post is still under way. */
  readonly inFlight = new Set<number>();
  lastSavedAt = 0;
  /** Until when results are held back, while a crash may still be undone. */
  reservedUntil: number | null = null;
  /** The round of posting again that is under way. */
  flushing: Promise<void> | null = null;
  /** A queued result of the signed-in player has had its answer. */
  onRetryDone: (late: LateAnswer) => void = () => {};
}
