/** One clan: what it is, who drives for it, and what the player may do there. And the page that invites friends. */
import { clanChipHtml } from '@/account/tags/clanChip';
import { html, type Markup } from '@/base/dom/html';
import { fmtInt, fmtNumber } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { clanEmblemHtml } from './clanEmblems';
import { pillHtml } from './clanHub';
import type { ClanMember, ClanRecord, ClanState } from './clanRecords';
import { CLAN_INVITATION } from './clanRecords';

registerTexts({
  'soc.cm.teamChat': 'Chat da equipe',
  'soc.cm.clans': 'Clãs',
  'soc.cm.clan': 'Clã',
  'soc.cm.stDrivers': 'pilotos',
  'soc.cm.stWeekPts': 'pts na semana',
  'soc.cm.stWeek': 'na semana',
  'soc.cm.full': 'Cheio',
  'soc.cm.joinClan': 'Entrar no clã',
  'soc.cm.askJoin': 'Pedir para entrar',
  'soc.cm.inviteFriends': 'Convidar amigos',
  'soc.cm.edit': 'Editar',
  'soc.cm.joinReqs': 'Pedidos para entrar',
  'soc.cm.accept': 'Aceitar',
  'soc.cm.membersTitle': 'Pilotos <small>ranking da semana</small>',
  'soc.cm.role.lider': 'Líder',
  'soc.cm.role.sub': 'Sub-líder',
  'soc.cm.role.membro': 'Membro',
  'soc.cm.passLead': 'Passar líder',
  'soc.cm.kick': 'Tirar',
  'soc.cm.leaveClan': 'Sair do clã',
  'soc.cm.inviteTo': 'Convidar amigos para [{tag}]',
  'soc.cm.invited': 'Convidado',
  'soc.cm.invite': 'Convidar',
  'soc.cm.loadingFriends': 'Carregando amigos…',
  'soc.cm.allFriendsIn':
    'Todos os seus amigos já estão no clã (ou você ainda não tem amigos). Adicione amigos tocando no nome deles no chat Global.',
});
registerTexts({ 'soc.cm.inviteFine': 'Só dá para convidar amigos. O convite vale {days} dias.' }, CLAN_INVITATION);

export type MemberTool = 'promote' | 'demote' | 'transfer' | 'kick';

const backHtml = (act: string, key: TextKey): Markup =>
  html`<button type="button" class="cv-sec cl-back" data-cm="${act}"><svg class="ico"><use href="#i-left"/></svg>${tr(key)}</button>`;

const nameHtml = (name: string): Markup =>
  html`<button type="button" class="pf-link" data-profile="${name}" translate="no">${name}</button>`;

export function profileHtml(clan: ClanRecord, mine: ClanState, isMe: (name: string) => boolean): Markup {
  const { color, icon, tag, name, desc, join, n, max, week, weekM, members, requests = [] } = clan;
  const isOwn = mine.clan?.id === clan.id;
  const km = fmtNumber(weekM / 1000, { maximumFractionDigits: 1 });
  const tools = (member: ClanMember) => isOwn && !isMe(member.n) && memberTools(member, clan);
  return html`${isOwn ? backHtml('clan-chat', 'soc.cm.teamChat') : backHtml('clan-browse', 'soc.cm.clans')}
    <div class="cl-card">
      ${clanEmblemHtml(color, icon, 'lg')}
      <div>
        <p>${clanChipHtml({ t: tag, c: color })}<small>${tr(`soc.cm.join.${join}`)}</small></p>
        <h3 translate="no">${name}</h3>
        ${desc && html`<p class="cl-desc" translate="no">${desc}</p>`}
      </div>
    </div>
    <dl class="cl-figures">
      <div><dt>${tr('soc.cm.stDrivers')}</dt><dd>${n}/${max}</dd></div>
      <div><dt>${tr('soc.cm.stWeekPts')}</dt><dd>${fmtInt(week)}</dd></div>
      <div><dt>${tr('soc.cm.stWeek')}</dt><dd>${km} km</dd></div>
    </dl>
    ${isOwn ? ownActions(clan) : visitorActions(clan, mine)}
    ${isOwn && requests.length > 0 && requestsHtml(requests)}
    <section class="cl-part">
      <h3>${trHtml('soc.cm.membersTitle')}</h3>
      <ol>${members.map((member) => memberRow(member, isMe(member.n), tools(member)))}</ol>
    </section>
    ${isOwn && dangerHtml(clan)}`;
}

