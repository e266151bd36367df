/** What the traffic does to the player in one tick: a crash, near misses, and the room left at each side. */
import { NEAR_MISS_TUNING } from '@/track/tuning';
import type { TrafficPlayer, TrafficResult, TrafficVehicle } from './looks/trafficTypes';

const CONTACT = {
  /** The crash box is a little smaller than the cars, so that a graze of mirrors or bumpers is forgiven. */
  widthShare: 0.9,
  lengthShare: 0.93,
  /** How far beyond the bumpers a car counts as beside the player: for the steering assist, and for a near miss. */
  assistReach: 1.2,
  alongsideReach: 0.4,
  /** A scheduled car cannot brake for the player, so beyond this share of the lengths it is no longer in the way. */
  scheduledBehindShare: 0.3,
  /** A ghost that turns solid within this much of the player's nose or tail stays harmless. */
  ghostAhead: 12,
  ghostBehind: 1,
} as const;

/** In the place of a car's least room: the player has run into it. The game may forgive that, and drive on through it. */
const STRUCK = Number.NEGATIVE_INFINITY;

/** A pass is judged when it ends, by the least room that there was during it. A car that was struck was not missed. */
function endPass(car: TrafficVehicle, player: TrafficPlayer, result: TrafficResult): void {
  const fast = player.speed - car.speed > NEAR_MISS_TUNING.minRelativeSpeed;
  const missed = !car.hit && car.minClear !== STRUCK && car.minClear < NEAR_MISS_TUNING.clearance;
  if (car.z > 0 && fast && missed) {
    result.nearMisses.push({ car, clearance: Math.max(0, car.minClear), side: car.x < player.x ? -1 : 1 });
  }
  car.alongside = false;
  car.minClear = Number.POSITIVE_INFINITY;
}

function passThrough(car: TrafficVehicle, inLine: boolean, halfLengths: number): void {
  car.ghostHold = inLine && car.z > -halfLengths - CONTACT.ghostAhead && car.z < halfLengths + CONTACT.ghostBehind;
  car.alongside = false;
  car.minClear = Number.POSITIVE_INFINITY;
}

/** Refills `result`. The scan stops at the first car that is hit. */
export function scanContacts(cars: readonly TrafficVehicle[], player: TrafficPlayer, result: TrafficResult): void {
  const { sideClear } = player;
  result.crashWith = null;
  result.nearMisses.length = 0;
  sideClear.l = Number.POSITIVE_INFINITY;
  sideClear.r = Number.POSITIVE_INFINITY;
  if (player.crashed) return;

  // By index: in code that runs only once a frame, `for…of` makes an object for every car.
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    const across = Math.abs(car.x - player.x);
    const along = Math.abs(car.z);
    const halfWidths = (car.build.width + player.width) / 2;
    const halfLengths = (car.build.length + player.length) / 2;
    if (car.ghost || car.ghostHold) {
      passThrough(car, across < halfWidths, halfLengths);
      continue;
    }
    const inLine = across < CONTACT.widthShare * halfWidths;
    const harmless = car.sched !== null && car.z > CONTACT.scheduledBehindShare * halfLengths;
    if (inLine && !harmless && along < CONTACT.lengthShare * halfLengths) {
      result.crashWith = car;
      car.minClear = STRUCK;
      car.alongside = true;
      return;
    }
    if (!inLine && !car.hit && along < halfLengths + CONTACT.assistReach) {
      const room = Math.max(0, across - halfWidths);
      if (car.x > player.x) sideClear.r = Math.min(sideClear.r, room);
      else sideClear.l = Math.min(sideClear.l, room);
    }
    if (along < halfLengths + CONTACT.alongsideReach) {
      car.minClear = Math.min(car.minClear, across - halfWidths);
      car.alongside = true;
    } else if (car.alongside) {
      endPass(car, player, result);
    }
  }
}
