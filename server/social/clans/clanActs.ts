// What players may do with clans, and what comes of it. The rights are tested here at every act, whatever a game offers:
// the leader may do everything, a sub-leader lets players in, invites, and removes members.
import { isReservedNick, nameKey } from '@/account/nameCheck';
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { tidyNickname } from '@/account/nickname';
import { layChanges } from '@/base/layChanges';
import { CLAN_NAME, CLAN_NAME_RULE, CLAN_TAG, CLAN_TAG_RULE, type ClanRole } from '@/social/clans/clanRecords';
import { type Account, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, type Reason, refuse } from '../../http/reasons';
import { spend } from '../../wallet/ledger';
import { clanChannel } from '../chat/channels';
import { forgetChannel } from '../chat/lines/chatLines';
import { areFriends } from '../friends/friendships';
import { ask, askedClans, invite, isInvited, withdrawInvite, withdrawRequest } from './clanCalls';
import {
  addMember,
  type Clan,
  type ClanLook,
  clanById,
  clanOf,
  insertClan,
  isTaken,
  type Membership,
  memberCount,
  nextLeader,
  removeClan,
  removeMember,
  setRole,
  updateClan,
} from './clans';

export const CLAN_RULES = { price: 1000, members: 30, requests: 10 } as const;

/** Reserved for nicknames, but what else would a team call itself? */
const TEAM_WORD = /equipe/gi;

const reason = defineReasons({
  'clan.name': 'O nome do clã precisa ter de {min} a {max} letras ou números.',
  'clan.nameBlocked': 'Esse nome de clã não é permitido. Escolha outro.',
  'clan.nameTaken': 'Já existe um clã com esse nome.',
  'clan.tag': 'A tag precisa ter de {min} a {max} letras ou números.',
  'clan.tagBlocked': 'Essa tag não é permitida. Escolha outra.',
  'clan.tagTaken': 'Já existe um clã com essa tag.',
  'clan.descBlocked': 'Essa descrição não é permitida. Escreva outra.',
  'clan.hasClan': 'Você já está em um clã. Saia dele antes.',
  'clan.noClan': 'Você não está em um clã.',
  'clan.gone': 'Esse clã não existe mais.',
  'clan.full': 'O clã [{tag}] está cheio.',
  'clan.closed': 'No clã [{tag}] só entra quem recebe convite.',
  'clan.asked': 'Pedido enviado para o clã [{tag}].',
  'clan.tooManyAsked': 'Você já espera a resposta de {max} clãs. Cancele um pedido antes.',
  'clan.inviteOver': 'Esse convite não vale mais.',
  'clan.requestOver': 'Esse pedido não está mais aqui.',
  'clan.leaderOnly': 'Só o líder do clã pode fazer isso.',
  'clan.staffOnly': 'Só o líder e os sub-líderes podem fazer isso.',
  'clan.notMember': '{name} não está no seu clã.',
  'clan.isMember': '{name} já está no seu clã.',
  'clan.friendsOnly': 'Só dá para convidar amigos.',
  'clan.invited': 'Convite enviado para {name}.',
  'clan.confirm': 'A tag não confere. Digite {tag} para acabar com o clã.',
});

/** The sockets of its channel are tested anew once all is written. */
function reviewChannel({ store, chat }: BackEnd, clanId: number): void {
  store.afterCommit(() => chat.review(clanChannel(clanId)));
}

function checkFree(backEnd: BackEnd, accountId: number): void {
  if (clanOf(backEnd, accountId)) throw refuse(reason('clan.hasClan'));
}

function checkedLook({ desc, color, icon, join }: ClanLook): ClanLook {
  const tidy = tidyNickname(desc);
  if (chatBlockReason(tidy)) throw refuse(reason('clan.descBlocked'));
  return { desc: tidy, color, icon, join };
}

function checkName(backEnd: BackEnd, name: string): void {
  if (!CLAN_NAME_RULE.test(name) || !/\p{L}/u.test(name)) throw refuse(reason('clan.name', CLAN_NAME));
  if (chatBlockReason(name) || isReservedNick(name.replace(TEAM_WORD, ''))) throw refuse(reason('clan.nameBlocked'));
  if (isTaken(backEnd, 'name', nameKey(name))) throw refuse(reason('clan.nameTaken'));
}

