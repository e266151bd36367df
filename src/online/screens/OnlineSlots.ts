/** What the player can ask for on the online screens. The match flow fills these; the screens only call them. */
import type { PrivateRequest, RaceMode } from '../relay/relayRecords';

/** Opens a private room: the lobby of a race of that mode, or without one a free-roam room. */
export interface PrivateRoomRequest extends PrivateRequest {
  race?: RaceMode;
}

const unbound = (): void => undefined;

export class OnlineSlots {
  /** Back from the online screen. */
  onBack: () => void = unbound;
  /** Into the queue, or onto the free-roam road, as `game.queue.prefs` says. */
  onQueue: () => void = unbound;
  onCancel: () => void = unbound;
  onReady: (on: boolean) => void = unbound;
  onGarage: () => void = unbound;
  onParty: () => void = unbound;
  onMinimize: () => void = unbound;
  onCallGlobal: () => void = unbound;
  /** Whether the search can be folded into the queue bar. */
  canMinimize: () => boolean = () => false;

  onRoomStart: () => void = unbound;
  onRoomLeave: () => void = unbound;
  onRoomShare: () => void = unbound;
  onPrivCreate: (request: PrivateRoomRequest) => void = unbound;
  onPrivJoin: (room: number, password: string) => void = unbound;

  /** From the results. */
  onAgain: () => void = unbound;
  onMenu: () => void = unbound;

  /** From the queue bar. */
  onRestore: () => void = unbound;
  onCancelFolded: () => void = unbound;
  /** Every second while the bar runs. */
  onBarTick: () => void = unbound;
}
