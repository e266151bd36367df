// The two ways of asking: a clan invites a player, or a player asks to be let in.
import { CLAN_INVITATION, type ClanInvite } from '@/social/clans/clanRecords';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';

export function invite({ store, clock }: BackEnd, clanId: number, accountId: number, invitedBy: number): void {
  const endsAt = clock.now() + CLAN_INVITATION.days * DAY_MS;
  store.run`INSERT OR REPLACE INTO clan_invites VALUES (${accountId}, ${clanId}, ${invitedBy}, ${endsAt})`;
}

export function isInvited({ store, clock }: BackEnd, clanId: number, accountId: number): boolean {
  return (
    store.count`
      SELECT COUNT(*) FROM clan_invites
      WHERE account_id = ${accountId} AND clan_id = ${clanId} AND ends_at > ${clock.now()}` > 0
  );
}

export function withdrawInvite({ store }: BackEnd, clanId: number, accountId: number): void {
  store.run`DELETE FROM clan_invites WHERE account_id = ${accountId} AND clan_id = ${clanId}`;
}

/** The invitations that wait for the player, the latest first. */
export function invitesOf({ store, clock }: BackEnd, accountId: number): ClanInvite[] {
  return store.all`
    SELECT clans.id, clans.name, tag, color, icon, accounts.name AS by,
      (SELECT COUNT(*) FROM clan_members WHERE clan_members.clan_id = clans.id) AS n
    FROM clan_invites JOIN clans ON clans.id = clan_id JOIN accounts ON accounts.id = clan_invites.invited_by
    WHERE account_id = ${accountId} AND ends_at > ${clock.now()} ORDER BY ends_at DESC, clans.id`;
}

export function invitedNames({ store, clock }: BackEnd, clanId: number): string[] {
  return store.column`
    SELECT name FROM clan_invites JOIN accounts ON id = account_id
    WHERE clan_id = ${clanId} AND ends_at > ${clock.now()} ORDER BY name`;
}

export function ask({ store, clock }: BackEnd, clanId: number, accountId: number): void {
  store.run`INSERT OR IGNORE INTO clan_requests VALUES (${accountId}, ${clanId}, ${clock.now()})`;
}

/** Answers whether there was a request. */
export function withdrawRequest({ store }: BackEnd, clanId: number, accountId: number): boolean {
  return store.run`DELETE FROM clan_requests WHERE account_id = ${accountId} AND clan_id = ${clanId}` > 0;
}

export function askedClans({ store }: BackEnd, accountId: number): number[] {
  return store.column`SELECT clan_id FROM clan_requests WHERE account_id = ${accountId} ORDER BY at`;
}

/** Who waits to be let in, the first to ask first. */
export function askingNames({ store }: BackEnd, clanId: number): string[] {
  return store.column`
    SELECT name FROM clan_requests JOIN accounts ON id = account_id WHERE clan_id = ${clanId} ORDER BY at, name`;
}

export function forgetOldInvites({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM clan_invites WHERE ends_at <= ${clock.now()}`;
}
