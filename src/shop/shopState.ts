/** What the shop's screen remembers, record by record. The functions of `list`, `sheet` and `pay` work on them. */
import type { Markup } from '@/base/dom/html';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { SecondPress } from '@/base/SecondPress';
import type { ScreenName } from '@/hud/HudSlots';
import type { CommunityGoal, PersoState, RainbowSale, ShopDeal, ShopEntry, VitrineState } from './catalogue/shopEntry';
import type { ShopCategory } from './catalogue/shopTables';

/** What the server last said that it sells. */
export class ShopStock {
  catalog: readonly ShopEntry[] = [];
  deals: readonly ShopDeal[] = [];
  /** Entries that are sold only as deals. */
  dealExtra: readonly ShopEntry[] = [];
  vitrine: VitrineState | null = null;
  rainbow: RainbowSale | null = null;
  /** The collections and the rotating window. */
  perso: PersoState | null = null;
  /** Null when the server could not be asked: then no gift of VIP days is promised. */
  goal: CommunityGoal | null = null;
  /** Pix is accepted at all. */
  pix = false;
  /** Pix asks for the payer's name and CPF. */
  askPayer = true;
  /** The server can be asked whether a charge was paid. */
  pixCheck = true;
}

/** Which of a pane's cards are shown. */
export type OwnedFilter = 'all' | 'no' | 'yes';

/** Where the player is in the list, and where the way back leads. */
export class ShopPlace {
  /** The screen that the shop was opened from. */
  cameFrom: ScreenName = 'menu';
  cat: ShopCategory = 'destaques';
  /** The chosen group and the owned filter, by pane. */
  readonly subs = new Map<string, string>();
  readonly owns = new Map<string, OwnedFilter>();
  /** Where each category's list was left. */
  readonly scrolls = new Map<string, number>();
  /** Where the list stood when the sheet opened over it. */
  listTop = 0;
  /** The gems were reached from another category, and the way back leads there. */
  coinsFromShop = false;
  prevCat: ShopCategory = 'destaques';
  /** Where the list was left for the players' market. */
  marketBack: { readonly cat: ShopCategory; readonly top: number } | null = null;
  /** The open sheet came straight from another screen, and the way back leads there. */
  directBack = false;
}

/** The account just before a payment: what a purchase brought is the difference. */
export interface PurchaseSnapshot {
  gems: number;
  /** The first top-up was still to be doubled. */
  firstCoins: boolean;
  /** The loyalty bonus was due. */
  bonusReady: boolean;
  supporter: boolean;
  /** In ms; never in the past. */
  vipUntil: number;
}

/** The Pix charge on the sheet. */
export class PixPayment {
  /** The entry whose charge is being made, or empty. */
  requested = '';
  /** Empty when none is shown. */
  paymentId = '';
  payStarted = 0;
  expires = 0;
  expired = false;
  /** The next question whether it was paid, and the countdown's second. */
  poll: ReturnType<typeof setTimeout> | undefined;
  timer: ReturnType<typeof setInterval> | undefined;
  /** Raised whenever the questions start or stop, so that a late answer can tell that it is one. */
  pollGen = 0;
}

/** Ends the questions and the countdown; the charge itself stays open. */
export function stopPoll(payment: PixPayment): void {
  payment.pollGen++;
  clearTimeout(payment.poll);
  clearInterval(payment.timer);
}

/** Buying through the app's store. */
export class StoreSale {
  /** The store's product or the shop's entry that is being bought, or empty. */
  buying = '';
  /** What came of the last pack, above the packs. */
  iapMsg: Markup | null = null;
  /** The pack that a guest wants, or empty. */
  afterLoginIap = '';
}

const COLLECTION_CONFIRM_MS = 4000;

/** Completing a collection takes two taps. */
export class CollectionPurchase {
  /** By the collection's id. */
  readonly sure = new SecondPress(COLLECTION_CONFIRM_MS);
  readonly request = new OneAtATime();
  /** Stands on one collection's card. */
  note: { id: string; text: string; bad: boolean } | null = null;
}

/** How the list was last drawn. */
export class ShopListState {
  /** All of its markup and the size of the view: the same key draws nothing anew. */
  key = '';
  /** The first pane of that drawing, for as long as the list holds it. */
  mark: Element | null = null;
  /** For whom it was drawn. */
  user = '';
  /** The account has changed while nobody could see it. */
  isStale = false;
  /** The content of the panes that have not been shown yet. */
  readonly lazyPanes = new Map<string, Markup>();
  /** Repaints the notice of the gold prices' end. */
  noticeTimer: ReturnType<typeof setTimeout> | undefined;
  /** The sealed offers of the warehouse, and when they were last counted on the page's clock. */
  readonly galpao = { sealed: 0, askedAt: -Infinity };
}
