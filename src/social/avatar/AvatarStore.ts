/**
 * The player's doll: the account's, or else the one that was made on this device. A doll that the server has not taken
 * yet stays the account's own until it has, also over a reload.
 */
import type { AccountClient } from '@/account/AccountClient';
import { setAvatar } from '@/account/api/profileSettings';
import { levels } from '@/account/api/progression';
import { asRecord } from '@/base/fields';
import { layChanges } from '@/base/layChanges';
import { readJson, removeKey, writeJson } from '@/base/storage';
import { lastLookUser } from '@/cars/sync/lookSync';
import { stripLockedAvatar } from './avatarPieces';
import { type AvatarRecord, sanitizeAvatar } from './avatarRecord';

const DEVICE_KEY = 'corvena.avatar';
/** The last doll that an account could not send, and what it was before: {name, avatar, was}. */
const UNSENT_KEY = 'corvena.avatar.unsent';
/** Most answers of the server bring the user, and each is a chance to send it again. */
const RESEND_AFTER_MS = 30_000;

interface UnsentDoll {
  avatar: AvatarRecord;
  /** As this device knew it before the player's changes; null when all of it is theirs. */
  was: AvatarRecord | null;
}

export class AvatarStore {
  /** The account's, once its record has come. */
  fromServer: AvatarRecord | null = null;
  /** Grows with every change of the doll: whoever has built it compares. */
  avatarVersion = 0;
  /** The doll of this device was offered to an account without one. */
  offered = false;
  sentAt = Number.NEGATIVE_INFINITY;

  constructor(readonly account: AccountClient) {}
}

export function loadStoredAvatar(): AvatarRecord | null {
  return sanitizeAvatar(readJson(DEVICE_KEY));
}

/** By the device's key; empty for a guest. Until a stored session has its answer, it is that of the device's last player. */
function ownerOf({ playerKey, hasSession }: AccountClient): string {
  return hasSession ? playerKey || lastLookUser() : '';
}

function unsentOf(owner: string): UnsentDoll | null {
  const { name, avatar: stored, was } = asRecord(readJson(UNSENT_KEY));
  const avatar = owner && String(name).toLowerCase() === owner ? sanitizeAvatar(stored) : null;
  return avatar && { avatar, was: sanitizeAvatar(was) };
}

export function currentAvatar({ fromServer, account }: AvatarStore): AvatarRecord | null {
  const stored = fromServer ?? loadStoredAvatar();
  return stored === fromServer || !stored ? stored : stripLockedAvatar(stored, account.owned);
}

/** Keeps the doll in any case. Answers null, or why it has not reached the account. */
export async function saveAvatar(store: AvatarStore, avatar: AvatarRecord): Promise<string | null> {
  const name = ownerOf(store.account);
  const unsent = unsentOf(name);
  // What has had no answer may have arrived, and counts as changed.
  const was = unsent ? unsent.was && layChanges(unsent.was, avatar, unsent.avatar) : currentAvatar(store);
  writeJson(DEVICE_KEY, avatar);
  store.fromServer = avatar;
  store.avatarVersion++;
  if (name) writeJson(UNSENT_KEY, { name, avatar, was });
  return store.account.user ? send(store, { avatar, was }) : null;
}

async function send(store: AvatarStore, { avatar, was }: UnsentDoll): Promise<string | null> {
  const { account } = store;
  const name = ownerOf(account);
  store.sentAt = performance.now();
  const error = await setAvatar(account, avatar, was);
  if (error !== null) return error;
  if (JSON.stringify(unsentOf(name)?.avatar) === JSON.stringify(sanitizeAvatar(avatar))) removeKey(UNSENT_KEY);
  if (ownerOf(account) === name) setServerAvatar(store);
  return null;
}

/** After every new user record. */
export function followAvatar(store: AvatarStore): void {
  const { account } = store;
  if (!account.user) return;
  setServerAvatar(store);
  const unsent = unsentOf(ownerOf(account));
  if (unsent) {
    if (performance.now() - store.sentAt >= RESEND_AFTER_MS) void send(store, unsent);
  } else if (!account.user.avatar && !store.offered) {
    store.offered = true;
    const stored = loadStoredAvatar();
    if (stored) void setAvatar(account, stripLockedAvatar(stored, account.owned));
  }
}

function setServerAvatar(store: AvatarStore): void {
  const before = sanitizeAvatar(store.fromServer);
  store.fromServer = unsentOf(ownerOf(store.account))?.avatar ?? sanitizeAvatar(store.account.user?.avatar);
  if (store.fromServer) writeJson(DEVICE_KEY, store.fromServer);
  // Most answers of the server bring the same one again.
  if (JSON.stringify(before) !== JSON.stringify(store.fromServer)) store.avatarVersion++;
}

/** The level that gives each item of a doll. Empty while the server cannot be asked. */
export async function avatarLevelMap({ account }: AvatarStore): Promise<ReadonlyMap<string, number>> {
  const table = await levels(account);
  const gifts = (table?.rows ?? []).flatMap(({ l, p }) => (p ?? []).map((gift) => ({ level: l, gift })));
  return new Map(gifts.flatMap(({ level, gift }) => (gift.k === 'av' ? [[`av:${gift.id}`, level] as const] : [])));
}
