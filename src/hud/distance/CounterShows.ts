/** The counter's flourishes: a kilometre, ten, a hundred, the end of the run, and the badge of a near miss. */
import { setText } from '@/base/dom/html';
import { MOTION_EASE, mayBrighten } from '@/shell/menu/motionGates';

const EASE = {
  pop: MOTION_EASE,
  sweep: 'cubic-bezier(0.5, 0, 0.3, 1)',
  ring: 'cubic-bezier(0.2, 0.8, 0.3, 1)',
  burst: 'cubic-bezier(0.15, 0.7, 0.3, 1)',
  out: 'ease-out',
} as const;

/** How far things grow, and how long each takes in ms. */
const FANFARES = {
  ten: { peak: 1.24, ms: 560, sweepMs: 520, ring: 1.8, ringMs: 700, burst: 1.4, burstMs: 680 },
  hundred: { peak: 1.42, ms: 900, sweepMs: 700, ring: 2.4, ringMs: 1000, burst: 1.7, burstMs: 900 },
} as const;
/**
 * The least peak on the last tier: it lifts a ten from 1.24 to 1.3 and leaves a hundred at its
 * 1.42.
 */
const LAST_TIER_PEAK = 1.3;
const SECOND_RING_AFTER_MS = 220;
/**
 * The reach is `basePx` plus the level, up to `mostPx`: level 1 shakes by 3 px, level 4 and above
 * by 6.
 */
const SHAKE = { steps: 8, ms: 380, basePx: 2, mostPx: 6 } as const;
const BADGE_MS = 1400;

/**
 * The calm form of the badge, without movement. It is fully visible from 10% to 75% of its time,
 * as in the form that pops.
 */
const BADGE_FADE: Keyframe[] = [
  { opacity: 0 },
  { opacity: 1, offset: 0.1 },
  { opacity: 1, offset: 0.75 },
  { opacity: 0 },
];
const BADGE_POP: Keyframe[] = [
  { opacity: 0, transform: 'translate(-6px, 2px) scale(0.7)' },
  { opacity: 1, transform: 'scale(1.15)', offset: 0.1 },
  { opacity: 1, transform: 'none', offset: 0.2 },
  { opacity: 1, transform: 'none', offset: 0.75 },
  { opacity: 0, transform: 'translateY(-4px)' },
];

/** Where the platform cannot animate, the counter does without. */
function play(element: Element, frames: Keyframe[], duration: number, easing = 'linear', delay = 0) {
  // No fill mode is given, so before its delay and after its end an animation leaves the element
  // to its own style. That is why nothing here has to be reset.
  return element.animate?.(frames, { duration, easing, delay }) as Animation | undefined;
}

/**
 * Plays each flourish as animations on parts that are looked up once, so the root must already
 * hold them when this is made. The methods can be called in any order; the badge's animation is
 * the one that is kept, because a new badge has to end the old one.
 */
export class CounterShows {
  private readonly number: Element;
  private readonly glow: Element;
  private readonly ring: Element;
  private readonly sweepBar: Element;
  private readonly flash: Element;
  private readonly burst: Element;
  private readonly badge: Element;
  private badgeShow: Animation | undefined;

  constructor(private readonly root: HTMLElement) {
    const part = (name: string): Element => root.getElementsByClassName(`dc-${name}`)[0];
    this.number = part('num');
    this.glow = part('glow');
    this.ring = part('ring');
    this.sweepBar = part('sweep').children[0];
    this.flash = part('flash');
    this.burst = part('burst');
    this.badge = part('combo');
  }

  /**
   * The calm form changes light alone and moves nothing. `lastTier` and `level` count just for a
   * multiple of ten that is not calm; a hundred is also a multiple of ten, and `fanfare` is told
   * which it is.
   */
  milestone(km: number, lastTier: boolean, level: number, calm: boolean): void {
    const ten = km % 10 === 0;
    if (calm) {
      // A single frame at offset 0 leaves the end open, so the glow fades to whatever its own
      // style says.
      play(this.glow, [{ opacity: 1, offset: 0 }], ten ? 700 : 350, EASE.out);
      if (ten) this.flashFrom(0.55, 600);
    } else if (ten) {
      this.fanfare(km % 100 === 0, lastTier);
      if (level > 0) this.shake(Math.min(SHAKE.mostPx, SHAKE.basePx + level));
    } else {
      play(this.number, [{ scale: 1 }, { scale: 1.07, offset: 0.3 }, { scale: 1 }], 280, EASE.pop);
      play(this.glow, [{ opacity: 1, scale: 1.15, offset: 0 }], 420, EASE.out);
    }
  }

