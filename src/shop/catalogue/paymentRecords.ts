/** What the server answers about money that comes from outside: Pix, cards, the app stores, the club, creator codes. */
import type { DailyOffer, ShopEntry } from './shopEntry';

/** What was paid for. An offer that is made once has left the shop by then. */
interface PaidEntry {
  entry?: ShopEntry;
}

export interface PixState extends PaidEntry {
  paid: boolean;
}

export interface PixCharge {
  paymentId: string;
  /** A PNG picture of the code, in base64. */
  qr: string;
  copyPaste: string;
  /** In reais. */
  value: number;
  /** The creator code that counts for it, or empty. */
  creator: string;
}

/** A Pix that is waiting to be paid. */
export interface PixReminderRecord {
  /** In ms. */
  left: number;
  item: string;
  name: string;
  value: number;
  code: string;
}

export type OrderState = 'pending' | 'review' | 'paid' | 'refused' | 'reversed';

/** How cards are paid: one provider reads the card by a script of its own, the other by a public key. */
export interface CardInfoReply {
  on: boolean;
  sandbox: boolean;
  script: string;
  externalId: string;
  /** Of the account, to fill in the field. */
  email: string;
  provider?: 'pagbank';
  publicKey?: string;
  bundles?: boolean;
}

export interface CardOrderReply extends PaidEntry {
  /** 0 when no order was made. */
  order: string | number;
  state: OrderState;
  /** Why it was refused. */
  reason?: string;
}

export interface StoreProduct {
  /** The store's own id. */
  id: string;
  item: string;
  amount: number;
}

export interface StoreOfferProduct {
  id: string;
  /** A shop entry, or "odf:<tier>" for the daily offers of a price tier. */
  item: string;
  owned: boolean;
}

export interface AppleConfigReply {
  on: boolean;
  /** Names the account in a purchase; empty for a guest. */
  token: string;
  products: readonly StoreProduct[];
  offers: readonly StoreOfferProduct[];
  /** The club's product. */
  clube?: string;
}

export interface PlayConfigReply {
  on: boolean;
  account: string;
  products: readonly StoreProduct[];
  offers: readonly StoreOfferProduct[];
  /** The product of 30 days that do not renew. */
  clube30?: string;
}

/** A purchase of a store that the server has verified. */
export interface StoreVerdict extends PaidEntry {
  /** Gems that came with it. */
  credited: number;
  /** The purchase had been credited before. */
  already: boolean;
  /** The account that it was made for. */
  owner: string;
  /** The store need not deliver it again. */
  final: boolean;
}

export interface ClubeRecord {
  active: boolean;
  until: number;
  /** Renews by itself. */
  auto: boolean;
  trial: boolean;
  /** Today's benefits have been taken. */
  today: boolean;
  src: 'apple' | 'play' | 'pix' | '';
}

export interface ClubeView {
  on: boolean;
  me: ClubeRecord | null;
  /** In reais. */
  price: number;
  trialDays: number;
  gemsDay: number;
  monthItem: string;
  monthName: string;
  /** The daily container is a real one, not its gold. */
  containers: boolean;
  noAdsPerk: boolean;
  renewDays: number;
  /** Why this account cannot pay by Pix, or empty. */
  pixBlocked: string;
  pixDays: number;
  pixItem: string;
}

export interface ClubeGift {
  already: boolean;
  gems: number;
  container?: { r: string; name: string; gold: number };
  /** The item of the month, when it came with this gift. */
  item?: string;
  itemName?: string;
}

/** The creator whom the account supports, and what that adds to the quoted pack. */
export interface SupportQuote {
  name: string;
  until: number;
  pct: number;
  gems: number;
}

export interface CreatorQuote {
  valid: boolean;
  code: string;
  /** In reais, with the code. */
  price: number;
  list: number;
  off: number;
  /** The account is tied to this creator already. */
  linked: boolean;
  /** The first top-up is doubled, and the code adds no gems to it. */
  first: boolean;
  bonusPct: number;
  bonusGems: number;
  apoio?: SupportQuote;
}

export interface OfertaDiaState {
  on: boolean;
  offer: DailyOffer | null;
  /** Car packs that were bought and are still to be chosen. */
  packPicks: number;
}
