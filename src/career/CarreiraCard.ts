/**
 * The career's card on the modes screen, over a picture of its map. The device remembers what it last showed, so that it
 * stands at once; while the player looks at the modes, the career's screen brings it up to date.
 */
import { elById, isLaidOut, onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { onIdle } from '@/shell/idleTasks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { MAP_ICON, signHtml } from './careerMarks';
import { type CardNode, CareerMemory, type CareerPicture, type CareerSummary, careerOwner } from './careerState';
import './carreiraCard.lazy.css';

registerTexts({
  'carreira.card.title': 'Carreira',
  'carreira.card.kicker': 'Solo · fases',
  'carreira.card.start': 'Comece pela fase 1',
  'carreira.card.sub': 'Rachas, perseguições e desafios. Conquiste a noite.',
  'carreira.card.phase': 'Fase {n}',
  'carreira.card.stars': '{got}/{total} estrelas',
  'carreira.card.full': 'Ver mapa completo',
  'carreira.card.race': 'Correr',
  'carreira.card.mapAria': 'Abrir o mapa da Carreira',
});

/**
 * Limits how often a visit to the modes screen asks for fresh data. It does not hold while the
 * remembered summary has no nodes.
 */
const PEEK_EVERY_MS = 90_000;
const WARM_MS = { idleAtMost: 2500, withoutIdleCallback: 900 } as const;
/**
 * The ratio is that of width to height, 1000 / 357. The drawn road therefore keeps its shape in
 * the box that `fit` makes for it.
 */
const ART = { ratio: 2.8, width: 1000, height: 357 } as const;
/** The current fase comes to stand here, as shares of the card. */
const CURRENT_AT = { x: 0.58, y: 0.56 } as const;
/**
 * Used when none of the nodes is the current one.
 */
const UNKNOWN_NODE = { x: 0.5, y: 0.55 } as const;
/** The drawn road climbs to the right, and winds a little. */
const FLAT = { x: 0.58, stepX: 0.095, y: 0.5, stepY: 0.05, odd: 0.05, even: -0.02 } as const;
/**
 * Stands in until a summary with nodes is known: fase 1 is current and the next three are locked.
 */
const NEW_PLAYER: readonly CardNode[] = [1, 2, 3, 4].map((n) => ({ n, st: n === 1 ? 'cur' : 'lock', e: 0 }));

type PlacedNode = CareerPicture['pts'][number];

/**
 * Everything shown is painted from `memory`. The career's screen hands in news through
 * `takeSummary` and `takePicture`, which store it first and then repaint. Painting never waits for
 * loading: `paintCard` and `followAccount` paint what is remembered and only then schedule a
 * warm-up.
 */
export class CarreiraCard {
  private readonly memory = new CareerMemory();
  private readonly element: HTMLElement;
  private readonly art: HTMLElement;
  private readonly text: HTMLElement;
  /** By the device's clock, which goes on while a phone sleeps. */
  private peekedAt = Number.NEGATIVE_INFINITY;
  /**
   * Set from the moment a warm-up is scheduled until it ends, so that quick reopening of the
   * screen does not queue several.
   */
  private isWarming = false;

  constructor(private readonly game: Game) {
    // Comes before any painting, so that what is remembered belongs to the present account.
    this.memory.follow(careerOwner(game.account));
    this.element = mountMarkup(html`<div id="carreira-card" class="cr-hero"></div>`);
    this.art = mountMarkup(html`<div class="crh-art" aria-hidden="true"></div>`, this.element);
    this.text = mountMarkup(html`<div class="crh-text"></div>`, this.element);
    // One listener on the card serves all its buttons, whose markup is painted anew. Only
    // `.crh-go` starts a race; the others open the map.
    onClickIn(this.element, 'button', (button) => void (button.matches('.crh-go') ? this.race(button) : this.open()));
    // `fit` gives up while the card has no size, so this is also what places the art once the card
    // is laid out.
    new ResizeObserver(() => this.fit()).observe(this.element);
    onLangChange(() => this.paint());
  }

  /** Whenever the modes screen opens. */
  paintCard(): void {
    if (!switchOn('carreira')) {
      this.element.remove();
      return;
    }
    const before = elById('mr-chase');
    // A card already in its place is not inserted again.
    if (before.nextElementSibling !== this.element) before.after(this.element);
    this.paint();
    this.warmSoon();
  }

  /** After every change of the account. */
  followAccount(): void {
    if (!this.memory.follow(careerOwner(this.game.account))) return;
    // Makes the next warm-up due whatever the clock says, since the last peek was for another
    // owner.
    this.peekedAt = Number.NEGATIVE_INFINITY;
    this.paint();
    this.warmSoon();
  }

  takeSummary(summary: CareerSummary): void {
    this.memory.keepSummary(summary);
    this.paint();
  }

  /**
   * Compares the whole key, whereas the `picture` getter asks only for the same fase. A picture
   * can thus be good enough to show and still not be the one asked about here.
   */
  hasPicture(key: string): boolean {
    return this.memory.picture?.k === key;
  }

  takePicture(picture: CareerPicture): void {
    this.memory.keepPicture(picture);
    this.paint();
  }

  private async open(): Promise<void> {
    await this.game.screens.career.ui.open();
  }

  private async race(button: HTMLButtonElement): Promise<void> {
    button.disabled = true;
    // A failed load gives nothing to start. The button is then enabled again, and the next press
    // fetches anew.
    const career = await this.game.screens.career.fetch();
    await career?.quick();
    button.disabled = false;
  }

  private paint(): void {
    const { summary } = this.memory;
    redraw(this.text, textHtml(summary));
    const picture = this.picture;
    redraw(this.art, picture ? pictureHtml(picture) : flatHtml(flatNodes(summary)));
    // Comes last, as a new summary or picture can change both the ratio and the current node.
    this.fit();
  }

  /** The kept one, while it shows the player's place. */
  private get picture(): CareerPicture | null {
    const { summary, picture } = this.memory;
    // The bar after the id matters: without it, id 1 would also accept a key that starts with
    // `12|`.
    return summary && picture?.k.startsWith(`${summary.id}|`) ? picture : null;
  }

  /** The picture covers the card, with the current fase beside the text. */
  private fit(): void {
    // A card of 400 by 200 with the drawn road gets art of 560 by 200. The current node at x 0.58
    // would need a shift of 232 - 324.8 = -92.8, which lies within the allowed -160 to 0 and is
    // kept. A node at 0.9 would ask for -272 and is held at -160, so that no gap opens on the
    // right.
    const { clientWidth: width, clientHeight: height } = this.element;
    if (width === 0 || height === 0) return;
    const { picture } = this;
    const ratio = picture?.a ?? ART.ratio;
    const nodes: readonly PlacedNode[] = picture?.pts ?? flatNodes(this.memory.summary);
    const { x, y } = nodes.find(({ st }) => st === 'cur') ?? UNKNOWN_NODE;
    const w = Math.max(width, height * ratio);
    const h = w / ratio;
    const left = Math.min(0, Math.max(width - w, CURRENT_AT.x * width - x * w));
    const top = Math.min(0, Math.max(height - h, CURRENT_AT.y * height - y * h));
    Object.assign(this.art.style, {
      width: `${w.toFixed(1)}px`,
      height: `${h.toFixed(1)}px`,
      transform: `translate(${left.toFixed(1)}px, ${top.toFixed(1)}px)`,
    });
  }

  private warmSoon(): void {
    if (this.isWarming) return;
    this.isWarming = true;
    const warm = async (): Promise<void> => {
      // Checked when the idle moment comes, as the player may have left the modes screen since it
      // was scheduled.
      if (this.element.isConnected && isLaidOut(this.element)) {
        const isDue = Date.now() - this.peekedAt > PEEK_EVERY_MS || !this.memory.summary?.win.length;
        // Noted before the waiting starts, so the interval counts from the request and not from
        // its answer.
        if (isDue) this.peekedAt = Date.now();
        // The screen itself is warmed first, because `inst` may not exist before that. `isDue`
        // then tells it whether the interval has passed.
        await this.game.screens.career.warm();
        await this.game.screens.career.inst?.warm(isDue);
      }
      this.isWarming = false;
    };
    onIdle(() => void warm(), WARM_MS.idleAtMost, WARM_MS.withoutIdleCallback);
  }
}

function textHtml(summary: CareerSummary | null): Markup {
  const fase = tr('carreira.card.phase', { n: summary?.atual ?? 1 });
  const estrelas =
    summary &&
    html`<span class="crh-stars">${icon('star')}${tr('carreira.card.stars', { got: summary.estrelas, total: summary.total })}</span>`;
  // Without a name for the current fase the line invites the player to begin, and the number is
  // left out.
  const current = summary?.nome ? html`${fase} · <b>${summary.nome}</b>` : html`<b>${tr('carreira.card.start')}</b>`;
  return html`<button type="button" id="mode-carreira" aria-label="${tr('carreira.card.mapAria')}" aria-haspopup="dialog"></button>
    <div class="crh-head">
      <p class="kicker">${tr('carreira.card.kicker')}</p>
      <h2>${tr('carreira.card.title')}</h2>
      <p class="crh-sub">${tr('carreira.card.sub')}</p>
      <p class="crh-cur">${current}${estrelas}</p>
    </div>
    <div class="crh-bar">
      <button type="button" class="btn crh-map">${MAP_ICON}${tr('carreira.card.full')}</button>
      <button type="button" class="btn crh-go">${tr('carreira.card.race')}${icon('right')}</button>
    </div>`;
}

/** The place of the current fase among those that are shown. */
function currentOf(nodes: readonly CardNode[]): number {
  const index = nodes.findIndex(({ st }) => st === 'cur');
  // With no current node the first one counts as current.
  return Math.max(0, index);
}

/**
 * Places the nodes by their distance from the current one, which lands at (0.58, 0.48). For a new
 * player the next two stand at (0.675, 0.50) and (0.77, 0.38). Nodes before the current one get a
 * negative `r` and run off to the left and down.
 */
function flatNodes(summary: CareerSummary | null): PlacedNode[] {
  const nodes = summary?.win.length ? summary.win : NEW_PLAYER;
  const current = currentOf(nodes);
  return nodes.map((node, i) => {
    const r = i - current;
    // An odd negative `r` leaves -1, not 1, so the test is against 0.
    const sway = r % 2 === 0 ? FLAT.even : FLAT.odd;
    return { ...node, x: FLAT.x + FLAT.stepX * r, y: FLAT.y - FLAT.stepY * r + sway };
  });
}

function flatHtml(nodes: readonly PlacedNode[]): Markup {
  const current = currentOf(nodes);
  // Turns shares into units of the view box: (0.58, 0.48) becomes `580,171`.
  const line = (some: readonly PlacedNode[]) =>
    some.map(({ x, y }) => `${Math.round(x * ART.width)},${Math.round(y * ART.height)}`).join(' ');
  // The finished stretch includes the current node, hence the + 1, and lies over the full line. On
  // fase 1 it has a single point and no length.
  return html`<svg viewBox="0 0 ${ART.width} ${ART.height}" preserveAspectRatio="none"><polyline points="${line(nodes)}"/><polyline class="is-done" points="${line(nodes.slice(0, current + 1))}"/></svg>${nodes.map(markerHtml)}`;
}

function pictureHtml({ url, pts }: CareerPicture): Markup {
  return html`<img class="crh-img" src="${url}" alt="">${pts.map(markerHtml)}`;
}

function markerHtml(node: PlacedNode): Markup {
  const { x, y, st } = node;
  // Percentages of the art, not of the card, so the markers stay on the road or picture however
  // `fit` sizes and shifts it.
  return html`<span class="crh-n cr-node is-${st}" style="left:${(x * 100).toFixed(2)}%;top:${(y * 100).toFixed(2)}%">${st === 'cur' && html`<span class="cr-car">${icon('car')}</span>`}${signHtml(node)}</span>`;
}
