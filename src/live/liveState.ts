/**
 * What the server has laid over the races: the modifiers of all rooms and of this one, the shows, who wears a crown in
 * the room, and what this player may do there. Everybody reads it here; `liveClient.ts` keeps it current.
 */
import { Listeners } from '@/base/collections/Listeners';
import { serverNow } from '@/base/serverClock';
import type { LiveCan, LiveDone, LiveMod, LiveModId, LiveShow } from './liveRecords';

/** The list is asked for in every frame. */
const ACTIVE_FOR_MS = 250;
/** A modifier that belongs to no show may be seen a little early, so that all rooms turn at once. */
const EARLY_MS = 5000;
const STAFF_ROLES = ['ceo', 'admin'];

/** As the server last told everybody. */
export interface PolledLive {
  mods: LiveMod[];
  /** Of the next shows. */
  soon: LiveMod[];
  shows: LiveShow[];
  done: LiveDone[];
  role: string;
}

/** As the relay last told this room. The ids are the room's. */
export interface RoomLive {
  mods: LiveMod[];
  ceo: number[];
  adm: number[];
  inf: number[];
  can: LiveCan | null;
}

const NOTHING: PolledLive = { mods: [], soon: [], shows: [], done: [], role: '' };
const NO_ROOM: RoomLive = { mods: [], ceo: [], adm: [], inf: [], can: null };

const held = {
  polled: NOTHING,
  room: NO_ROOM,
  active: { at: Number.NaN, list: [] as readonly LiveMod[] },
  /** Of the modifiers in force when somebody last looked whether they had changed. */
  activeIds: '',
};
const changes = new Listeners();

/** Modifiers and shows begin and end by the server's clock. */
export { serverNow as liveNow };

/** Called after every change; answers the function that removes the listener. */
export function onLiveChange(listener: () => void): () => void {
  return changes.add(listener);
}

function tellLiveChange(): void {
  held.active.at = Number.NaN;
  changes.tell();
}

/** What the readers would notice. Gifts that were caught change the count of their modifier alone. */
function shownPart({ mods, soon, shows, done }: PolledLive): string {
  return JSON.stringify([
    mods.map(({ id, until, got, out }) => [id, until, got, out]),
    soon.map(({ id }) => id),
    shows.map(({ id, title, start, until }) => [id, title, start, until]),
    done.map(({ id, gold }) => [id, gold]),
  ]);
}

export function setPolledLive(polled: PolledLive): void {
  const before = shownPart(held.polled);
  held.polled = polled;
  if (shownPart(polled) !== before) tellLiveChange();
}

export function setRoomLive(room: RoomLive): void {
  held.room = room;
  tellLiveChange();
}

/** The player has left the room. */
export function clearRoomLive(): void {
  const { mods, ceo, adm, inf, can } = held.room;
  if (can || mods.length + ceo.length + adm.length + inf.length > 0) setRoomLive(NO_ROOM);
}

/** The modifiers in force now. Of two with one id, the room's counts. */
export function activeLiveMods(): readonly LiveMod[] {
  const { active } = held;
  // A clock that was set back makes the list old as well.
  if (Math.abs(Date.now() - active.at) < ACTIVE_FOR_MS) return active.list;
  const now = serverNow();
  const byId = new Map<string, LiveMod>();
  for (const mod of [...held.room.mods, ...held.polled.mods, ...held.polled.soon]) {
    const from = mod.ev === undefined ? mod.start - EARLY_MS : mod.start;
    if (from <= now && now < mod.until && !byId.has(mod.id)) byId.set(mod.id, mod);
  }
  held.active = { at: Date.now(), list: [...byId.values()] };
  return held.active.list;
}

export function findLiveMod(mod: LiveModId): LiveMod | undefined {
  return activeLiveMods().find((active) => active.mod === mod);
}

/** Tells the listeners of modifiers that the clock alone has started or ended. */
export function recheckLiveMods(): void {
  held.active.at = Number.NaN;
  const ids = activeLiveMods()
    .map(({ id }) => id)
    .join();
  if (ids === held.activeIds) return;
  held.activeIds = ids;
  tellLiveChange();
}

/** Those that are not over. */
export function liveShows(): LiveShow[] {
  const now = serverNow();
  return held.polled.shows.filter(({ until }) => until > now);
}

export const liveDone = (): readonly LiveDone[] => held.polled.done;
export const liveCeoIds = (): readonly number[] => held.room.ceo;
export const liveAdminIds = (): readonly number[] => held.room.adm;
export const liveInfluencerIds = (): readonly number[] => held.room.inf;
/** What this player may do to the room, if anything. */
export const liveCan = (): LiveCan | null => held.room.can;

export function isLiveStaff(): boolean {
  return held.room.can !== null || STAFF_ROLES.includes(held.polled.role);
}
