/**
 * Small pictures of cars for every screen. A screen marks its elements with `thumbAttr` and calls `scanThumbs`; the
 * pictures come from the device, or from a studio that is downloaded and built when the first one is missing.
 */
import { sleep } from '@/base/frames';
import { warmBudget, warmTimed } from '@/base/loading/warmGate';
import type { CarLook } from '@/cars/look/carLook';
import { onIdle } from '@/shell/idleTasks';
import type { ThumbJob } from './ThumbJob';
import { ThumbQueue } from './ThumbQueue';
import { keyOf, showShot, unpreparedUnder } from './thumbElements';
import { thumbKey } from './thumbKey';
import type { ThumbRenderer, ThumbStudio } from './thumbStudio';

const OPEN_DATABASE_AFTER_MS = 4000;
/** Building the studio is one long step: unless the player waits for it, it wants a whole burst of the warm gate. */
const STUDIO_BURST = { level: 2, ms: 30 } as const;
const IDLE_BUILD = { afterMs: 15_000, idleAtMost: 3000, calmMs: 1200, againMs: 2500, gateMs: 300, tries: 60 } as const;
const ACTIVITY_EVENTS = ['wheel', 'keydown', 'touchmove', 'scroll'] as const;

const queue = new ThumbQueue();
let studio: ThumbStudio | undefined;

const loadStudio = () => import('./thumbStudio').catch(() => null);
const gateIsOpen = () => warmBudget(STUDIO_BURST.level) >= STUDIO_BURST.ms;

async function render(renderer: ThumbRenderer, look: CarLook, job: ThumbJob) {
  const module = await loadStudio();
  if (!module) return 'unavailable';
  if (!studio && !job.seen && !gateIsOpen()) return 'later';
  studio ??= warmTimed(() => module.buildThumbStudio(renderer));
  return module.renderThumb(studio, look, job);
}

/** Once. `allowedNow` tells when pictures may be made ahead. */
export function initThumbs(renderer: ThumbRenderer, allowedNow = () => false): void {
  queue.host = { allowedNow, render: (look, job) => render(renderer, look, job) };
  setTimeout(queue.store.open, OPEN_DATABASE_AFTER_MS);
  const quietly = { capture: true, passive: true };
  for (const type of ACTIVITY_EVENTS) addEventListener(type, () => queue.noteActivity(), quietly);
  addEventListener('pointermove', ({ buttons }) => buttons && queue.noteActivity(), quietly);
  addEventListener('pointerdown', () => queue.notePress(), quietly);
  void queue.pump();
}

/** With `ahead`, the pictures further down a list are made too, when there is time. */
export function scanThumbs(root: ParentNode, { ahead = false } = {}): void {
  if (queue.broken) return;
  const missing: string[] = [];
  for (const element of unpreparedUnder(root)) {
    const key = keyOf(element);
    const shot = queue.store.memory.get(key);
    if (shot) showShot(element, shot);
    else missing.push(key);
    if (!shot?.fresh) queue.watch(element);
  }
  for (const key of missing) void queue.store.find(key);
  if (ahead) void queue.lookAhead(missing);
}

/** For moments that a render would disturb: only what has been pictured before. */
export async function fillThumbsFromCache(root: ParentNode): Promise<void> {
  if (queue.broken) return;
  const fill = async (element: HTMLElement) => {
    const shot = queue.store.memory.get(keyOf(element)) ?? (await queue.store.find(keyOf(element)));
    if (shot) showShot(element, shot);
  };
  await Promise.all(unpreparedUnder(root).map(fill));
}

/** Looks that a screen is likely to show soon. */
export function queueThumbsAhead(looks: readonly unknown[]): void {
  if (!queue.broken) void queue.lookAhead(looks.map(thumbKey));
}

export function pauseThumbs(paused: boolean): void {
  queue.paused = paused;
}

/** Builds the studio in a calm moment, so that the first picture need not wait for it. */
export async function warmThumbStudio(renderer: ThumbRenderer, allowed: () => boolean): Promise<void> {
  await sleep(IDLE_BUILD.afterMs);
  await new Promise<void>((go) => onIdle(() => go(), IDLE_BUILD.idleAtMost));
  for (let triesLeft: number = IDLE_BUILD.tries; triesLeft > 0 && !studio && !queue.broken; ) {
    const calm = !document.hidden && !queue.pumping && queue.untouchedForMs() >= IDLE_BUILD.calmMs;
    const module = calm && allowed() ? await loadStudio() : null;
    try {
      if (module && gateIsOpen()) studio ??= warmTimed(() => module.buildThumbStudio(renderer));
    } catch (error) {
      queue.fail(error);
    }
    if (!module && allowed()) triesLeft--;
    await sleep(module ? IDLE_BUILD.gateMs : IDLE_BUILD.againMs);
  }
}
