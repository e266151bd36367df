/** The sheet behind the radio's pill: who has talked lately, and how to hear less of them. */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { MINUTE_MS } from '@/base/durations';
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { canModerate, openModerar } from '@/online/match/moderation';
import { vibrate } from '@/shell/device';
import { safeAreaInsets } from '@/shell/safeArea';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { RadioBoxAudio } from './RadioBoxAudio';
import { isRadioMuted, toggleRadioMute } from './radioMutes';

registerTexts({
  'voz.rRoom': 'Rádio da sala',
  'voz.rListen': 'Ouvir',
  'voz.rMute': 'Silenciar',
  'voz.rReport': 'Denunciar',
  'voz.rNobody': 'Ninguém falou no rádio ainda.',
  'voz.rUndeaf': 'Voltar a ouvir o rádio',
  'voz.rDeafAll': 'Silenciar o rádio da sala',
  'voz.rTip': 'Silenciar fica salvo neste aparelho. Nunca passe telefone, endereço ou escola no rádio.',
  'voz.rDeafToast': '<strong>Rádio silenciado</strong> · nesta sala você não ouve ninguém no rádio',
  'voz.rOnToast': '<strong>Rádio ligado</strong> · você volta a ouvir a sala',
});

const MOST_ROWS = 8;
const REMEMBERED_MS = 10 * MINUTE_MS;
const MUTE_VIBRATION_MS = 12;
/** In px of the HUD. */
const PLACE = { margin: 8, gap: 6, least: 200, most: 340 } as const;
/**
 * The pill can move or change its width while the menu is open, so the place is worked out again
 * at this pace.
 */
const PLACE_EVERY_MS = 300;

/**
 * Keeps who was heard and draws the sheet from that. Taps change the state first and then call
 * onChange, whose repaint comes back into paint here. Nothing is drawn from a tap directly.
 */
export class RadioMenu {
  isOpen = false;
  private readonly element = document.createElement('div');
  private readonly hud = elById('hud');
  /** By name, when they were last on the air. */
  private readonly heard = new Map<string, number>();
  private timer: ReturnType<typeof setInterval> | undefined;
  private painted = '';

  constructor(
    private readonly game: Game,
    private readonly audio: RadioBoxAudio,
    /** What opens it, and what it hangs under. */
    private readonly pill: HTMLElement,
    private readonly onChange: () => void,
  ) {
    this.element.id = 'radio-menu';
    this.element.className = 'hidden';
    this.element.role = 'dialog';
    this.hud.append(this.element);
    const parts = [this.element, pill];
    // Both parts listen on their containers, because painting replaces the buttons inside them.
    for (const part of parts) {
      // A finger on the menu must not steer.
      part.addEventListener('pointerdown', (event) => event.stopPropagation());
      part.addEventListener('click', ({ target }) => this.onTap(target as Element));
    }
    const closeOutside = ({ target }: Event) => {
      if (!parts.some((part) => part.contains(target as Node))) this.close();
    };
    // Caught on the way down, since the pill, the menu and the radio button stop this event from
    // bubbling up to the window.
    addEventListener('pointerdown', closeOutside, { capture: true });
    addEventListener('resize', () => this.place());
  }

  /** Somebody is on the air. */
  note(name: string): void {
    // Names are empty for bots and for players who have left.
    if (!name) return;
    // Setting a name that is already in a Map keeps its old position. Deleting it first moves it
    // to the end, and markup relies on that order.
    this.heard.delete(name);
    this.heard.set(name, performance.now());
  }

  forget(): void {
    this.heard.clear();
    this.close();
  }

  paint(isLinked: boolean): void {
    const shown = this.isOpen && isLinked;
    setShown(this.element, shown);
    if (!shown) {
      clearInterval(this.timer);
      this.timer = undefined;
      return;
    }
    this.element.ariaLabel = tr('voz.rRoom');
    const markup = this.markup();
    if (markup.toString() !== this.painted) setHtml(this.element, markup);
    this.painted = markup.toString();
    this.place();
    // Repeated paints keep the one timer; hiding the menu clears it.
    this.timer ??= setInterval(() => this.place(), PLACE_EVERY_MS);
  }

  private close(): void {
    // Every press outside ends up here, so without this check each would cause a repaint.
    if (!this.isOpen) return;
    this.isOpen = false;
    this.onChange();
  }

