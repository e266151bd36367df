/** The player's chat settings, blocks and clan, as the server last told them. */
import { chatFetch } from '../chat/chatFetch';
import type { ChatSettings } from '../chat/chatRecords';
import type { ClanState } from '../clans/clanRecords';
import type { CommunityPlayer } from './CommunityPlayer';
import type { CommunityUi } from './CommunityUi';
import { askStandings, syncChannels } from './channels/channelSet';
import { paintBadge } from './menu/menuBadges';

const CLAN_GAP_MS = 6000;

export function takeSettings(player: CommunityPlayer, settings: ChatSettings): void {
  player.settings = settings;
  player.blocks = new Set(settings.blocks.map((name) => name.toLowerCase()));
}

/** Asks for all of it, and draws what has come. */
export async function refreshMeta(ui: CommunityUi): Promise<void> {
  const { player, game } = ui;
  if (!player.name) return;
  const [chat, clan] = await Promise.all([
    chatFetch(game.account, 'GET /api/chat'),
    chatFetch(game.account, 'GET /api/clan'),
  ]);
  if (ui.player !== player) return;
  if (chat.ok) {
    takeSettings(player, chat.chat);
    player.dms.unread = chat.chat.dm;
  }
  if (clan.ok) takeMine(ui, clan);
  syncChannels(ui);
  if (ui.openNow) ui.panel?.draw();
  paintBadge(ui);
}

/** The clan by itself, which others change too: members, requests, points. */
export async function refreshClan(ui: CommunityUi, gapMs = CLAN_GAP_MS): Promise<void> {
  const { player, game } = ui;
  const now = performance.now();
  if (!player.name || player.clans.act.busy || now - ui.clanFreshAt < gapMs) return;
  ui.clanFreshAt = now;
  const reply = await chatFetch(game.account, 'GET /api/clan');
  if (!reply.ok || ui.player !== player || player.clans.act.busy) return;
  const before = player.clanCh;
  takeMine(ui, reply);
  paintBadge(ui);
  if (!ui.openNow || ui.tab !== 'clan') return;
  if (player.clanCh === before) ui.panel?.clans.follow();
  else ui.panel?.draw();
}

/** Another clan brings another channel, and another chip before the player's name in all of them. */
export function takeMine(ui: CommunityUi, mine: ClanState): void {
  const { player } = ui;
  const isFirst = player.mine === null;
  const before = player.clanCh;
  player.mine = mine;
  if (player.settings) player.settings.clan = mine.clan && badgeOf(mine.clan);
  const isChanged = player.clanCh !== before;
  if (isChanged) {
    syncChannels(ui);
    askStandings(player);
  }
  if (ui.tab === 'clan' && (isFirst || isChanged)) ui.pane = mine.clan ? 'chat' : 'hub';
}

const badgeOf = ({ id, name, tag, color, icon }: NonNullable<ClanState['clan']>) => ({ id, name, tag, color, icon });
