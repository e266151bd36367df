/** What the lendas do to the screen: barred buttons, a HUD that flickers or falls silent, and the scan lines of a glitch. */
import { elById } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import type { LendaDirector } from '../LendaDirector';
import './legendHud.lazy.css';

const GLITCH_STEPS = 20;

export class LendaHud {
  /** What was shown last, so that the page is touched only on a change. */
  looksBarred = false;
  brakeBarred = false;
  fxEl: HTMLElement | null = null;
  fxK = 0;
}

function bar(control: 'look' | 'boost' | 'brake', on: boolean): void {
  for (const button of document.querySelectorAll(`.ctrl.${control}`)) button.classList.toggle('lenda-x', on);
}

/** Crosses out the look-back, nitro and (while `brakeBlocked`) brake buttons. */
export function setLookX({ hud, brakeBlocked }: LendaDirector, on: boolean): void {
  const brake = on && brakeBlocked;
  if (on === hud.looksBarred && brake === hud.brakeBarred) return;
  hud.looksBarred = on;
  hud.brakeBarred = brake;
  bar('look', on);
  bar('boost', on);
  bar('brake', brake);
}

/** The scan lines over the road, by the strength of the glitch. */
export function setGlitchFx({ hud, host }: LendaDirector, k: number): void {
  const level = Math.round(GLITCH_STEPS * k) / GLITCH_STEPS;
  if (level === hud.fxK) return;
  hud.fxK = level;
  if (level === 0) {
    hud.fxEl?.remove();
    hud.fxEl = null;
    return;
  }
  hud.fxEl ??= glitchOverlay(host.calm());
  hud.fxEl.style.opacity = String(level);
}

function glitchOverlay(calm: boolean): HTMLElement {
  const overlay = Object.assign(document.createElement('div'), { className: 'lenda-glitch-fx' });
  overlay.classList.toggle('calm', calm);
  setHtml(overlay, html`<i></i>`);
  elById('hud').prepend(overlay);
  return overlay;
}

/** `lenda.quiet` has changed: nothing pops up over the road, or it may again. */
export function showQuiet({ quiet }: LendaDirector): void {
  elById('hud').classList.toggle('lenda-quiet', quiet);
}

function wear({ classList }: HTMLElement, looks: readonly string[], worn: string | null): void {
  for (const look of looks) classList.toggle(look, look === worn);
}

export function markHud(look: 'lenda-flick' | 'lenda-dim' | null): void {
  wear(elById('hud'), ['lenda-flick', 'lenda-dim'], look);
}

export function markSpeed(look: 'lenda-spd' | 'lenda-spd-dim' | null): void {
  wear(elById('hud-speed'), ['lenda-spd', 'lenda-spd-dim'], look);
}
