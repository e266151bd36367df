/** Makes the server's answer about limited events sound, field by field. The device's own copy of it is read the same way. */
import { isHexColour } from '@/base/cssColor';
import { asRecord, isFiniteNumber, isRecord, numberIn, type RawRecord, textOr } from '@/base/fields';
import type {
  EventMission,
  EventOffer,
  EventProgress,
  EventRecord,
  EventShopItem,
  EventsState,
  EventTheme,
} from '@/progress/events/eventRecords';
import type { DecorRecord } from '@/scenery/seasons/SeasonDecor';
import type { EventSky } from '@/scenery/sky/skyThemes';

/**
 * Anchored at both ends, so one capital or punctuation mark anywhere rejects the whole id.
 */
const EVENT_ID = /^[a-z0-9-]{2,40}$/;
const LONGEST = { eventName: 40, theme: 24, banner: 60, mission: 120, itemName: 60, itemDesc: 160 } as const;
/**
 * The first four limit the length of lists; the others are the highest values that a number may
 * have.
 */
const MOST = { missions: 20, offers: 12, packs: 6, shop: 8, colour: 0xffffff, moonScale: 320, factor: 10 } as const;
/**
 * An answer asking for 5000 ms gets the minimum of 60,000; one that names no time gets `usual`.
 */
const TTL_MS = { min: 60_000, max: 1_800_000, usual: 300_000 } as const;

/**
 * Negative numbers and fractions pass, so a caller that needs a narrower range must narrow it
 * itself, as the mission goal and the shop price do.
 */
const amount = (value: unknown, fallback = 0): number => (isFiniteNumber(value) ? value : fallback);
const text = (value: unknown, longest = Infinity, fallback = ''): string => textOr(value, longest, fallback);
const hexColor = (value: unknown): string | undefined => (isHexColour(value) ? value : undefined);

/**
 * Cuts before parsing, so entries past the limit cost nothing. No entry is dropped here: 25
 * missions give the first 20, and anything but an array gives an empty list.
 */
function firstOf<Entry>(value: unknown, most: number, parse: (raw: RawRecord) => Entry): Entry[] {
  return Array.isArray(value) ? value.slice(0, most).map((entry) => parse(asRecord(entry))) : [];
}

/**
 * A missing moon colour stays undefined, so it can be told from black, which is 0; the other
 * colours do fall back to 0. A moon scale of 0 counts as not given.
 */
function parseSky(raw: RawRecord): EventSky {
  const colour = (value: unknown) => numberIn(value, 0, MOST.colour, 0);
  return {
    top: colour(raw.top),
    horizon: colour(raw.horizon),
    fog: colour(raw.fog),
    k: numberIn(raw.k, 0, 1, 0.5),
    moon: isFiniteNumber(raw.moon) ? colour(raw.moon) : undefined,
    moonScale: numberIn(raw.moonScale, 0, MOST.moonScale, 0) || undefined,
  };
}

/**
 * Both densities may go below zero, down to -10, but particles may not. Lightning needs a literal
 * true.
 */
function parseDecor(raw: RawRecord): DecorRecord {
  return {
    set: text(raw.set, LONGEST.theme),
    density: numberIn(raw.density, -MOST.factor, MOST.factor, 1),
    lowDensity: numberIn(raw.lowDensity, -MOST.factor, MOST.factor, 0.5),
    particles: numberIn(raw.particles, 0, MOST.factor, 1),
    lightning: raw.lightning === true,
  };
}

/**
 * The id is stripped before it is cut, so removed characters do not count towards its 24. Capitals
 * are removed, not lowered: "Halloween" would become "alloween". A missing sky or decor is null,
 * while an empty record is filled with defaults.
 */
function parseTheme(raw: RawRecord): EventTheme {
  return {
    id: text(raw.id)
      .replace(/[^a-z0-9-]/g, '')
      .slice(0, LONGEST.theme),
    accent: hexColor(raw.accent),
    accent2: hexColor(raw.accent2),
    glow: hexColor(raw.glow),
    banner: text(raw.banner, LONGEST.banner),
    sky: isRecord(raw.sky) ? parseSky(raw.sky) : null,
    decor: isRecord(raw.decor) ? parseDecor(raw.decor) : null,
  };
}

/**
 * The goal is at least 1, so 0, a negative or a missing one all become 1, though 2.5 stays as it
 * is. Rewards of 0 gold or with empty text become undefined.
 */
