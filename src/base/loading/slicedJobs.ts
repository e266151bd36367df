/**
 * Runs long builds without freezing a frame. A build is a generator that yields between small steps; the queue
 * advances it for a few milliseconds at a time, after a frame or in idle time, within the warm gate's budget.
 */
import { afterFrame, hasFrames } from '@/base/frames';
import { clamp } from '@/base/maths';
import { warmBudget, warmSpent } from './warmGate';

/** A build in steps. What it yields is ignored; what it returns is its result. */
export type Steps<Result = void> = Iterator<unknown, Result, undefined>;

export interface SliceOptions {
  /** The player is waiting: run after every frame, ahead of all other jobs. */
  priority?: boolean;
  /** The player may soon be waiting: still in idle time, but before the other jobs that have no priority. */
  soon?: boolean;
  /** Milliseconds per turn while the job has priority. */
  slice?: number;
  /** Called, instead of the completion callback, when a step throws. */
  onError?: (error: unknown) => void;
}

/** The caller's handle on a queued build. Once the job is done, its operations do nothing. */
export interface SlicedJob {
  /** Completed, failed or cancelled. */
  readonly done: boolean;
  /** Drops the job and runs the generator's `finally` blocks. No callback is called. */
  cancel(): void;
  /** Gives the job priority, behind those that have it already. */
  promote(): void;
  /** Runs the rest at once, or until a deadline, and calls back. An error of the build is thrown to the caller. */
  finish(deadline?: number): void;
  setSlice(ms: number): void;
}

const SLICES = {
  priorityMs: 24,
  idleMinMs: 4,
  idleMaxMs: 8,
  /** Left unused of the idle time that the browser offers. */
  idleMarginMs: 1,
  /** Taken anyway when no idle time comes within `idleWaitFrames`, or when a frame is later than `jankMs`. */
  fallbackMs: 4,
  idleWaitFrames: 4,
  jankMs: 20,
} as const;

/** What the queue needs of a job, whatever its result. */
interface QueuedJob extends SlicedJob {
  readonly priority: boolean;
  readonly soon: boolean;
  readonly sliceMs: number;
  readonly stepping: boolean;
  runUntil(deadline: number): void;
}

/** Priority jobs first, then those that are wanted soon; each group in order of arrival. */
const queue: QueuedJob[] = [];

/** A turn has several triggers. Each remembers the `generation` that it was set for, so only the first one runs. */
const turn = { pending: false, generation: 0, idleHandle: 0, lastFrameAt: 0 };

class Job<Result> implements QueuedJob {
  done = false;
  priority: boolean;
  readonly soon: boolean;
  sliceMs: number;
  /** True inside one of the job's own steps, where its generator can be neither advanced nor closed. */
  stepping = false;
  private readonly onError: SliceOptions['onError'];

  constructor(
    private readonly steps: Steps<Result>,
    private readonly onDone: ((result: Result) => void) | undefined,
    options: SliceOptions,
  ) {
    this.priority = options.priority ?? false;
    this.soon = options.soon ?? false;
    this.sliceMs = options.slice ?? SLICES.priorityMs;
    this.onError = options.onError;
  }

  cancel(): void {
    if (this.done) return;
    this.retire();
    if (!this.stepping) this.close();
  }

  promote(): void {
    if (this.done || this.priority) return;
    dequeue(this);
    this.priority = true;
    enqueue(this);
  }

  finish(deadline = Infinity): void {
    if (this.done || this.stepping) return;
    const last = this.advance(deadline);
    if (last) this.onDone?.(last.value);
  }

  setSlice(ms: number): void {
    this.sliceMs = ms;
  }

  /** One turn's share of the job. Whatever goes wrong in it, the queue goes on. */
  runUntil(deadline: number): void {
    try {
      const last = this.advance(deadline);
      if (last) callSafely(this.onDone, last.value);
    } catch (error) {
      console.warn('[jobs] a sliced job failed', error);
      callSafely(this.onError, error);
    }
  }

