// Who may stream: the staff shows a player the mode, and the player's followers, or the staff again, unlock it.
import type { BackEnd } from '../../BackEnd';
import { sha256 } from '../../secrets';
import { MINUTE_MS } from '../../time/calendar';

/** So many followers unlock the mode by themselves. */
export const ENOUGH_FOLLOWERS = 1000;

const STATE = { digits: 40, goodForMs: 15 * MINUTE_MS } as const;

interface Streamer {
  card: boolean;
  byTeam: boolean;
  channel: string | null;
  followers: number | null;
}

export interface Channel {
  /** The streamer's id at the provider, the same at each check. */
  id: string;
  /** Null when the provider does not tell. */
  followers: number | null;
}

const NOBODY: Streamer = { card: false, byTeam: false, channel: null, followers: null };

function streamerOf({ store }: BackEnd, accountId: number): Streamer {
  return store.get<Streamer>`SELECT * FROM streamers WHERE account_id = ${accountId}` ?? NOBODY;
}

export function streamerFields(backEnd: BackEnd, accountId: number) {
  return { stLive: streamerOf(backEnd, accountId).card };
}

export function standingOf(backEnd: BackEnd, accountId: number) {
  const { card, byTeam, channel, followers } = streamerOf(backEnd, accountId);
  const byFollowers = (followers ?? 0) >= ENOUGH_FOLLOWERS;
  const key = byTeam ? ('team' as const) : byFollowers ? ('followers' as const) : null;
  return { card, unlocked: card ? key : null, linked: channel !== null, followers, min: ENOUGH_FOLLOWERS };
}

export function setByStaff({ store }: BackEnd, accountId: number, { card, byTeam }: Pick<Streamer, 'card' | 'byTeam'>) {
  store.run`
    INSERT INTO streamers (account_id, card, by_team) VALUES (${accountId}, ${card}, ${byTeam})
    ON CONFLICT (account_id) DO UPDATE SET card = excluded.card, by_team = excluded.by_team`;
}

/** Begins a follower check. The text comes back with the provider's answer, and proves whose check it was. */
export function newState({ store, random, clock }: BackEnd, accountId: number): string {
  const state = random.hex(STATE.digits);
  store.run`
    UPDATE streamers SET state_hash = ${sha256(state)}, state_until = ${clock.now() + STATE.goodForMs}
    WHERE account_id = ${accountId}`;
  return state;
}

/** Whether it is the state of this player's check. It is good once. */
export function takeState({ store, clock }: BackEnd, accountId: number, state: string): boolean {
  const changes = store.run`
    UPDATE streamers SET state_hash = NULL
    WHERE account_id = ${accountId} AND state_hash = ${sha256(state)} AND state_until > ${clock.now()}`;
  return changes > 0;
}

/** Answers false when the channel unlocks somebody else already. */
export function linkChannel({ store }: BackEnd, accountId: number, { id, followers }: Channel): boolean {
  if (store.count`SELECT COUNT(*) FROM streamers WHERE channel = ${id} AND account_id <> ${accountId}`) return false;
  store.run`UPDATE streamers SET channel = ${id}, followers = ${followers} WHERE account_id = ${accountId}`;
  return true;
}

export function unlinkChannel({ store }: BackEnd, accountId: number): void {
  store.run`UPDATE streamers SET channel = NULL, followers = NULL WHERE account_id = ${accountId}`;
}