  private markup(): Markup {
    const since = performance.now() - REMEMBERED_MS;
    // Old entries are only left out of the list; they stay in the map until forget. The order here
    // is longest ago first, so reversing puts the latest talker on top. Of ten names, the two
    // heard longest ago are cut.
    const names = [...this.heard].filter(([, at]) => at >= since).map(([name]) => name);
    const isStaff = canModerate(this.game);
    const rows = names
      .reverse()
      .slice(0, MOST_ROWS)
      .map((name) => rowOf(name, isStaff));
    const { roomDeaf } = this.audio;
    return html`
      ${rows.length > 0 ? html`<ul>${rows}</ul>` : html`<p>${tr('voz.rNobody')}</p>`}
      <button type="button" class="btn" data-ro="deaf">${tr(roomDeaf ? 'voz.rUndeaf' : 'voz.rDeafAll')}</button>
      <small>${tr('voz.rTip')}</small>`;
  }

  /**
   * The name comes from the row's data-name. A tap beside the buttons finds no data-ro and changes
   * nothing.
   */
  private onTap(target: Element): void {
    const button = target.closest<HTMLElement>('[data-ro]');
    const name = button?.dataset.name ?? '';
    switch (button?.dataset.ro) {
      case 'menu':
        this.isOpen = !this.isOpen;
        break;
      case 'mute':
        toggleRadioMute(name);
        vibrate(MUTE_VIBRATION_MS);
        // Must follow the toggle: it asks again who is muted and cuts off a voice that is on the
        // air.
        this.audio.refreshMutes();
        break;
      case 'report':
        this.isOpen = false;
        void this.game.screens.report.ui.open(name);
        break;
      case 'mod':
        this.isOpen = false;
        openModerar(this.game, name);
        break;
      case 'deaf':
        this.audio.roomDeaf = !this.audio.roomDeaf;
        // The flag has to be flipped before this, because refreshMutes reads it to decide whom to
        // drop.
        this.audio.refreshMutes();
        showToast(this.game.hud, trHtml(this.audio.roomDeaf ? 'voz.rDeafToast' : 'voz.rOnToast'));
    }
    if (button) this.onChange();
  }

  /** Under the pill where there is room, else over it, and always inside the HUD. */
  private place(): void {
    if (!this.isOpen) return;
    const { element, hud, pill } = this;
    // Boxes are measured in screen px, while styles count in px of the HUD. A HUD laid out 800
    // wide and drawn 1200 wide has a zoom of 1.5, and every measure is divided by that. A zoom of
    // 0 or NaN, from a HUD without size, becomes 1.
    const outer = screenBox(hud);
    // The HUD may be drawn larger than it is laid out.
    const zoom = outer.width / hud.offsetWidth || 1;
    const [width, height] = [outer.width / zoom, outer.height / zoom];
    const { t, r, b, l } = safeAreaInsets();
    const edge = {
      t: PLACE.margin + t / zoom,
      r: PLACE.margin + r / zoom,
      b: PLACE.margin + b / zoom,
      l: PLACE.margin + l / zoom,
    };
    const anchor = screenBox(pill);
    // With margins of 8 and no insets, a HUD 800 wide leaves 784, cut to 340; one 300 wide gives
    // 284.
    const own = clamp(width - edge.l - edge.r, PLACE.least, PLACE.most);
    // Set before offsetHeight is read, as the width decides how the text wraps and so how tall the
    // menu is.
    element.style.width = `${own}px`;
    const centre = ((anchor.left + anchor.right) / 2 - outer.left) / zoom;
    const below = (anchor.bottom - outer.top) / zoom + PLACE.gap;
    const above = (anchor.top - outer.top) / zoom - PLACE.gap - element.offsetHeight;
    // The greatest top at which the menu still fits. In a HUD 400 high, a menu 200 high gets 400 -
    // 8 - 200 = 192. Under a pill ending at 50 it starts at 56. Under one from 270 to 300 it would
    // start at 306, so it goes above, at 270 - 6 - 200 = 64.
    const lowest = height - edge.b - element.offsetHeight;
    element.style.left = `${clamp(centre - own / 2, edge.l, Math.max(edge.l, width - edge.r - own))}px`;
    // If the menu is taller than the HUD, lowest falls below the top edge. The inner maximum keeps
    // the limits in order, and the top edge wins.
    element.style.top = `${clamp(below <= lowest ? below : above, edge.t, Math.max(edge.t, lowest))}px`;
  }
}

/**
 * The first chip names what a tap will do, not the present state: a muted player's row offers to
 * listen. The chip for moderators appears for staff only.
 */
function rowOf(name: string, isStaff: boolean): Markup {
  const muted = isRadioMuted(name);
  return html`<li class="${muted ? 'is-muted' : ''}">
    <b translate="no">${name}</b>
    <button type="button" class="chip" data-ro="mute" data-name="${name}">${tr(muted ? 'voz.rListen' : 'voz.rMute')}</button>
    <button type="button" class="chip" data-ro="report" data-name="${name}">${tr('voz.rReport')}</button>
    ${isStaff && html`<button type="button" class="chip" data-ro="mod" data-name="${name}" aria-label="${tr('race.mod.aria', { name })}">${tr('race.mod.btn')}</button>`}
  </li>`;
}
