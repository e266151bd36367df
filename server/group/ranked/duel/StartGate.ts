// A duel starts for both sides at once, also when somebody's phone takes long to load the road.
import type { StartMove } from '@/group/ranked/rankedRecords';
import type { Player } from '../../../online/Player';
import type { Race } from '../../../online/race/Race';
import type { Racer } from '../../../online/race/Racer';
import { SECOND_MS } from '../../../time/calendar';

/** A game holds its countdown at zero for three seconds, unless it is told again that somebody is missing. */
const GATE = { renewMs: SECOND_MS, longestMs: 20 * SECOND_MS, startInMs: 3500 } as const;

export class StartGate {
  private readonly loaded = new Set<Racer>();
  private move: Omit<StartMove, 'in'> | null = null;
  private readonly plannedAt: number;

  constructor(private readonly race: Race) {
    this.plannedAt = race.goAt;
  }

  noteLoaded(racer: Racer): void {
    this.loaded.add(racer);
  }

  hasLoaded(racer: Racer): boolean {
    return this.loaded.has(racer);
  }

  tick(now: number): void {
    if (this.move?.fin) return;
    const { race } = this;
    const missing = race.racers.filter((racer) => racer.reason === null && !this.loaded.has(racer));
    if (missing.length === 0 || now >= this.plannedAt + GATE.longestMs) {
      // Nobody had to wait, unless the planned start has passed.
      const at = now < this.plannedAt ? this.plannedAt : now + GATE.startInMs;
      this.tell({ at, wait: [], fin: 1 }, now);
      race.moveStart(at);
    } else if (now >= race.goAt) {
      this.tell({ at: now, wait: missing.map(({ car }) => car.entry.id) }, now);
      race.moveStart(now + GATE.renewMs);
    }
  }

  /** For somebody who was cut off when it was told. */
  retell(player: Player, now: number): void {
    if (this.move) player.send({ t: 'vai', ...this.move, in: Math.max(0, this.move.at - now) });
  }

  private tell(move: Omit<StartMove, 'in'>, now: number): void {
    this.move = move;
    for (const player of this.race.members.keys()) this.retell(player, now);
  }
}
