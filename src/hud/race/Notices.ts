/** The messages of a race that clear themselves: toasts, the big popup, the flash of the screen and the countdown. */
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import type { Hud } from '@/hud/Hud';
import { tr } from '@/shell/text/texts';

export type PopupKind = 'police' | 'escape';
export type FlashKind = 'near' | 'hit' | 'crash' | '';

const TOASTS = { atMost: 3, lifeMs: 3100 } as const;

export class Notices {
  readonly toasts = elById('toast');
  /** Combos raise many popups a second, so there is one element, which is restarted. */
  readonly popup = elById('popup');
  readonly popupTitle = elById('popup-title');
  readonly popupSub = elById('popup-sub');
  readonly countdown = elById('countdown');
  readonly flash = elById('flash');
  /** The frame request of a flash that has not started. */
  flashFrame = 0;

  constructor() {
    // Whatever is left standing would play again when the HUD comes back on screen.
    for (const ending of ['animationend', 'animationcancel']) {
      this.popup.addEventListener(ending, () => {
        if (this.popup.getAnimations().every(hasFinished)) setShown(this.popup, false);
      });
    }
    this.countdown.addEventListener('animationend', () => this.countdown.replaceChildren());
  }
}

function hasFinished(animation: Animation): boolean {
  return animation.playState === 'finished';
}

/** A plain text is shown as it is; tags count only in `Markup`. The same message twice in a row stays one line. */
export function showToast(hud: Hud, message: Markup | string): void {
  if (hud.quiet) return;
  const { toasts } = hud.notices;
  const markup = html`${message}`;
  const newest = toasts.lastElementChild;
  if (newest?.getAttribute('data-html') === markup.toString()) newest.remove();

  const line = document.createElement('div');
  line.className = 'toast-item';
  line.dataset.html = markup.toString();
  setHtml(line, markup);
  toasts.append(line);
  while (toasts.children.length > TOASTS.atMost) toasts.firstElementChild?.remove();
  setTimeout(() => line.remove(), TOASTS.lifeMs);
}

export function bigPopup(hud: Hud, title: string, sub: string, kind: PopupKind): void {
  showPopup(hud, `popup ${kind}`, title, sub);
}

function showPopup(hud: Hud, classes: string, title: string, sub: string): void {
  if (hud.quiet) return;
  const { popup, popupTitle, popupSub } = hud.notices;
  if (isUnhidden(popup)) for (const animation of popup.getAnimations()) animation.currentTime = 0;
  if (popup.className !== classes) popup.className = classes;
  setText(popupTitle, title);
  setText(popupSub, sub);
}

export function clearPopups(hud: Hud): void {
  setShown(hud.notices.popup, false);
}

/** The distance counter shows it in a badge of its own. */
export function nearMiss(hud: Hud, combo: number): void {
  const { counter } = hud.distance;
  const title = combo > 1 ? tr('race.hud.nearCombo', { n: combo }) : tr('race.hud.near');
  if (counter) counter.near(combo);
  else showPopup(hud, 'popup', title, tr('race.hud.nearSub'));
  setFlash(hud, 'near');
}

export function crashFlash(hud: Hud): void {
  setFlash(hud, 'crash');
}

export function hitFlash(hud: Hud): void {
  setFlash(hud, 'hit');
}

/** The class is off for one painted frame, which lets the same flash play again from its start. */
export function setFlash(hud: Hud, kind: FlashKind): void {
  const { notices } = hud;
  cancelAnimationFrame(notices.flashFrame);
  notices.flash.className = '';
  if (!kind) return;
  notices.flashFrame = requestAnimationFrame(() => {
    notices.flashFrame = requestAnimationFrame(() => {
      notices.flash.className = kind;
    });
  });
}

export function showCount(hud: Hud, text: string, go = false): void {
  setHtml(hud.notices.countdown, html`<div class="${go ? 'tick go' : 'tick'}">${text}</div>`);
}

export function clearCount(hud: Hud): void {
  hud.notices.countdown.replaceChildren();
}

/** In a race the toasts stand in the HUD's left column, which the pause and the menus hide: there they float above. */
export function moveToasts({ notices, root }: Hud, intoRace: boolean): void {
  const home = intoRace ? elById('hud-lcol') : root.parentElement;
  if (notices.toasts.parentElement !== home) home?.append(notices.toasts);
}
