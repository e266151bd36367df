// Somebody who plays for the first time, with the keyboard: sees everything a moment late, misjudges gaps and the length
// of a press, and has one lane in mind at a time.
import { drawWithin, seededRandom } from '@/base/seededGenerators';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import type { Game } from '@/core/Game';
import { fullSteerSpeed } from '@/player/carPower';
import { LANE_COUNT, laneX } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';

type Span = readonly [least: number, most: number];

interface Skill {
  /** Seconds from the picture to the finger. */
  reactsS: Span;
  /** How many seconds of road ahead it minds. */
  looksS: Span;
  /** How wrong a press and a distance usually are, as shares. */
  pressError: number;
  distanceError: number;
  /** Chances that it changes lanes without a look beside it, notices a blinker, and thinks of the brakes. */
  careless: number;
  seesBlinker: number;
  brakes: number;
  /** How full the bottle has to be before it comes to mind. */
  nitroFrom: number;
  /** Being this far off the middle of its lane is good enough, in metres. */
  offLaneM: number;
  /** How many lanes it crosses at once. */
  lanes: number;
}

export const NEWCOMERS = {
  clumsy: {
    ...{ reactsS: [0.33, 0.4], looksS: [1.5, 1.8], pressError: 0.28, distanceError: 0.3, offLaneM: 0.75 },
    ...{ careless: 0.08, seesBlinker: 0.3, brakes: 0.4, nitroFrom: Number.POSITIVE_INFINITY, lanes: 1 },
  },
  average: {
    ...{ reactsS: [0.28, 0.35], looksS: [1.7, 2.2], pressError: 0.18, distanceError: 0.18, offLaneM: 0.6 },
    ...{ careless: 0.03, seesBlinker: 0.7, brakes: 0.7, nitroFrom: 0.97, lanes: 1 },
  },
  good: {
    ...{ reactsS: [0.25, 0.3], looksS: [2.1, 2.5], pressError: 0.1, distanceError: 0.1, offLaneM: 0.45 },
    ...{ careless: 0.01, seesBlinker: 0.95, brakes: 0.9, nitroFrom: 0.97, lanes: 2 },
  },
} as const satisfies Record<string, Skill>;

export type NewcomerSkill = keyof typeof NEWCOMERS;

const KEYS = { left: 'ArrowLeft', right: 'ArrowRight', brake: 'ArrowDown', nitro: 'Space' } as const;
type Key = keyof typeof KEYS;

const THINKS_EVERY_S = [0.1, 0.18] as const;
const REMEMBERS_FRAMES = 60;
/** Nothing in the way, as seconds until it would hit something. */
const CLEAR_S = 9;
const SEEN = { aheadM: 200, behindM: 12, surelyM: 15 } as const;
/** What it comes up to more slowly than this, in m/s, is not in its way. */
const CLOSING = { rival: 4, other: 0.5 } as const;
const ROOM = { side: 0.15, beside: 1.5, approachS: 0.45 } as const;
/** What another lane must be better by, in seconds, and more for each lane on the way. */
const CHANGE = { gainS: 0.35, perLaneS: 0.2, intoLaneM: 1.8 } as const;
const BRAKES = { fromS: 1.1, untilS: 1.7 } as const;
const NITRO = { fromS: 1.8, untilS: 0.9, empty: 0.01 } as const;
/** It feels where it has steered to, and looks at the effect of one press before the next. */
const HAND = { feelsM: 0.15, shortestS: 0.045, slowestSide: 3, looksS: [0.12, 0.22], minds: 0.25 } as const;
const GRAZE = { withinS: 1.6, closing: 7, besideM: [2.3, 4.6], gapM: 0.65, offLineM: 0.35 } as const;

interface SeenCar {
  x: number;
  /** Where its blinker says it goes. */
  toX: number;
  /** Below 0 ahead. */
  z: number;
  speed: number;
  width: number;
  length: number;
  isRival: boolean;
}

interface View {
  at: number;
  speed: number;
  boost: number;
  drift: number;
  cars: SeenCar[];
}

/** The road as it takes it to be by now, and how far it looks. */
type Guess = View & { lookM: number };

function sendKey(type: 'keydown' | 'keyup', code: string): void {
  document.body.dispatchEvent(new KeyboardEvent(type, { code, bubbles: true, cancelable: true }));
}

