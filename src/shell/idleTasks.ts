/**
 * The one queue for work that is only nice to have done, such as loading a screen before it is asked for. Jobs run one
 * at a time in idle moments, and never in a race, on a hidden page or in a new player's first seconds.
 */
import { sleep } from '@/base/frames';
import type { LazyUi } from '@/base/loading/lazyUi';
import { once } from '@/base/loading/once';
import { bootMarks, onBootMark } from '@/base/perfLog';
import { connection } from './device';
import { raceHudLive } from './menu/motionGates';

/** On which connections a job is not worth its download: "metered" skips more of them than "likely". */
type SkipMode = 'no' | 'metered' | 'likely';

interface IdleTask {
  /** In ms after the menu first appeared. */
  at: number;
  run(): unknown;
  /** The task does not wait for a new player to settle in. */
  urgent: boolean;
}

const WAIT_MS = {
  hold: 1000,
  busy: 1500,
  idleAtMost: 4000,
  withoutIdleCallback: 200,
  jobAtMost: 30_000,
  afterLoss: 60_000,
} as const;

const tasks: IdleTask[] = [];
const rules = { hold: () => false, holdMs: 0, busy: () => false };
let running = false;

export function likelySlowNetwork(): boolean {
  const { saveData, effectiveType } = connection();
  return saveData === true || effectiveType === 'slow-2g' || effectiveType === '2g';
}

/** A device in lite mode can spare the work as little as a data plan can spare the bytes. */
export function meteredNetwork(): boolean {
  const { type, effectiveType } = connection();
  const lite = document.documentElement.classList.contains('gfx-lite');
  return likelySlowNetwork() || lite || type === 'cellular' || effectiveType === '3g';
}

/** While `holds` is true, jobs that are not urgent wait; but no longer than `windowMs` after the first menu. */
export function setIdleHold(holds: () => boolean, windowMs: number): void {
  rules.hold = holds;
  rules.holdMs = windowMs;
}

export function setIdleBusy(isBusy: () => boolean): void {
  rules.busy = isBusy;
}

export function idleBusy(): boolean {
  return rules.busy() || raceHudLive();
}

/** Where the browser has no idle callbacks, it comes after `elseMs`, and with nothing to tell how much time there is. */
export function onIdle(
  callback: (idle?: IdleDeadline) => void,
  timeoutMs: number,
  elseMs: number = WAIT_MS.withoutIdleCallback,
): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(callback, { timeout: timeoutMs });
  else setTimeout(callback, elseMs);
}

export function queueIdleTask(at: number, run: () => unknown, skip: SkipMode = 'no', urgent = false): void {
  if ((skip === 'metered' && meteredNetwork()) || (skip === 'likely' && likelySlowNetwork())) return;
  tasks.push({ at, run, urgent });
  if (!running) void runIdleQueue();
}

/** For a screen that shows something by itself, such as a badge. One that a broken line has lost is made later. */
export function makeWhenIdle(at: number, screen: Pick<LazyUi<object>, 'warm' | 'ready'>, urgent = false): void {
  const make = async (): Promise<void> => {
    await screen.warm();
    if (!screen.ready) setTimeout(() => makeWhenIdle(0, screen), WAIT_MS.afterLoss);
  };
  queueIdleTask(at, make, 'no', urgent);
}

const firstMenuAt = once(
  () => new Promise<number>((resolve) => onBootMark((name) => name === 'menu' && resolve(bootMarks().menu))),
);

async function runIdleQueue(): Promise<void> {
  running = true;
  const menuAt = await firstMenuAt();
  tasks.sort((a, b) => a.at - b.at);
  for (let task = tasks.shift(); task; task = tasks.shift()) {
    await untilTurnOf(task, menuAt);
    // A load that hangs goes on by itself, and must not keep the later jobs waiting for good.
    await Promise.race([attempt(task), sleep(WAIT_MS.jobAtMost)]);
  }
  running = false;
}

async function untilTurnOf({ at, urgent }: IdleTask, menuAt: number): Promise<void> {
  const sinceMenuMs = (): number => performance.now() - menuAt;
  while (sinceMenuMs() < at) await sleep(at - sinceMenuMs());
  while (!urgent && rules.hold() && sinceMenuMs() < rules.holdMs) await sleep(WAIT_MS.hold);
  await new Promise<void>((resolve) => onIdle(() => resolve(), WAIT_MS.idleAtMost));
  while (document.hidden || idleBusy()) await sleep(WAIT_MS.busy);
}

async function attempt(task: IdleTask): Promise<void> {
  try {
    await task.run();
  } catch {
    // Whatever it was meant to load is loaded when it is needed.
  }
}
