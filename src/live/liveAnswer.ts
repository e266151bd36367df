/** Reads what the server and the relay tell of live modifiers, field by field. What it does not know is left out. */
import { asRecord, isFiniteNumber, isOneOf, isRecord, numberIn, type RawRecord, textOr } from '@/base/fields';
import { LIVE_MOD_IDS, LIVE_REACTIONS, ROOM_EFFECTS } from './liveMods';
import type {
  LiveCan,
  LiveDone,
  LiveEconomy,
  LiveEffect,
  LiveItemNews,
  LiveMod,
  LiveModId,
  LiveShow,
} from './liveRecords';

/**
 * The most entries kept of each list; what comes after them is dropped.
 */
const MOST = { mods: 30, shows: 10, done: 5, modsOfShow: 8, crowns: 16, effects: 8 } as const;
const LONGEST = { id: 24, title: 40, name: 40, desc: 120, theme: 12, host: 20, role: 12, effect: 24 } as const;
const HIGHEST_MULTIPLIER = 5;
const HIGHEST_HUE = 359;

/**
 * Anything but an array counts as an empty list, so the readers below need no check of their own.
 */
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const numberOr0 = (value: unknown): number => (isFiniteNumber(value) ? value : 0);
const isText = (value: unknown): value is string => typeof value === 'string';
const isNamed = (value: unknown): boolean => isText(value) && value !== '';

/**
 * Unknown ids are dropped, while order and duplicates stay.
 */
function knownMods(value: unknown): LiveModId[] {
  return listOf(value).filter((id) => isOneOf(id, LIVE_MOD_IDS));
}

/**
 * Answers an object to be spread, so that without a multiplier the key is missing altogether. 2.7
 * becomes 2, and 9 becomes 5.
 */
function multiplier(value: unknown): { mult?: number } {
  return isFiniteNumber(value) && value > 1 ? { mult: Math.min(HIGHEST_MULTIPLIER, Math.floor(value)) } : {};
}

/**
 * Any currency but gems is read as gold, and numbers that are missing or not finite become 0.
 * Their range is not checked.
 */
function economyOf(raw: RawRecord): LiveEconomy {
  return {
    cur: raw.cur === 'gems' ? 'gems' : 'gold',
    unit: numberOr0(raw.unit),
    every: numberOr0(raw.every),
    cap: numberOr0(raw.cap),
    got: numberOr0(raw.got),
    out: raw.out === true,
    ...multiplier(raw.mult),
  };
}

/**
 * Only a text id and a known `mod` are required; everything else has a default. The fields of
 * economy, event and host are spread in only where they apply, because spreading `false` adds
 * nothing, so their absence can be tested.
 */
function modOf(value: unknown): LiveMod | null {
  const raw = asRecord(value);
  const { id, mod } = raw;
  if (!isText(id) || !isOneOf(mod, LIVE_MOD_IDS)) return null;
  const kind = raw.kind === 'econ' ? 'econ' : 'visual';
  // `title`, `theme` and `host` are lengths here, not texts; the event's id shares the limit of
  // the modifier's id.
  const { id: idLength, title, theme, host } = LONGEST;
  return {
    id: id.slice(0, idLength),
    mod,
    name: textOr(raw.name, LONGEST.name, ''),
    desc: textOr(raw.desc, LONGEST.desc, ''),
    kind,
    scope: raw.scope === 'room' ? 'room' : 'global',
    start: numberOr0(raw.start),
    until: numberOr0(raw.until),
    ...(kind === 'econ' && economyOf(raw)),
    ...(isNamed(raw.ev) && {
      ev: textOr(raw.ev, idLength, ''),
      evt: textOr(raw.evt, title, ''),
      evc: textOr(raw.evc, theme, ''),
    }),
    ...(isNamed(raw.host) && {
      host: textOr(raw.host, host, ''),
      hue: Math.floor(numberIn(raw.hue, 0, HIGHEST_HUE, 0)),
    }),
  };
}

/**
 * The list is cut before it is checked, so unreadable entries use up places: if 5 of the first 30
 * are bad, 25 remain, however many follow.
 */
export function readMods(value: unknown): LiveMod[] {
  return listOf(value)
    .slice(0, MOST.mods)
    .map(modOf)
    .filter((mod) => mod !== null);
}

