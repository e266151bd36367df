/** The goal board's cheer for a place gained: a bump and a burst of sparks, but not for each of a crowd of passes. */
import { html, setHtml } from '@/base/dom/html';
import { afterTwoFrames } from '@/base/frames';
import { randRange } from '@/base/maths';
import { motionCalm } from '@/shell/menu/motionGates';

const TIMING_MS = { between: 800, bump: 750, burst: 700 } as const;
const BURSTS = { first: { sparks: 18, radiusPx: 64 }, other: { sparks: 12, radiusPx: 44 } } as const;
const SPARK = { strayRadians: 0.5, nearestShare: 0.55, size: [0.6, 1.3], ms: [380, 580] } as const;

export class ClimbCheer {
  /**
   * Minus infinity makes the first wait negative, so the first cheer comes at once.
   */
  private cheeredAt = -Infinity;
  private pendingTimer = 0;

  constructor(
    private readonly board: HTMLElement,
    private readonly sparks: HTMLElement,
  ) {}

  /** Too soon after the last cheer it waits, and a later place takes its turn. */
  celebrate(rank: number): void {
    // At most one cheer waits. Dropping the older one first is what lets the later place take its
    // turn.
    this.stop();
    // A cheer at 1000 ms and a pass at 1300 ms give 1000 + 800 - 1300, a wait of 500 ms.
    const waitMs = this.cheeredAt + TIMING_MS.between - performance.now();
    if (waitMs > 0) this.pendingTimer = window.setTimeout(() => this.cheer(rank), waitMs);
    else this.cheer(rank);
  }

  /**
   * Cancels the waiting cheer only. A bump or burst already under way ends by its own timer.
   */
  stop(): void {
    window.clearTimeout(this.pendingTimer);
  }

  private cheer(rank: number): void {
    this.cheeredAt = performance.now();
    const { classList } = this.board;
    const endBump = (): void => classList.remove('bump', 'bump-top');
    // The classes go now and come back two frames later, so that the page is drawn without them in
    // between and their animation can start again.
    endBump();
    afterTwoFrames(() => {
      classList.add('bump');
      classList.toggle('bump-top', rank === 1);
      setTimeout(endBump, TIMING_MS.bump);
    });
    // Calm motion drops the sparks, while the bump classes are still set.
    if (!motionCalm()) this.burst(BURSTS[rank === 1 ? 'first' : 'other']);
  }

  private burst({ sparks, radiusPx }: { sparks: number; radiusPx: number }): void {
    const all = Array.from({ length: sparks }, (_, index) => {
      // Even steps round the circle, each with up to 0.5 radians of stray. Twelve sparks are about
      // 0.52 apart.
      const angle = (2 * Math.PI * index) / sparks + randRange(0, SPARK.strayRadians);
      const reach = radiusPx * randRange(SPARK.nearestShare, 1);
      const way = `--dx:${(reach * Math.cos(angle)).toFixed(1)}px;--dy:${(reach * Math.sin(angle)).toFixed(1)}px`;
      return html`<i style="${way};--s:${randRange(...SPARK.size).toFixed(2)};--t:${Math.round(randRange(...SPARK.ms))}ms"></i>`;
    });
    setHtml(this.sparks, html`${all}`);
    // By 700 ms the slowest spark, at 580 ms, is done, and the next cheer is not due before 800
    // ms.
    setTimeout(() => this.sparks.replaceChildren(), TIMING_MS.burst);
  }
}
