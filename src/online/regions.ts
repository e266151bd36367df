/** Which of the relay's regions the player's rooms are in: the one chosen, or else the one that answers fastest. */
import { asRecord, isFiniteNumber, isRecord, oneOf } from '@/base/fields';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';
import { withTimeout } from '@/base/withTimeout';
import { httpBase } from '@/shell/buildSettings';
import { switchOn } from '@/shell/launch/launchSwitches';

/** Of two that are equally fast, the earlier wins. */
export const REGIONS = ['sam', 'enam', 'weur'] as const;
export type Region = (typeof REGIONS)[number];
/** Whole milliseconds; null for a region that did not answer, and no entry for one never measured. */
type RegionPings = Partial<Record<Region, number | null>>;

const CHOICE_KEY = 'corvena.region';
const PINGS_KEY = 'corvena.regionPing';
const PING = { tries: 3, timeoutMs: 4000, freshForMs: 900_000, believedBelowMs: 5000 } as const;

let measured: { at: number; p: RegionPings } | undefined;
let refreshing: Promise<void> | null = null;

export function chosenRegion(): Region | 'auto' {
  return oneOf(readText(CHOICE_KEY), REGIONS, 'auto');
}

export function setChosenRegion(choice: Region | 'auto'): void {
  if (choice === 'auto') removeKey(CHOICE_KEY);
  else writeText(CHOICE_KEY, choice);
}

function measurement(): NonNullable<typeof measured> {
  measured ??= storedMeasurement();
  return measured;
}

function storedMeasurement(): NonNullable<typeof measured> {
  const { at, p } = readRecord(PINGS_KEY);
  const now = Date.now();
  if (!isFiniteNumber(at) || at > now || now - at > PING.freshForMs || !isRecord(p)) return { at: 0, p: {} };
  const believed = (ms: unknown) => (isFiniteNumber(ms) && ms > 0 && ms < PING.believedBelowMs ? ms : null);
  return { at, p: Object.fromEntries(REGIONS.map((region) => [region, believed(asRecord(p)[region])])) };
}

export function regionPings(): Readonly<RegionPings> {
  return measurement().p;
}

export function bestRegion(): Region | null {
  const times = REGIONS.map((region) => regionPings()[region] ?? Infinity);
  const fastest = Math.min(...times);
  return fastest < Infinity ? REGIONS[times.indexOf(fastest)] : null;
}

/** The best of a few round trips: the first also pays for opening the connection. */
async function pingRegion(region: Region): Promise<number | null> {
  let best = Infinity;
  try {
    for (let tried = 0; tried < PING.tries; tried++) {
      const sentAt = performance.now();
      const isAnswered = await withTimeout(PING.timeoutMs, async (signal) => {
        const answer = await fetch(`${httpBase()}/ping?g=${region}`, { cache: 'no-store', signal });
        await answer.text();
        return answer.ok;
      });
      if (!isAnswered) break;
      best = Math.min(best, performance.now() - sentAt);
    }
  } catch {
    // What was measured before the failure still counts.
  }
  return best < Infinity ? Math.round(best) : null;
}

/** One after another, so that they do not slow each other down. */
async function measureAll(): Promise<void> {
  const p: RegionPings = {};
  for (const region of REGIONS) p[region] = await pingRegion(region);
  measured = { at: Date.now(), p };
  writeJson(PINGS_KEY, measured);
}

export async function refreshRegionPings(force = false): Promise<void> {
  if (!switchOn('regioes') || (!force && Date.now() - measurement().at < PING.freshForMs)) return;
  refreshing ??= measureAll().finally(() => {
    refreshing = null;
  });
  await refreshing;
}

/** Null leaves the choice to the server. Nobody waits for a measurement: it serves the next request. */
export function routeRegion(): Region | null {
  if (!switchOn('regioes')) return null;
  const chosen = chosenRegion();
  const region = chosen === 'auto' ? bestRegion() : chosen;
  if (!region) void refreshRegionPings();
  return region;
}

/** The end of a relay route. */
export function regionQuery(): string {
  const region = routeRegion();
  return region ? `&g=${region}` : '';
}
