/**
 * The one budget for heavy background work. Builders and shader warm-ups ask how many milliseconds they may spend
 * now and report what they spent; the gate grants short bursts with rests between them, so the menu never stutters.
 */
import { afterFrame, hasFrames } from '@/base/frames';
import { markHeavy } from '@/base/perfLog';

/** 0: what the player is waiting for. 1: ordinary background work. 2: extras that can wait for ever. */
export type WarmLevel = 0 | 1 | 2;

const GATE = {
  burstMs: 30,
  /** A pause this long starts a new burst. */
  burstGapMs: 12,
  coolDownMs: 50,
  inputQuietMs: 1500,
  /** A level that asked keeps the less urgent ones back for this long. */
  claimMs: 400,
  /** A longer charge is marked, so that the resolution governor does not blame the GPU for it. */
  heavyMs: 12,
} as const;

const INPUT_EVENTS = ['pointerdown', 'pointermove', 'touchstart', 'touchmove', 'wheel', 'keydown'] as const;

let active = false;
let held = false;
let fastCool = false;
let coolUntil = 0;
const burst = { startedAt: -Infinity, chargedAt: -Infinity, spentMs: 0 };
const input = { quiet: false, watched: false, lastAt: -Infinity };
const askedAt = [-Infinity, -Infinity, -Infinity];
/** Checks of `warmWhenFree` that sleep until the gate is released. */
const parked: (() => void)[] = [];

/** Until this is called the gate grants unlimited time, so that the start is never throttled. */
export function warmGateStart(): void {
  active = hasFrames();
}

export function warmGateOn(): boolean {
  return active;
}

/**
 * The milliseconds that work of this level may spend now; 0 means wait. Between races, a build that the player waits for
 * is `awaited`: it stops neither to rest nor for their hands.
 */
export function warmBudget(level: WarmLevel = 1, awaited = false): number {
  if (!active) return Infinity;
  if (held && level >= 2) return 0;
  const now = performance.now();
  askedAt[level] = now;
  const mustWait = now < coolUntil || playerIsBusy(now) || outranked(level, now);
  if (mustWait && (held || !awaited)) return 0;
  if (now - burst.chargedAt > GATE.burstGapMs && now - burst.startedAt > GATE.burstGapMs) {
    burst.startedAt = now;
    burst.spentMs = 0;
  }
  return Math.max(0, GATE.burstMs - burst.spentMs);
}

function playerIsBusy(now: number): boolean {
  return input.quiet && !held && now - input.lastAt < GATE.inputQuietMs;
}

function outranked(level: WarmLevel, now: number): boolean {
  for (let urgent = 0; urgent < level; urgent++) {
    if (now - askedAt[urgent] < GATE.claimMs) return true;
  }
  return false;
}

/** Charges heavy work to the burst; a full burst closes the gate for at least as long as it took. */
export function warmSpent(ms: number): void {
  if (ms > GATE.heavyMs) markHeavy();
  if (!active) return;
  const now = performance.now();
  burst.spentMs += ms;
  burst.chargedAt = now;
  if (burst.spentMs < GATE.burstMs) return;
  if (!fastCool) coolUntil = now + Math.max(GATE.coolDownMs, burst.spentMs);
  burst.spentMs = 0;
  burst.startedAt = -Infinity;
}

/** Runs `work` and charges the time it took, also when it throws. */
export function warmTimed<T>(work: () => T): T {
  const startedAt = performance.now();
  try {
    return work();
  } finally {
    warmSpent(performance.now() - startedAt);
  }
}

/**
 * Calls back with the budget after the first frame on which the gate is open and not held; without a page, at once.
 * Only what a race is waiting for itself may run `duringRace`.
 */
export function warmWhenFree(level: WarmLevel, callback: (budgetMs: number) => void, duringRace = false): void {
  if (!hasFrames()) {
    callback(Infinity);
    return;
  }
  const check = (): void => {
    if (held && !duringRace) {
      parked.push(check);
      return;
    }
    const budgetMs = warmBudget(level);
    if (budgetMs > 0) callback(budgetMs);
    else afterFrame(check);
  };
  afterFrame(check);
}

/** This level is done: the less urgent ones need not wait for its claim to run out. */
export function warmReset(level: WarmLevel): void {
  askedAt[level] = -Infinity;
}

/** Holds the gate for the length of a race: extras get nothing and `warmWhenFree` sleeps. */
export function warmHold(hold: boolean): void {
  if (hold === held) return;
  held = hold;
  if (held) return;
  for (const check of parked.splice(0)) afterFrame(check);
}

/** While on, any touch, key or mouse move closes the gate for a moment, which keeps scrolling smooth. */
export function warmQuietInput(quiet: boolean): void {
  input.quiet = quiet && hasFrames();
  if (!input.quiet || input.watched) return;
  input.watched = true;
  for (const type of INPUT_EVENTS) window.addEventListener(type, noteInput, { capture: true, passive: true });
}

function noteInput(): void {
  input.lastAt = performance.now();
}

/** While on, the only rest between bursts is the frame: the player is waiting for the first car. */
export function warmFastCool(fast: boolean): void {
  fastCool = fast;
}

/** `warmWhenFree` for asynchronous jobs. */
export function gateTurn(level: WarmLevel, duringRace?: boolean): Promise<number> {
  return new Promise((granted) => warmWhenFree(level, granted, duringRace));
}
