/**
 * The community's pulse for as long as the page lives. It follows who plays and where they are: it lets go of the last
 * player's channels, closes all of them for a race, and asks for news in the menu.
 */
import { nearestBeat } from '@/shell/serverBeat';
import { onLangChange } from '@/shell/text/texts';
import { CommunityPlayer } from '../CommunityPlayer';
import type { CommunityUi } from '../CommunityUi';
import { recheckLocks, syncChannels } from '../channels/channelSet';
import { refreshClan, refreshMeta } from '../communityState';
import { loadDm } from '../conversations';
import { paintPeek } from './chatPeek';
import { paintBadge } from './menuBadges';

const MS = { first: 800, tick: 1500, conversations: 90_000, mentions: 2500, clan: 12_000, locks: 30_000 } as const;

export function startTick(ui: CommunityUi): void {
  setTimeout(() => tick(ui), MS.first);
  setInterval(() => tick(ui), MS.tick);
  document.addEventListener('visibilitychange', () => tick(ui));
  onLangChange(() => {
    paintPeek(ui);
    if (ui.openNow) ui.panel?.draw();
  });
}

export function tick(ui: CommunityUi): void {
  followPlayer(ui);
  followEyes(ui);
  if (!ui.canOpen) ui.close();
  syncChannels(ui);
  paintBadge(ui);
  paintPeek(ui);
  if (ui.player.name) askForNews(ui);
}

/** A lobby that was left alone has faded, and shows no more of the chat than a hidden page. */
function followEyes(ui: CommunityUi): void {
  const isSeen = !document.hidden && !ui.game.menuIdle.idle;
  if (isSeen) ui.hiddenAt = 0;
  else ui.hiddenAt ||= performance.now();
}

function followPlayer(ui: CommunityUi): void {
  const { user, playerKey } = ui.game.account;
  const name = user?.name ?? '';
  if (name === ui.player.name) return;
  const { channels } = ui.player;
  ui.player = new CommunityPlayer(name, playerKey);
  ui.pane = 'hub';
  for (const { conn } of channels.values()) conn.reset();
  ui.panel?.closeSheet();
  void refreshMeta(ui);
  if (ui.openNow) ui.panel?.draw();
}

function askForNews(ui: CommunityUi): void {
  const { openNow, isMenuShown, tab, player } = ui;
  const now = performance.now();
  if (isMenuShown && !document.hidden && now > nearestBeat(player.dms.askedAt + MS.conversations)) void loadDm(ui);
  const { mentionNews } = player;
  if (isMenuShown && !openNow && !mentionNews.checked && now >= mentionNews.nextAt) {
    mentionNews.checked = true;
    setTimeout(() => ui.player === player && void ui.checkMentions(), MS.mentions);
  }
  if (openNow && tab === 'clan' && player.clanCh) void refreshClan(ui, MS.clan);
  if (openNow && now - ui.lockCheckAt > MS.locks) recheckLocks(ui);
}