  freeze(calm: boolean): void {
    if (calm) {
      this.flashFrom(0.8, 900);
      return;
    }
    // Where brightening is not allowed, each frame has the filter `none`, and the landing keeps
    // its scaling.
    const lit = (brightness: number): string => (mayBrighten() ? `brightness(${brightness})` : 'none');
    const landing = [
      { scale: 1.32, filter: lit(2.2) },
      { scale: 0.94, filter: lit(1.6), offset: 0.3 },
      { scale: 1, filter: lit(1) },
    ];
    play(this.number, landing, 520, EASE.pop);
    this.flashFrom(1, 700);
    this.ringOut(1, 1.9, 800);
    // Held back by 380 ms, so the bar crosses while the number is settling and is done at 1030 ms.
    this.sweep(650, 380);
    const afterglow = [
      { opacity: 1, scale: 1.35, offset: 0 },
      { scale: 1.1, offset: 0.5 },
    ];
    play(this.glow, afterglow, 1600, EASE.out);
  }

  /**
   * The old badge is cancelled first, so near misses in quick succession restart it from its first
   * frame.
   */
  combo(count: number, calm: boolean): void {
    setText(this.badge.children[0], `x${count}`);
    this.endCombo();
    this.badgeShow = play(this.badge, calm ? BADGE_FADE : BADGE_POP, BADGE_MS);
  }

  /**
   * Harmless before the first badge and after one has run out; during one, the badge drops back to
   * its own style at once.
   */
  endCombo(): void {
    this.badgeShow?.cancel();
  }

  private fanfare(hundred: boolean, lastTier: boolean): void {
    const size = FANFARES[hundred ? 'hundred' : 'ten'];
    const peak = lastTier ? Math.max(size.peak, LAST_TIER_PEAK) : size.peak;
    const jump = [{ scale: 1 }, { scale: peak, offset: 0.22 }, { scale: 0.96, offset: 0.55 }, { scale: 1 }];
    play(this.number, jump, size.ms, EASE.pop);
    // The flash lasts 0.8 of the jump: 448 ms for a ten, 720 ms for a hundred.
    this.flashFrom(0.9, 0.8 * size.ms);
    this.sweep(size.sweepMs);
    this.ringOut(0.95, size.ring, size.ringMs);
    // Both waves use the same element. The first shows until the delay is over; then the later
    // animation takes precedence and the ring starts again from its own size.
    if (hundred) this.ringOut(0.95, size.ring, size.ringMs, SECOND_RING_AFTER_MS);
    const rays = [
      { opacity: 1, scale: 0.25 },
      { opacity: 1, scale: 0.9, offset: 0.35 },
      { opacity: 0, scale: size.burst },
    ];
    play(this.burst, rays, size.burstMs, EASE.burst);
  }

  private flashFrom(opacity: number, ms: number): void {
    play(this.flash, [{ opacity }, { opacity: 0 }], ms, EASE.out);
  }

  private ringOut(opacity: number, scale: number, ms: number, delay = 0): void {
    const wave = [
      { opacity, scale: 1 },
      { opacity: 0, scale },
    ];
    play(this.ring, wave, ms, EASE.ring, delay);
  }

  private sweep(ms: number, delay = 0): void {
    // Percentages of the bar's own width, so it starts and ends more than its full length away
    // from its resting place, whatever its size.
    play(this.sweepBar, [{ translate: '-130%' }, { translate: '130%' }], ms, EASE.sweep, delay);
  }

  /** The remainders scatter the jolts without drawing random numbers. */
  private shake(px: number): void {
    // The remainders lie in -3 to 3 across and -2 to 2 down, so a jolt reaches at most `px`
    // sideways and two thirds of that vertically. With 6 px, k = 0 gives -6 and -4 px, and k = 1
    // gives -1.75 and 1.75 px. The reach falls to 0 at the last of the nine frames, so the counter
    // ends at rest without a jump.
    const jolts = Array.from({ length: SHAKE.steps + 1 }, (_, k) => {
      const reach = (px / 3) * (1 - k / SHAKE.steps);
      return { translate: `${(((37 * k) % 7) - 3) * reach}px ${(((53 * k) % 5) - 2) * reach}px` };
    });
    play(this.root, jolts, SHAKE.ms);
  }
}
