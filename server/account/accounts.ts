// The accounts table. Everything else points to an account's id, never to its name, which can change.
import { nameKey } from '@/account/nameCheck';
import { isOneOf } from '@/base/fields';
import type { BackEnd } from '../BackEnd';
import { DAY_MS } from '../time/calendar';

const STAFF_ROLES = ['ceo', 'admin', 'mod'] as const;
export type StaffRole = (typeof STAFF_ROLES)[number];
/** An influencer is no staff, but may hold tournaments. */
export const ROLES = [...STAFF_ROLES, 'influencer'] as const;

/** What a player is called who has no name to show. */
export const NAMELESS = 'Piloto';
export const WATCH_MODES = ['friends', 'off'] as const;
export const RIDE_MODES = ['friends', 'group', 'off'] as const;

export interface Account {
  id: number;
  name: string;
  /** Null for an account that signs in through a provider only. */
  passHash: string | null;
  createdAt: number;
  /** The version of the terms that was accepted. */
  terms: string;
  /** The device on which it was made, and where its player had come from, as JSON. */
  dev: string;
  seg: string;
  invitedBy: number | null;
  /** The invitation has been rewarded. */
  invitationPaid: boolean;
  hideFeed: boolean;
  hideRank: boolean;
  /** Who may watch the player's races. */
  watchMode: (typeof WATCH_MODES)[number];
  /** Who may get into the player's car: friends and the party, the party alone, or nobody. */
  rideMode: (typeof RIDE_MODES)[number];
  /** When staff handed out the golden ticket, which marks an invited influencer. */
  goldenSince: number | null;
  /** Staff took the name away: the account has a neutral one until the player chooses another. */
  nameBlocked: boolean;
  vipUntil: number;
  /** The VIP's own words beside the name. */
  title: string;
  /** What it last played with: phone, computer, gamepad or wheel. */
  pf: string;
  /** The colour of the interface. */
  uiCor: string;
  /** The model that it began with. */
  starter: string | null;
  /** Null for an account from before the basic parts were items. */
  basicTrialEndsAt: number | null;
  /** The basic parts that such an account chose to keep. */
  basicKept: string[] | null;
  role: (typeof ROLES)[number] | null;
  /** When its first race was, from which its personal offers count. */
  offerStart: number | null;
}

type NewAccount = Pick<Account, 'name' | 'passHash' | 'terms' | 'dev' | 'seg' | 'invitedBy'>;

export function findAccountById({ store }: BackEnd, id: number): Account | null {
  return store.get<Account>`SELECT * FROM accounts WHERE id = ${id}` ?? null;
}

/** For an id that is known to stand, such as a session's. */
export function accountById(backEnd: BackEnd, id: number): Account {
  const account = findAccountById(backEnd, id);
  if (!account) throw new Error(`There is no account ${id}.`);
  return account;
}

export function accountByName({ store }: BackEnd, name: string): Account | null {
  return store.get<Account>`SELECT * FROM accounts WHERE folded_name = ${nameKey(name)}` ?? null;
}

export function insertAccount({ store, clock }: BackEnd, account: NewAccount): number {
  return store.insert('accounts', { ...account, foldedName: nameKey(account.name), createdAt: clock.now() });
}

export function updateAccount({ store }: BackEnd, id: number, changes: Partial<Omit<Account, 'id'>>): void {
  store.update('accounts', id, { ...changes, foldedName: changes.name && nameKey(changes.name) });
}

/** Every row that points to the account goes with it, but for the ledger's, which only lose their owner. */
export function removeAccount({ store }: BackEnd, id: number): void {
  store.run`DELETE FROM accounts WHERE id = ${id}`;
}

/** How many accounts were made by this player's invitation. */
export function invitedCount({ store }: BackEnd, id: number): number {
  return store.count`SELECT COUNT(*) FROM accounts WHERE invited_by = ${id}`;
}

/** How many of them have been rewarded. */
export function paidInvitations({ store }: BackEnd, id: number): number {
  return store.count`SELECT COUNT(*) FROM accounts WHERE invited_by = ${id} AND invitation_paid`;
}

/** Whether one of them was made on that device. */
export function hasBrought({ store }: BackEnd, id: number, dev: string): boolean {
  return store.count`SELECT COUNT(*) FROM accounts WHERE invited_by = ${id} AND invitation_paid AND dev = ${dev}` > 0;
}

export function isVip({ clock }: BackEnd, account: Account): boolean {
  return account.vipUntil > clock.now();
}

export function staffRole({ role }: Account): StaffRole | null {
  return isOneOf(role, STAFF_ROLES) ? role : null;
}

/** The heads of the staff, who may send pictures and giveaways, and call everybody. */
export function isStaffLead(account: Account): account is Account & { role: 'ceo' | 'admin' } {
  return account.role === 'ceo' || account.role === 'admin';
}

/** The days begin where a running membership ends. */
export function addVipDays(backEnd: BackEnd, id: number, days: number): void {
  const from = Math.max(accountById(backEnd, id).vipUntil, backEnd.clock.now());
  updateAccount(backEnd, id, { vipUntil: from + days * DAY_MS });
}

export function accountFields(backEnd: BackEnd, account: Account) {
  const { id, name, terms, hideFeed, hideRank, watchMode, rideMode, nameBlocked, vipUntil } = account;
  const vip = isVip(backEnd, account);
  const title = vip ? account.title : '';
  const hasPassword = account.passHash !== null;
  const wishes = { hideFeed, hideRank, watchMode, rideMode };
  return { id, name, hasPassword, terms, ...wishes, nameBlocked, vip, vipUntil, title, eqRole: staffRole(account) };
}
