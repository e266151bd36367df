/** One rival of a career race, and what it sees of the road around it. */
import type { Group } from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import type { FlashRequest, LaneChange } from '@/traffic/looks/trafficTypes';
import type { CarreiraFase } from '../../rules/phaseRecord';
import { type PaceState, paceInit } from '../../rules/rivalPace';
import type { RivalCar } from './rivalCars';

/** Anything that a rival can run into. Traffic, the player and the rivals are seen alike. */
export interface RaceObstacle extends LaneObstacle {
  readonly laneChange?: Pick<LaneChange, 'from' | 'dir'> | null;
  /** A police car in pursuit. */
  readonly controlled?: boolean;
}

/** A rival as the others see it. */
export class RacerObstacle implements RaceObstacle {
  x = 0;
  z = 0;
  speed = 0;
  /** Among the rivals as the step began, from 0 for the leader. */
  place = 0;

  constructor(
    readonly build: { width: number; length: number },
    readonly name = '',
  ) {}
}

/** What a rival needs to know of the player's car. */
export interface RacePlayer {
  readonly x: number;
  readonly speed: number;
  readonly boosting: boolean;
}

/** Everything that the rivals share in one step. It is refilled, never made anew. */
export class RaceContext {
  /** The traffic, the rivals and all else that there is on the road. */
  cars: readonly RaceObstacle[] = [];
  player: RacePlayer = { x: 0, speed: 0, boosting: false };
  readonly playerObs = { x: 0, z: 0, speed: 0, build: { width: 1.9, length: 4.3 } };
  /** How far the player is, in metres. */
  pd = 0;
  /** The clock of the race, in seconds. */
  t = 0;
  /** The length of the race, in metres. */
  meta = 0;
  /** How far from the centre a car may be at `z`, while a mountain pass is near. */
  narrow: ((z: number) => number) | null = null;
  /** The way through a roadblock that a rival at `z` can see, the nearest to its `x`. */
  gapAhead: (x: number, z: number) => number | null = () => null;
  /** The rivals that want to pass traffic. */
  readonly flash: FlashRequest[] = [];
  /** The push that the player gets in this step. */
  readonly contato = { dx: 0, dv: 0, hit: false };
}

export type RacerMode = 'livre' | 'ataque' | 'recua';

/** For whoever studies a race; nothing in the game reads them. Times in seconds. */
export class RacerStats {
  attacks = 0;
  passes = 0;
  givenUp = 0;
  brakings = 0;
  hardBrakings = 0;
  blocked = 0;
  ghostS = 0;
  /** With the planner out of ways. */
  squeezedS = 0;
  slowS = 0;
}

const FIRST_GAP = { least: 7, range: 6 } as const;
const SEED = { factor: 2654435761, zero: 7 } as const;

export class Racer {
  /** The pace that the rival was given for the race, driven on its own. */
  plan: PaceState;
  /** The pace as the rival drives it against the player. */
  ia: PaceState;

  /** How far the rival is, in metres. */
  d: number;
  /** The speed in m/s. */
  v: number;
  x = 0;
  vx = 0;
  /** Smaller is further ahead; the player is at 0. */
  z: number;
  lane = 0;
  /** The clock when it crossed the line; -1 before. */
  fin = -1;
  boost = false;

  /** The lane that it heads for, and the speed and braking with which the way there stays open. */
  goal = 0;
  wPlan = Number.POSITIVE_INFINITY;
  aPlan = 0;
  planT = 0;
  /** No way out, or only at a lower speed. */
  aperto = false;
  /** Unseen, it may pass through traffic. */
  fantasma = false;
  /** Out of the picture in this step. */
  oculto = false;

  modo: RacerMode = 'livre';
  modoT = 0;
  /** When it next thinks of an attack; 0 before it has thought of any. */
  prox = 0;
  /** The lane of the attack, the speed above the player's, and the gap at its start. */
  lado = 0;
  atqV = 0;
  atqZ = 0;
  /** The gap that it keeps behind the player. */
  folgaJog: number = FIRST_GAP.least;

  /** Metres aside from its lane, what it wants them to be, and the seconds until it reacts. */
  defX = 0;
  defPedido = 0;
  defT = 0;
  /** Pushed against the wall: until when, and the speed over the player's with which it gets away. */
  prensadoAte = 0;
  prensadoV = 0;
  /** The clock until which the rival flashes at the traffic. */
  flashAte = 0;
  /** For how many seconds traffic has held the rival up. */
  lentoT = 0;
  readonly flashlight = { x: 0, z: 0, speed: 0, forte: false };

  private random = seededXorshift(SEED.zero);
  stats = new RacerStats();
  readonly obs: RacerObstacle;

  constructor(
    readonly fase: CarreiraFase,
    /** The rival's place in the fase's list. */
    readonly i: number,
    readonly forca: number,
    readonly car: RivalCar | null,
  ) {
    this.plan = paceInit(fase, i, forca);
    this.ia = paceInit(fase, i, forca);
    this.d = this.plan.d;
    this.v = this.plan.v;
    this.z = -this.d;
    this.obs = new RacerObstacle(car?.model ?? { width: 1.9, length: 4.3 }, fase.rivais[i].nome);
  }

  get group(): Group | null {
    return this.car?.group ?? null;
  }

  seed(value: number): void {
    this.random = seededXorshift(Math.imul(value, SEED.factor) || SEED.zero);
    this.folgaJog = FIRST_GAP.least + this.draw(0, FIRST_GAP.range);
  }

  /** A random number. The same fase always gives the same ones, in the same order. */
  draw(from: number, to: number): number {
    return from + (to - from) * this.random();
  }
}

/** Sorts them as they drive, the leader first, and tells each its place. */
export function rankRacers(racers: Racer[]): void {
  for (let i = 1; i < racers.length; i++) {
    const racer = racers[i];
    let at = i;
    for (; at > 0 && racers[at - 1].d < racer.d; at--) racers[at] = racers[at - 1];
    racers[at] = racer;
  }
  for (let i = 0; i < racers.length; i++) racers[i].obs.place = i;
}
