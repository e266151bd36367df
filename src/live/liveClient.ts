/** Keeps the live state current: asks the server as often as it wishes, and takes what the relay tells of the room. */
import type { AccountClient } from '@/account/AccountClient';
import { request } from '@/account/client/session';
import { HOUR_MS } from '@/base/durations';
import { numberIn, type RawRecord } from '@/base/fields';
import { setServerClock } from '@/base/serverClock';
import { nearestBeat } from '@/shell/serverBeat';
import { trServerPayload } from '@/shell/text/serverTexts';
import { onLangChange } from '@/shell/text/texts';
import { readCan, readDone, readIds, readMods, readRole, readShows } from './liveAnswer';
import { liveNow, liveShows, recheckLiveMods, setPolledLive, setRoomLive } from './liveState';

const TTL_MS = { least: 20_000, most: 600_000, usual: 60_000 } as const;
const EVERY_MS = { look: 5000, unforced: 15_000, onReturn: 30_000 } as const;
/** When a show starts or ends, everybody asks again, a little after it and not all at once. */
const AT_SHOW = { aheadAtMostMs: 6 * HOUR_MS, afterMs: 1500, spreadMs: 4000 } as const;
const NO_LIVE = 404;

const client = {
  account: null as AccountClient | null,
  ttlMs: TTL_MS.usual as number,
  /** When the last poll began, by the device's clock. */
  askedAt: Number.NEGATIVE_INFINITY,
  polling: null as Promise<void> | null,
  /** Who was signed in at the last poll that succeeded. */
  token: null as string | null,
  showTimer: undefined as ReturnType<typeof setTimeout> | undefined,
};

/** Called once. */
export function startLive(account: AccountClient): void {
  client.account = account;
  void refreshLive(true);
  // The server's words are translated as they come.
  onLangChange(() => void refreshLive(true));
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden && sinceAskedMs() > EVERY_MS.onReturn) void refreshLive(true);
  });
  setInterval(() => {
    if (document.hidden) return;
    const now = performance.now();
    if (now >= nearestBeat(now - sinceAskedMs() + client.ttlMs)) void refreshLive(true);
    recheckLiveMods();
  }, EVERY_MS.look);
}

/** A clock that was set back counts as time gone by. */
const sinceAskedMs = (): number => Math.abs(Date.now() - client.askedAt);

/** Whoever asks while an answer is on its way waits for that one. Unforced, it asks only after a while. */
export async function refreshLive(force = false): Promise<void> {
  if (client.polling || (!force && sinceAskedMs() < EVERY_MS.unforced)) return client.polling ?? undefined;
  if (!client.account) return;
  client.polling = poll(client.account).finally(() => {
    client.polling = null;
  });
  return client.polling;
}

async function poll(account: AccountClient): Promise<void> {
  const { token } = account;
  client.askedAt = Date.now();
  const reply = await request(account, 'POST /api/live', {});
  if (reply.ok) take(reply);
  else if (reply.status === NO_LIVE) take({});
  else return;
  client.token = token;
  planShowPoll();
}

function take({ now, ttl, mods, soon, shows, done, role }: RawRecord): void {
  setServerClock(now);
  client.ttlMs = numberIn(ttl || null, TTL_MS.least, TTL_MS.most, TTL_MS.usual);
  setPolledLive({
    mods: readMods(mods),
    soon: readMods(soon).filter(({ scope, ev }) => scope === 'global' && ev !== undefined),
    shows: readShows(shows),
    done: readDone(done),
    role: readRole(role),
  });
}

function planShowPoll(): void {
  clearTimeout(client.showTimer);
  const now = liveNow();
  const turns = liveShows().flatMap(({ start, until }) => [start, until]);
  const inMs = Math.min(...turns.filter((turn) => turn > now)) - now;
  if (inMs > AT_SHOW.aheadAtMostMs) return;
  const delayMs = inMs + AT_SHOW.afterMs + Math.random() * AT_SHOW.spreadMs;
  client.showTimer = setTimeout(() => void refreshLive(true), delayMs);
}

/** The relay's news of the room that the player is in. */
export function applyLiveState(news: RawRecord): void {
  const { now, mods, ceo, adm, inf, can } = trServerPayload(news);
  setServerClock(now);
  setRoomLive({ mods: readMods(mods), ceo: readIds(ceo), adm: readIds(adm), inf: readIds(inf), can: readCan(can) });
}

/** Another player has signed in since, whose rights are not known yet. */
export function liveTokenChanged(): boolean {
  const token = client.account?.token ?? null;
  return token !== null && token !== client.token;
}

/** The player does not show the crown that their role gives. */
export function crownHidden(): boolean {
  return client.account?.user?.show?.crown === false;
}
