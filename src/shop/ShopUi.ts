/**
 * The shop's screen: what it remembers, and what the rest of the game may ask of it. The list is drawn by `list`, the
 * sheet of one item by `sheet`, and money is taken by `pay`.
 */
import type { HtmlValue } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { LazyModule } from '@/base/loading/LazyModule';
import { lazyUi } from '@/base/loading/lazyUi';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { Game } from '@/core/Game';
import type { Currency } from '@/economy/currency';
import { addScreen } from '@/hud/Hud';
import { isStoreBuild } from '@/shell/appShell';
import type { ShopEntry } from './catalogue/shopEntry';
import { NO_EXTRA } from './pay/openPayments';
import type { ShopCounter } from './ShopCounter';
import markup from './shop.lazy.html?raw';
import './shop.lazy.css';
import '@/shell/look/fold.lazy.css';
import './list/shopList.lazy.css';
import {
  CollectionPurchase,
  PixPayment,
  type PurchaseSnapshot,
  ShopListState,
  ShopPlace,
  ShopStock,
  StoreSale,
} from './shopState';
import { appStorePlugin, playBillingPlugin } from './store/storePlugins';
import './texts/shopTexts';
import { bindControls } from './shopControls';
import { openList } from './shopOpening';
import { closeSheet, refreshShop, showEarnHelp, showGemPacks } from './shopWaysBack';
import { gameCarSource } from './showcase/gameCar';
import { installShopStrip, installVipBadges } from './showcase/listWatchers';
import { installShowcase } from './showcase/shopShowcase';

export class ShopUi {
  readonly root = mountMarkup(markup);
  readonly stock = new ShopStock();
  readonly place = new ShopPlace();
  readonly payment = new PixPayment();
  readonly collection = new CollectionPurchase();
  readonly list = new ShopListState();
  readonly clube = lazyUi(
    () => import('./club/ClubeSheet'),
    ({ ClubeSheet }) => new ClubeSheet(this.account, () => this.iap),
  );
  readonly sale = new StoreSale();
  private readonly counterCode = new LazyModule(() => import('./ShopCounter'));
  /** There whenever the list is. */
  counter: ShopCounter | null = null;

  /** The entry whose sheet is open. */
  selected: ShopEntry | null = null;
  /** What the player was looking at when gems ran short. */
  wanted: ShopEntry | null = null;
  /** The purchase whose answer is awaited, and what its button says meanwhile. */
  buying: { readonly id: string; readonly currency: Currency; readonly label: string } | null = null;
  /** Why the last press on the sheet bought nothing. Asked at every painting, since the wallet may have grown. */
  whyNot: () => HtmlValue = () => null;
  /** The account before the payment that is under way, or was the last. */
  before: PurchaseSnapshot | null = null;
  /** What a creator's code adds to the gem pack that is being paid. */
  creatorExtra = NO_EXTRA;
  /** Whose name and CPF may stand in the fields, and whose purchases the notes speak of. */
  player: string;
  /** Asks for the prices of now. */
  readonly persoReload = new OneAtATime();
  /** What takes the place of something that has ended is being fetched, or was a moment ago. */
  renewing = false;
  /** What to open again once the player has signed in. */
  afterLogin: string | null = null;
  /** The offer that the lobby shows to this player now. */
  offerNow: { id: string; ends: number } | null = null;

  /** Counts the openings: a late answer to an earlier one is dropped. */
  openings = 0;

  constructor(readonly game: Game) {
    addScreen(game.hud, 'shop', this.root);
    const { account } = game;
    this.player = account.playerKey;
    bindControls(this);
    installShowcase(gameCarSource(game));
    installVipBadges();
    installShopStrip(game);
    // The app's store may still have to hand over what was paid for.
    if (appStorePlugin() || playBillingPlugin()) void this.fetchCounter();
  }

  get account() {
    return this.game.account;
  }

  /** These belong to the counter, whose own code alone asks for them. */
  get card() {
    return (this.counter as ShopCounter).card;
  }

  get coupon() {
    return (this.counter as ShopCounter).coupon;
  }

  /** The app store, in the apps that sell through one. */
  get iap() {
    return this.counter?.iap ?? null;
  }

  /** This app has a store, but it cannot sell gems now. */
  get noGemSales(): boolean {
    return isStoreBuild() && !this.iap?.ready;
  }

  /** Answers whether it is there. */
  async fetchCounter(): Promise<boolean> {
    await this.counterCode.load();
    const { module } = this.counterCode;
    if (module) this.counter ??= new module.ShopCounter(this);
    return this.counter !== null;
  }

  /** Asks the app's store for its prices, unless they are known. */
  async warmIap(): Promise<void> {
    if (await this.fetchCounter()) this.iap?.warm();
  }

  /** On an item's own sheet, on a showcase, or at the highlights. `direct` makes the sheet's way back leave the shop. */
  open(target?: string, direct = false): Promise<void> {
    return openList(this, target, direct);
  }

  /** At the gem packs. */
  async openCoins({ fromShop = false } = {}): Promise<void> {
    if (!fromShop || this.stock.catalog.length === 0) await this.open();
    // Without a catalogue the list says why, and a press on a category asks again.
    if (this.stock.catalog.length > 0) showGemPacks(this, { fromShop });
  }

  /** At the help on how gold and gems are earned. */
  async openHelp(): Promise<void> {
    await this.open();
    showEarnHelp(this);
  }

  /** After every change of the account. */
  refresh(): void {
    refreshShop(this);
  }

  /** Goes on with what needed an account. */
  async resumeAfterLogin(): Promise<void> {
    const item = this.afterLogin;
    const pack = this.sale.afterLoginIap;
    this.afterLogin = null;
    this.sale.afterLoginIap = '';
    if (pack && this.account.loggedIn) await this.counter?.resumePack(pack);
    else if (item && this.account.loggedIn) await this.open(item);
    else {
      await this.iap?.load();
      refreshShop(this);
    }
  }

  /** Back to the list. Without `endPreview` the car goes on wearing the item. */
  closeSheet(endPreview = true): void {
    closeSheet(this, endPreview);
  }
}