function checkTag(backEnd: BackEnd, tag: string): void {
  if (!CLAN_TAG_RULE.test(tag)) throw refuse(reason('clan.tag', CLAN_TAG));
  if (chatBlockReason(tag) || isReservedNick(tag)) throw refuse(reason('clan.tagBlocked'));
  if (isTaken(backEnd, 'tag', tag)) throw refuse(reason('clan.tagTaken'));
}

export function foundClan(backEnd: BackEnd, { id }: Account, wanted: ClanLook & { name: string; tag: string }): void {
  checkFree(backEnd, id);
  const name = tidyNickname(wanted.name.normalize());
  const tag = wanted.tag.trim().toUpperCase();
  checkName(backEnd, name);
  checkTag(backEnd, tag);
  const clanId = insertClan(backEnd, { ...checkedLook(wanted), name, tag, foldedName: nameKey(name) });
  spend(backEnd, id, 'gold', CLAN_RULES.price, `clan:${clanId}`);
  addMember(backEnd, clanId, id, 'lider');
}

export function existingClan(backEnd: BackEnd, clanId: number): Clan {
  const clan = clanById(backEnd, clanId);
  if (!clan) throw refuse(reason('clan.gone'));
  return clan;
}

function enter(backEnd: BackEnd, { id, tag }: Pick<Clan, 'id' | 'tag'>, accountId: number): void {
  if (memberCount(backEnd, id) >= CLAN_RULES.members) throw refuse(reason('clan.full', { tag }));
  addMember(backEnd, id, accountId, 'membro');
}

/** Enters an open clan, or one that has invited the player; asks the others. */
function join(backEnd: BackEnd, { id }: Account, clanId: number): Reason | null {
  checkFree(backEnd, id);
  const clan = existingClan(backEnd, clanId);
  const { tag } = clan;
  if (clan.join === 'open' || isInvited(backEnd, clanId, id)) {
    enter(backEnd, clan, id);
    return null;
  }
  if (clan.join === 'invite') throw refuse(reason('clan.closed', { tag }));
  const asked = askedClans(backEnd, id);
  if (asked.length >= CLAN_RULES.requests && !asked.includes(clanId)) {
    throw refuse(reason('clan.tooManyAsked', { max: CLAN_RULES.requests }));
  }
  ask(backEnd, clanId, id);
  return reason('clan.asked', { tag });
}

function acceptInvite(backEnd: BackEnd, { id }: Account, clanId: number): null {
  checkFree(backEnd, id);
  const clan = existingClan(backEnd, clanId);
  if (!isInvited(backEnd, clanId, id)) throw refuse(reason('clan.inviteOver'));
  enter(backEnd, clan, id);
  return null;
}

/** What a player does with a clan that is not theirs. Like the others below, it answers what they are told of it. */
export const VISITOR_ACTS = {
  join,
  cancel(backEnd: BackEnd, { id }: Account, clanId: number): null {
    withdrawRequest(backEnd, clanId, id);
    return null;
  },
  'inv-accept': acceptInvite,
  'inv-decline'(backEnd: BackEnd, { id }: Account, clanId: number): null {
    withdrawInvite(backEnd, clanId, id);
    return null;
  },
} as const;

function clanLedBy(backEnd: BackEnd, accountId: number, roles: readonly ClanRole[]): Membership {
  const clan = clanOf(backEnd, accountId);
  if (!clan) throw refuse(reason('clan.noClan'));
  if (!roles.includes(clan.role)) throw refuse(reason(roles.includes('sub') ? 'clan.staffOnly' : 'clan.leaderOnly'));
  return clan;
}

/** Another member of the clan. */
function fellow(backEnd: BackEnd, clan: Membership, account: Account, name: string): { id: number; role: ClanRole } {
  const other = accountByName(backEnd, name);
  const theirs = other && clanOf(backEnd, other.id);
  if (!other || other.id === account.id || theirs?.id !== clan.id) throw refuse(reason('clan.notMember', { name }));
  return { id: other.id, role: theirs.role };
}

