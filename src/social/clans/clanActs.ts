/** What the clans' pages ask the server for. Acts run one at a time, and each brings the player's whole standing. */
import type { BodyOf } from '@/account/accountUser';
import { friends } from '@/account/api/company/social';
import { registerTexts, tr } from '@/shell/text/texts';
import { chatFetch } from '../chat/chatFetch';
import { syncChannels } from '../community/channels/channelSet';
import { refreshClan, takeMine } from '../community/communityState';
import type { CommunityPanel } from '../community/panel/CommunityPanel';

registerTexts({
  'soc.cm.failNow': 'Não deu agora.',
  'soc.cm.clanNotFound': 'Clã não encontrado.',
});

export type ClanAct = Exclude<BodyOf<'POST /api/clan'>, { act: 'list' | 'view' }>;

/** After these the ranking shows other numbers, or other buttons. */
const CHANGE_RANKING: readonly ClanAct['act'][] = ['join', 'cancel', 'leave'];

/** @param keepsPane the caller decides itself what is shown next */
export async function clanAct(panel: CommunityPanel, body: ClanAct, { keepsPane = false } = {}): Promise<void> {
  const { ui } = panel;
  const { player } = ui;
  const { clans } = player;
  const reply = await clans.act.run(() => chatFetch(ui.game.account, 'POST /api/clan', body));
  if (!reply || ui.player !== player) return;
  if (!reply.ok || !('cost' in reply)) {
    panel.say((!reply.ok && reply.error) || tr('soc.cm.failNow'), 'bad');
    // Another device may have brought the player into a clan, or out of one.
    return refreshClan(ui, 0);
  }
  takeMine(ui, reply);
  if (reply.msg) panel.say(reply.msg);
  if (!keepsPane) followAct(panel, body.act);
  if (ui.pane === 'profile' && clans.viewClan?.id === reply.clan?.id) clans.viewClan = reply.clan;
  syncChannels(ui);
  panel.draw();
}

function followAct({ ui }: CommunityPanel, act: ClanAct['act']): void {
  const { clans, mine } = ui.player;
  const clan = mine?.clan ?? null;
  if (act === 'join' || act === 'inv-accept') ui.pane = clan ? 'chat' : 'hub';
  else if (act === 'cancel' || act === 'leave') ui.pane = 'hub';
  else if (ui.pane === 'profile') clans.viewClan = clan;
  if (CHANGE_RANKING.includes(act)) clans.clanList = null;
}

/** The week's ranking, or the clans in it that the text finds. */
export async function loadClans(panel: CommunityPanel, text: string): Promise<void> {
  const { ui } = panel;
  const { clans } = ui.player;
  const q = text.trim();
  clans.clanQuery = q;
  const reply = await chatFetch(ui.game.account, 'POST /api/clan', { act: 'list', q });
  // Another search may have been faster.
  if (clans.clanQuery !== q) return;
  clans.clanList = reply.ok && 'clans' in reply ? reply.clans : [];
  panel.clans.follow();
}

export async function viewOther(panel: CommunityPanel, id: number): Promise<void> {
  const { ui } = panel;
  const { player } = ui;
  const { clans, mine } = player;
  if (mine?.clan?.id === id) clans.viewClan = mine.clan;
  else {
    const reply = await chatFetch(ui.game.account, 'POST /api/clan', { act: 'view', id });
    if (ui.player !== player || !ui.openNow || ui.tab !== 'clan') return;
    if (!reply.ok || !('clan' in reply) || !reply.clan) {
      panel.say((!reply.ok && reply.error) || tr('soc.cm.clanNotFound'), 'bad');
      return;
    }
    clans.viewClan = reply.clan;
  }
  ui.pane = 'profile';
  panel.draw();
}

export async function loadFriends(panel: CommunityPanel): Promise<void> {
  const { game, player } = panel.ui;
  const view = await friends(game.account);
  player.clans.friendsCache = typeof view === 'string' ? [] : view.friends.map(({ name }) => name);
  panel.clans.follow();
}
