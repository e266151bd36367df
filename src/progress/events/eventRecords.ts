/** The limited events as the server tells them. */
import type { DecorRecord } from '@/scenery/seasons/SeasonDecor';
import type { EventSky } from '@/scenery/sky/skyThemes';

export interface EventTheme {
  /** Empty for an event without a look of its own. */
  id: string;
  /** `#rrggbb`, like the two that follow. */
  accent?: string;
  accent2?: string;
  glow?: string;
  banner: string;
  sky: EventSky | null;
  decor: DecorRecord | null;
}

export interface EventMission {
  id: string;
  text: string;
  /** What it counts. `distance` is in metres and `boostTime` in seconds. */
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

/** What is sold for real money; the price is in reais. */
export interface EventPack {
  item: string;
  name: string;
  desc: string;
  price: number;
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
  /** In ms by the server's clock, as every time here but `at`. */
  start: number;
  end: number;
  priority: number;
  state: string;
  theme: EventTheme;
  missions: EventMission[];
  offers: EventOffer[];
  packs: EventPack[];
  shop: EventShopItem[];
}

export interface MissionProgress {
  id: string;
  value: number;
  done: boolean;
  claimed: boolean;
}

export interface EventProgress {
  missions: MissionProgress[];
}

/** An ended event whose prizes can still be collected. */
export type LeftoverEvent = EventRecord & { progress: EventProgress; claimUntil: number };

export interface EventsState {
  event: EventRecord | null;
  progress: EventProgress | null;
  next: { id: string; name: string; start: number } | null;
  leftover: LeftoverEvent | null;
  /** The event is shown to its makers only, before it starts. */
  preview: boolean;
  serverNow: number;
  /** The device's clock when the answer came. */
  at: number;
  /** For how long the answer is fresh, in ms. */
  ttl: number;
}
