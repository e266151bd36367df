/**
 * Where the road is haunted. Each choice is a hash of a text, begun by the run's ticket and its day, so the server finds
 * the same stretches without being told where they were.
 */
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import { MINUTE_MS } from '@/base/durations';
import { fnv1a } from '@/base/hashes';
import type { GlitchZone, TerrorStretch } from './legendRecords';

/** Lengths are in metres. */
export const LENDA_TUNING = Object.freeze({
  terror: Object.freeze({
    /** The hours in which a run has to start, in minutes of the Brasília day: 01:45 to 05:00. */
    fromMin: 105,
    toMin: 300,
    block: 5000,
    /** That a block holds a stretch; the second during the Halloween event. */
    chance: 0.1,
    hwChance: 0.3,
    /** Where in its block it begins. */
    offMin: 500,
    offSpan: 2500,
    length: 5000,
  }),
  glitch: Object.freeze({
    first: 30_000,
    every: 10_000,
    chance: 0.01,
    /** The warnings before a zone. */
    signs: 1500,
    length: 3200,
    gems: 200,
    gemFrom: 120,
    gemStep: 15,
    /** That a ghost car offers a duel, that it then crashes, and how far into the zone it comes. */
    ghost: 0.7,
    ghostCrash: 0.25,
    ghostAt: 250,
    capDay: 200,
    capWeek: 400,
    /** How many blocks a player may ask for in a day, and how far ahead the game does. */
    peeksDay: 12,
    peekLead: 2600,
  }),
});

/** The event in which the road is haunted more often. */
export const HALLOWEEN_EVENT = 'halloween-2026';

/** Ordinary road between two stretches. */
const TERROR_GAP_M = 1500;
const GEM_LANES = { count: 4, gemsInARow: 8 } as const;
const DAY_MIN = 1440;

/** A repeatable value in [0, 1) for a text, with FNV-1a's weak low bits mixed well. */
export function lendaHash(key: unknown): number {
  let hash = fnv1a(String(key));
  hash = Math.imul(hash ^ (hash >>> 16), 0x7feb352d);
  hash = Math.imul(hash ^ (hash >>> 15), 0x846ca68b);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
}

export function brtMinuteOfDay(timeMs: number): number {
  return Math.floor((timeMs - BEHIND_UTC_MS) / MINUTE_MS) % DAY_MIN;
}

export const brtDay = brasiliaDay;

export function inTerrorHours(timeMs: number): boolean {
  const minute = brtMinuteOfDay(timeMs);
  return minute >= LENDA_TUNING.terror.fromMin && minute < LENDA_TUNING.terror.toMin;
}

/** What the schedule needs of a run ticket: its random part, and when it was issued. */
export function parseRunTicket(text: string | null | undefined): { rand: string; at: number } | null {
  const fields = (text ?? '').split('.');
  const rand = fields.at(-2) ?? '';
  const at = Number(fields[0]);
  const isSound = fields.length >= 4 && /^[0-9a-f]{16}$/.test(rand) && Number.isFinite(at) && at > 0;
  return isSound ? { rand, at } : null;
}

/** The terror stretches of a run that started at `at`, up to `maxD`, in their order on the road. */
export function planTerror(seed: string, at: number, maxD: number, event: boolean): TerrorStretch[] {
  if (!inTerrorHours(at)) return [];
  const { block, chance, hwChance, offMin, offSpan, length } = LENDA_TUNING.terror;
  const blockChance = event ? hwChance : chance;
  const key = `${seed}|${brtDay(at)}`;
  const stretches: TerrorStretch[] = [];
  let lastEnd = 0;
  for (let b = 1; b * block <= maxD; b++) {
    if (lendaHash(`${key}|terror|${b}`) >= blockChance) continue;
    const start = b * block + offMin + Math.floor(lendaHash(`${key}|toff|${b}`) * offSpan);
    if (start < lastEnd + TERROR_GAP_M) continue;
    lastEnd = start + length;
    stretches.push({ start, end: lastEnd });
  }
  return stretches;
}

/** Where the zone's gem number `i` lies. They come in rows, each on one of the four lanes. */
export function gemSpot(zone: Pick<GlitchZone, 'k' | 'start'>, i: number): { d: number; lane: number } {
  const { gemFrom, gemStep } = LENDA_TUNING.glitch;
  const row = Math.floor(i / GEM_LANES.gemsInARow);
  return {
    d: zone.start + gemFrom + gemStep * i,
    lane: Math.floor(lendaHash(`${zone.k}|lane|${row}`) * GEM_LANES.count),
  };
}
