/**
 * What the event writes on the screen: whose run it is, beside the rock; a banner when the run passes 500 and 1,000 km;
 * and a line that tells of it outside the race. In the race it keeps clear of the nitro.
 */
import { pageRoot } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { scheduleAlertLayout } from '@/hud/alerts/alertLayout';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { E5_RUN, type E5State } from '../event500Records';
import type { ScenePhase } from './phases';
import './event500.lazy.css';

registerTexts({
  'e5.end': 'Fim da corrida',
  'e5.toast': 'Evento global',
  'e5.close': 'Fechar',
});
registerTexts(
  {
    'e5.banner': 'EVENTO GLOBAL · {n} passou de {from} km!',
    'e5.more': '+{n} acima de {from} km',
    'e5.climax': '{n} chegou a {to} km!',
    'e5.boom': '{to} KM!',
  },
  { from: E5_RUN.fromM / 1000, to: E5_RUN.toM / 1000 },
);

/** Times in seconds, lengths in px. */
const BANNER = { showsFor: 4.6, below: 8, padding: 15 } as const;
const AWAY = 'translate(-200vw,0)';
const BANNER_UP = 'translate(-50%,-140%)';
/** The second is the bottle of a car with two. */
const NITRO_BARS = ['boost-bar', 'boost-bar-2'] as const;

/** What the label says. */
class LabelText {
  name = '';
  phase: ScenePhase = 'off';
  exploded = false;
  digit = 0;
  more = 0;
  metres = 0;
  /** When the metres were written, on the scene's clock. */
  metresAt = 0;
}

export class EventOverlay {
  readonly label = hang(
    'e5-tag',
    html`<b class="e5-name"></b><strong class="e5-count"></strong><small class="e5-more"></small>`,
  );
  readonly banner = hang('e5-banner', html`<span></span>`);
  readonly toast = hang(
    'e5-toast',
    html`<span class="e5-toast-t"></span><button type="button" class="e5-toast-x" aria-label="${tr('e5.close')}">×</button>`,
  );
  /** The label's three lines. */
  readonly lines = [...this.label.children] as [name: Element, count: Element, more: Element];
  readonly said = new LabelText();
  /** The distance that the label has counted to. */
  shownD = 0;
  /** Where the label stands, in tenths of a pixel; NaN off the screen. */
  readonly labelAt = { x: Number.NaN, y: Number.NaN };

  /** Seconds since the banner came down; −1 while it is up. */
  bannerT = -1;
  bannerTop = -1;

  /** The run that the toast is about; none while there is no name. */
  readonly told = { n: '', km: 0 };
  /** The player has closed the toast about this runner. */
  toastOff = '';

  /** In px, as observers report them: nothing is measured in a step. */
  labelW = 160;
  labelH = 60;
  bannerH = 40;
  vw = innerWidth;
  vh = innerHeight;
  /** The lower edge of the nitro; 0 while none is shown. */
  barBottom = 0;
  barObs: IntersectionObserver | null = null;
  /** The lower right corner of the read-outs on the left shoulder, which reach the label on an upright phone. */
  readonly column = { right: 0, bottom: 0 };

  constructor() {
    this.banner.role = this.toast.role = 'status';
    // The alerts make room for the banner, and measure it where it has come to rest.
    this.banner.addEventListener('transitionend', () => scheduleAlertLayout());
    this.toast.lastElementChild?.addEventListener('click', () => closeToast(this));
    watchSizes(this);
  }
}

function hang(name: string, content: Markup): HTMLElement {
  const element = Object.assign(document.createElement('div'), { id: name, className: name });
  setHtml(element, content);
  pageRoot().append(element);
  return element;
}

function watchSizes(overlay: EventOverlay): void {
  addEventListener('resize', () => {
    overlay.vw = innerWidth;
    overlay.vh = innerHeight;
    if (overlay.barObs) watchNitro(overlay);
  });
  if (typeof ResizeObserver !== 'function') return;
  const column = document.getElementById('hud-lcol');
  const sizes = new ResizeObserver((entries) => {
    for (const { target, contentRect } of entries) {
      if (target === overlay.banner) {
        overlay.bannerH = contentRect.height + BANNER.padding;
      } else if (target === column) {
        const { right, bottom } = screenBox(target);
        overlay.column.right = right;
        overlay.column.bottom = bottom;
      } else {
        overlay.labelW = contentRect.width || overlay.labelW;
        overlay.labelH = contentRect.height || overlay.labelH;
      }
    }
  });
  for (const box of [overlay.label, overlay.banner, column]) if (box) sizes.observe(box);
}

