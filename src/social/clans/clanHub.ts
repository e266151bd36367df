/** The clans' page: the player's own or the way to one, their invitations, and the ranking of the week with its search. */
import { html, type Markup } from '@/base/dom/html';
import { skeletonHtml } from '@/shell/menu/skeletons';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { clanTitleHtml, mineBarHtml } from './clanBar';
import { clanEmblemHtml } from './clanEmblems';
import type { ClanInvite, ClanListEntry, ClanState } from './clanRecords';

// Builds the hub out of a fixed frame and three blocks: the player's own clan or an invitation to
// found one, the invitations received, and the ranking. `ClanPanes` draws the frame first and then
// puts each block in the element with its id. All of it is computed from the arguments, without
// state of its own. The buttons carry their action in `data-cm` and their clan in `data-id`, which
// is how a press finds its way back to `ClanPanes`.
registerTexts({
  'soc.cm.heroTitle': 'Crie seu clã',
  'soc.cm.heroText': 'Junte sua equipe, tenha um chat só de vocês e suba no ranking semanal de clãs.',
  'soc.cm.create': 'Criar',
  'soc.cm.invForYou': 'Convites para você',
  'soc.cm.invBy': '{by} chamou você · {n}/{max}',
  'soc.cm.join': 'Entrar',
  'soc.cm.decline': 'Recusar',
  'soc.cm.weekRank': 'Ranking da semana',
  'soc.cm.weekRankSub': 'pontos = distância das corridas dos membros',
  'soc.cm.searchPh': 'Buscar clã pelo nome ou tag',
  'soc.cm.searchAria': 'Buscar clã',
  'soc.cm.search': 'Buscar',
  'soc.cm.loading': 'Carregando…',
  'soc.cm.noClanName': 'Nenhum clã com esse nome.',
  'soc.cm.noClanYet': 'Nenhum clã ainda. Que tal criar o primeiro?',
  'soc.cm.yourClan': 'Seu clã',
  'soc.cm.cancelReq': 'Cancelar pedido',
  'soc.cm.ask': 'Pedir',
  'soc.cm.join.open': 'Aberto',
  'soc.cm.join.request': 'Por pedido',
  'soc.cm.join.invite': 'Só convite',
});

/**
 * Placeholder rows shown while the ranking is still null.
 */
const SKELETON_ROWS = 4;

/** What stays while the rest is drawn anew, so that nobody loses what they are typing. */
export function hubFrame(): Markup {
  // Takes no arguments, so new data cannot change its markup and the search field survives. The
  // three empty elements carry the ids used as keys in `pageOf`. The last search is not written
  // here: `begin` puts it into the field when the page opens.
  return html`<div id="cl-mine"></div>
    <div id="cl-invites"></div>
    <section class="cl-part">
      <h3>${tr('soc.cm.weekRank')} <small>${tr('soc.cm.weekRankSub')}</small></h3>
      <form id="cm-search" role="search">
        <input class="field" id="cl-query" name="q" maxlength="20" placeholder="${tr('soc.cm.searchPh')}" aria-label="${tr('soc.cm.searchAria')}" autocomplete="off" enterkeyhint="search">
        <button type="submit" class="btn">${tr('soc.cm.search')}</button>
      </form>
      <ol id="cm-clanlist"></ol>
    </section>`;
}

export function ownHtml({ clan, cost }: ClanState): Markup {
  // With a clan the row leads to its chat. Without one the founding is advertised, with its price
  // on the button.
  if (clan) return mineBarHtml(clan);
  return html`<div class="cl-hero">
    ${clanEmblemHtml('violet', 'wolf', 'lg')}
    <div><h3>${tr('soc.cm.heroTitle')}</h3><p>${tr('soc.cm.heroText')}</p></div>
    <button type="button" class="primary" data-cm="clan-create">${tr('soc.cm.create')} ${goldHtml(cost)}</button>
  </div>`;
}

/**
 * Also used by the founding form, so the price looks the same on both buttons.
 */
export const goldHtml = (amount: number): Markup =>
  html`<span class="amt"><i class="coin"></i>${fmtInt(amount)}</span>`;

