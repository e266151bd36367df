// The players who wait for a race of one mode and size, and the rules by which it starts.
import { asRecord } from '@/base/fields';
import type { BackEnd } from '../../BackEnd';
import { launchSwitches } from '../../status/switches';
import { SECOND_MS } from '../../time/calendar';
import type { Heard, RaceMode } from '../frames/clientFrames';
import { saying } from '../onlineTexts';
import type { Entrant, Player } from '../Player';

const WAIT_MS = {
  afterSecond: 25 * SECOND_MS,
  forComputer: 15 * SECOND_MS,
  forParty: 20 * SECOND_MS,
  betweenNews: 5 * SECOND_MS,
} as const;

interface Waiting {
  entrant: Entrant;
  since: number;
  ready: boolean;
  takesComputer: boolean;
  /** The party that races together or not at all. */
  grp?: Heard<'queue'>['grp'];
}

/** Where a player waits for a race. */
export interface WaitingLine {
  leave(player: Player, now: number): void;
  setReady(player: Player, ready: boolean, now: number): void;
}

export class Queue implements WaitingLine {
  private waiting: Waiting[] = [];
  private toldAt = 0;

  constructor(
    private readonly backEnd: BackEnd,
    readonly mode: RaceMode,
    readonly size: number,
  ) {}

  get count(): number {
    return this.waiting.length;
  }

  join(entrant: Entrant, now: number, grp?: Waiting['grp']): void {
    if (grp && grp.n > this.size) {
      entrant.player.send({ t: 'notice', ...saying('online.groupTooBig') });
      return;
    }
    const { corrida, fila } = asRecord(launchSwitches(this.backEnd).ia);
    const takesComputer = corrida === true && fila === true && !!entrant.hello.ia && !entrant.hello.sh;
    this.waiting.push({ entrant, since: now, ready: false, takesComputer, grp });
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
    if (this.count === 0) return;
    if (now >= startOf(this.nextRace(now)) || now - this.toldAt >= WAIT_MS.betweenNews) this.changed(now);
  }

  /** Whoever came first, as many as fit; of a party all, once they are here, or nobody. */
  private nextRace(now: number): Waiting[] {
    const next: Waiting[] = [];
    for (const waiting of this.waiting) {
      if (next.includes(waiting)) continue;
      const party = this.partyOf(waiting);
      const isComplete = party.length >= (waiting.grp?.n ?? 1) || now - party[0].since >= WAIT_MS.forParty;
      if (isComplete && next.length + party.length <= this.size) next.push(...party);
    }
    return next;
  }

  private partyOf(waiting: Waiting): Waiting[] {
    return waiting.grp ? this.waiting.filter(({ grp }) => grp?.key === waiting.grp?.key) : [waiting];
  }

  private changed(now: number): void {
    const next = this.nextRace(now);
    const startsAt = startOf(next);
    const ready = next.filter((waiting) => waiting.ready).length;
    if (next.length > 0 && (next.length === this.size || ready === next.length || now >= startsAt)) {
      // Whoever confirms wants to race as many as are here, or alone.
      this.start(next, now, now >= startsAt && takeComputer(next) ? this.size - next.length : 0);
      return;
    }
    this.toldAt = now;
    const est = Number.isFinite(startsAt) ? Math.ceil((startsAt - now) / SECOND_MS) : 0;
    for (const waiting of this.waiting) {
      const { entrant, ready: me } = waiting;
      const isNext = next.includes(waiting);
      const count = isNext ? next.length : this.partyOf(waiting).length;
      const shown = isNext ? { count, ready, est } : { count, ready: 0, est: 0 };
      entrant.player.send({ t: 'queue', ...shown, size: this.size, me });
    }
  }

  private start(racers: readonly Waiting[], now: number, computerDrivers: number): void {
    const entrants = racers.map(({ entrant }) => entrant);
    this.waiting = this.waiting.filter((waiting) => !racers.includes(waiting));
    for (const { player } of entrants) player.queue = null;
    this.backEnd.relay.startRace({ mode: this.mode, entrants, computerDrivers }, now);
  }
}

/** One who wants only humans keeps the computer out for all. */
function takeComputer(racers: readonly Waiting[]): boolean {
  return racers.every(({ takesComputer }) => takesComputer);
}

/** If nobody else comes or confirms; never, for somebody alone who wants only humans. */
function startOf(racers: readonly Waiting[]): number {
  const [first, second] = racers;
  if (first && takeComputer(racers)) return first.since + WAIT_MS.forComputer;
  return second ? second.since + WAIT_MS.afterSecond : Number.POSITIVE_INFINITY;
}
