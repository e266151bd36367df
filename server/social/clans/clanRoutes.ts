// The clans' one address. Each act answers the player's whole standing, so that a game never guesses what has changed.
import * as v from 'valibot';
import { nameKey } from '@/account/nameCheck';
import { CLAN_COLORS } from '@/account/tags/tagStyles';
import { keysOf } from '@/base/fields';
import {
  CLAN_ICONS,
  type ClanListEntry,
  type ClanRecord,
  type ClanState,
  LONGEST_CLAN_DESC,
} from '@/social/clans/clanRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameField, text, wholeNumber } from '../../http/fields';
import { type Reason, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { walletOf } from '../../wallet/ledger';
import {
  CLAN_RULES,
  disbandClan,
  editClan,
  existingClan,
  foundClan,
  leaveClan,
  MEMBER_ACTS,
  VISITOR_ACTS,
} from './clanActs';
import { askedClans, askingNames, invitedNames, invitesOf } from './clanCalls';
import { type Clan, clanOf } from './clans';
import { clanRanking, membersOf, weekOfClan } from './clanWeeks';

/**
 * One list serves both the check of a color that is sent and the choices that stateOf hands to the
 * game, so the two cannot drift apart.
 */
const COLORS = keysOf(CLAN_COLORS);

/**
 * Founding, editing and the `was` of an edit share these fields, so a field added here is asked
 * for in all three.
 */
const lookFields = {
  desc: text(LONGEST_CLAN_DESC),
  color: v.picklist(COLORS),
  icon: v.picklist(CLAN_ICONS),
  join: v.picklist(['open', 'request', 'invite']),
};
const clanId = wholeNumber(1, Number.MAX_SAFE_INTEGER);

/**
 * `act` picks the form, and the other fields are checked by that form alone. The names of the
 * visitor and member acts come from the keys of their tables, so an act added to a table is
 * accepted here without another change.
 */
const clanAct = v.variant('act', [
  v.object({ act: v.literal('list'), q: text(20) }),
  v.object({ act: v.literal('view'), id: clanId }),
  v.object({ act: v.picklist(keysOf(VISITOR_ACTS)), id: clanId }),
  v.object({ act: v.picklist(keysOf(MEMBER_ACTS)), name: nameField }),
  v.object({ act: v.literal('create'), name: text(64), tag: text(16), ...lookFields }),
  v.object({ act: v.literal('edit'), ...lookFields, was: v.optional(v.object(lookFields)) }),
  v.object({ act: v.literal('leave') }),
  v.object({ act: v.literal('disband'), confirm: text(16) }),
]);

type Change = Exclude<v.InferOutput<typeof clanAct>, { act: 'list' | 'view' }>;

/** What everybody may see of a clan. */
function recordOf(backEnd: BackEnd, clan: Clan): ClanRecord {
  const members = membersOf(backEnd, clan.id);
  const { members: max } = CLAN_RULES;
  // `week` may be more than the members' points together. If one of two members, with 42 of the 92
  // points, leaves, the list adds up to 50 and the clan keeps 92.
  return { ...clan, n: members.length, max, ...weekOfClan(backEnd, clan.id), members };
}

/**
 * Null stands for no clan. `requests` and `invited` are left out for a plain member, not sent
 * empty.
 */
function ownClan(backEnd: BackEnd, accountId: number): ClanRecord | null {
  const mine = clanOf(backEnd, accountId);
  if (!mine) return null;
  const record = { ...recordOf(backEnd, existingClan(backEnd, mine.id)), myRole: mine.role };
  if (mine.role === 'membro') return record;
  return { ...record, requests: askingNames(backEnd, mine.id), invited: invitedNames(backEnd, mine.id) };
}

function stateOf(backEnd: BackEnd, { id }: Account, msg: Reason | null = null): ClanState {
  return {
    clan: ownClan(backEnd, id),
    invites: invitesOf(backEnd, id),
    requests: askedClans(backEnd, id),
    max: CLAN_RULES.members,
    cost: CLAN_RULES.price,
    gold: walletOf(backEnd, id).gold,
    colors: COLORS,
    icons: [...CLAN_ICONS],
    ...(msg && worded({ msg })),
  };
}

/**
 * Returns the words for an act that has some to tell, else null. With list and view excluded from
 * Change, an `id` marks exactly the visitor acts, and what is left after the four named acts must
 * be a member act. The order of the branches is what lets the compiler narrow `body`.
 */
function obey(backEnd: BackEnd, account: Account, body: Change): Reason | null {
  if ('id' in body) return VISITOR_ACTS[body.act](backEnd, account, body.id);
  if (body.act === 'create') foundClan(backEnd, account, body);
  else if (body.act === 'edit') editClan(backEnd, account, body);
  else if (body.act === 'leave') leaveClan(backEnd, account.id);
  else if (body.act === 'disband') disbandClan(backEnd, account, body.confirm);
  else return MEMBER_ACTS[body.act](backEnd, account, body.name);
  return null;
}

export const clanRoutes = {
  'GET /api/clan': route({ handle: ({ backEnd, account }) => stateOf(backEnd, account) }),

  'POST /api/clan': route({
    body: clanAct,
    handle({ backEnd, account, body }): ClanState | { clan: ClanRecord } | { clans: ClanListEntry[] } {
      // The text is folded as clan names are. An empty one is held by every name, so it gives the
      // top of the ranking.
      if (body.act === 'list') return { clans: clanRanking(backEnd, nameKey(body.q)) };
      if (body.act === 'view') return { clan: recordOf(backEnd, existingClan(backEnd, body.id)) };
      // The argument is worked out first, so the act is done before stateOf reads the standing.
      // Reading earlier would answer the old clan and the old gold.
      return stateOf(backEnd, account, obey(backEnd, account, body));
    },
  }),
};