/** Where the nitro ends on the screen. The race's instruments may come later than the first call. */
export function hudBarBottom(overlay: EventOverlay): number {
  if (!overlay.barObs) watchNitro(overlay);
  return overlay.barBottom;
}

function watchNitro(overlay: EventOverlay): void {
  overlay.barObs?.disconnect();
  const bars = NITRO_BARS.map((id) => document.getElementById(id)).filter((bar) => bar !== null);
  if (typeof IntersectionObserver !== 'function' || bars.length === 0) return;
  const bottoms = new Map<Element, number>();
  overlay.barObs = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      const box = screenBox(target);
      bottoms.set(target, isIntersecting && box.height > 0 ? box.bottom : 0);
    }
    overlay.barBottom = Math.max(...bottoms.values());
  });
  for (const bar of bars) overlay.barObs.observe(bar);
}

/** Outside the race the event is told in one line, until the player has closed it. */
export function updateToast(overlay: EventOverlay, state: Readonly<E5State> | null, inRace: boolean): void {
  const { told, toast, toastOff } = overlay;
  const tells = !inRace && state?.st === 'live';
  const name = tells ? state.n : '';
  const km = tells ? Math.floor(state.d / 1000) : 0;
  if (name === told.n && km === told.km) return;
  told.n = name;
  told.km = km;
  const isWanted = name !== '' && name.toLowerCase() !== toastOff;
  if (isWanted) setText(toast.children[0], `${tr('e5.toast')} · ${name} · ${fmtInt(km)} km`);
  showToast(overlay, isWanted);
}

function showToast({ toast }: EventOverlay, on: boolean): void {
  toast.classList.toggle('on', on);
  // The menus make room for it.
  document.documentElement.classList.toggle('e5-told', on);
}

function closeToast(overlay: EventOverlay): void {
  overlay.toastOff = overlay.told.n.toLowerCase();
  showToast(overlay, false);
}

export function setBannerText({ banner }: EventOverlay, text: string): void {
  setText(banner.children[0], text);
}

export function showBanner(overlay: EventOverlay, text: string): void {
  const { classList } = overlay.banner;
  setBannerText(overlay, text);
  overlay.bannerT = 0;
  classList.remove('on');
  // Only a class that was missing for a frame fades in anew.
  requestAnimationFrame(() => classList.toggle('on', overlay.bannerT >= 0));
}

export const bannerTopOf = (overlay: EventOverlay): number =>
  Math.max(BANNER.below, hudBarBottom(overlay) + BANNER.below);

export function updateBanner(overlay: EventOverlay, dt: number): void {
  if (overlay.bannerT < 0) return;
  overlay.bannerT += dt;
  if (overlay.bannerT >= BANNER.showsFor) {
    raiseBanner(overlay);
    return;
  }
  const top = bannerTopOf(overlay);
  if (top === overlay.bannerTop) return;
  overlay.bannerTop = top;
  overlay.banner.style.transform = `translate(-50%,${top}px)`;
}

function raiseBanner(overlay: EventOverlay): void {
  if (overlay.bannerT < 0) return;
  overlay.bannerT = overlay.bannerTop = -1;
  overlay.banner.style.transform = BANNER_UP;
  overlay.banner.classList.remove('on');
}

export function sendLabelAway({ label, labelAt }: EventOverlay): void {
  if (Number.isNaN(labelAt.x)) return;
  labelAt.x = labelAt.y = Number.NaN;
  label.style.transform = AWAY;
}

/** For a showing that is over. The next one writes everything anew. */
export function hideOverlay(overlay: EventOverlay): void {
  raiseBanner(overlay);
  sendLabelAway(overlay);
  overlay.said.phase = 'off';
}
