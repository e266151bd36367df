/**
 * The body of the containers room: what the server last told about this player's containers, and what is open on the
 * screen. It outlives the room, so a return shows the last list at once. Its operations are the functions of the
 * modules beside it, with the panel first.
 */
import { OneAtATime } from '@/base/loading/OneAtATime';
import { timeLeft } from '@/base/timeLeft';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import {
  type ContainerAdConfig,
  type ContainerRecord,
  type ContainerState,
  type ContainersInfo,
  type ContainerTier,
  type NextDrop,
  SPEED_UP,
  speedUpCost,
} from './containerRecords';
import './containerTexts';

/** One card of the bay list, for the hall to stand a bay in. */
export interface BayDescriptor {
  /** The container's id, or `vazia:<index>` for a free bay. */
  key: string;
  r: ContainerTier | null;
  state: ContainerState | 'empty';
  /** The hall follows this element through scrolling and wrapping. */
  el: HTMLElement;
}

/** What floats out of an opened container. */
export interface RoomPrize {
  gold: boolean;
  /** The icon of the item that was won. */
  itemSvg: string | null;
}

export type PrizeSide = 'right' | 'bottom';

/** What the panel asks of the 3D hall behind the cards. */
export interface ContainersRoom {
  setBays(bays: BayDescriptor[]): void;
  hover(key: string | null): void;
  requestLayout(): void;
  /** @param side where the prize card stands, which changes when a phone is turned */
  reveal(key: string, tier: ContainerTier, prize: RoomPrize, seconds: number, side: () => PrizeSide): void;
  skip(): void;
  endReveal(immediate?: boolean): void;
  dispose(): void;
}

export class ContainersPanel {
  /** The body that it is mounted on; null while the room is closed. */
  el: HTMLElement | null = null;
  /** Where the hall's canvas stands. */
  sceneEl: HTMLElement | null = null;

  /** Whose list it is; empty for a guest. */
  player = '';
  list: ContainerRecord[] = [];
  info: ContainersInfo | null = null;
  next: NextDrop | null = null;
  cxAd: ContainerAdConfig | null = null;
  /** The older offer: a video speeds a container up, instead of opening it. */
  speedUpAd = false;
  /** When `list` came: the countdowns run from there. */
  stamp = 0;

  readonly act = new OneAtATime();
  /** The error line at the top. */
  msg = '';
  sheet: 'chances' | 'passe' | null = null;
  /** By container: `gold`, or the id of the item that the player chose. */
  readonly picks = new Map<string, string>();
  timer: ReturnType<typeof setInterval> | undefined;

  /** The opening that covers the room, and the timer of its prize card. */
  stage: HTMLElement | null = null;
  stageTimer: ReturnType<typeof setTimeout> | undefined;

  room3d: ContainersRoom | null = null;
  /** Whether the hall stands: `wait` until that is settled. */
  ready3d: 'wait' | 'yes' | 'no' = 'wait';
  /** Counts the loads of the hall, so that a late one is dropped. */
  loading = 0;

  constructor(readonly game: Game) {}

  /** Contents and schedule are known to everybody; nothing is drawn. */
  get fixed(): boolean {
    return this.info?.drop.fixed ?? (this.list.some(({ contents }) => contents) || switchOn('merito'));
  }
}

/** What the last player left here must not show to the next. Answers whether it is another one. */
export function followPlayer(panel: ContainersPanel): boolean {
  const { playerKey } = panel.game.account;
  if (playerKey === panel.player) return false;
  panel.player = playerKey;
  panel.list = [];
  panel.info = null;
  panel.next = null;
  panel.cxAd = null;
  panel.speedUpAd = false;
  panel.msg = '';
  panel.sheet = null;
  panel.picks.clear();
  return true;
}

/** For an answer that took its time: whether the player who asked is still the one who plays. */
export function stillPlays({ game, player }: ContainersPanel): boolean {
  return game.account.playerKey === player;
}

export function leftOf({ stamp }: ContainersPanel, { state, left, total }: ContainerRecord): number {
  if (state === 'idle') return total;
  return state === 'ready' ? 0 : timeLeft(left, stamp);
}

export function costOf(panel: ContainersPanel, record: ContainerRecord): number {
  const tier = panel.info?.rarities.find(({ id }) => id === record.r);
  return speedUpCost(leftOf(panel, record), tier?.rate ?? SPEED_UP.defaultRate);
}
