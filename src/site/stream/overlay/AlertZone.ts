/** The overlay's alerts: one card at a time, out of a short queue that hurries when many wait. */
import { within } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { asRecord, type RawRecord } from '@/base/fields';
import { STREAM_BOUNDS, tierOf } from '@/site/stream/streamProtocol';
import { alertIcon } from './alertIcons';
import { color, numberOr, txt } from './overlayValues';

const MOST_WAITING = 6;
const HOLD_MS = { usual: 4200, big: 6000 } as const;
/** How much of that is left when so many wait. */
const HURRY = [
  { waiting: 4, share: 0.45 },
  { waiting: 2, share: 0.65 },
] as const;
const EXIT_MS = 380;
const GAP_MS = 150;
const COLOURS = { a: '#8b3dff', b: '#3dc8ff' } as const;

export class AlertZone {
  private queue: RawRecord[] = [];
  /** The number of the last alert taken; below 0 until a connection has told what there was before it. */
  private lastK = -1;
  private busy = false;

  /** @param isChosen the streamer wants to see alerts */
  constructor(
    private readonly zone: HTMLElement,
    private readonly isChosen: boolean,
  ) {}

  /** What the next connection tells first has been shown, or is old. */
  forget(): void {
    this.lastK = -1;
  }

  alerts(list: unknown): void {
    if (!Array.isArray(list)) return;
    const records = list.map(asRecord);
    if (this.lastK < 0) {
      this.lastK = Math.max(0, ...records.map(({ k }) => numberOr(k, 0)));
      return;
    }
    for (const alert of records) {
      const k = numberOr(alert.k, 0);
      if (k <= this.lastK) continue;
      this.lastK = k;
      this.queue.push(alert);
    }
    this.queue = this.queue.slice(-MOST_WAITING);
    if (!this.busy) this.nextAlert();
  }

  private nextAlert(): void {
    const alert = this.queue.shift();
    this.busy = alert !== undefined && this.isChosen;
    if (!alert || !this.isChosen) return;
    const card = this.show(alert);
    const hurry = HURRY.find(({ waiting }) => this.queue.length >= waiting)?.share ?? 1;
    const holdMs = (alert.big === true ? HOLD_MS.big : HOLD_MS.usual) * hurry;
    setTimeout(() => {
      card.classList.replace('in', 'out');
      setTimeout(() => {
        card.remove();
        setTimeout(() => this.nextAlert(), GAP_MS);
      }, EXIT_MS);
    }, holdMs);
  }

  private show(alert: RawRecord): Element {
    const { badge, big } = alert;
    const style = `--a: ${color(alert.a, COLOURS.a)}; --b: ${color(alert.b, COLOURS.b)}`;
    setHtml(
      this.zone,
      html`<article class="alert tier-${tierOf(alert.tier)}${big === true && ' big'}" style="${style}">
        <i class="icon">${alertIcon(txt(alert.key, STREAM_BOUNDS.name))}</i>
        <p><b>${txt(alert.who, STREAM_BOUNDS.alertWho)}</b><span>${txt(alert.what, STREAM_BOUNDS.alertWhat)}</span></p>
        ${Boolean(badge) && html`<strong>${txt(badge, STREAM_BOUNDS.badge)}</strong>`}
        <i class="shine"></i>
      </article>`,
    );
    const card = within(this.zone, '.alert');
    requestAnimationFrame(() => card.classList.add('in'));
    return card;
  }
}
