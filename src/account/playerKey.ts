/**
 * Under what this device keeps what is one player's: the nickname that it first knew them by, in lower case. A rename
 * changes nothing there, and whoever takes the old nickname later gets a key of their own.
 */
import { readRecord, writeJson } from '@/base/storage';
import type { AccountUser } from './accountUser';

/** The keys, by the account's lasting id. */
const KEY = 'corvena.players';

export function playerKey({ id, name }: Pick<AccountUser, 'id' | 'name'>): string {
  const nickname = name.toLowerCase();
  // An older server sends none.
  if (!id) return nickname;
  const players = readRecord(KEY);
  const known = players[id];
  if (typeof known === 'string') return known;
  const key = Object.values(players).includes(nickname) ? `${nickname}#${id}` : nickname;
  writeJson(KEY, { ...players, [id]: key });
  return key;
}
