// What stands around a player's name: all of it for the player, and what the player chose to show for everybody else.
import { type NameLine, nameLineOf, STAFF_BADGES } from '@/account/tags/nameLine';
import { type Account, accountById, isStaffLead, isVip } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { isDriftKing } from '../group/meet/driftKing';
import { hasSeasonPremium } from '../progress/seasonPremium';
import { isMember } from '../shop/club/clubs';
import { ownedOfKind } from '../wallet/items';
import { clanOf } from './clans/clans';
import { nameChoicesOf } from './nameChoices';
import { supportState } from './staff/suporte/members';

/** The fields of the user record. Most tags are owned items; those of a role or a membership end with it. */
export function nameFields(backEnd: BackEnd, account: Account) {
  const tagsOwned = ownedOfKind(backEnd, account.id, 'tag');
  if (isStaffLead(account)) tagsOwned.push(account.role);
  if (isVip(backEnd, account)) tagsOwned.push('vip');
  if (isMember(backEnd, account.id)) tagsOwned.push('clube');
  if (isDriftKing(backEnd, account.id)) tagsOwned.push('reiq');
  if (supportState(backEnd, account.id) === 'active') tagsOwned.push('sup');
  const clan = clanOf(backEnd, account.id) ?? undefined;
  const pass = hasSeasonPremium(backEnd, account.id);
  if (pass) tagsOwned.push('pass');
  return {
    ...nameChoicesOf(backEnd, account.id),
    clan: clan && { t: clan.tag, c: clan.color },
    tagsOwned,
    badge: STAFF_BADGES.find((id) => tagsOwned.includes(id)),
    supporter: tagsOwned.includes('supporter'),
    pass,
    gt: account.goldenSince !== null,
    gtSince: account.goldenSince ?? undefined,
  };
}

/** @param podium the best places of whoever is among the first three of a ranking */
export function nameLines(
  backEnd: BackEnd,
  accountIds: readonly number[],
  podium: ReadonlyMap<number, number>,
): Map<number, NameLine & { name: string }> {
  return new Map(
    accountIds.map((id) => {
      const account = accountById(backEnd, id);
      const { name, title } = account;
      const player = { ...nameFields(backEnd, account), vip: isVip(backEnd, account), title, pod: podium.get(id) ?? 0 };
      return [id, { name, ...nameLineOf(player) }];
    }),
  );
}