  /** Takes at least one step, and answers the last one if the build came to its end uncancelled. */
  private advance(deadline: number): IteratorReturnResult<Result> | null {
    let step: IteratorResult<unknown, Result>;
    this.stepping = true;
    try {
      do step = this.steps.next();
      while (!step.done && !this.done && performance.now() < deadline);
    } catch (error) {
      if (this.done) return null;
      this.retire();
      throw error;
    } finally {
      this.stepping = false;
    }
    if (this.done) {
      this.close();
      return null;
    }
    if (!step.done) return null;
    this.retire();
    return step;
  }

  private retire(): void {
    this.done = true;
    dequeue(this);
  }

  private close(): void {
    try {
      this.steps.return?.();
    } catch {
      // Nobody wants this build any more, nor its errors.
    }
  }
}

/** Queues a build; `onDone` gets its result. */
export function runSliced<Result>(
  steps: Steps<Result>,
  onDone?: (result: Result) => void,
  options: SliceOptions = {},
): SlicedJob {
  const job = new Job(steps, onDone, options);
  enqueue(job);
  return job;
}

/** Runs a build to its end at once. */
export function runSync<Result>(steps: Steps<Result>): Result {
  let step = steps.next();
  while (!step.done) step = steps.next();
  return step.value;
}

/** Runs every queued job to its end, and those that they queue in turn, without asking the gate. */
export function finishAllJobs(): void {
  runQueue(Infinity);
}

function callSafely<Value>(callback: ((value: Value) => void) | undefined, value: Value): void {
  try {
    callback?.(value);
  } catch (error) {
    console.warn("[jobs] a sliced job's callback failed", error);
  }
}

function urgency({ priority, soon }: QueuedJob): number {
  return priority ? 2 : Number(soon);
}

function enqueue(job: QueuedJob): void {
  queue.splice(queue.findLastIndex((queued) => urgency(queued) >= urgency(job)) + 1, 0, job);
  // A turn that waits for idle time would be too late for this job.
  if (job.priority) voidTurn();
  scheduleTurn();
}

function dequeue(job: QueuedJob): void {
  queue.splice(queue.indexOf(job), 1);
}

function voidTurn(): void {
  turn.generation++;
  turn.pending = false;
  if (turn.idleHandle) cancelIdleCallback(turn.idleHandle);
  turn.idleHandle = 0;
}

function scheduleTurn(): void {
  if (turn.pending || queue.length === 0) return;
  turn.pending = true;
  const generation = ++turn.generation;
  if (queue[0].priority || !hasFrames()) {
    afterFrame(() => runTurn(generation, queue[0]?.priority ? queue[0].sliceMs : SLICES.priorityMs));
  } else {
    scheduleIdleTurn(generation);
  }
}

function scheduleIdleTurn(generation: number): void {
  const hasIdleTime = typeof requestIdleCallback === 'function';
  if (hasIdleTime) {
    turn.idleHandle = requestIdleCallback((idle) => {
      runTurn(generation, clamp(idle.timeRemaining() - SLICES.idleMarginMs, SLICES.idleMinMs, SLICES.idleMaxMs));
    });
  }
  // A busy phone never goes idle, so the frames are counted too.
  let framesLeft = hasIdleTime ? SLICES.idleWaitFrames : 1;
  const onFrame = (frameAt: number): void => {
    if (generation !== turn.generation) return;
    const jank = frameAt - turn.lastFrameAt > SLICES.jankMs;
    turn.lastFrameAt = frameAt;
    framesLeft--;
    if (framesLeft > 0 && !jank) requestAnimationFrame(onFrame);
    else setTimeout(() => runTurn(generation, SLICES.fallbackMs), 0);
  };
  requestAnimationFrame(onFrame);
}

function runTurn(generation: number, budgetMs: number): void {
  if (generation !== turn.generation) return;
  voidTurn();
  const awaited = queue[0]?.priority;
  const grantedMs = queue.length > 0 ? warmBudget(awaited ? 0 : 1, awaited) : 0;
  if (grantedMs > 0) {
    const startedAt = performance.now();
    runQueue(startedAt + Math.min(budgetMs, grantedMs));
    warmSpent(performance.now() - startedAt);
  }
  scheduleTurn();
}

function runQueue(deadline: number): void {
  while (queue.length > 0 && !queue[0].stepping) {
    queue[0].runUntil(deadline);
    if (performance.now() >= deadline) return;
  }
}
