/**
 * Which limited-time event is running, going by the server's last answer as this device has kept it. The boot screen
 * reads the same record by the same rules (`shell/page/firstPaint.ts`).
 */
import { asRecord, isFiniteNumber, isRecord, numberIn, type RawRecord, textOr } from '@/base/fields';
import { readRecord } from '@/base/storage';
import type { DecorRecord } from '@/scenery/seasons/SeasonDecor';
import type { EventSky } from '@/scenery/sky/skyThemes';
import { eventVisualsOn } from '../settings/preferences';

export const EVENTS_KEY = 'corvena.events';

const TRUSTED_FOR_MS = 6 * 60 * 60 * 1000;
const EVENT_ID = /^[a-z0-9-]{2,40}$/;
const MOST = { nameLength: 24, colour: 0xffffff, moonScale: 320, factor: 10 } as const;

export interface EventRecord {
  id: string;
  /** In ms, by the server's clock. */
  end: number;
  theme: { id: string; sky: EventSky | null; decor: DecorRecord | null };
}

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

function parseDecor(raw: RawRecord): DecorRecord {
  return {
    set: textOr(raw.set, MOST.nameLength, ''),
    density: numberIn(raw.density, -MOST.factor, MOST.factor, 1),
    lowDensity: numberIn(raw.lowDensity, -MOST.factor, MOST.factor, 0.5),
    particles: numberIn(raw.particles, 0, MOST.factor, 1),
    lightning: raw.lightning === true,
  };
}

function parseEvent({ id, start, end, theme }: RawRecord): EventRecord | null {
  if (typeof id !== 'string' || !EVENT_ID.test(id)) return null;
  if (!isFiniteNumber(end) || end <= (isFiniteNumber(start) ? start : 0)) return null;
  const { id: themeId, sky, decor } = asRecord(theme);
  return {
    id,
    end,
    theme: {
      id: textOr(themeId, Infinity, '')
        .replace(/[^a-z0-9-]/g, '')
        .slice(0, MOST.nameLength),
      sky: isRecord(sky) ? parseSky(asRecord(sky)) : null,
      decor: isRecord(decor) ? parseDecor(asRecord(decor)) : null,
    },
  };
}

/** Null when there is no answer, when it is too old, or when the device's clock has been set back since. */
function keptAnswer(): { now: number; event: unknown } | null {
  const { at, serverNow, event } = readRecord(EVENTS_KEY);
  if (!isFiniteNumber(at) || !isFiniteNumber(serverNow)) return null;
  const ageMs = Date.now() - at;
  return ageMs >= 0 && ageMs < TRUSTED_FOR_MS ? { now: serverNow + ageMs, event } : null;
}

/** The time by the server's clock, in ms; by the device's when the server's is not known. */
export function eventNow(): number {
  return keptAnswer()?.now ?? Date.now();
}

export function currentEvent(): EventRecord | null {
  const event = parseEvent(asRecord(keptAnswer()?.event));
  return event && eventNow() < event.end ? event : null;
}

/** The running event, unless the player wants the game to keep its usual look. */
export function themedEvent(): EventRecord | null {
  return eventVisualsOn() ? currentEvent() : null;
}
