/** What the visitors of every season share: what they know of the race, and when it is their turn. */
import type { Group } from 'three';
import { type Random, seededRandom } from '@/base/seededGenerators';

/** Nobody comes before the player has settled into the race. */
export const VISIT_MIN_RACE_S = 30;

/** The sound that goes with a visit. */
export type Surprise = 'ghost' | 'bats' | 'laugh' | 'boo' | 'thunder' | 'balloon';

/** A traffic car, as far as a rider needs it. */
export interface Mount {
  readonly kind: string;
  readonly build: { readonly group: Group; readonly near: Group };
}

/** The race as the visitors see it. The game keeps one, and fills it in at every step. */
export interface VisitContext {
  running: boolean;
  raceTime: number;
  speed: number;
  playerX: number;
  /** How far inside a tunnel the car is, from 0 to 1. */
  tunnel: number;
  /** How much of the sky the clouds leave, from 0 to 1. */
  clearSky: number;
  /** Photosensitive mode or reduced motion: nothing flashes, startles or wobbles. */
  calm: boolean;
  cars: readonly Mount[];
  /** The police are after the player. */
  siren: boolean;
}

/** The least, and how much may be added to it by chance. */
export type Span = readonly [least: number, spread: number];

export const drawFrom = ([least, spread]: Span, random: Random): number => least + random() * spread;

/** The side of the road with more room beside the player. */
export const farSide = ({ playerX }: VisitContext): number => (playerX > 0 ? -1 : 1);

/** Nobody tells the visitors of a new race: they see its clock go back. */
export class RaceWatch {
  private lastRace = 0;

  isNewRace({ raceTime }: VisitContext): boolean {
    const restarted = raceTime < this.lastRace - 1;
    this.lastRace = raceTime;
    return restarted;
  }
}

export interface VisitRhythm {
  readonly seed: number;
  /** In seconds: from the start of a race to the first visit, and from the end of one visit to the next. */
  readonly first: Span;
  readonly again: Span;
  /** The visitor does not set out when the car is deeper in a tunnel than this, or slower. */
  readonly mostTunnel: number;
  readonly leastSpeed: number;
}

export class VisitSchedule {
  readonly random: Random;
  /** The race time from which the visitor may come. */
  next: number;
  /** The visitor is on its way. */
  active = false;
  private readonly race = new RaceWatch();

  constructor(private readonly rhythm: VisitRhythm) {
    this.random = seededRandom(rhythm.seed);
    this.next = drawFrom(rhythm.first, this.random);
  }

  /** Once a step. Answers whether a visit begins now. */
  begins(ctx: VisitContext, welcome = true): boolean {
    const { first, mostTunnel, leastSpeed } = this.rhythm;
    if (this.race.isNewRace(ctx)) {
      this.active = false;
      this.next = drawFrom(first, this.random);
    }
    if (this.active || !welcome || !ctx.running || ctx.raceTime < Math.max(VISIT_MIN_RACE_S, this.next)) return false;
    this.active = ctx.tunnel <= mostTunnel && ctx.speed >= leastSpeed;
    return this.active;
  }

  /** The visit has run its course. One that is only broken off (`active = false`) is owed again at once. */
  finish({ raceTime }: VisitContext): void {
    this.active = false;
    this.next = raceTime + drawFrom(this.rhythm.again, this.random);
  }
}
