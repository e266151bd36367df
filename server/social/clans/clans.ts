// The tables of the clans and of who belongs to them. An account is in one clan at most, and a clan has one leader.
import type { ClanBadge, ClanEntry, ClanRole } from '@/social/clans/clanRecords';
import type { BackEnd } from '../../BackEnd';

export interface Clan extends ClanBadge {
  desc: string;
  join: ClanEntry;
}

/** What its leader may change. */
export type ClanLook = Pick<Clan, 'desc' | 'color' | 'icon' | 'join'>;

export interface Membership extends ClanBadge {
  role: ClanRole;
}

/** The account's clan and its role there, or null. Ask at every use: a member may be removed at any time. */
export function clanOf({ store }: BackEnd, accountId: number): Membership | null {
  const row = store.get<Membership>`
    SELECT id, name, tag, color, icon, role FROM clan_members JOIN clans ON id = clan_id WHERE account_id = ${accountId}`;
  return row ?? null;
}

export function clanById({ store }: BackEnd, id: number): Clan | null {
  return store.get<Clan>`SELECT id, name, tag, color, icon, "desc", "join" FROM clans WHERE id = ${id}` ?? null;
}

/** Whether a clan has that name, in any spelling, or that tag. */
export function isTaken({ store }: BackEnd, by: 'name' | 'tag', value: string): boolean {
  return by === 'name'
    ? store.count`SELECT COUNT(*) FROM clans WHERE folded_name = ${value}` > 0
    : store.count`SELECT COUNT(*) FROM clans WHERE tag = ${value}` > 0;
}

/** The ranking is kept for a moment, but whoever founds, changes or ends a clan finds it so at once. */
function forgetLists({ store }: BackEnd): void {
  store.kept.clear();
}

export function insertClan(backEnd: BackEnd, clan: Omit<Clan, 'id'> & { foldedName: string }): number {
  forgetLists(backEnd);
  return backEnd.store.insert('clans', { ...clan, foundedAt: backEnd.clock.now() });
}

export function updateClan(backEnd: BackEnd, id: number, look: ClanLook): void {
  forgetLists(backEnd);
  backEnd.store.update('clans', id, look);
}

/** Its members, its points and whoever waits go with it. */
export function removeClan(backEnd: BackEnd, id: number): void {
  forgetLists(backEnd);
  backEnd.store.run`DELETE FROM clans WHERE id = ${id}`;
}

export function memberCount({ store }: BackEnd, clanId: number): number {
  return store.count`SELECT COUNT(*) FROM clan_members WHERE clan_id = ${clanId}`;
}

/** Whatever the player had asked elsewhere is settled by it. */
export function addMember({ store, clock }: BackEnd, clanId: number, accountId: number, role: ClanRole): void {
  store.insert('clan_members', { accountId, clanId, role, joinedAt: clock.now() });
  store.run`DELETE FROM clan_requests WHERE account_id = ${accountId}`;
  store.run`DELETE FROM clan_invites WHERE account_id = ${accountId} AND clan_id = ${clanId}`;
}

export function removeMember({ store }: BackEnd, accountId: number): void {
  store.run`DELETE FROM clan_members WHERE account_id = ${accountId}`;
}

export function setRole({ store }: BackEnd, accountId: number, role: ClanRole): void {
  store.run`UPDATE clan_members SET role = ${role} WHERE account_id = ${accountId}`;
}

/** Who leads the clan when nobody is left to: the first of the sub-leaders, else the one who has been there longest. */
export function nextLeader({ store }: BackEnd, clanId: number): number | undefined {
  return store.column<number>`
    SELECT account_id FROM clan_members WHERE clan_id = ${clanId}
    ORDER BY role = 'sub' DESC, joined_at, account_id LIMIT 1`[0];
}
