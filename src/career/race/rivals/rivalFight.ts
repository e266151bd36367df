/** When a rival behind the player attacks, on which side, and when it gives up. */
import { laneX } from '@/track/tuning';
import { gapTo, isLane, type LaneMover, laneOf } from '@/traffic/lanes/laneRules';
import { RIVAL_PERFIS } from '../../rules/rivalPace';
import { type RaceObstacle, type Racer, RacerObstacle } from './racerRecord';
import type { Wish } from './rivalPacing';

/** In seconds and metres; `gap` is how far the player is ahead. */
const CHECK = { first: [5, 10], every: 0.5, nearestM: 4, farthestM: 32 } as const;
/** At each check, by how good the driver is. */
const CHANCE: ReadonlyMap<string, number> = new Map([
  [RIVAL_PERFIS.chefe.nome, 0.45],
  [RIVAL_PERFIS.bom.nome, 0.35],
  [RIVAL_PERFIS.novato.nome, 0.18],
]);
const USUAL_CHANCE = 0.26;
const ATTACK = {
  speed: [6, 10],
  freeS: 2,
  passedM: 7,
  cornerM: 1.5,
  cornerFromM: -3,
  cornerToM: 14,
  blockedS: 1,
  provenAfterS: 2.5,
  gainM: 3,
  longestS: 6,
  lostM: 47,
} as const;
const NEXT = { afterPass: [8, 15], afterRetreat: [4, 9] } as const;
const RETREAT = { longestS: 2, clearM: 8 } as const;
const FREE_TIME = {
  most: 4.2,
  safeM: 4,
  perSpeed: 0.06,
  behindM: 1,
  rivalAheadM: 8,
  pullsAway: 2,
  leastClosing: 0.3,
  offCentreM: 0.8,
} as const;

/** Whether the car stands in the lane, leans into it or is on its way there. */
function usesLane({ x, laneChange }: RaceObstacle, lane: number): boolean {
  const own = laneOf(x);
  // The target of a running lane change counts from its start, so a lane that another car is about
  // to enter is taken already.
  if (own === lane || (laneChange && laneChange.from + laneChange.dir === lane)) return true;
  const offCentre = x - laneX(own);
  return Math.abs(offCentre) > FREE_TIME.offCentreM && own + Math.sign(offCentre) === lane;
}

/** Seconds until the rival would run up on somebody in this lane. The player does not count. */
export function freeTime(cars: readonly RaceObstacle[], probe: LaneMover, self: RaceObstacle, lane: number, v: number) {
  // This cap is also the answer for an empty lane, so beyond 4.2 s two lanes count as equally
  // free.
  let free: number = FREE_TIME.most;
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    if (car === self || !usesLane(car, lane)) continue;
    const ahead = probe.z - car.z;
    // Smaller z is further ahead. A car more than 1 m behind is ignored, and so is another racer
    // more than 8 m ahead.
    if (ahead < -FREE_TIME.behindM || (car instanceof RacerObstacle && ahead > FREE_TIME.rivalAheadM)) continue;
    // The reserve grows with the other car's speed: at 20 m/s it is 4 + 0.06 × 20 = 5.2 m. A gap
    // of 25.2 m closed at 10 m/s then gives 20 / 10 = 2 s.
    const room = gapTo(car, probe) - (FREE_TIME.safeM + FREE_TIME.perSpeed * car.speed);
    const closing = v - car.speed;
    if (room <= 0) {
      // Once the reserve is used up, the lane stays open only if this car pulls away by at least 2
      // m/s.
      if (closing <= -FREE_TIME.pullsAway) continue;
      return 0;
    }
    // The threshold also keeps zero and negative closing speeds out of the division.
    if (closing > FREE_TIME.leastClosing) free = Math.min(free, room / closing);
  }
  return free;
}

/**
 * Mood and clock change together, because the time limits in isBeaten and fight count from the
 * moment of entry.
 */
function enter(racer: Racer, modo: Racer['modo']): void {
  racer.modo = modo;
  racer.modoT = 0;
}

export interface FightView {
  cars: readonly RaceObstacle[];
  probe: LaneMover;
  /** The speed that it would drive at. */
  wanted: number;
  player: { readonly x: number; readonly speed: number };
  t: number;
  allows(lane: number): boolean;
}

