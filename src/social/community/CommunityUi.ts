/**
 * The community as the rest of the game knows it: the channels of the signed-in player, which stay connected in the
 * menu and count what is new, and the panel over them, which is downloaded when it is first opened.
 */
import { askTerms, termsOk } from '@/account/terms/termsGate';
import { lazyUi } from '@/base/lazyUi';
import type { Game } from '@/core/Game';
import { blockAct } from './blocking';
import type { ChatChannel } from './ChatChannel';
import { CommunityPlayer } from './CommunityPlayer';
import { paintBadge } from './communityBadges';
import { clanChannel, recheckLocks, syncChannels } from './communityChannels';
import { refreshMeta } from './communityState';
import { startTick } from './menuTick';
import { paintPeek } from './chatPeek';

export const COMMUNITY_TABS = ['global', 'clan', 'dm', 'influ'] as const;
export type CommunityTab = (typeof COMMUNITY_TABS)[number];
export type ClanPane = 'hub' | 'chat' | 'create' | 'profile' | 'invite';

export class CommunityUi {
  player = new CommunityPlayer('');
  tab: CommunityTab = 'global';
  /** What the clan's tab shows. */
  pane: ClanPane = 'hub';
  openNow = false;
  /** When the channels that the player may not write in were last asked again, and the clan. */
  lockCheckAt = 0;
  clanFreshAt = 0;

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
    return this.tab === 'clan' ? clanChannel(this.player) : this.tab;
  }

  get channel(): ChatChannel | undefined {
    return this.player.channels.get(this.curCh);
  }

  /** Whether its messages are on screen. */
  isShown(ch: string): boolean {
    return this.openNow && ch !== '' && ch === this.curCh && (this.tab !== 'clan' || this.pane === 'chat');
  }

  /** The menu shows, and no match is on. */
  get canOpen(): boolean {
    const { state, online } = this.game;
    return state === 'menu' && !online.match;
  }

  isOpen(): boolean {
    return this.openNow;
  }

  async open(tab = this.tab): Promise<void> {
    const { account } = this.game;
    if (!this.canOpen) return;
    if (!termsOk(account) && !(await askTerms(account))) return;
    await this.panelScreen.fetch();
    if (!this.panel || !this.canOpen) return;
    this.tab = tab;
    this.openNow = true;
    recheckLocks(this);
    this.player.clans.clanList = null;
    this.panel.show();
    syncChannels(this, true);
    void refreshMeta(this);
    this.panel.draw();
    paintPeek(this);
  }

  /** At a message of any channel. */
  async openAt(ch: string, id: string): Promise<void> {
    if (ch.startsWith('clan-')) this.pane = 'chat';
    await this.open(ch === 'influ' ? 'influ' : ch.startsWith('clan-') ? 'clan' : 'global');
    this.player.dms.mentions = 0;
    paintBadge(this);
    if (id) this.panel?.goToSoon(id);
  }

  close(): void {
    if (!this.openNow) return;
    this.openNow = false;
    this.panel?.hide();
    syncChannels(this, true);
    paintBadge(this);
    paintPeek(this);
  }

  isBlocked(name: string): boolean {
    return this.player.isBlocked(name);
  }

  /** Without a word when it works. */
  async block(name: string): Promise<void> {
    await blockAct(this, name, 'block', true);
  }

  syncPeek(): void {
    paintPeek(this);
  }
}