function parseMission(raw: RawRecord): EventMission {
  const reward = asRecord(raw.reward);
  return {
    id: text(raw.id),
    text: text(raw.text, LONGEST.mission),
    stat: text(raw.stat),
    goal: Math.max(1, amount(raw.goal, 1)),
    reward: {
      gold: amount(reward.gold) || undefined,
      item: text(reward.item) || undefined,
      name: text(reward.name) || undefined,
    },
  };
}

/**
 * Gem prices keep a 0, whereas a gold price of 0 becomes undefined, the same as one that was not
 * given.
 */
function parseOffer(raw: RawRecord): EventOffer {
  return {
    item: text(raw.item),
    name: text(raw.name),
    gems: amount(raw.gems),
    wasGems: amount(raw.wasGems),
    gold: amount(raw.gold) || undefined,
    wasGold: amount(raw.wasGold) || undefined,
  };
}

/**
 * Rounding down can leave a price of 0, and `normalizeEvent` then leaves the item out.
 */
function parseShopItem(raw: RawRecord): EventShopItem {
  return {
    item: text(raw.item),
    name: text(raw.name, LONGEST.itemName),
    desc: text(raw.desc, LONGEST.itemDesc),
    gold: Math.floor(amount(raw.gold)),
  };
}

/** Null for an event that cannot be one. */
function normalizeEvent(value: unknown): EventRecord | null {
  const raw = asRecord(value);
  const [id, start, end] = [text(raw.id), amount(raw.start), amount(raw.end)];
  // Missing dates both read as 0, so an event without them fails here too, since its end must come
  // strictly after its start.
  if (!EVENT_ID.test(id) || end <= start) return null;
  // The shop is filtered after it is cut to eight: if two of the first eight cannot be sold, six
  // remain, even when more followed.
  return {
    id,
    name: text(raw.name, LONGEST.eventName, 'Evento'),
    start,
    end,
    priority: amount(raw.priority),
    state: text(raw.state),
    theme: parseTheme(asRecord(raw.theme)),
    missions: firstOf(raw.missions, MOST.missions, parseMission),
    offers: firstOf(raw.offers, MOST.offers, parseOffer),
    packs: firstOf(raw.packs, MOST.packs, ({ item, name, desc, price }) => ({
      item: text(item),
      name: text(name),
      desc: text(desc),
      price: amount(price),
    })),
    shop: firstOf(raw.shop, MOST.shop, parseShopItem).filter(({ item, gold }) => item && gold > 0),
  };
}

/** Null when it tells of no missions. */
export function eventProgressOf(value: unknown): EventProgress | null {
  const { missions } = asRecord(value);
  // An empty list is still progress. Null means that the answer says nothing, and
  // `applyEventProgress` then leaves the held state alone.
  if (!Array.isArray(missions)) return null;
  return {
    missions: firstOf(missions, Infinity, (raw) => ({
      id: text(raw.id),
      value: amount(raw.value),
      done: raw.done === true,
      claimed: raw.claimed === true,
    })),
  };
}

/** @param at the device's clock when the answer came */
export function normalizeEventsState(answer: unknown, at: number): EventsState {
  // The output must survive being read again by this same function, because the kept copy comes
  // back through it. `at` is taken from the parameter, not from the answer.
  const raw = asRecord(answer);
  const [next, left] = [asRecord(raw.next), asRecord(raw.leftover)];
  const event = normalizeEvent(raw.event);
  const leftover = normalizeEvent(raw.leftover);
  // Progress is kept only beside a valid event. The leftover's progress and claim time are read
  // from the raw record, since `normalizeEvent` does not carry them over, and missing progress
  // becomes an empty list. Without a server time `serverNow` equals `at`, which makes `eventNow`
  // follow the device's clock.
  return {
    event,
    progress: event && eventProgressOf(raw.progress),
    next: typeof next.id === 'string' ? { id: next.id, name: text(next.name), start: amount(next.start) } : null,
    leftover: leftover && {
      ...leftover,
      progress: eventProgressOf(left.progress) ?? { missions: [] },
      claimUntil: amount(left.claimUntil),
    },
    preview: raw.preview === true,
    serverNow: amount(raw.serverNow, at),
    at,
    ttl: numberIn(raw.ttl, TTL_MS.min, TTL_MS.max, TTL_MS.usual),
  };
}
