// The players who wait for a race of one mode and size, and the rules by which it starts.
import { asRecord } from '@/base/fields';
import type { BackEnd } from '../../BackEnd';
import { launchSwitches } from '../../status/switches';
import { SECOND_MS } from '../../time/calendar';
import type { RaceMode } from '../frames/clientFrames';
import type { Entrant, Player } from '../Player';

const WAIT_MS = { afterSecond: 25 * SECOND_MS, forComputer: 15 * SECOND_MS, betweenNews: 5 * SECOND_MS } as const;

interface Waiting {
  entrant: Entrant;
  since: number;
  ready: boolean;
  takesComputer: boolean;
}

export class Queue {
  private waiting: Waiting[] = [];
  private toldAt = 0;

  constructor(
    private readonly backEnd: BackEnd,
    private readonly mode: RaceMode,
    private readonly size: number,
  ) {}

  get count(): number {
    return this.waiting.length;
  }

  join(entrant: Entrant, now: number): void {
    const { corrida, fila } = asRecord(launchSwitches(this.backEnd).ia);
    const takesComputer = corrida === true && fila === true && !!entrant.hello.ia && !entrant.hello.sh;
    this.waiting.push({ entrant, since: now, ready: false, takesComputer });
    entrant.player.queue = this;
    this.changed(now);
  }

  leave(player: Player, now: number): void {
    this.waiting = this.waiting.filter(({ entrant }) => entrant.player !== player);
    player.queue = null;
    this.changed(now);
  }

  setReady(player: Player, ready: boolean, now: number): void {
    const waiting = this.waiting.find(({ entrant }) => entrant.player === player);
    if (!waiting || waiting.ready === ready) return;
    waiting.ready = ready;
    this.changed(now);
  }

  tick(now: number): void {
    if (now >= this.startsAt || now - this.toldAt >= WAIT_MS.betweenNews) this.changed(now);
  }

  /** One who wants only humans keeps the computer out for all. */
  private get takesComputer(): boolean {
    return this.waiting.every((waiting) => waiting.takesComputer);
  }

  /** If nobody else comes or confirms; never, for somebody alone who wants only humans. */
  private get startsAt(): number {
    const [first, second] = this.waiting;
    if (first && this.takesComputer) return first.since + WAIT_MS.forComputer;
    return second ? second.since + WAIT_MS.afterSecond : Number.POSITIVE_INFINITY;
  }

  private changed(now: number): void {
    const { count, size, startsAt } = this;
    if (count === 0) return;
    const ready = this.waiting.filter((waiting) => waiting.ready).length;
    if (count === size || ready === count || now >= startsAt) {
      // Whoever confirms wants to race as many as are here, or alone.
      this.start(now, now >= startsAt && this.takesComputer ? size - count : 0);
      return;
    }
    this.toldAt = now;
    const est = Number.isFinite(startsAt) ? Math.ceil((startsAt - now) / SECOND_MS) : 0;
    for (const { entrant, ready: me } of this.waiting) entrant.player.send({ t: 'queue', count, size, ready, me, est });
  }

  private start(now: number, computerDrivers: number): void {
    const entrants = this.waiting.map(({ entrant }) => entrant);
    this.waiting = [];
    for (const { player } of entrants) player.queue = null;
    this.backEnd.relay.startRace({ mode: this.mode, entrants, computerDrivers }, now);
  }
}
