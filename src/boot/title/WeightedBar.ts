/**
 * The boot screen's bar in the apps. Each stage of the start counts for its share of the time and has a caption; between
 * two stages the bar creeps on, so that it never looks stuck. It also shows the download of an update.
 */
import { setText } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { onBootMark } from '@/base/perfLog';
import { onLangChange, tr } from '@/shell/text/texts';
import { STAGE_WEIGHTS } from '../bootBar';
import './titleTexts';

/** Beside the stages of every start: the player's car, the ambience, and the end. */
const APP_BOOT_WEIGHTS = new Map(Object.entries({ ...STAGE_WEIGHTS, carro: 7, amb: 2, fim: 2 }));
const TOTAL_WEIGHT = [...APP_BOOT_WEIGHTS.values()].reduce((sum, weight) => sum + weight);

const APP_BOOT_TAGS = [
  { mark: '', key: 'boot.tag0' },
  { mark: 'css', key: 'boot.tag1' },
  { mark: 'game', key: 'boot.tag2' },
  { mark: 'reflexos', key: 'boot.tag3' },
  { mark: 'shaders-cena', key: 'boot.tag4' },
  { mark: 'desenho-teste', key: 'boot.tag5' },
  { mark: 'carro', key: 'boot.tag6' },
  { mark: '1o-quadro', key: 'boot.tag7' },
] as const;

/** Rates are per second. The creep begins `near` the target, and takes at most `ofNextStep` of the smallest step left. */
const MOTION = { easing: 6, creep: 0.012, near: 0.002, ofNextStep: 0.6, longestFrameS: 0.1 } as const;

export class WeightedBar {
  /** The share of the stages that are done, and the fill that follows it. Neither ever goes back. */
  target = 0;
  shown = 0;
  private readonly pending = new Map(APP_BOOT_WEIGHTS);
  private tagAt = 0;
  /** The progress of an update, while one is shown in place of the start. */
  private upd: number | null = null;
  /** The fill as last written, in thousandths. */
  private shownN = -1;
  private lastTick = 0;
  private raf: number;
  private readonly stopMarks: () => void;

  constructor(
    private readonly bar: HTMLElement,
    private readonly tag: HTMLElement,
  ) {
    bar.setAttribute('role', 'progressbar');
    bar.setAttribute('aria-valuemin', '0');
    bar.setAttribute('aria-valuemax', '100');
    this.paintWords();
    onLangChange(() => this.paintWords());
    this.stopMarks = onBootMark((name) => this.mark(name));
    this.raf = requestAnimationFrame(this.tick);
  }

  mark(name: string): void {
    const weight = this.pending.get(name);
    if (weight === undefined) return;
    this.pending.delete(name);
    this.target = Math.min(1, this.target + weight / TOTAL_WEIGHT);
    const tagAt = APP_BOOT_TAGS.findIndex(({ mark }) => mark === name);
    this.tagAt = Math.max(this.tagAt, tagAt);
    this.paintWords();
  }

  /** Shows an update's progress from 0 to 1, or with null the start again. */
  updating(share: number | null): void {
    this.upd = share === null ? null : Math.max(this.upd ?? 0, clamp(share, 0, 1));
    this.paintWords();
  }

  stop(): void {
    cancelAnimationFrame(this.raf);
    this.stopMarks();
  }

  private nextGap(): number {
    return this.pending.size > 0 ? Math.min(...this.pending.values()) / TOTAL_WEIGHT : 0;
  }

  private readonly tick = (now: number): void => {
    const { target, shown } = this;
    const dt = this.lastTick > 0 ? Math.min(MOTION.longestFrameS, (now - this.lastTick) / 1000) : 0;
    this.lastTick = now;
    // Past the target there is nothing to ease towards, and easing back would eat the creep.
    let next = shown + Math.max(0, target - shown) * Math.min(1, MOTION.easing * dt);
    if (target < 1 && next >= target - MOTION.near) {
      next = Math.min(target + MOTION.ofNextStep * this.nextGap(), next + MOTION.creep * dt);
    }
    this.shown = Math.max(shown, next);
    this.paintFill(this.upd ?? Math.min(1, this.shown));
    this.raf = requestAnimationFrame(this.tick);
  };

  private paintFill(fill: number): void {
    const thousandths = Math.round(fill * 1000);
    if (thousandths === this.shownN) return;
    this.shownN = thousandths;
    this.bar.style.setProperty('--ab-p', fill.toFixed(3));
    this.bar.setAttribute('aria-valuenow', String(Math.round(fill * 100)));
  }

  private paintWords(): void {
    const { upd } = this;
    const stage = tr(APP_BOOT_TAGS[this.tagAt].key);
    this.bar.setAttribute('aria-label', tr(upd === null ? 'boot.loading' : 'boot.upd.loading'));
    setText(this.tag, upd === null ? stage : `${tr('boot.upd.applying')}… ${Math.round(upd * 100)}%`);
  }
}
