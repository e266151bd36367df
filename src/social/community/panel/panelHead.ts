/** The words at the head of the panel: where the player is, and who else is there. */
import { html, type Markup } from '@/base/dom/html';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { CommunityUi } from '../CommunityUi';
import { USUAL_PAUSE_MS } from '../channels/ChatChannel';

registerTexts({
  'soc.cm.community': 'Comunidade',
  'soc.cm.team': 'Equipe',
  'soc.cm.friends': 'Amigos',
  'soc.cm.influ': 'Influenciadores',
  'soc.cm.dmKicker': 'Conversa com amigo',
  'soc.cm.createClan': 'Criar clã',
  'soc.cm.clans': 'Clãs',
  'soc.cm.slow': 'Modo lento',
  'soc.cm.inChat': '{num} no chat',
  'soc.cm.connecting': 'Conectando…',
});

/**
 * Reads the state and changes nothing, so it can be called at every drawing of the head.
 */
export function panelTitle(ui: CommunityUi): { title: string; kicker: string } {
  const { tab, player } = ui;
  const { peer } = player.dms;
  if (tab === 'clan') {
    // The kicker keeps the tag of the player's own clan, even while the title names another clan
    // whose profile is open.
    const tag = player.mine?.clan?.tag;
    return { title: clanTitle(ui), kicker: tag ? `${tr('soc.cm.team')} [${tag}]` : tr('soc.cm.team') };
  }
  if (tab === 'dm') {
    // Without a peer this is the list of friends. Picking the tab clears the peer, so the title
    // then falls back from the friend's name to the general word.
    return { title: peer?.name ?? tr('soc.cm.friends'), kicker: tr(peer ? 'soc.cm.dmKicker' : 'soc.cm.community') };
  }
  return { title: tab === 'influ' ? tr('soc.cm.influ') : 'Global', kicker: tr('soc.cm.community') };
}

function clanTitle({ pane, player }: CommunityUi): string {
  const { mine, clans } = player;
  if (pane === 'create') return tr('soc.cm.createClan');
  // Panes other than chat and profile have no clan to name and get the general title, as does a
  // clan that has not arrived yet.
  const shown = pane === 'chat' ? mine?.clan : pane === 'profile' ? clans.viewClan : null;
  return shown?.name ?? tr('soc.cm.clans');
}

/** Nothing where there is nobody to talk to. */
export function liveHtml(ui: CommunityUi): Markup {
  const { channel } = ui;
  if (!channel || !ui.isShown(ui.curCh)) return html``;
  // The order matters: a channel that is not connected says so first, whatever pause or head count
  // it still holds.
  if (!channel.conn.on) return html`<span class="live is-off">${tr('soc.cm.connecting')}</span>`;
  // A pause equal to the usual one is not slow; only a longer one replaces the number of people.
  if (channel.slow > USUAL_PAUSE_MS) return html`<span class="live is-slow">${tr('soc.cm.slow')}</span>`;
  return html`<span class="live">${tr('soc.cm.inChat', { num: fmtNumber(channel.online) })}</span>`;
}
