/**
 * What the game remembers about its own timing, in memory only: a bounded log of events for the performance monitor,
 * the moment of the last heavy work, and the marks of the start. It imports nothing, so anything may import it.
 */

export interface PerfEvent {
  /** Whole milliseconds since the page started. */
  t: number;
  kind: string;
  detail: string;
  ms: number;
}

const RING_SIZE = 256;
const PENDING_MAX = 32;
const NO_EVENTS: readonly PerfEvent[] = [];

/** Off in normal play. Test it before doing any work that only feeds the log. */
export const perfLogSwitch = { on: false };

/** When known heavy work last ran: frame timing discounts the frames that it spoiled. */
export const lastHeavy = { at: -1e9 };

const ring: PerfEvent[] = [];
/** Once the ring is full, this is its oldest entry. */
let writeIndex = 0;
const pending: PerfEvent[] = [];

const marks = new Map<string, number>();
const markListeners = new Set<(name: string) => void>();

export function perfEvent(kind: string, detail = '', ms = 0): void {
  if (!perfLogSwitch.on) return;
  const event = { t: Math.round(performance.now()), kind, detail, ms: Math.round(ms * 100) / 100 };
  ring[writeIndex] = event;
  writeIndex = (writeIndex + 1) % RING_SIZE;
  if (pending.length < PENDING_MAX) pending.push(event);
}

/** The whole log, oldest first. */
export function perfEvents(): PerfEvent[] {
  return [...ring.slice(writeIndex), ...ring.slice(0, writeIndex)];
}

/** The events since the last call. With none it allocates nothing, since it is asked every frame. */
export function takePerfEvents(): readonly PerfEvent[] {
  return pending.length > 0 ? pending.splice(0) : NO_EVENTS;
}

export function markHeavy(): void {
  lastHeavy.at = performance.now();
}

/** Records a moment of the start, the first time that it is named. */
export function bootMark(name: string): void {
  if (marks.has(name)) return;
  marks.set(name, Math.round(performance.now()));
  try {
    performance.mark(`corvena:${name}`);
  } catch {
    // The browser's timeline is only a convenience for profiling.
  }
  for (const listener of [...markListeners]) listener(name);
}

/** Tells the listener of every mark so far and of each new one. Answers the function that removes it. */
export function onBootMark(listener: (name: string) => void): () => void {
  for (const name of marks.keys()) listener(name);
  markListeners.add(listener);
  return () => markListeners.delete(listener);
}

/** Each mark's time in milliseconds, in the order of recording. */
export function bootMarks(): Record<string, number> {
  return Object.fromEntries(marks);
}
