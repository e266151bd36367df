// What a live has brought so far. Viewers' events come more than once, and a streak tells its sum with each gift, so
// this is where an event becomes a number that can be added.
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import {
  type CountedEvent,
  type OverlayState,
  type StreamEvent,
  type StreamGift,
  type StreamKind,
  type StreamUser,
  viewerLabel,
} from '@/site/stream/streamProtocol';
import { SECOND_MS } from '../../time/calendar';

const MOST = { events: 5000, streaks: 500, viewers: 5000 } as const;
/** What outlives a restart: as much as could still come twice, and whoever may still be among the first. */
const KEPT = { events: 500, streaks: 50, viewers: 100 } as const;
/** So long after its last message a lower sum is a new streak; until then it is an old message. */
const STREAK_RESTS_MS = { over: 3 * SECOND_MS, running: 30 * SECOND_MS } as const;
const SHOWN_VIEWERS = 5;
/** What brings a viewer to the top of the live. A gift counts as often as it costs diamonds. */
const POINTS: Readonly<Record<StreamKind, number>> = { gift: 1, sub: 50, share: 5, follow: 5, like: 0.02, chat: 0 };

interface Streak {
  count: number;
  at: number;
  over: boolean;
}

interface Viewer {
  label: string;
  n: number;
}

export interface TallySnapshot {
  events: string[];
  streaks: [string, Streak][];
  viewers: [string, Viewer][];
  /** The game's goal, which it goes on with. */
  goal?: OverlayState['goal'];
}

/** The key that was touched longest ago stands first. */
function renew<Value>(map: Map<string, Value>, key: string, value: Value, most: number): void {
  map.delete(key);
  map.set(key, value);
  if (map.size > most) map.delete(map.keys().next().value ?? '');
}

/** Viewers name themselves, and everybody who watches reads it. What no player could be called is left out. */
function presentable({ id, handle, name }: StreamUser): StreamUser {
  // A handle is made like an address, so only its words are judged.
  const clean = (text: string) => (chatBlockReason(text.replace(/[^\p{L}\p{N}]+/gu, ' ')) ? '' : text);
  return { id, handle: clean(handle), name: clean(name) };
}

export class StreamTally {
  private readonly events: Set<string>;
  private readonly streaks: Map<string, Streak>;
  private readonly viewers: Map<string, Viewer>;

  constructor({ events, streaks, viewers }: TallySnapshot = { events: [], streaks: [], viewers: [] }) {
    this.events = new Set(events);
    this.streaks = new Map(streaks);
    this.viewers = new Map(viewers);
  }

  /** Null for an event that adds nothing. */
  count(told: StreamEvent): CountedEvent | null {
    if (this.events.has(told.id)) return null;
    this.events.add(told.id);
    if (this.events.size > MOST.events) this.events.delete(this.events.values().next().value ?? '');

    const n = this.added(told);
    if (n === 0) return null;
    const event = { ...told, user: presentable(told.user) };
    if (event.src !== 'simulado') this.credit(event, n);
    return { ...event, n, streak: event.kind === 'gift' && event.gift.type === 1 ? event.gift.count : 0 };
  }

  top(): NonNullable<OverlayState['top']> {
    return this.ranked(SHOWN_VIEWERS)
      .map(([, { label, n }]) => ({ label, n: Math.floor(n) }))
      .filter(({ n }) => n > 0);
  }

  snapshot(): TallySnapshot {
    return {
      events: [...this.events].slice(-KEPT.events),
      streaks: [...this.streaks].slice(-KEPT.streaks),
      viewers: this.ranked(KEPT.viewers),
    };
  }

  private added(event: StreamEvent): number {
    if (event.kind === 'like') return event.likes.delta;
    if (event.kind !== 'gift') return 1;
    return event.gift.type === 1
      ? this.growth(`${event.user.id}|${event.gift.id}`, event.gift, event.at)
      : event.gift.count;
  }

  /** How much longer a streak has become. A sum that is no higher than the last one is an old message, not a gift. */
  private growth(key: string, { count, end }: StreamGift, at: number): number {
    const last = this.streaks.get(key);
    const hasRested = last && at - last.at > (last.over ? STREAK_RESTS_MS.over : STREAK_RESTS_MS.running);
    const isNew = !last || hasRested || (count === 1 && (last.over || last.count > 1));
    const counted = isNew ? 0 : last.count;
    const over = end || (!isNew && count <= counted && last.over);
    renew(this.streaks, key, { count: Math.max(count, counted), at, over }, MOST.streaks);
    return Math.max(0, count - counted);
  }

  private credit(event: StreamEvent, n: number): void {
    const worth = event.kind === 'gift' ? Math.max(1, event.gift.diamonds ?? 1) : 1;
    const points = POINTS[event.kind] * worth * n;
    if (points === 0) return;
    const before = this.viewers.get(event.user.id)?.n ?? 0;
    renew(this.viewers, event.user.id, { label: viewerLabel(event.user), n: before + points }, MOST.viewers);
  }

  private ranked(most: number): [string, Viewer][] {
    return [...this.viewers].sort(([, a], [, b]) => b.n - a.n).slice(0, most);
  }
}
