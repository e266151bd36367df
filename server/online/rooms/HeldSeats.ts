// The places that a room keeps for players whose connection was lost, and with them the room's own time to live.
import { PLACE_KEPT_MS } from '@/online/roomRules';
import { MINUTE_MS } from '../../time/calendar';
import type { Departure } from '../Player';

const EMPTY_MS = { public: MINUTE_MS, private: 10 * MINUTE_MS } as const;

export class HeldSeats {
  private seats: { key: string; turn: number; until: number }[] = [];

  constructor(private lastLeftAt: number) {}

  get count(): number {
    return this.seats.length;
  }

  has(key: string): boolean {
    return this.seats.some((seat) => seat.key === key);
  }

  /** @param turn where it counts who came first */
  noteLeft(key: string, now: number, how: Departure, turn = 0): void {
    this.lastLeftAt = now;
    if (how === 'mayReturn') this.seats.push({ key, turn, until: now + PLACE_KEPT_MS.inFreeRoam });
  }

  /** Answers the turn of the place that was kept for this player, or null. */
  claim(key: string): number | null {
    const index = this.seats.findIndex((seat) => seat.key === key);
    return index < 0 ? null : this.seats.splice(index, 1)[0].turn;
  }

  expire(now: number): void {
    if (this.seats[0]?.until <= now) this.seats = this.seats.filter(({ until }) => until > now);
  }

  /** Of a room that is empty: whether it has waited long enough. */
  hasWaited(kind: keyof typeof EMPTY_MS, now: number): boolean {
    return now - this.lastLeftAt >= EMPTY_MS[kind];
  }
}
