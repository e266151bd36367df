/** What the film lays over the picture: black bars, captions, the camera's flash, the sirens' glow and the fade. */
import { within } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { a11yState } from '@/shell/a11y/a11yState';
import { onLangChange, tr } from '@/shell/text/texts';
import { bindRaceButton } from '../coachBox';

/** The page is written to at most this often in the course of one climax. */
const CLIMAX_STEPS = 50;
const SIREN_GLOW = 0.85;

export type CaptionKey = 'road' | 'radar' | 'go' | 'esc';

export class FilmOverlay {
  readonly root = mountMarkup(html`<div class="film">
    <div class="film-vig"></div>
    <div class="film-giro hidden"></div>
    <div class="film-bar film-top"></div>
    <div class="film-bar film-bot"></div>
    <div class="film-flash"></div>
    <p class="film-cap" role="status" aria-live="polite"></p>
    <button type="button" class="film-skip arrives-late" tabindex="-1"></button>
    <div class="film-fade"></div>
  </div>`);
  readonly vignette = partOf(this.root, 'vig');
  readonly giro = partOf(this.root, 'giro');
  readonly flash = partOf(this.root, 'flash');
  readonly caption = partOf(this.root, 'cap');
  readonly skip = partOf(this.root, 'skip');
  readonly fade = partOf(this.root, 'fade');
  captionKey: CaptionKey | null = null;
  climaxK = 0;

  constructor(onSkip: () => void) {
    bindRaceButton(this.skip, onSkip);
    // On a first visit the player's language arrives while the film is running.
    onLangChange(() => setText(this.skip, tr('tut.skip')));
    this.flash.addEventListener('animationend', () => this.flash.classList.remove('go'));
  }
}

function partOf(root: HTMLElement, name: string): HTMLElement {
  return within(root, `.film-${name}`);
}

/** Bars in and the race's HUD out, or the other way round. */
export function setCinemaLook({ root, skip }: FilmOverlay, on: boolean): void {
  document.documentElement.classList.toggle('film-cine', on);
  root.classList.toggle('on', on);
  setText(skip, tr('tut.skip'));
}

export function showCaption(overlay: FilmOverlay, key: CaptionKey, words: Markup, big = false): void {
  overlay.captionKey = key;
  setHtml(overlay.caption, html`<span>${words}</span>`);
  overlay.caption.className = big ? 'film-cap show big' : 'film-cap show';
}

/** Its words stay while it fades. With a key, only that caption is cleared. */
export function clearCaption(overlay: FilmOverlay, key = overlay.captionKey): void {
  if (key === null || key !== overlay.captionKey) return;
  overlay.captionKey = null;
  overlay.caption.classList.remove('show');
}

export function flashScreen({ flash }: FilmOverlay): void {
  if (!a11yState.photo) flash.classList.add('go');
}

/** From 0 to 1: the edges darken, and red and blue sweep round them. */
export function setClimax(overlay: FilmOverlay, level: number): void {
  const stepped = Math.round(level * CLIMAX_STEPS) / CLIMAX_STEPS;
  if (stepped === overlay.climaxK) return;
  overlay.climaxK = stepped;
  const glow = a11yState.photo ? 0 : SIREN_GLOW * stepped;
  overlay.vignette.style.opacity = String(stepped);
  overlay.giro.style.opacity = String(glow);
  overlay.giro.classList.toggle('hidden', glow === 0);
}

export function fadeToBlack({ fade }: FilmOverlay, fast = false): void {
  fade.classList.toggle('fast', fast);
  fade.classList.toggle('on', true);
}

export function reveal({ fade }: FilmOverlay): void {
  fade.classList.remove('on', 'fast');
}
