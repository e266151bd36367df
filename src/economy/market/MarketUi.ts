/**
 * The players' market: builds that others sell for gems, and the player's own. One that is looked at stands in the
 * showroom, beside its sheet. Every price and every right is the server's.
 */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { CarLook } from '@/cars/look/carLook';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { fmtAmount, setPendingNote, walletAmount } from '@/economy/currency';
import { lookPictureHtml } from '@/garage/presets/lookPicture';
import { showMarketLook } from '@/garage/preview/marketLook';
import { addScreen } from '@/hud/Hud';
import type { ScreenName } from '@/hud/HudSlots';
import { type ListingSheet, openListing, renderListing } from './listingSheet';
import markup from './market.lazy.html?raw';
import { bindMarketControls } from './marketControls';
import type { MarketTab, MarketVisit } from './marketEntrance';
import { MARKET_RULES, type MarketListing } from './marketRecords';
import { loadTab, MarketFilters } from './marketTabs';
import { openQuote, type QuoteSheet, renderQuote } from './quoteSheet';
import './marketTexts';
import '@/shell/look/carSheet.lazy.css';
import './market.lazy.css';

export class MarketUi {
  readonly root = mountMarkup(markup);
  readonly body = elById('market-body');
  /** Where the way back leads. */
  cameFrom: ScreenName = 'menu';
  tab: MarketTab = 'buy';
  readonly filters = new MarketFilters();
  rules = MARKET_RULES;
  /** Of the tab on screen. */
  listings: MarketListing[] = [];
  /** Counts the loads of the tabs: a late answer to an earlier one is dropped. */
  loads = 0;
  /** What the sheet is about. An answer that finds another one here is dropped. */
  sheet: ListingSheet | QuoteSheet | null = null;
  /** A purchase, a new listing or a removal. Begin it with `runDeal`. */
  readonly deal = new OneAtATime();
  /** The list is out of date, and is loaded again once the sheet is closed. */
  stale = false;
  /** Whose screen it is. */
  private shownFor = '';

  constructor(readonly game: Game) {
    addScreen(game.hud, 'market', this.root);
    onClick('market-close', () => this.closeSheet());
    bindMarketControls(this);
  }

  get account() {
    return this.game.account;
  }

  private get isShown(): boolean {
    return isUnhidden(this.root);
  }

  async open({ tab = 'buy', build, seller = '' }: MarketVisit = {}): Promise<void> {
    this.stale = false;
    this.closeSheet();
    this.filters.seller = seller;
    await this.show(tab);
    if (build && this.account.loggedIn && this.isShown && !this.sheet) await openQuote(this, build);
  }

  async show(tab: MarketTab): Promise<void> {
    this.tab = tab;
    this.stale = false;
    this.closeSheet();
    this.shownFor = this.account.user?.name ?? '';
    this.paintWallet();
    for (const button of this.root.querySelectorAll<HTMLElement>('[data-mtab]')) {
      button.ariaSelected = String(button.dataset.mtab === tab);
    }
    this.body.scrollTop = 0;
    await loadTab(this, tab);
  }

  /** After every change of the account. What one player was shown is not for the next. */
  refresh(): void {
    this.paintWallet();
    const name = this.account.user?.name ?? '';
    if (name === this.shownFor) return;
    this.shownFor = name;
    this.loads++;
    this.listings = [];
    this.stale = true;
    const { sheet, isShown } = this;
    if (isShown && sheet?.about === 'listing') void openListing(this, sheet.id);
    else this.closeSheet();
    this.reloadStale();
  }

  reloadStale(): void {
    if (this.stale && this.isShown && !this.sheet) void this.show(this.tab);
  }

  /** Whoever began it paints its own sheet. Another one that was opened meanwhile has a button that waited for it. */
  async runDeal<Answer>(own: typeof this.sheet, work: () => Promise<Answer>): Promise<Answer | undefined> {
    const answer = await this.deal.run(work);
    const { sheet } = this;
    if (sheet === own || this.deal.busy) return answer;
    if (sheet?.about === 'listing') renderListing(this, sheet);
    else if (sheet) renderQuote(this, sheet);
    return answer;
  }

  openSheet(sheet: ListingSheet | QuoteSheet, content: Markup): void {
    this.sheet = sheet;
    setShown(elById('market-sheet'), true);
    this.root.classList.add('showcase');
    this.paintSheet(content);
    elById('market-close').focus({ preventScroll: true });
  }

  paintSheet(content: Markup): void {
    redraw(elById('market-sheet-body'), content);
  }

  /** After a run there is no showroom, and a picture has to do. */
  showOnCar(look: CarLook): void {
    const shot = elById('market-shot');
    setShown(shot, !showMarketLook(this.game, look));
    if (!isUnhidden(shot)) return;
    redraw(shot, lookPictureHtml(look));
    scanThumbs(shot);
  }

  closeSheet(): void {
    if (!this.sheet) return;
    this.sheet = null;
    setShown(elById('market-sheet'), false);
    setShown(elById('market-shot'), false);
    this.root.classList.remove('showcase');
    showMarketLook(this.game, null);
    this.reloadStale();
  }

  private paintWallet(): void {
    const { user } = this.account;
    const chip = elById('market-wallet');
    setShown(chip, user !== null);
    setText(elById('market-coins'), fmtAmount(walletAmount(user, 'gems')));
    setPendingNote(chip.querySelector('.w-gems'), user);
  }
}
