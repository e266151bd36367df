/**
 * The trunk of the car in the garage: its lid swings open over what the player owns, and a sheet lists it. From here
 * the player also reaches the containers. The lid and the camera move by `trunkMotion`, the sheet is drawn by
 * `trunkSheet`, and the containers' room is laid over both by `roomLayer`.
 */
import { elById } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import type { ContainersPanel } from '@/economy/containers/ContainersPanel';
import { refreshContainers } from '@/economy/containers/containersView';
import { containersOn } from '@/economy/luckGate';
import { addScreen, showScreen } from '@/hud/Hud';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { warmStage } from '@/scenery/stages/stageHold';
import { switchOn } from '@/shell/launch/launchSwitches';
import { askForContainers } from './containerWatch';
import { closePick } from './lists/carPick';
import { type OwnedPart, ownedBodyParts } from './lists/ownedParts';
import { buildTrunkInventory, type ShopNames, type TrunkInventory } from './lists/trunkInventory';
import { closeRoom, openRoom } from './roomLayer';
import markup from './trunk.lazy.html?raw';
import { beginClosing, beginOpening, cropScene, endMotion, loadInterior, TrunkMotion } from './trunkMotion';
import { bindSheet, drawSheet, loadNames } from './trunkSheet';
import { NO_STUFF, type TrunkStuff, type TrunkTab } from './trunkStuff';
import './trunk.lazy.css';

/** Once the room has faded in, nothing of the scene can be seen through it. */
const ROOM_OPAQUE_AFTER_MS = 320;

export class TrunkController {
  readonly root = mountMarkup(markup);
  readonly body = elById('trunk-body');
  readonly chips = elById('trunk-chips');

  phase: 'closed' | 'opening' | 'open' | 'closing' = 'closed';
  readonly motion = new TrunkMotion();

  /** The chosen tab of the classic list; it outlives a visit. */
  tab: TrunkTab = 'pecas';
  /** What the list was last drawn from. */
  inv: TrunkInventory = { sections: [], containers: [], total: 0 };
  parts: OwnedPart[] = [];
  stuff: TrunkStuff = NO_STUFF;
  /** Whose things they are. */
  shownTo = '';
  names: ShopNames = new Map();
  /** The dialog that asks for a car. */
  pick: HTMLElement | null = null;

  /** The containers' panel outlives the room, and forgets one player's list when another comes. */
  containers: ContainersPanel | null = null;
  room: HTMLElement | null = null;
  roomAt = 0;
  /** Where the room leads back to, when the player came for it alone. */
  exitTo: (() => void) | null = null;

  constructor(readonly game: Game) {
    addScreen(game.hud, 'trunk', this.root);
    bindSheet(this);
  }

  get isOpen(): boolean {
    return this.phase !== 'closed';
  }

  /** The scene behind needs neither steps nor pictures. */
  get coversScene(): boolean {
    return this.room !== null && performance.now() - this.roomAt > ROOM_OPAQUE_AFTER_MS;
  }

  /** The garage has opened: what lies in the trunk is downloaded, to be there when the lid opens. */
  prepare(): void {
    void askForContainers(this.game);
    void loadInterior(this);
  }

  open(): void {
    const { game } = this;
    if (this.isOpen || !switchOn('portamalas') || game.hud.current !== 'garage') return;
    if (containersOn()) warmStage('containers');
    this.phase = 'opening';
    this.root.classList.remove('shown');
    showScreen(game.hud, 'trunk');
    void loadNames(this);
    this.renderList();
    beginOpening(this);
  }

  /** Shuts the lid first, if it has opened at all. */
  close(): void {
    if (this.phase === 'closed' || this.phase === 'closing') return;
    this.root.classList.remove('shown');
    cropScene(this, false);
    if (!beginClosing(this)) this.finish();
  }

  forceClose(): void {
    if (this.isOpen) this.finish();
  }

  /** Straight into the containers' room; the lid stays shut behind it. */
  openContainers(exitTo: () => void): void {
    if (!containersOn()) return;
    this.open();
    if (!this.isOpen) return;
    clearTimeout(this.motion.startTimer);
    this.exitTo = exitTo;
    openRoom(this);
  }

  /** Back into the garage, at one of its tabs. */
  leaveTo(tab?: string): void {
    this.forceClose();
    if (tab) this.game.screens.garage.inst?.showTab(tab);
  }

  renderList(): void {
    const { user, playerKey } = this.game.account;
    this.shownTo = playerKey;
    this.inv = buildTrunkInventory(user, this.game.look, this.names);
    this.parts = ownedBodyParts(user, this.game.look);
    drawSheet(this);
  }

  /** After every new user record. What one player was asked does not stay for the next. */
  followAccount(): void {
    if (this.game.account.playerKey !== this.shownTo) closePick(this);
    if (this.isOpen) this.renderList();
  }

  /** For another player, and on another day, which brings new containers. */
  renewRoom(): void {
    if (this.room && this.containers) void refreshContainers(this.containers);
  }

  /** From any phase, at once. */
  finish(): void {
    const { game } = this;
    this.exitTo = null;
    endMotion(this);
    if (this.containers) void askForContainers(game, true);
    closeRoom(this, true);
    closePick(this);
    this.phase = 'closed';
    this.root.classList.remove('shown');
    cropScene(this, false);
    setGarageFocus(game.rig, null);
    showScreen(game.hud, 'garage');
  }
}
