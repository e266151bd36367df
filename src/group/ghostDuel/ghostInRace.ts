/**
 * What the ghost's duel does to a race: it holds the player's steering until both are off, keeps them from crashing
 * meanwhile, asks the traffic to make way, and lends the car another engine's voice.
 */
import { clamp } from '@/base/maths';
import { DUEL_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import type { Game } from '@/core/Game';
import type { DriveInput } from '@/player/input/DriveInput';
import type { CarVoice } from '@/sound/engine/engineVoice';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { FantasmaDemoDriver } from './FantasmaDemoDriver';
import type { ClearedZone, FantasmaDuel } from './FantasmaDuel';
import type { DuelPlayer } from './GhostDriver';

const LENT_VOICE: CarVoice = { profile: DUEL_ENGINE_SOUND, gears: 8, v8: false };
const STEER_GAIN = 6;
/** In seconds, after the start. */
const SAFE_S = 2.5;
/** The lane that the player is about to drive in, in the traffic's frame. */
const OWN_LANE = { ahead: 60, behind: 8, beside: 2.6, rate: 34 } as const;
const ZONE_BESIDE = 2.4;

export class GhostDuelState {
  /** Downloaded for the first free-roam room. */
  duel: FantasmaDuel | null = null;
  demo: FantasmaDemoDriver | null = null;
  isLoading = false;
  /** The duel steers. */
  fmLock = false;
  /** The engine that it lends the player's car. */
  voice: CarVoice | null = null;
  readonly fmZone: ClearedZone = { x: 0, z0: 0, z1: 0, rate: 0 };
  readonly me: DuelPlayer = { x: 0, d: 0, speed: 0, cruise: 0 };
}

/** The ghost is met in free roam, and alone in a glitch zone; its demonstration, in a plain solo run. */
function activeDuel({ online, fantasma, runMode, dailyRun, lenda }: Game): FantasmaDuel | null {
  const isDemoRun = fantasma.demo !== null && !online.match && !dailyRun && runMode === 'classic';
  if (isDemoRun || online.mode === 'free') return fantasma.duel;
  return online.match ? null : (lenda.inst?.offer.duel ?? null);
}

/** One step of a running race, before the car drives. `cruise` is the speed that the road asks for. */
export function duelControls(game: Game, controls: DriveInput, cruise: number): void {
  const duel = activeDuel(game);
  if (!duel) return;
  const { fantasma, player, run, tick, traffic } = game;
  const { me } = fantasma;
  if (!game.online.match) fantasma.demo?.update(run.raceTime);
  me.x = player.x;
  me.d = run.distance;
  me.speed = player.speed;
  me.cruise = cruise;
  const lock = duel.update(tick.dt, me, traffic.cars);
  makeWay(game, duel);
  if (fantasma.fmLock && !lock) run.ghost = Math.max(run.ghost, SAFE_S);
  fantasma.fmLock = lock;
  fantasma.voice = duel.phase === 'idle' || duel.phase === 'result' ? null : LENT_VOICE;
  const hold = duel.steerTarget(player.x);
  if (lock && hold !== null) {
    controls.steer = clamp((hold - player.x) * STEER_GAIN, -1, 1);
    controls.direct = false;
  }
}

/** After a crash or an arrest. */
export function loseDuel(game: Game): void {
  game.fantasma.duel?.reportCrash();
  game.lenda.inst?.offer.duel?.reportCrash();
  letGo(game);
}

/** A run begins, or the player goes back to the menu. */
export function fantasmaAbort(game: Game): void {
  game.fantasma.duel?.abort();
  game.fantasma.demo?.reset();
  letGo(game);
}

function letGo({ fantasma }: Game): void {
  fantasma.fmLock = false;
  fantasma.voice = null;
}

/** Cars that a schedule places, the same for everybody in the room, stay where it has them. */
const isFree = ({ sched, controlled, hit }: TrafficVehicle): boolean => !sched && !controlled && !hit;

function makeWay({ fantasma: { fmZone: zone }, player, tick, traffic }: Game, duel: FantasmaDuel): void {
  const { ahead, behind, beside, rate } = OWN_LANE;
  if (duel.clearingLane()) push(traffic.cars, player.x, beside, -ahead, behind, rate * tick.dt);
  if (duel.clearZone(zone)) push(traffic.cars, zone.x, ZONE_BESIDE, zone.z0, zone.z1, zone.rate * tick.dt);
}

function push(cars: readonly TrafficVehicle[], x: number, beside: number, z0: number, z1: number, by: number): void {
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    if (isFree(car) && car.z >= z0 && car.z <= z1 && Math.abs(car.x - x) <= beside) car.z -= by;
  }
}
