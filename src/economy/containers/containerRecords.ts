/** The containers as the server tells them. It owns their timers, prices and contents; the game only shows them. */
import { MINUTE_MS } from '@/base/durations';

export const SPEED_UP = { leastGold: 10, defaultRate: 3 } as const;

/** Only a run of at least so far brings one. */
export const VALID_RUN = { km: 1 } as const;

export type ContainerTier = 'mochila' | 'caixote' | 'container' | 'cheio';
export type ContainerState = 'idle' | 'opening' | 'ready';

/** Known before the opening: gold in any case, and one of the items or `alt` gold in its place. */
export interface ContainerContents {
  gold?: number;
  alt?: number;
  options?: { id: string; name: string }[];
}

export interface ContainerRecord {
  id: string;
  r: ContainerTier;
  name: string;
  rarity: string;
  state: ContainerState;
  /** Milliseconds still to wait when the answer was made. */
  left: number;
  total: number;
  /** "Passe" for one that was won in the season pass and takes no bay. */
  from: string;
  /** Absent where the contents are drawn at the opening. */
  contents?: ContainerContents;
}

export interface ContainerDropRules {
  slots: number;
  /** Everybody has the same daily schedule and known contents, in place of chance. */
  fixed: boolean;
  minDistance: number;
  chance?: number;
  pity?: number;
  dayMax?: number;
}

export interface ContainerTierInfo {
  id: ContainerTier;
  name: string;
  /** Its share of the drops, where they are drawn. */
  pct?: number;
  minutes: number;
  hours: number;
  /** Gold for each started minute of a speed-up. */
  rate: number;
  /** When it drops, where that is fixed. */
  when?: string;
  contents: { label: string; pct?: number }[];
}

export interface ContainersInfo {
  drop: ContainerDropRules;
  rarities: ContainerTierInfo[];
  free: string;
  dupe: string;
}

/** No `day` once the day's drops are done. */
export interface NextDrop {
  day?: { r: ContainerTier; run: number; left: number };
}

/** Opening by rewarded video. While it is there, the speed-up for gold is hidden. */
export interface ContainerAdConfig {
  /** No video offer on this device. */
  ios: boolean;
  /** The player bought the ads away, and opens without watching. */
  skip: boolean;
  perDay: number;
  left: number;
}

export interface ContainerPrizeItem {
  /** A `dupe` was owned already and became gold. */
  kind: 'gold' | 'dupe' | 'item';
  amount?: number;
  id?: string;
  name?: string;
  cat?: string;
  /** The piece lies in the trunk until the player picks its car. */
  tk?: boolean;
}

/** A kind of prize that only a newer server knows is taken for an item. */
export const isGold = ({ kind }: ContainerPrizeItem): boolean => kind === 'gold' || kind === 'dupe';

export interface ContainerOpenResult {
  r: ContainerTier;
  name: string;
  rarity: string;
  items: ContainerPrizeItem[];
  /** The day's limit cut the gold. */
  capped?: boolean;
}

/** Its wait may have ended since the server made the list. */
export function isReady({ state, left }: Pick<ContainerRecord, 'state' | 'left'>): boolean {
  return state === 'ready' || (state === 'opening' && left <= 0);
}

/** Gold to finish a wait at once: each started minute counts. */
export function speedUpCost(leftMs: number, ratePerMinute: number): number {
  return leftMs <= 0 ? 0 : Math.max(SPEED_UP.leastGold, Math.ceil(leftMs / MINUTE_MS) * ratePerMinute);
}