/**
 * Unlike a modifier, a show without a finite start and end is refused. Its modifiers are checked
 * before they are cut, so unknown ids take none of the 8 places.
 */
function showOf(value: unknown): LiveShow | null {
  const raw = asRecord(value);
  const { id, start, until } = raw;
  if (!isText(id) || !isFiniteNumber(start) || !isFiniteNumber(until)) return null;
  return {
    id: id.slice(0, LONGEST.id),
    title: textOr(raw.title, LONGEST.title, ''),
    theme: textOr(raw.theme, LONGEST.theme, ''),
    start,
    until,
    mods: knownMods(raw.mods).slice(0, MOST.modsOfShow),
    ...multiplier(raw.mult),
    weekly: raw.weekly === true,
  };
}

export function readShows(value: unknown): LiveShow[] {
  return listOf(value)
    .slice(0, MOST.shows)
    .map(showOf)
    .filter((show) => show !== null);
}

/**
 * An entry needs only a text id. Gold becomes a whole number of at least 0: 12.9 gives 12, and -3
 * gives 0.
 */
export function readDone(value: unknown): LiveDone[] {
  return listOf(value)
    .slice(0, MOST.done)
    .map(asRecord)
    .filter(({ id }) => isText(id))
    .map((raw) => ({
      id: textOr(raw.id, LONGEST.id, ''),
      title: textOr(raw.title, LONGEST.title, ''),
      theme: textOr(raw.theme, LONGEST.theme, ''),
      until: numberOr0(raw.until),
      gold: Math.max(0, Math.floor(numberOr0(raw.gold))),
    }));
}

/**
 * Null unless both lists are there, so a broken answer differs from one that permits nothing.
 * Effects are not compared with the known ones, but modifiers are.
 */
export function readCan(value: unknown): LiveCan | null {
  if (!isRecord(value) || !Array.isArray(value.fx) || !Array.isArray(value.mods)) return null;
  return {
    fx: value.fx.slice(0, MOST.effects).map((effect) => textOr(effect, LONGEST.effect, '')),
    mods: knownMods(value.mods),
    zoeira: value.zoeira === true,
    brand: value.brand === true,
  };
}

/** Players of the room, by their ids. */
export function readIds(value: unknown): number[] {
  // Here the check comes before the cut, so values that are not numbers take none of the 16
  // places.
  return listOf(value).filter(isFiniteNumber).slice(0, MOST.crowns);
}

export function readRole(value: unknown): string {
  return textOr(value, LONGEST.role, '');
}

/**
 * `e` is an index into the reactions, hence the upper bound of length - 1 and the rounding down.
 */
export function readLiveEffect({ fx, n, e }: RawRecord): LiveEffect | null {
  if (!isOneOf(fx, ROOM_EFFECTS)) return null;
  return { fx, n: textOr(n, LONGEST.host, ''), e: Math.floor(numberIn(e, 0, LIVE_REACTIONS.length - 1, 0)) };
}

/**
 * The hammer's news comes first because it needs no item number `i`. What is neither that nor a
 * pick is read as a drop, whatever its `t`, so the caller must pass only these kinds.
 */
export function readLiveItem(raw: RawRecord): LiveItemNews | null {
  const pid = numberOr0(raw.pid);
  if (raw.t === 'lvham') {
    // Here `by` is a text, whereas in a drop it is a number.
    const [n, by] = [raw.n, raw.by].map((name) => textOr(name, LONGEST.host, ''));
    return { t: raw.t, pid, n, by, ...(raw.tag ? { tag: 1 } : {}) };
  }
  const { i, t } = raw;
  if (!isFiniteNumber(i)) return null;
  // `cap` is either 1 or missing, never 0; the same holds for `tag` above.
  if (t === 'lvpick') return { t, i, pid, n: numberOr0(raw.n), ...(raw.cap ? { cap: 1 } : {}) };
  const place = { d: numberOr0(raw.d), x: numberOr0(raw.x), by: numberOr0(raw.by) };
  // Any kind other than a hammer counts as a gem.
  return { t: 'lvdrop', i, k: raw.k === 'hammer' ? 'hammer' : 'gem', ...place };
}
