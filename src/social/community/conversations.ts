/** The conversations with friends: which there are, which one is open, and what is new in them. */
import { NO_SUCH_ROUTE } from '@/account/client/missingRoute';
import { registerTexts, tr } from '@/shell/text/texts';
import { chatFetch } from '../chat/chatFetch';
import type { DmEntry } from '../chat/chatRecords';
import type { CommunityUi } from './CommunityUi';
import { syncChannels } from './channels/channelSet';
import { paintBadge } from './menu/menuBadges';

registerTexts({ 'soc.cm.dmSoon': 'As conversas com amigos chegam na próxima atualização do servidor.' });

/** After a failure the list is not asked for so soon. */
const PUT_OFF_MS = 300_000;

const isListShown = ({ openNow, tab, player }: CommunityUi): boolean => openNow && tab === 'dm' && !player.dms.peer;

export async function loadDm(ui: CommunityUi): Promise<void> {
  const { player, game } = ui;
  const { dms } = player;
  if (!player.name) return;
  dms.askedAt = performance.now();
  const reply = await chatFetch(game.account, 'GET /api/dm');
  if (ui.player !== player) return;
  if (reply.ok) {
    dms.list = reply.list.filter(({ name }) => !player.isBlocked(name));
    dms.unread = dms.list.filter(({ u, ch }) => u > 0 && !ui.isShown(ch)).length;
    const isNews = reply.mn > dms.mentions;
    dms.mentions = reply.mn;
    if (isNews && !ui.openNow && ui.isMenuShown) void ui.checkMentions();
  } else {
    dms.fault = reply.status === NO_SUCH_ROUTE ? tr('soc.cm.dmSoon') : reply.error;
    dms.list ??= [];
    dms.askedAt += PUT_OFF_MS;
  }
  paintBadge(ui);
  if (isListShown(ui)) ui.panel?.draw();
}

export function openDm(ui: CommunityUi, name: string): void {
  const { dms, channels } = ui.player;
  const peer = dms.list?.find((entry) => entry.name.toLowerCase() === name.toLowerCase());
  if (!peer) return;
  dms.peer = peer;
  const channel = channels.get(peer.ch);
  if (channel) channel.replyTo = null;
  syncChannels(ui);
  ui.panel?.draw();
  ui.panel?.focusComposer();
}

/** Back to the list, which has moved on meanwhile. */
export function leaveDm(ui: CommunityUi): void {
  ui.player.dms.peer = null;
  syncChannels(ui);
  if (ui.openNow && ui.tab === 'dm') ui.panel?.draw();
  void loadDm(ui);
}

export async function dmSeen(ui: CommunityUi, peer: DmEntry): Promise<void> {
  const { player, game } = ui;
  peer.u = 0;
  const reply = await chatFetch(game.account, 'POST /api/dm', { act: 'seen', name: peer.name });
  if (ui.player !== player) return;
  if (reply.ok) player.dms.unread = reply.unread;
  paintBadge(ui);
}
