/** How much the player has provoked the police, and what adds to it. At the top of the meter a helicopter comes. */
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { BlitzRoadblock } from '@/traffic/police/BlitzRoadblock';
import type { PoliceChaser } from '@/traffic/police/PoliceChaser';
import type { PoliceManager } from '@/traffic/police/PoliceManager';
import type { TrafficManager } from '@/traffic/TrafficManager';

export const HEAT_TUNING = {
  heliAt: 100,
  max: 150,
  policePassed: 50,
  /** For breaking a roadblock, and as much again with the police already on the player's tail. */
  blitz: 50,
  blitzTail: 50,
  triggered: 8,
  radar: 14,
  backup: 15,
  bump: 12,
  /** For each near miss at `nearMissSpeed` or more. */
  nearMiss: 6,
  nearMissSpeed: 70,
  nitroPerSec: 2.5,
  /** Lost each second. */
  decayFree: 3,
  decayChased: 0.35,
  decayHeliChased: 1,
  decayHeliFree: 4,
  /** The least heat when the helicopter arrives. */
  heliFloor: 110,
  /** Seconds without heat after it was shaken off in a tunnel. */
  cooldown: 25,
} as const;

/** A car that moves `jumpM` in a tick is a pooled record on a new trip. */
const PASSING = { z: 1.5, acrossM: 12, jumpM: 30 } as const;
/** The bust meter rises faster than this in a tick only by a contact. */
const BUMP_FROM = 0.05;

export class HeatMeter {
  value = 0;
  cooldown = 0;

  add(amount: number): void {
    if (this.cooldown <= 0 && amount > 0) this.value = Math.min(HEAT_TUNING.max, this.value + amount);
  }

  decay(dt: number, chased: boolean, heliUp: boolean): void {
    const { decayFree, decayChased, decayHeliChased, decayHeliFree } = HEAT_TUNING;
    const whileChased = heliUp ? decayHeliChased : decayChased;
    const whileFree = heliUp ? decayHeliFree : decayFree;
    this.cooldown = Math.max(0, this.cooldown - dt);
    this.value = Math.max(0, this.value - (chased ? whileChased : whileFree) * dt);
  }

  clear(cooldown: number = HEAT_TUNING.cooldown): void {
    this.value = 0;
    this.cooldown = cooldown;
  }
}

/** Who can be provoked, and by whom. */
export interface HeatScene {
  readonly player: { readonly x: number; readonly speed: number; readonly boosting: boolean };
  readonly traffic: TrafficManager;
  readonly police: PoliceManager;
  readonly chase: PoliceChaser;
  readonly blitz: BlitzRoadblock;
}

/** What the tick before left, so that each provocation counts once. */
export class HeatSources {
  readonly prevZ = new WeakMap<TrafficVehicle, number>();
  readonly passed = new WeakSet<TrafficVehicle>();
  wasChased = false;
  lastNear = 0;
  /** The road distance of the last roadblock that counted. */
  lastBlitz = -1;
  prevBust = 0;
}

export function isChased({ police, chase }: HeatScene): boolean {
  return police.status === 'pursuit' || police.status === 'arrest' || chase.active;
}

/** The heat that this tick of a running race has earned. `nearMisses` is the run's count. */
export function provocation(sources: HeatSources, scene: HeatScene, nearMisses: number, dt: number): number {
  const heat = fromPassing(sources, scene) + fromPolice(sources, scene) + fromRoadblock(sources, scene);
  if (!isChased(scene)) return heat;
  const { speed, boosting } = scene.player;
  const grazes = speed >= HEAT_TUNING.nearMissSpeed ? Math.max(0, nearMisses - sources.lastNear) : 0;
  return heat + grazes * HEAT_TUNING.nearMiss + (boosting ? HEAT_TUNING.nitroPerSec * dt : 0);
}

/** Call it at the end of every tick, running or not. */
export function rememberTick(sources: HeatSources, { police, chase }: HeatScene, nearMisses: number): void {
  sources.lastNear = nearMisses;
  sources.wasChased = police.count > 0 || (chase.active && chase.heat > 0);
  sources.prevBust = police.bust;
}

function fromPassing({ prevZ, passed }: HeatSources, scene: HeatScene): number {
  let heat = 0;
  for (let i = 0; i < scene.traffic.cars.length; i++) {
    const car = scene.traffic.cars[i];
    if (car.kind !== 'police' || car === scene.chase.car) continue;
    const before = prevZ.get(car) ?? car.z;
    prevZ.set(car, car.z);
    if (Math.abs(car.z - before) > PASSING.jumpM) {
      passed.delete(car);
    } else if (before < PASSING.z && car.z >= PASSING.z && Math.abs(car.x - scene.player.x) < PASSING.acrossM) {
      if (!passed.has(car) && isChased(scene)) heat += HEAT_TUNING.policePassed;
      passed.add(car);
    }
  }
  return heat;
}

function fromPolice({ prevBust }: HeatSources, { police }: HeatScene): number {
  const { triggered, radar, backup } = police.events;
  let heat = backup ? HEAT_TUNING.backup : 0;
  if (triggered) heat += radar ? HEAT_TUNING.radar : HEAT_TUNING.triggered;
  if (police.status === 'pursuit' && police.bust - prevBust > BUMP_FROM) heat += HEAT_TUNING.bump;
  return heat;
}

function fromRoadblock(sources: HeatSources, { blitz }: HeatScene): number {
  if (!blitz.events.broke || blitz.distance === sources.lastBlitz) return 0;
  sources.lastBlitz = blitz.distance;
  return HEAT_TUNING.blitz + (sources.wasChased ? HEAT_TUNING.blitzTail : 0);
}