function inviteFriend(backEnd: BackEnd, account: Account, name: string): Reason | null {
  const clan = clanLedBy(backEnd, account.id, ['lider', 'sub']);
  const other = accountByName(backEnd, name);
  if (!other || !areFriends(backEnd, account.id, other.id)) throw refuse(reason('clan.friendsOnly'));
  if (clanOf(backEnd, other.id)?.id === clan.id) throw refuse(reason('clan.isMember', { name: other.name }));
  // Whoever has asked already is let in by it.
  if (withdrawRequest(backEnd, clan.id, other.id)) {
    enter(backEnd, clan, other.id);
    return null;
  }
  invite(backEnd, clan.id, other.id, account.id);
  return reason('clan.invited', { name: other.name });
}

/** Ends the request of the player of that name to be let in, whatever the answer is. */
function takeRequest(backEnd: BackEnd, account: Account, name: string): { clan: Membership; askerId: number } {
  const clan = clanLedBy(backEnd, account.id, ['lider', 'sub']);
  const asker = accountByName(backEnd, name);
  if (!asker || !withdrawRequest(backEnd, clan.id, asker.id)) throw refuse(reason('clan.requestOver'));
  return { clan, askerId: asker.id };
}

function accept(backEnd: BackEnd, account: Account, name: string): null {
  const { clan, askerId } = takeRequest(backEnd, account, name);
  enter(backEnd, clan, askerId);
  return null;
}

function decline(backEnd: BackEnd, account: Account, name: string): null {
  takeRequest(backEnd, account, name);
  return null;
}

function kick(backEnd: BackEnd, account: Account, name: string): null {
  const clan = clanLedBy(backEnd, account.id, ['lider', 'sub']);
  const other = fellow(backEnd, clan, account, name);
  if (clan.role === 'sub' && other.role !== 'membro') throw refuse(reason('clan.leaderOnly'));
  removeMember(backEnd, other.id);
  reviewChannel(backEnd, clan.id);
  return null;
}

function giveRole(backEnd: BackEnd, account: Account, name: string, role: ClanRole): null {
  const clan = clanLedBy(backEnd, account.id, ['lider']);
  const other = fellow(backEnd, clan, account, name);
  if (role === 'lider') setRole(backEnd, account.id, 'sub');
  setRole(backEnd, other.id, role);
  return null;
}

/** What the clan's leaders do with one player, who is named. */
export const MEMBER_ACTS = {
  accept,
  decline,
  promote: (backEnd: BackEnd, account: Account, name: string) => giveRole(backEnd, account, name, 'sub'),
  demote: (backEnd: BackEnd, account: Account, name: string) => giveRole(backEnd, account, name, 'membro'),
  /** The old leader stays as a sub-leader. */
  transfer: (backEnd: BackEnd, account: Account, name: string) => giveRole(backEnd, account, name, 'lider'),
  kick,
  invite: inviteFriend,
} as const;

/** @param sent with what it `was` as the leader's page knew it; without that, it is taken whole */
export function editClan(backEnd: BackEnd, { id }: Account, sent: ClanLook & { was?: ClanLook }): void {
  const { was, ...look } = sent;
  const clan = clanLedBy(backEnd, id, ['lider']);
  const wanted = was ? layChanges<ClanLook>(existingClan(backEnd, clan.id), was, look) : look;
  updateClan(backEnd, clan.id, checkedLook(wanted));
}

function endClan(backEnd: BackEnd, clanId: number): void {
  removeClan(backEnd, clanId);
  forgetChannel(backEnd, clanChannel(clanId));
  reviewChannel(backEnd, clanId);
}

/** Of a member, or of an account that is deleted. A clan never stands without a leader, and the last one ends it. */
export function leaveClan(backEnd: BackEnd, accountId: number): void {
  const clan = clanOf(backEnd, accountId);
  if (!clan) return;
  removeMember(backEnd, accountId);
  const heir = nextLeader(backEnd, clan.id);
  if (heir === undefined) endClan(backEnd, clan.id);
  else if (clan.role === 'lider') setRole(backEnd, heir, 'lider');
  reviewChannel(backEnd, clan.id);
}

export function disbandClan(backEnd: BackEnd, { id }: Account, typed: string): void {
  const { id: clanId, tag } = clanLedBy(backEnd, id, ['lider']);
  if (typed.trim().toUpperCase() !== tag) throw refuse(reason('clan.confirm', { tag }));
  endClan(backEnd, clanId);
}