function thinkOfAttack(racer: Racer, { gap }: Wish, view: FightView): void {
  const { t, player, cars, probe } = view;
  // Zero means that no check is planned yet, so the first one waits 5 to 10 s.
  if (racer.prox === 0) racer.prox = t + racer.draw(...CHECK.first);
  // Out of range, prox stays as it is: a rival whose wait is over gets its check as soon as the
  // gap fits.
  if (t < racer.prox || gap <= CHECK.nearestM || gap >= CHECK.farthestM) return;
  racer.prox = t + CHECK.every;
  if (racer.draw(0, 1) >= (CHANCE.get(racer.ia.pf.nome) ?? USUAL_CHANCE)) return;
  const margin = racer.draw(...ATTACK.speed);
  const speed = Math.max(view.wanted, player.speed + margin);
  const theirs = laneOf(player.x);
  // A lane must offer more than 2 s. On a tie the lower lane number wins, since the second has to
  // be strictly better.
  let longest: number = ATTACK.freeS;
  for (let lane = theirs - 1; lane <= theirs + 1; lane += 2) {
    if (!isLane(lane) || !view.allows(lane)) continue;
    const free = freeTime(cars, probe, racer.obs, lane, speed);
    if (free <= longest) continue;
    longest = free;
    racer.lado = lane;
    enter(racer, 'ataque');
  }
  if (racer.modo !== 'ataque') return;
  // isBeaten rebuilds the attack speed from this margin and measures the ground gained against
  // this gap.
  racer.atqV = margin;
  racer.atqZ = gap;
  racer.stats.attacks++;
}

function isBeaten(racer: Racer, { gap }: Wish, { player, cars, probe, wanted }: FightView): boolean {
  // The player closes the door by standing within 1.5 m of the attack lane's centre, which counts
  // only while the cars are near each other.
  const cornered = Math.abs(player.x - laneX(racer.lado)) < ATTACK.cornerM;
  if (cornered && gap > ATTACK.cornerFromM && gap < ATTACK.cornerToM) return true;
  const speed = Math.max(wanted, player.speed + racer.atqV);
  // An attack starts with over 2 s free but ends below 1 s, so small changes in traffic do not
  // break it off.
  const isBlocked = freeTime(cars, probe, racer.obs, racer.lado, speed) < ATTACK.blockedS;
  if (isBlocked && gap > ATTACK.cornerFromM) return true;
  // An attack begun at a gap of 20 m fails if the gap is still above 17 m after 2.5 s.
  const gainsNothing = racer.modoT > ATTACK.provenAfterS && gap > racer.atqZ - ATTACK.gainM;
  return gainsNothing || racer.modoT > ATTACK.longestS || gap > ATTACK.lostM;
}

export function fight(racer: Racer, wish: Wish, view: FightView): void {
  if (racer.modo === 'livre') {
    thinkOfAttack(racer, wish, view);
  } else if (racer.modo === 'recua') {
    // The wait for the next attack was set when the retreat began, so it runs on through these
    // seconds.
    if (racer.modoT > RETREAT.longestS || wish.gap > RETREAT.clearM) enter(racer, 'livre');
  } else if (wish.gap < -ATTACK.passedM) {
    racer.stats.passes++;
    racer.prox = view.t + racer.draw(...NEXT.afterPass);
    enter(racer, 'livre');
  } else if (isBeaten(racer, wish, view)) {
    racer.stats.givenUp++;
    racer.prox = view.t + racer.draw(...NEXT.afterRetreat);
    enter(racer, 'recua');
  }
}

const PREFERENCE = { attackLane: 3, playerInAttack: -2, retreat: 1, follow: 0.6, besideFollow: 0.25 } as const;
const FOLLOW_REACH = { nearestM: 4, farthestM: 40 } as const;

/** How much a rival would rather be in this lane, for the sake of the fight. */
export function lanePreference({ modo, lado }: Racer, gap: number, lane: number, playerX: number): number {
  const apart = Math.abs(laneOf(playerX) - lane);
  // The bonus and the penalty together draw the rival out from behind the player, while a retreat
  // draws it back into the player's lane.
  if (modo === 'ataque') return lane === lado ? PREFERENCE.attackLane : apart === 0 ? PREFERENCE.playerInAttack : 0;
  if (modo === 'recua') return apart === 0 ? PREFERENCE.retreat : 0;
  if (gap < FOLLOW_REACH.nearestM || gap > FOLLOW_REACH.farthestM) return 0;
  return apart === 0 ? PREFERENCE.follow : apart === 1 ? PREFERENCE.besideFollow : 0;
}
