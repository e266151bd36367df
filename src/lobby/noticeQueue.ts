/**
 * The lobby has many things to announce, and a player who came to race should meet one at most. Popups are offered
 * here; the most important one that can show takes the only slot, and keeps it for as long as the page lives. It may
 * show again, as the day's reward does after midnight.
 */
import { switchOn } from '@/shell/launch/launchSwitches';

export interface Notice {
  id: string;
  /** The highest goes first; of equals, the one offered first. */
  prio: number;
  canShow(): boolean;
  show(): void;
}

const WAIT_MS = {
  /** Popups that are offered close together are compared. */
  settle: 1200,
  retry: 4000,
  leastForHold: 100,
  afterRelease: 50,
} as const;

const queue = {
  forcedOn: false,
  /** The id of the popup that took the slot. */
  slot: '',
  candidates: new Map<string, Notice>(),
  /** Until when the queue waits for each popup that is still loading. */
  holds: new Map<string, number>(),
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
};

const queueOn = (): boolean => queue.forcedOn || switchOn('avisos');

/** Runs the queue whatever the server's own switch for it says. */
export function setNoticeQueueOn(on: boolean): void {
  queue.forcedOn = on;
}

export function queueNotice(notice: Notice): void {
  if (!queueOn()) {
    if (canShow(notice)) attempt(() => notice.show());
  } else if (mayTakeSlot(notice.id)) {
    queue.candidates.set(notice.id, notice);
    pumpIn(WAIT_MS.settle);
  }
}

const mayTakeSlot = (id: string): boolean => !queue.slot || queue.slot === id;

/** For a popup that opens outside the queue. When this answers false, its owner makes do with a toast. */
export function claimNotice(id: string): boolean {
  if (!queueOn()) return true;
  queue.slot ||= id;
  if (queue.slot === id) queue.candidates.delete(id);
  return queue.slot === id;
}

export function noticeShowing(): boolean {
  return queue.slot !== '';
}

/** A popup is about to open: whatever else would point at the lobby now would lie under it. */
export function noticeOnItsWay(): boolean {
  return [...queue.candidates.values()].some(canShow) || shortestHold() !== null;
}

/** Keeps the slot free for a popup that is still loading. */
export function noticeHold(id: string, forMs: number): void {
  queue.holds.set(id, performance.now() + forMs);
}

export function releaseNoticeHold(id: string): void {
  const wasHeld = queue.holds.delete(id);
  if (wasHeld && queue.candidates.size > 0 && queue.timer === undefined) pumpIn(WAIT_MS.afterRelease);
}

function pumpIn(ms: number): void {
  clearTimeout(queue.timer);
  queue.timer = setTimeout(pump, ms);
}

function pump(): void {
  queue.timer = undefined;
  const { candidates } = queue;
  for (const id of candidates.keys()) if (!mayTakeSlot(id)) candidates.delete(id);
  const heldForMs = shortestHold();
  if (heldForMs !== null) pumpIn(Math.max(WAIT_MS.leastForHold, heldForMs));
  else showBestCandidate();
}

/** A hold ends with its time, or when its popup has arrived and competes like the others. */
function shortestHold(): number | null {
  const { candidates, holds } = queue;
  const now = performance.now();
  for (const [id, until] of holds) {
    if (until <= now || candidates.has(id)) holds.delete(id);
  }
  return holds.size > 0 ? Math.min(...holds.values()) - now : null;
}

function showBestCandidate(): void {
  const { candidates } = queue;
  const byPriority = [...candidates.values()].sort((a, b) => b.prio - a.prio);
  const winner = byPriority.find(canShow);
  if (winner) {
    queue.slot = winner.id;
    candidates.clear();
    attempt(() => winner.show());
  } else if (candidates.size > 0) {
    pumpIn(WAIT_MS.retry);
  }
}

const canShow = (notice: Notice): boolean => attempt(() => notice.canShow()) === true;

/** One broken popup must not block the others. */
function attempt<Result>(action: () => Result): Result | undefined {
  try {
    return action();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
