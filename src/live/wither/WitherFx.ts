/** Halloween's curse on a slipstream: dead thorns creep in from the edges of the screen, crackling as they come. */
import { html, setHtml } from '@/base/dom/html';
import { approach, clamp, smoothstep } from '@/base/maths';
import { lcgRandom } from '@/base/seededGenerators';
import type { SoundEngine } from '@/sound/SoundEngine';
import { Crackles } from './witherCrackles';
import { thornsMarkup } from './witherThorns';
import './wither.lazy.css';

const SECONDS = { rise: 7, fall: 1.4, longestStep: 0.1, firstCrackle: 0.6 } as const;
const CRACKLES_FROM = 0.04;
/** A smaller change is not worth touching the page for. */
const REPAINT_STEP = 0.004;
const FADE_IN = 1.8;
const SEED = 49734321;

/** Each layer with the way that it leaves the screen. */
const LAYERS = [
  { edge: 'l', away: 'translateX(-' },
  { edge: 'r', away: 'translateX(' },
  { edge: 't', away: 'translateY(-' },
] as const;

function makeOverlay(): HTMLElement {
  const overlay = Object.assign(document.createElement('div'), { className: 'hw-wither' });
  overlay.setAttribute('aria-hidden', 'true');
  setHtml(overlay, html`${LAYERS.map(({ edge }) => html`<div class="hw-wither-${edge}">${thornsMarkup(edge)}</div>`)}`);
  const vignette = document.getElementById('vignette');
  if (vignette) vignette.after(overlay);
  else document.body.append(overlay);
  return overlay;
}

export class WitherFx {
  /** How far the thorns have come, from 0 to 1. */
  level = 0;
  /** The eased level that was painted last. */
  private shown = -1;
  private overlay: HTMLElement | null = null;
  /** Seconds until the next crackle. */
  private wait: number = SECONDS.firstCrackle;
  private readonly random = lcgRandom(SEED);
  private readonly crackles: Crackles;

  constructor(audio: SoundEngine) {
    this.crackles = new Crackles(audio, this.random);
  }

  update(dt: number, on: boolean): void {
    const step = clamp(dt, 0, SECONDS.longestStep);
    this.level = on ? approach(this.level, 1, step / SECONDS.rise) : approach(this.level, 0, step / SECONDS.fall);
    this.paint();
    if (!on) this.wait = 0.5 + 0.6 * this.random();
    else if (this.level > CRACKLES_FROM) this.crackleOn(step);
  }

  reset(): void {
    this.level = 0;
    this.paint();
  }

  private crackleOn(dt: number): void {
    this.wait -= dt;
    if (this.wait > 0) return;
    this.crackles.play(this.level);
    this.wait = (1.1 + 1.5 * this.random()) * (1 - 0.35 * this.level);
  }

  private paint(): void {
    const eased = smoothstep(0, 1, this.level);
    const vanishes = eased === 0 && this.shown !== 0;
    if (Math.abs(eased - this.shown) < REPAINT_STEP && !vanishes) return;
    this.shown = eased;
    if (eased > 0) this.overlay ??= makeOverlay();
    if (!this.overlay) return;

    const { style, children } = this.overlay;
    style.display = eased > 0 ? '' : 'none';
    style.opacity = Math.min(1, FADE_IN * eased).toFixed(3);
    const percent = ((1 - eased) * 100).toFixed(1);
    for (const [i, layer] of [...children].entries()) {
      if (layer instanceof HTMLElement) layer.style.transform = `${LAYERS[i].away}${percent}%)`;
    }
  }
}
