/** Letters the large name plates one after the other in idle moments: a full room would cost a frame otherwise. */
import { onIdle } from '@/shell/idleTasks';

const WAIT_MS = { atMost: 1500, withoutIdleCallback: 50 } as const;

const waiting = new Set<() => void>();
let scheduled = false;

/** Answers what takes the job back. */
export function letterWhenIdle(draw: () => void): () => void {
  waiting.add(draw);
  schedule();
  return () => waiting.delete(draw);
}

function schedule(): void {
  if (scheduled || waiting.size === 0) return;
  scheduled = true;
  onIdle(letterNext, WAIT_MS.atMost, WAIT_MS.withoutIdleCallback);
}

function letterNext(): void {
  scheduled = false;
  const [draw] = waiting;
  if (!draw) return;
  waiting.delete(draw);
  draw();
  schedule();
}
