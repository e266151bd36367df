/** Gifts between friends as the server tells them. */

export type GiftState = 'pending' | 'accepted' | 'declined' | 'returned' | 'cancelled' | 'expired';

export interface GiftEntry {
  id: string;
  state: GiftState;
  item: string;
  itemName: string;
  to: string;
  from: string;
  at: number;
  /** The gems that the sender paid. */
  price: number;
  msg?: string;
}

export interface GiftLimits {
  sentToday: number;
  perDay: number;
  /** That the friend has to open it. */
  days: number;
  msgMax: number;
}

export interface GiftList {
  in: GiftEntry[];
  out: GiftEntry[];
  /** The shop's items that may be given now. */
  items: string[];
  limits: GiftLimits;
}
