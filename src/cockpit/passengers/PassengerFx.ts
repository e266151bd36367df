/**
 * The layer of emoji bubbles over the view from inside a car. They are plain text that the browser moves by itself, so
 * a crew in high spirits costs the 3D frame nothing.
 */
import { type Camera, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { BUBBLE_GLYPHS, bubbleFlight } from './bubbleFlights';
import type { BubbleKind } from './doll/dollRecords';
import './passengerFx.lazy.css';

const MOST = 56;
const BURST_SHARE = 0.6;
const APART_MS = 70;
const SIZE = { share: 0.042, least: 18, most: 34 } as const;
/** In shares of the burst's size. */
const LARGER: Readonly<Partial<Record<BubbleKind, number>>> = { boom: 1.6, zzz: 1.1, crumb: 0.4 };
/** No bubble starts closer to the screen's edges. What is behind the camera shows low at its side. */
const SCREEN = { side: 0.9, bottom: -0.7, top: 0.78, beside: 2, behindY: -0.35, nearZ: -0.05 } as const;

const seen = new Vector3();

export class PassengerFx {
  readonly root = document.createElement('div');
  /** Bubbles in flight. */
  active = 0;
  /** For players who want little motion: one bubble tells as much as five. */
  calm = false;
  shown = false;
  private w = 0;
  private h = 0;
  private readonly scr = { x: 0, y: 0 };

  constructor() {
    this.root.id = 'passenger-fx';
    this.root.className = 'hidden';
    this.root.setAttribute('aria-hidden', 'true');
    document.body.append(this.root);
  }

  setVisible(on: boolean): void {
    if (on === this.shown) return;
    this.shown = on;
    this.root.classList.toggle('hidden', !on);
    this.clear();
  }

  clear(): void {
    this.root.replaceChildren();
    this.active = 0;
  }

  /** `count` bubbles from a point of the world. Those beyond the most that the layer holds are left out. */
  emit(kind: BubbleKind, at: Vector3, camera: Camera, count = 1): void {
    if (!this.shown) return;
    this.w = window.innerWidth;
    this.h = window.innerHeight;
    this.toScreen(at, camera, this.scr);
    const keepsCount = kind === 'zzz' || kind === 'heart';
    const wanted = this.calm && !keepsCount ? 1 : Math.max(1, Math.ceil(BURST_SHARE * count));
    for (let nth = 0; nth < wanted && this.active < MOST; nth++) this.launch(kind, nth, wanted);
  }

  toScreen(at: Vector3, camera: Camera, out: { x: number; y: number }): void {
    seen.copy(at).applyMatrix4(camera.matrixWorldInverse);
    if (seen.z > SCREEN.nearZ) seen.set(seen.x >= 0 ? SCREEN.beside : -SCREEN.beside, SCREEN.behindY, 0);
    else seen.applyMatrix4(camera.projectionMatrix);
    out.x = (clamp(seen.x, -SCREEN.side, SCREEN.side) * 0.5 + 0.5) * this.w;
    out.y = (-clamp(seen.y, SCREEN.bottom, SCREEN.top) * 0.5 + 0.5) * this.h;
  }

  dispose(): void {
    this.clear();
    this.root.remove();
  }

  private launch(kind: BubbleKind, nth: number, count: number): void {
    const size = clamp(SIZE.share * Math.min(this.w, this.h), SIZE.least, SIZE.most);
    const glyphs = BUBBLE_GLYPHS[kind];
    const bubble = document.createElement('span');
    bubble.className = kind === 'crumb' ? 'pp-p pp-crumb' : 'pp-p';
    bubble.textContent = glyphs[nth % glyphs.length];
    bubble.style.fontSize = `${size * (LARGER[kind] ?? 1)}px`;
    this.root.append(bubble);
    this.active++;
    const { frames, ms } = bubbleFlight(kind, { nth, count, size }, this.scr);
    const flight = bubble.animate(frames, { duration: ms, delay: APART_MS * nth, easing: 'ease-out', fill: 'both' });
    flight.addEventListener('finish', () => {
      // The layer may have been emptied since.
      if (bubble.parentNode !== this.root) return;
      bubble.remove();
      this.active--;
    });
  }
}