function visitorActions({ id, join, n, max }: ClanRecord, { clan, requests }: ClanState): Markup {
  if (clan) return html``;
  const button = (look: string, act: string, key: TextKey) =>
    html`<div class="acts"><button type="button" class="${look}" data-cm="${act}" data-id="${id}">${tr(key)}</button></div>`;
  if (requests.includes(id)) return button('btn', 'clan-cancel', 'soc.cm.cancelReq');
  if (join === 'invite') return pillHtml('soc.cm.join.invite');
  if (n >= max) return pillHtml('soc.cm.full');
  return button('primary', 'clan-join', join === 'open' ? 'soc.cm.joinClan' : 'soc.cm.askJoin');
}

function ownActions({ myRole }: ClanRecord): Markup {
  const button = (act: string, key: TextKey, look = 'btn') =>
    html`<button type="button" class="${look}" data-cm="${act}">${tr(key)}</button>`;
  return html`<div class="acts">
    ${button('clan-chat', 'soc.cm.teamChat', 'primary')}
    ${myRole !== 'membro' && button('clan-invite', 'soc.cm.inviteFriends')}
    ${myRole === 'lider' && button('clan-edit', 'soc.cm.edit')}
  </div>`;
}

function requestsHtml(names: readonly string[]): Markup {
  const row = (name: string) => html`<li class="row">
    <span>${nameHtml(name)}</span>
    <span class="cl-tools">
      <button type="button" class="btn" data-cm="req-accept" data-name="${name}">${tr('soc.cm.accept')}</button>
      <button type="button" class="cv-sec" data-cm="req-decline" data-name="${name}">${tr('soc.cm.decline')}</button>
    </span>
  </li>`;
  return html`<section class="cl-part">
    <h3>${tr('soc.cm.joinReqs')} <span class="num">${names.length}</span></h3>
    <ul>${names.map(row)}</ul>
  </section>`;
}

function memberRow({ n, r, pts }: ClanMember, isMe: boolean, tools: Markup | false): Markup {
  return html`<li class="row cl-member ${isMe && 'me'}">
    <span>${nameHtml(n)}<small class="${r !== 'membro' && 'cl-staff'}">${tr(`soc.cm.role.${r}`)}</small></span>
    <span class="num">${fmtInt(pts)} <small>pts</small></span>
    ${tools}
  </li>`;
}

function memberTools({ n, r }: ClanMember, { myRole }: ClanRecord): Markup {
  const tool = (act: MemberTool, key: TextKey) =>
    html`<button type="button" class="btn ${act === 'kick' && 'cl-red'}" data-cm="mem" data-name="${n}" data-tool="${act}">${tr(key)}</button>`;
  if (myRole === 'sub' && r === 'membro') return html`<span class="cl-tools">${tool('kick', 'soc.cm.kick')}</span>`;
  if (myRole !== 'lider') return html``;
  const rank = r === 'membro' ? tool('promote', 'soc.cm.role.sub') : tool('demote', 'soc.cm.role.membro');
  return html`<span class="cl-tools">${rank}${tool('transfer', 'soc.cm.passLead')}${tool('kick', 'soc.cm.kick')}</span>`;
}

function dangerHtml({ myRole }: ClanRecord): Markup {
  return html`<div class="acts cl-danger">
    <button type="button" class="ghost" data-cm="clan-leave">${tr('soc.cm.leaveClan')}</button>
    ${myRole === 'lider' && html`<button type="button" class="ghost cl-red" data-cm="clan-disband">${tr('soc.cm.disband')}</button>`}
  </div>`;
}

export function inviteHtml({ tag, members, invited = [] }: ClanRecord, friends: readonly string[] | null): Markup {
  const fold = (names: readonly string[]) => new Set(names.map((name) => name.toLowerCase()));
  const inside = fold(members.map(({ n }) => n));
  const asked = fold(invited);
  const row = (name: string) => html`<li class="row">
    <span>${nameHtml(name)}</span>
    ${
      asked.has(name.toLowerCase())
        ? pillHtml('soc.cm.invited')
        : html`<button type="button" class="btn" data-cm="inv-friend" data-name="${name}">${tr('soc.cm.invite')}</button>`
    }
  </li>`;
  const outside = friends?.filter((name) => !inside.has(name.toLowerCase()));
  const empty = outside?.length === 0 && html`<p class="nothing">${tr('soc.cm.allFriendsIn')}</p>`;
  return html`${backHtml('clan-profile', 'soc.cm.clan')}
    <section class="cl-part">
      <h3>${tr('soc.cm.inviteTo', { tag })}</h3>
      <p class="cm-fine">${tr('soc.cm.inviteFine')}</p>
      ${outside ? empty || html`<ul>${outside.map(row)}</ul>` : html`<p class="nothing">${tr('soc.cm.loadingFriends')}</p>`}
    </section>`;
}
