/** The limited events as the server tells them. */

export interface EventSky {
  top: number;
  horizon: number;
  fog: number;
  /** How much of it is mixed into the night's own sky. */
  k: number;
  moon?: number;
  moonScale?: number;
}

export interface EventDecor {
  set: string;
  density: number;
  lowDensity: number;
  particles: number;
  lightning: boolean;
}

export interface EventTheme {
  id: string;
  accent?: string;
  accent2?: string;
  glow?: string;
  banner: string;
  sky: EventSky | null;
  decor: EventDecor | null;
}

export interface EventMission {
  id: string;
  text: string;
  stat: string;
  goal: number;
  reward: { gold?: number; item?: string; name?: string };
}

export interface EventOffer {
  item: string;
  name: string;
  gems: number;
  wasGems: number;
  gold?: number;
  wasGold?: number;
}

export interface EventShopItem {
  item: string;
  name: string;
  desc: string;
  gold: number;
}

export interface EventRecord {
  id: string;
  name: string;
  start: number;
  end: number;
  priority: number;
  state: string;
  theme: EventTheme;
  missions: EventMission[];
  offers: EventOffer[];
  packs: { item: string; name: string; desc: string; price: number }[];
  shop: EventShopItem[];
}

export interface EventProgress {
  missions: { id: string; value: number; done: boolean; claimed: boolean }[];
}

export interface EventsState {
  event: EventRecord | null;
  progress: EventProgress | null;
  next: { id: string; name: string; start: number } | null;
  /** An ended event whose prizes can still be collected. */
  leftover: (EventRecord & { progress: EventProgress; claimUntil: number }) | null;
  preview: boolean;
  serverNow: number;
  /** The device's clock when the answer came. */
  at: number;
  ttl: number;
}
