// The places that a room keeps for players whose connection was lost, and with them the room's own time to live.
import { PLACE_KEPT_MS } from '@/online/roomRules';
import { MINUTE_MS } from '../../time/calendar';
import type { Departure } from '../Player';

const EMPTY_MS = { public: MINUTE_MS, private: 10 * MINUTE_MS } as const;

export class HeldSeats {
  private seats: { key: string; until: number }[] = [];

  constructor(private lastLeftAt: number) {}

  get count(): number {
    return this.seats.length;
  }

  noteLeft(key: string, now: number, how: Departure): void {
    this.lastLeftAt = now;
    if (how === 'mayReturn') this.seats.push({ key, until: now + PLACE_KEPT_MS.inFreeRoam });
  }

  /** Answers whether a place was kept for this player. */
  claim(key: string): boolean {
    const index = this.seats.findIndex((seat) => seat.key === key);
    if (index >= 0) this.seats.splice(index, 1);
    return index >= 0;
  }

  expire(now: number): void {
    if (this.seats[0]?.until <= now) this.seats = this.seats.filter(({ until }) => until > now);
  }

  /** Of a room that is empty: whether it has waited long enough. */
  hasWaited(kind: keyof typeof EMPTY_MS, now: number): boolean {
    return now - this.lastLeftAt >= EMPTY_MS[kind];
  }
}
