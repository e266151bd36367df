/**
 * The community as the rest of the game knows it: the channels of the signed-in player, which stay connected in the
 * menu and count what is new, and the panel over them, which is downloaded when it is first opened.
 */
import { askTerms, termsOk } from '@/account/terms/termsGate';
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { isNewPlayer } from '@/core/gameQueries';
import { signInPending } from '@/garage/look/shownLook';
import type { ScreenName } from '@/hud/HudSlots';
import type { ChatEvent } from '../chat/ChatConn';
import { blockAct } from './blocking';
import type { CallAnswer } from './CommunityPlayer';
import { CommunityPlayer } from './CommunityPlayer';
import type { ChatChannel } from './channels/ChatChannel';
import { onChatEvent } from './channels/channelEvents';
import { recheckLocks, syncChannels } from './channels/channelSet';
import { type ConvoyCall, callConvoy, callQueue, endQueueCall, type QueueCall } from './chatCalls';
import { refreshMeta } from './communityState';
import { loadDm } from './conversations';
import { paintPeek } from './menu/chatPeek';
import { checkMentions } from './menu/mentionNews';
import { paintBadge } from './menu/menuBadges';
import { startTick, tick } from './menu/menuTick';

export type CommunityTab = 'global' | 'clan' | 'dm' | 'influ';
export type ClanPane = 'hub' | 'chat' | 'create' | 'profile' | 'invite';

export class CommunityUi {
  player = new CommunityPlayer('', '');
  tab: CommunityTab = 'global';
  /** What the clan's tab shows. */
  pane: ClanPane = 'hub';
  openNow = false;
  /** Since when nobody could see the lobby, on the page's clock; 0 while somebody can. */
  hiddenAt = 0;
  /** When the channels that the player may not write in were last asked again, and the clan. */
  lockCheckAt = 0;
  clanFreshAt = -Infinity;

  private readonly panelScreen = lazyUi(
    () => import('./panel/CommunityPanel'),
    ({ CommunityPanel }) => new CommunityPanel(this),
  );

  constructor(readonly game: Game) {
    startTick(this);
  }

  /** Null until it is first opened. */
  get panel() {
    return this.panelScreen.inst ?? null;
  }

  /** The channel of the tab that is chosen; empty where there is none. */
  get curCh(): string {
    if (this.tab === 'dm') return this.player.dms.peer?.ch ?? '';
    return this.tab === 'clan' ? this.player.clanCh : this.tab;
  }

  get channel(): ChatChannel | undefined {
    return this.player.channels.get(this.curCh);
  }

  /** Whether its messages are on screen. */
  isShown(ch: string): boolean {
    return this.openNow && ch !== '' && ch === this.curCh && (this.tab !== 'clan' || this.pane === 'chat');
  }

  /** Between races, on whichever screen. */
  get canOpen(): boolean {
    const { state, online } = this.game;
    return state === 'menu' && !online.match;
  }

  /** The lobby itself is on screen, and its player is past the first run. */
  get isMenuShown(): boolean {
    return this.canOpen && this.game.hud.current === 'menu' && !isNewPlayer(this.game);
  }

  isOpen(): boolean {
    return this.openNow;
  }

  async open(tab?: CommunityTab): Promise<void> {
    const { account, tips } = this.game;
    // What a stored session has accepted is not known yet. The channels ask for what is missing.
    const isAccepted = signInPending(this.game) || termsOk(account);
    if (!this.canOpen || (!isAccepted && !(await askTerms(account)))) return;
    const panel = await this.panelScreen.fetch();
    if (!panel || !this.canOpen) return;
    this.tab = tab ?? this.tab;
    if (tab === 'clan' && this.player.clanCh) this.pane = 'chat';
    tips.leaveMenu();
    // Both have moved on since, and whoever types "@" is offered their friends.
    this.player.clans.clanList = null;
    void loadDm(this);
    panel.show();
    this.openNow = true;
    recheckLocks(this);
    syncChannels(this);
    panel.draw();
    panel.focusComposer();
    paintPeek(this);
    void refreshMeta(this);
  }

  /** At a message of any channel. */
  async openAt(ch: string, id: string): Promise<void> {
    const isClan = ch.startsWith('clan-');
    if (isClan) this.pane = 'chat';
    await this.open(isClan ? 'clan' : ch === 'influ' ? 'influ' : 'global');
    this.player.dms.mentions = 0;
    paintBadge(this);
    if (id) this.panel?.goToSoon(id);
  }

  close(): void {
    if (!this.openNow) return;
    this.openNow = false;
    this.panel?.hide();
    syncChannels(this);
    paintBadge(this);
    paintPeek(this);
  }

  isBlocked(name: string): boolean {
    return this.player.isBlocked(name);
  }

  /**
   * Without a word when it works; answers what went wrong, if anything. It may be the first thing that is asked of the
   * community, in the middle of a race.
   */
  block(name: string): Promise<string> {
    this.follow();
    return blockAct(this, name, 'block', { isQuiet: true });
  }

  /** Others into the queue in which the player waits. */
  callQueue(call: QueueCall): Promise<CallAnswer> {
    return callQueue(this, call);
  }

  /** The player no longer waits in the queue that they have called others into. */
  endQueueCall(): void {
    endQueueCall(this);
  }

  /** Anybody into the player's party. */
  callConvoy(call: ConvoyCall): Promise<CallAnswer> {
    return callConvoy(this, call);
  }

  /** The setting for the card in the menu has changed. */
  syncPeek(): void {
    paintPeek(this);
  }

  /** The panel lies over the menu, and goes with it. */
  followScreen(screen: ScreenName): void {
    if (screen !== 'menu') this.close();
    this.follow();
  }

  /** Another screen, or another player: the channels must not wait for the next tick. */
  follow(): void {
    tick(this);
  }

  hear(channel: ChatChannel, event: ChatEvent): void {
    onChatEvent(this, channel, event);
  }

  checkMentions(): Promise<void> {
    return checkMentions(this);
  }
}