export class NewcomerDriver {
  private readonly skill: Skill;
  private readonly chance: () => number;
  private readonly grazesWanted: number;
  private views: View[] = [];
  private readonly held = new Set<Key>();
  /** What the fingers are about to do. */
  private moves: { at: number; key: Key; down: boolean }[] = [];
  private thinksAt = 0;
  private steersAt = 0;
  private lane = 0;

  constructor(
    private readonly game: Game,
    fase: CarreiraFase,
    skill: NewcomerSkill,
    seed: number,
  ) {
    this.skill = NEWCOMERS[skill];
    this.chance = seededRandom(seed);
    const grazes = fase.vitoria.find((goal) => goal.k === 'raspoes');
    this.grazesWanted = grazes && 'min' in grazes ? grazes.min : 0;
    // Whoever drove before may have left with a finger on a key.
    for (const code of Object.values(KEYS)) sendKey('keyup', code);
  }

  /** Before every frame of the race. */
  drive(): void {
    const { game, views, held, moves } = this;
    if (game.state !== 'running') {
      for (const key of held) this.press(key, false);
      this.lane = laneOf(game.player.x);
      return;
    }
    const now = game.run.raceTime;
    views.push(this.look(now));
    if (views.length > REMEMBERS_FRAMES) views.shift();
    if (now >= this.thinksAt) this.think(now);
    this.moves = moves.filter(({ at }) => at > now);
    for (const { at, key, down } of moves) if (at <= now) this.press(key, down);
  }

  private press(key: Key, down: boolean): void {
    if (down === this.held.has(key)) return;
    if (down) this.held.add(key);
    else this.held.delete(key);
    sendKey(down ? 'keydown' : 'keyup', KEYS[key]);
  }

  /** About as often too much as too little; one time in three by more than 1. */
  private error(): number {
    return 2 * (this.chance() + this.chance() + this.chance() - 1.5);
  }

  private look(at: number): View {
    const { player, traffic, careerRun } = this.game;
    const cars: SeenCar[] = [];
    for (const { x, z, speed, build, laneChange } of traffic.cars) {
      const toX = laneChange ? laneX(laneChange.from + laneChange.dir) : x;
      cars.push({ x, toX, z, speed, width: build.width, length: build.length, isRival: false });
    }
    for (const { x, z, v, obs } of careerRun.crStart?.run.racers ?? []) {
      cars.push({ x, toX: x, z, speed: v, width: obs.build.width, length: obs.build.length, isRival: true });
    }
    const { speed, boost, road } = player;
    const seen = cars.filter(({ z }) => z < SEEN.behindM && z > -SEEN.aheadM);
    return { at, speed, boost, drift: road.curveDrift, cars: seen };
  }

  private think(now: number): void {
    const { skill, chance, game } = this;
    this.thinksAt = now + drawWithin(chance, THINKS_EVERY_S);
    const seenAt = now - drawWithin(chance, skill.reactsS);
    const view = this.views.findLast(({ at }) => at <= seenAt);
    if (!view) return;
    const road = this.guess(view, now - view.at);
    const x = game.player.x + HAND.feelsM * this.error();
    const isFree = now >= this.steersAt;
    if (isFree) this.chooseLane(road, laneOf(x));
    const freeS = this.freeSeconds(road, this.lane);
    this.brake(now, freeS);
    this.useNitro(now, road.boost, freeS);
    if (isFree) this.steer(now, x, road);
  }

  /** It carries on in thought what it saw, not quite right. */
  private guess(view: View, lateS: number): Guess {
    const { skill, chance } = this;
    const cars = view.cars.map((car) => {
      const z = car.z + (view.speed - car.speed) * lateS;
      const misjudged = z < -SEEN.surelyM ? z * Math.exp((skill.distanceError / 2) * this.error()) : z;
      return { ...car, z: misjudged, toX: chance() < skill.seesBlinker ? car.toX : car.x };
    });
    return { ...view, cars, lookM: view.speed * drawWithin(chance, skill.looksS) };
  }

  private freeSeconds({ cars, speed, lookM }: Guess, lane: number): number {
    const { width, length } = this.game.player;
    let freeS = CLEAR_S;
    for (const car of cars) {
      const isInLane = Math.abs(car.x - laneX(lane)) < (car.width + width) / 2 + ROOM.side;
      if (!isInLane && Math.abs(car.toX - laneX(lane)) > CHANGE.intoLaneM) continue;
      const [ends, closing] = [car.length + length, speed - car.speed];
      if (car.z > ends / 2 || -car.z > lookM || closing < (car.isRival ? CLOSING.rival : CLOSING.other)) continue;
      freeS = Math.min(freeS, Math.max(0, -car.z - ends / 2) / closing);
    }
    return freeS;
  }

