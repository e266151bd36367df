/** What the other players see and hear of a car beside its motion, packed into two small numbers for the relay. */
import { clamp } from '@/base/maths';
import { driftK, onDriftTyres } from '@/player/drift/driftAssist';
import type { PlayerCar } from '@/player/PlayerCar';
import type { BurnoutState } from '../car/burnout';

/** The pedal is sent in quarters; 15 is full throttle with the pedal to the floor, as in the whole countdown. */
const SOUND = { known: 1, throttle: 2, pedal: 4, mostPedal: 3, countdown: 15 } as const;
/** Each group of 20 holds a hold of 1 to 9, then a launch of 10 to 19. */
const BURN = { drifting: 20, driftTyres: 40, group: 20, launch: 10, steps: 9, visibleFrom: 0.05 } as const;

/** How the engine sounds. */
export function soundWire({ throttle, pedal }: PlayerCar, counting: boolean): number {
  if (counting) return SOUND.countdown;
  const quarters = clamp(Math.round(pedal * SOUND.mostPedal), 0, SOUND.mostPedal);
  return SOUND.known + (throttle ? SOUND.throttle : 0) + SOUND.pedal * quarters;
}

/** Another player's code: whether the car tells of its pedals at all. */
export function tellsPedals(code: number): boolean {
  return (code & SOUND.known) !== 0;
}

export function tellsThrottle(code: number): boolean {
  return (code & SOUND.throttle) !== 0;
}

/** How the car drifts and its tyres burn. 0 in a match in which the car's performance does not count. */
export function burnWire(car: PlayerCar, { burnK, burnLaunch }: BurnoutState): number {
  if (!car.rules.burnoutRefill) return 0;
  const base = driftK(car) > 0 ? BURN.drifting : onDriftTyres(car) ? BURN.driftTyres : 0;
  if (burnK > BURN.visibleFrom) return base + Math.max(1, Math.round(burnK * BURN.steps));
  if (burnLaunch > BURN.visibleFrom) return base + BURN.launch + Math.round(burnLaunch * BURN.steps);
  return base;
}

/** Another player's code: how hard the tyres spin against the brake, or in a launch, each 0 to 1. */
export function remoteBurn(code: number, out: { hold: number; launch: number }): void {
  const level = code % BURN.group;
  out.hold = level < BURN.launch ? level / BURN.steps : 0;
  out.launch = level >= BURN.launch ? (level - BURN.launch) / BURN.steps : 0;
}
