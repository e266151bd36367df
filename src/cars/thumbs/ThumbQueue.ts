/**
 * Decides which picture is made next, and when. A render is dear on a phone: what the player sees comes first, nothing
 * starts under a scrolling finger, and what is out of sight waits for a longer calm.
 */
import { sleep } from '@/base/frames';
import type { CarLook } from '@/cars/look/carLook';
import { onIdle } from '@/shell/idleTasks';
import { type NoPicture, SLICE_MS, ThumbJob } from './ThumbJob';
import { isLaidOut, isOnScreen, keyOf, showEverywhere, showShot, showsStale, stillWants } from './thumbElements';
import { lookOfThumb } from './thumbKey';
import { ThumbStore } from './thumbStore';

export interface ThumbHost {
  /** Throws only when the renderer itself has failed. */
  render(look: CarLook, job: ThumbJob): Promise<{ url: string } | NoPicture>;
  /** Pictures that nobody has asked for yet may be made now. */
  allowedNow(): boolean;
}

const QUIET_MS = { beforeAny: 600, beforeUnseen: 2500, shortestWait: 120, margin: 30 } as const;
const PUMP_MS = { afterJob: 60, waiting: 1000, notAllowed: 4000, idleAtMost: 1200 } as const;
const AHEAD_MAX = 12;
const NEAR_SCREEN = '120px 0px';

/** In the order of their turn. */
const RANK = { seenEmpty: 0, seenStale: 1, unseenEmpty: 2, unseenStale: 3 } as const;

function rankOf(element: HTMLElement): number {
  if (isOnScreen(element)) return showsStale(element) ? RANK.seenStale : RANK.seenEmpty;
  return showsStale(element) ? RANK.unseenStale : RANK.unseenEmpty;
}

export class ThumbQueue {
  readonly store = new ThumbStore();
  host: ThumbHost | null = null;
  pumping = false;
  /** Nothing is made ahead; what the player is looking at still gets its picture. */
  paused = false;
  /** The renderer has failed; nothing more is tried until the page is loaded anew. */
  broken = false;

  /** In order of arrival. */
  private readonly wanted = new Set<HTMLElement>();
  private ahead: string[] = [];
  private readonly unbuildable = new Set<string>();
  private job: ThumbJob | null = null;
  private observer: IntersectionObserver | undefined;

  private activeAt = -Infinity;
  private pressedAt = -Infinity;
  private pumpTimer: ReturnType<typeof setTimeout> | undefined;
  private sliceTimer: ReturnType<typeof setTimeout> | undefined;

  /** The player scrolls, drags or types: a build under way takes less of each frame until that is over. */
  noteActivity(): void {
    this.activeAt = performance.now();
    const { job } = this;
    if (!job?.seen) return;
    job.slice(SLICE_MS.whileTouched);
    clearTimeout(this.sliceTimer);
    this.sliceTimer = setTimeout(() => job.slice(SLICE_MS.seen), QUIET_MS.beforeAny);
  }

  notePress(): void {
    this.pressedAt = performance.now();
  }

  untouchedForMs(): number {
    return performance.now() - Math.max(this.activeAt, this.pressedAt);
  }

  /** The element is wanted once it comes near the screen. */
  watch(element: HTMLElement): void {
    if (typeof IntersectionObserver !== 'function') {
      void this.want(element);
      return;
    }
    this.observer ??= new IntersectionObserver((entries) => this.onNearScreen(entries), { rootMargin: NEAR_SCREEN });
    this.observer.observe(element);
  }

  async lookAhead(keys: readonly string[]): Promise<void> {
    for (const key of keys) {
      const shot = await this.store.find(key);
      if (!shot?.fresh && !this.ahead.includes(key)) this.ahead.push(key);
    }
    this.ahead = this.ahead.slice(0, AHEAD_MAX);
    void this.pump();
  }

  async pump(): Promise<void> {
    const { host } = this;
    if (this.pumping || !host || this.broken || this.wanted.size + this.ahead.length === 0) return;
    this.pumping = true;
    clearTimeout(this.pumpTimer);
    const urgent = [...this.wanted].some((element) => stillWants(element) && rankOf(element) === RANK.seenEmpty);
    if (!urgent) await new Promise<void>((go) => onIdle(() => go(), PUMP_MS.idleAtMost));
    const againInMs = await this.step(host);
    this.pumping = false;
    this.pumpTimer = setTimeout(() => void this.pump(), againInMs);
  }

