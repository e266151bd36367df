/**
 * Speed, distance and nitro. They change on every step, so each is rounded and rationed before it reaches the page:
 * a phone pays for every write with a new layout or paint.
 */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { msToKmh } from '@/base/maths';
import { gfxLite } from '@/render/quality/liteFlags';
import { fmtDistance } from '@/shell/text/formats';

const NEW_RUN_JUMP_M = 20;

/** The least time between two writes. */
const PACE = {
  full: { speedMs: 50, distanceMs: 100 },
  lite: { speedMs: 62, distanceMs: 200 },
} as const;

/** A draining tank is watched closely, a filling one is not. */
const NITRO_PACE = {
  fine: { steps: 100, everyMs: 33 },
  coarse: { steps: 50, everyMs: 50 },
} as const;

export class Readouts {
  readonly speed = elById('hud-speed');
  readonly distance = elById('hud-distance');
  readonly best = elById('hud-best');
  readonly bestLabel = elById('hud-best-label');
  readonly boostBar = elById('boost-bar');
  readonly boostBar2 = elById('boost-bar-2');
  readonly boostButton = document.querySelector<HTMLElement>('#controls .ctrl.boost');
  readonly vignette = elById('vignette');

  lastKmh = -1;
  speedAt = -Infinity;
  /** The distance on screen, and the one of the previous step. */
  shownDistanceM = -1;
  lastDistanceM = 0;
  distanceAt = -Infinity;
  lastBoost = -1;
  lastBoost2 = -1;
  boostAt = -Infinity;
  lastBurning: boolean | null = null;
}

export function paintSpeed(view: Readouts, speed: number, now: number): void {
  const kmh = Math.round(msToKmh(speed));
  if (kmh === view.lastKmh || (kmh !== 0 && now - view.speedAt < pace().speedMs)) return;
  view.lastKmh = kmh;
  view.speedAt = now;
  setText(view.speed, String(kmh));
}

export function paintDistance(view: Readouts, distanceM: number, now: number): void {
  // A race that counts down to its line falls a little on every step.
  const newRun = distanceM < view.lastDistanceM - NEW_RUN_JUMP_M;
  view.lastDistanceM = distanceM;
  if (!newRun && now - view.distanceAt < pace().distanceMs) return;
  const wholeM = Math.floor(distanceM);
  if (wholeM === view.shownDistanceM) return;
  view.shownDistanceM = wholeM;
  view.distanceAt = now;
  setText(view.distance, fmtDistance(wholeM));
}

export function paintNitro(view: Readouts, charge: number, burning: boolean, canBoost: boolean, now: number): void {
  const { steps, everyMs } = burning && !gfxLite() ? NITRO_PACE.fine : NITRO_PACE.coarse;
  const fill = Math.round(charge * steps) / steps;
  const switched = burning !== view.lastBurning;
  if (fill !== view.lastBoost && (switched || fill === 0 || fill === 1 || now - view.boostAt >= everyMs)) {
    view.lastBoost = fill;
    view.boostAt = now;
    view.boostBar.style.setProperty('--nitro-fill', String(fill));
    view.boostButton?.style.setProperty('--boost', String(fill));
  }
  view.boostButton?.classList.toggle('empty', !canBoost && !burning);
  if (!switched) return;
  view.lastBurning = burning;
  view.boostBar.classList.toggle('active', burning);
  view.boostButton?.classList.toggle('nitro-on', burning);
  view.vignette.style.setProperty('--boost-glow', burning ? '1' : '0');
}

export function paintSecondNitro(view: Readouts, charge: number | null): void {
  const fill = charge === null ? -1 : Math.round(charge * 100) / 100;
  if (fill === view.lastBoost2) return;
  view.lastBoost2 = fill;
  setShown(view.boostBar2, charge !== null);
  if (charge !== null) view.boostBar2.style.setProperty('--nitro2-fill', String(fill));
}

function pace() {
  return gfxLite() ? PACE.lite : PACE.full;
}