  private hasRoomBeside({ cars, speed }: Guess, lane: number): boolean {
    return cars.every((car) => {
      if (Math.min(Math.abs(car.x - laneX(lane)), Math.abs(car.toX - laneX(lane))) > CHANGE.intoLaneM) return true;
      const [closing, ends] = [speed - car.speed, (car.length + this.game.player.length) / 2];
      const room = ends + ROOM.beside * (1 + this.skill.distanceError * this.error());
      const [ahead, behind] = [Math.max(0, closing) * ROOM.approachS, Math.max(0, -closing) * ROOM.approachS];
      return car.z < -room - ahead || car.z > room + behind;
    });
  }

  private chooseLane(road: Guess, here: number): void {
    const { skill, chance, lane: before } = this;
    const ownS = this.freeSeconds(road, before);
    if (ownS === CLEAR_S) return;
    let bestS = ownS + CHANGE.gainS;
    const last = Math.min(LANE_COUNT - 1, here + skill.lanes);
    for (let lane = Math.max(0, here - skill.lanes); lane <= last; lane++) {
      const freeS = this.freeSeconds(road, lane) - CHANGE.perLaneS * Math.abs(lane - here);
      if (lane === before || freeS <= bestS) continue;
      const crossed = [lane, (lane + here) / 2].filter(Number.isInteger);
      if (chance() > skill.careless && !crossed.every((each) => this.hasRoomBeside(road, each))) continue;
      this.lane = lane;
      bestS = freeS;
    }
  }

  private brake(now: number, freeS: number): void {
    const { held, moves, skill, chance } = this;
    const isBraking = held.has('brake');
    if (isBraking ? freeS > BRAKES.untilS : freeS < BRAKES.fromS && chance() < skill.brakes) {
      moves.push({ at: now, key: 'brake', down: !isBraking });
    }
  }

  private useNitro(now: number, boost: number, freeS: number): void {
    const { held, moves, skill } = this;
    const burns = held.has('nitro');
    if (burns ? freeS < NITRO.untilS || boost < NITRO.empty : freeS > NITRO.fromS && boost > skill.nitroFrom) {
      moves.push({ at: now, key: 'nitro', down: !burns });
    }
  }

  /** One press, as long as it seems to take. */
  private steer(now: number, x: number, road: Guess): void {
    const { game, moves, skill, chance } = this;
    const { player, run } = game;
    const lean = run.nearMisses < this.grazesWanted ? this.grazeShift(road) : 0;
    const off = laneX(this.lane) + lean - x - HAND.minds * road.drift;
    if (Math.abs(off) < (lean === 0 ? skill.offLaneM : GRAZE.offLineM)) return;
    const sideways = fullSteerSpeed(player.perf, road.speed) + Math.sign(off) * road.drift;
    const neededS = Math.abs(off) / Math.max(HAND.slowestSide, sideways);
    const pressS = Math.max(HAND.shortestS, neededS * (1 + skill.pressError * this.error()));
    const key = off > 0 ? 'right' : 'left';
    moves.push({ at: now, key, down: true }, { at: now + pressS, key, down: false });
    this.steersAt = now + pressS + drawWithin(chance, HAND.looksS);
  }

  /** Out of the middle of its lane, towards the next car that it passes. */
  private grazeShift({ cars, speed }: Guess): number {
    const lane = laneX(this.lane);
    let shift = 0;
    let soonest: number = GRAZE.withinS;
    for (const car of cars) {
      const closing = speed - car.speed;
      const aside = Math.abs(car.x - lane);
      const isPassed = car.z < 0 && closing > GRAZE.closing && aside > GRAZE.besideM[0] && aside < GRAZE.besideM[1];
      if (!isPassed || car.isRival || car.toX !== car.x || -car.z / closing > soonest) continue;
      soonest = -car.z / closing;
      shift = Math.sign(car.x - lane) * Math.max(0, aside - (car.width + this.game.player.width) / 2 - GRAZE.gapM);
    }
    return shift;
  }
}
