/**
 * The shop's screen: what it remembers, and what the rest of the game may ask of it. The list is drawn by `list`, the
 * sheet of one item by `sheet`, and money is taken by `pay`.
 */
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { addScreen } from '@/hud/Hud';
import type { ShopEntry } from './catalogue/shopEntry';
import markup from './shop.lazy.html?raw';
import './shop.lazy.css';
import { CollectionPurchase, PixPayment, type PurchaseSnapshot, ShopPlace, ShopStock } from './shopState';
import './texts/shopTexts';

export class ShopUi {
  readonly root = mountMarkup(markup);
  readonly stock = new ShopStock();
  readonly place = new ShopPlace();
  readonly payment = new PixPayment();
  readonly collection = new CollectionPurchase();

  /** The entry whose sheet is open. */
  selected: ShopEntry | null = null;
  /** What the player was looking at when gems ran short. */
  wanted: ShopEntry | null = null;
  /** The account before the payment that is under way, or was the last. */
  before: PurchaseSnapshot | null = null;
  /** What a creator's code adds to the gem pack that is being paid. */
  creatorExtra = { gems: 0, name: '' };
  /** What to open again once the player has signed in. */
  afterLogin: string | null = null;
  /** The offer that the lobby shows to this player now. */
  offerNow: { id: string; ends: number } | null = null;

  constructor(readonly game: Game) {
    addScreen(game.hud, 'shop', this.root);
  }

  get account() {
    return this.game.account;
  }

  /** On an item's own sheet, on a showcase, or at the highlights. `direct` makes the sheet's way back leave the shop. */
  async open(_target?: string, _direct = false): Promise<void> {}

  /** At the gem packs. */
  async openCoins(_fromShop = false): Promise<void> {}

  /** At the gem packs' help on how gold and gems are earned. */
  async openHelp(): Promise<void> {}

  /** After every change of the account. */
  refresh(): void {}

  /** Goes on with what needed an account. */
  async resumeAfterLogin(): Promise<void> {}

  /** The preview has stepped to another variant. */
  setCarName(_name: string): void {}

  /** Back to the list. Without `endPreview` the car goes on wearing the item. */
  closeSheet(_endPreview = true): void {}
}