export function invitesHtml({ invites, max }: ClanState): Markup {
  // Leaves out the heading too, so the section disappears with the last invitation.
  if (invites.length === 0) return html``;
  // The size limit comes from the player's standing and is the same for each row; the invitation
  // itself supplies only the present number of members.
  const row = (invite: ClanInvite) => {
    const { id, color, icon, by, n } = invite;
    return html`<li class="row">
      ${clanEmblemHtml(color, icon, 'sm')}
      <span>${clanTitleHtml(invite)}<small>${tr('soc.cm.invBy', { by, n, max })}</small></span>
      <span class="cl-tools">
        <button type="button" class="btn" data-cm="inv-accept" data-id="${id}">${tr('soc.cm.join')}</button>
        <button type="button" class="cv-sec" data-cm="inv-decline" data-id="${id}">${tr('soc.cm.decline')}</button>
      </span>
    </li>`;
  };
  return html`<section class="cl-part"><h3>${tr('soc.cm.invForYou')}</h3><ul>${invites.map(row)}</ul></section>`;
}

/**
 * Null and empty differ: null is a ranking still on its way and shows placeholders, an empty array
 * is a finished answer without clans. Its wording then depends on whether something was searched
 * for.
 */
export function clanListHtml(list: readonly ClanListEntry[] | null, mine: ClanState, query: string): Markup {
  if (!list) return skeletonHtml(SKELETON_ROWS, 'row', 'li', tr('soc.cm.loading'));
  if (list.length === 0) return html`<li class="nothing">${tr(query ? 'soc.cm.noClanName' : 'soc.cm.noClanYet')}</li>`;
  return html`${list.map((entry) => rankRow(entry, mine))}`;
}

function rankRow(entry: ClanListEntry, mine: ClanState): Markup {
  const { id, pos, pts, color, icon, n, join } = entry;
  // Without a clan of one's own the left side is undefined, which equals no id, so no row is
  // marked.
  const isOwn = mine.clan?.id === id;
  // The first three places stand out only once they have points. Place 2 with 120 points gets
  // `top2`; place 2 with 0 points gets no such class, as at the start of a week without races.
  return html`<li class="row ${isOwn && 'me'} ${pos <= 3 && pts > 0 && `top${pos}`}">
    <span class="num">${pos}</span>
    <button type="button" class="cl-open" data-cm="clan-view" data-id="${id}">
      ${clanEmblemHtml(color, icon, 'sm')}
      <span>${clanTitleHtml(entry)}<small>${n}/${mine.max} · ${tr(`soc.cm.join.${join}`)}</small></span>
    </button>
    <span class="cl-end"><span class="num">${fmtInt(pts)} <small>pts</small></span>${rankAction(entry, mine)}</span>
  </li>`;
}

/**
 * The order decides. One's own clan comes first, then a pending request, which would otherwise
 * offer to ask again, and then joining. Joining needs a free place: with a `max` of 30, a clan of
 * 29 shows the button and one of 30 does not. Whoever already has a clan gets no button on the
 * others, only the label for those open by invitation.
 */
function rankAction({ id, n, join }: ClanListEntry, { clan, requests, max }: ClanState): Markup {
  const button = (act: string, key: TextKey) =>
    html`<button type="button" class="btn" data-cm="${act}" data-id="${id}">${tr(key)}</button>`;
  if (clan?.id === id) return pillHtml('soc.cm.yourClan');
  if (!clan && requests.includes(id)) return button('clan-cancel', 'soc.cm.cancelReq');
  // Both wordings send the same act; only the label tells whether entry is open or has to be asked
  // for.
  if (!clan && n < max && join !== 'invite') return button('clan-join', join === 'open' ? 'soc.cm.join' : 'soc.cm.ask');
  return join === 'invite' ? pillHtml('soc.cm.join.invite') : html``;
}

/**
 * A label without `data-cm`, so pressing it does nothing.
 */
export const pillHtml = (key: TextKey): Markup => html`<span class="cl-pill">${tr(key)}</span>`;