  private onNearScreen(entries: readonly IntersectionObserverEntry[]): void {
    for (const { isIntersecting, target } of entries) {
      if (!isIntersecting || !(target instanceof HTMLElement)) continue;
      this.observer?.unobserve(target);
      void this.want(target);
    }
  }

  private async want(element: HTMLElement): Promise<void> {
    const shot = await this.store.find(keyOf(element));
    if (shot) showShot(element, shot);
    if (!stillWants(element)) return;
    this.wanted.add(element);
    if (!shot && this.job && isOnScreen(element)) this.makeWayFor(element, this.job);
    void this.pump();
  }

  private makeWayFor(element: HTMLElement, job: ThumbJob): void {
    if (job.key === keyOf(element)) job.hurry();
    else if (!job.seen || !job.el || !isOnScreen(job.el)) job.stop();
  }

  private aheadAllowed(host: ThumbHost): boolean {
    const shopOpen = document.querySelector('#shop:not(.hidden)') !== null;
    return !document.hidden && !this.paused && (shopOpen || host.allowedNow());
  }

  /** Runs at most one job, and answers when to come back. */
  private async step(host: ThumbHost): Promise<number> {
    const nothingAllowed = () => this.wanted.size === 0 && !this.aheadAllowed(host);
    for (let waitMs = this.msUntilCalm(); waitMs > 0 && !nothingAllowed(); waitMs = this.msUntilCalm()) {
      await sleep(waitMs);
    }
    const job = this.pickWanted() ?? this.pickAhead(host);
    if (!job) return nothingAllowed() ? PUMP_MS.notAllowed : PUMP_MS.waiting;
    await this.run(host, job);
    return PUMP_MS.afterJob;
  }

  private msUntilCalm(): number {
    const leftMs = QUIET_MS.beforeAny - (performance.now() - this.activeAt);
    return leftMs > 0 || document.hidden ? Math.max(QUIET_MS.shortestWait, leftMs + QUIET_MS.margin) : 0;
  }

  private pickWanted(): ThumbJob | null {
    let best: { element: HTMLElement; rank: number } | null = null;
    for (const element of this.wanted) {
      if (!stillWants(element) || !isLaidOut(element)) {
        this.wanted.delete(element);
        // Without an observer it would be wanted again at once, and dropped again.
        if (stillWants(element)) this.observer?.observe(element);
        continue;
      }
      const rank = rankOf(element);
      if (!best || rank < best.rank) best = { element, rank };
      if (rank === RANK.seenEmpty) break;
    }
    if (!best || (best.rank >= RANK.unseenEmpty && this.untouchedForMs() < QUIET_MS.beforeUnseen)) return null;
    this.wanted.delete(best.element);
    return new ThumbJob(keyOf(best.element), () => true, best.element, best.rank === RANK.seenEmpty);
  }

  private pickAhead(host: ThumbHost): ThumbJob | null {
    const allowed = () => this.aheadAllowed(host);
    const key = this.untouchedForMs() >= QUIET_MS.beforeUnseen && allowed() ? this.ahead.shift() : undefined;
    return key === undefined ? null : new ThumbJob(key, allowed);
  }

  private async run(host: ThumbHost, job: ThumbJob): Promise<void> {
    const { key } = job;
    const look = lookOfThumb(key);
    const shot = this.store.memory.get(key);
    if (shot?.fresh) showEverywhere(key, shot);
    if (shot?.fresh || !look || this.unbuildable.has(key)) return;

    this.job = job;
    const result = await host.render(look, job).catch((error) => this.fail(error));
    this.job = null;
    if (result === 'later') this.putBack(job);
    else if (result === 'unbuildable') this.unbuildable.add(key);
    else if (result !== 'unavailable') {
      void this.store.keep(key, result.url);
      showEverywhere(key, { url: result.url, fresh: true });
    }
  }

  private putBack({ el, key }: ThumbJob): void {
    if (el) this.wanted.add(el);
    else if (!this.ahead.includes(key)) this.ahead.unshift(key);
  }

  fail(error: unknown): NoPicture {
    console.warn('miniatura do carro falhou', error);
    this.broken = true;
    return 'unavailable';
  }
}
