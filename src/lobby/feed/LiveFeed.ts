/** The message board over the lobby's road: short news of what other players have just done and what the shop has, passing by without end. */
import { feed } from '@/account/api/company/social';
import { elById, isUnhidden, onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { openRankedHub } from '@/group/ranked/rankedEntry';
import { nearestBeat } from '@/shell/serverBeat';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { pricesOfToday } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { cardsOf, type FeedCard, rankedCard } from './feedCards';
import './liveFeed.lazy.css';

registerTexts({ 'soc.feed.aria': 'Acontecendo agora no Corvena' });

/** News older than this are asked for anew, but only while somebody sees the lobby. */
const NEWS_LAST_MS = 180_000;
const LOOK_AGAIN_MS = { onShow: 5200, hidden: 1500 } as const;
const PACE = { pxPerSecond: 38, leastSeconds: 18 } as const;

export class LiveFeed {
  private readonly box = document.createElement('section');
  private loadedAt = -Infinity;
  /** What was last fetched, and what stands before it for as long as it is set. */
  private news: readonly FeedCard[] = [];
  private ranked: FeedCard | null = null;

  constructor(private readonly game: Game) {
    this.box.id = 'live-feed';
    this.box.className = 'lz after-first-run';
    elById('menu').querySelector('.menu-topbar')?.after(this.box);
    onClickIn(this.box, 'button', (card) => this.follow(card.dataset));
    this.label();
    onLangChange(() => {
      this.label();
      this.loadedAt = -Infinity;
    });
    this.keepUp();
  }

  /** How the drive for the ranked duel stands; null for no card. */
  setRanked(content: Markup | null): void {
    this.ranked = content && rankedCard(content);
    this.paint(this.news);
  }

  paint(news: readonly FeedCard[]): void {
    this.news = news;
    const cards = this.ranked ? [this.ranked, ...news] : news;
    redraw(this.box, cards.length > 0 ? trackHtml(cards) : html``);
    this.setPace();
  }

  private follow({ item, to }: DOMStringMap): void {
    const { game } = this;
    if (to === 'ranked') openRankedHub(game);
    else if (item && game.state === 'menu') void openShop(game, item);
    else game.screens.ranking.ui.open();
  }

  private label(): void {
    this.box.ariaLabel = tr('soc.feed.aria');
  }

  private keepUp(): void {
    const onShow = isUnhidden(elById('menu')) && !document.hidden;
    if (onShow) {
      if (performance.now() > nearestBeat(this.loadedAt + NEWS_LAST_MS)) void this.load();
      this.setPace();
    }
    setTimeout(() => this.keepUp(), onShow ? LOOK_AGAIN_MS.onShow : LOOK_AGAIN_MS.hidden);
  }

  /** Without an answer the old news stay. */
  private async load(): Promise<void> {
    this.loadedAt = performance.now();
    const { account } = this.game;
    const [news, prices] = await Promise.all([feed(account), pricesOfToday(account)]);
    if (news) this.paint(cardsOf(news, prices));
  }

  /** A long board takes longer to pass. The width also changes with the fonts and the size of the text. */
  private setPace(): void {
    const width = this.box.querySelector<HTMLElement>('.feed-run')?.offsetWidth;
    if (width) this.box.style.setProperty('--loop', `${loopSeconds(width)}s`);
  }
}

export function loopSeconds(widthPx: number): number {
  return Math.max(PACE.leastSeconds, Math.round(widthPx / PACE.pxPerSecond));
}

/** The second run is a copy, and takes the place of the first one when that has passed. */
function trackHtml(cards: readonly FeedCard[]): Markup {
  return html`<div class="feed-track">
    <div class="feed-run">${cards.map((card) => cardHtml(card, false))}</div>
    <div class="feed-run" aria-hidden="true">${cards.map((card) => cardHtml(card, true))}</div>
  </div>`;
}

function cardHtml({ kind, to, html: content }: FeedCard, isCopy: boolean): Markup {
  const marks = `feed-card is-${kind}`;
  if (!to) return html`<span class="${marks}">${content}</span>`;
  const item = typeof to === 'object' ? html`data-item="${to.item}"` : html`data-to="${to}"`;
  return html`<button type="button" class="${marks}" ${item} ${isCopy && html`tabindex="-1"`}>${content}</button>`;
}
