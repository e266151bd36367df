/** The cutting of the film behind the menu: which shot comes next, and when the running one has to end. */
import { Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { drawSign, drawWithin } from '@/base/seededGenerators';
import type { Game } from '@/core/Game';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { HeliView } from '@/traffic/helicopter/HeliDirector';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { PoliceManager } from '@/traffic/police/PoliceManager';
import { tunnelNear } from './cameraClearance';
import { SHOTS, type ShotKind, WHEEL } from './shotPoses';

// biome-ignore format: one line
const SEQUENCE: readonly ShotKind[] = ['lookback', 'wheel', 'copPov', 'heliTop', 'orbit', 'flyby', 'wheel', 'lookback', 'copPov'];

const PORTRAIT_BELOW = 0.8;
/** No two takes of a shot are alike. */
const TAKE = { length: [0.9, 1.15], hand: [0.7, 1.3], handClock: 100 } as const;
/** How far behind a police car must be to carry the camera, and to keep it. */
const CHASER_Z = { taken: [7, 60], kept: [4, 70] } as const;
const FLYBY = { leastAheadM: 90, secondsAhead: 2.6, endsAtZ: 18 } as const;
/** With the lobby faded out, the view from above comes more often. */
const IDLE_TOP_CHANCE = 0.45;
const WHEEL_WALL_GAP_M = 0.6;

/** A shot needs the open sky: no tunnel between two distances ahead, and the car no deeper in one than `depth`. */
// biome-ignore format: a table
const SKY = {
  topStarts:  { depth: 0.05, fromM: -12, toM: 30 },
  topHolds:   { depth: 0.3,  fromM: -12, toM: 2 },
  heliStarts: { depth: 0.05, fromM: -30, toM: 30 },
  heliHolds:  { depth: 0.3,  fromM: -24, toM: 24 },
} as const;
const HELI_OFFER = {
  leastLight: 0.5,
  highestM: 34,
  watchingWithinM: 70,
  upChance: 0.55,
  trackM: [30, 150],
  wideM: [25, 110],
} as const;
const HELI_CUT = { chance: 0.7, interruptsAfter: 1.6, leastLight: 0.15, farthestM: 200, turnRate: 0.5 } as const;

export function isPortrait({ rig }: Game): boolean {
  return rig.camera.aspect < PORTRAIT_BELOW;
}

function isSkyOpen(game: Game, { depth, fromM, toM }: (typeof SKY)[keyof typeof SKY]): boolean {
  return game.zone.tunnelK <= depth && !tunnelNear(game, fromM, toM);
}

function isBetween(value: number, range: readonly [number, number]): boolean {
  return value > range[0] && value < range[1];
}

/** The shot that suits the helicopter where it is now, if any does. */
export function heliShotFor(game: Game, heli: HeliView | null): ShotKind | null {
  if (!heli || heli.leaving || heli.inbound || heli.light < HELI_OFFER.leastLight) return null;
  if (heli.pos.y > HELI_OFFER.highestM || !isSkyOpen(game, SKY.heliStarts)) return null;
  const awayM = Math.hypot(heli.pos.x - game.player.x, heli.pos.z);
  if (heli.watching && awayM < HELI_OFFER.watchingWithinM) {
    return Math.random() < HELI_OFFER.upChance ? 'heliUp' : 'heliWide';
  }
  if (isBetween(-heli.pos.z * heli.dirZ, HELI_OFFER.trackM)) return 'heliTrack';
  return isBetween(awayM, HELI_OFFER.wideM) ? 'heliWide' : null;
}

/** Ages the shot and cuts to another when it is over. Answers whether it did. */
export function cutShots(game: Game, heli: HeliView | null, dt: number): boolean {
  const { cine } = game;
  cine.shotT -= dt;
  cine.shotAge += dt;
  const goesOn = cine.shotT > 0 && (!cine.wantTop || SHOTS[cine.kind].showsHeli) && shotHolds(game, heli);
  const next = goesOn ? interruption(game, heli) : nextShot(game, heli);
  if (next) startShot(game, next, heli);
  else if (heli && SHOTS[cine.kind].showsHeli) turnToHeli(game, heli, 1 - Math.exp(-HELI_CUT.turnRate * dt));
  return next !== null;
}

function isUnit({ units }: PoliceManager, car: TrafficVehicle | null): car is TrafficVehicle {
  for (const unit of units) if (unit.car === car) return true;
  return false;
}

function shotHolds(game: Game, heli: HeliView | null): boolean {
  const { cine, police, player } = game;
  const { kind, chaserRef, toHeli } = cine;
  if (kind === 'lookback') return isUnit(police, cine.copRef);
  if (kind === 'copPov') return isUnit(police, chaserRef) && isBetween(chaserRef.z, CHASER_Z.kept);
  if (kind === 'flyby') return cine.flyZ <= FLYBY.endsAtZ;
  if (kind === 'heliTop') return isSkyOpen(game, SKY.topHolds);
  if (!SHOTS[kind].showsHeli) return true;

  if (!heli || heli.light < HELI_CUT.leastLight || !isSkyOpen(game, SKY.heliHolds)) return false;
  const dx = heli.pos.x - player.x;
  const stillInFront = kind === 'heliTrack' || dx * toHeli.x + heli.pos.z * toHeli.z >= 0;
  return stillInFront && Math.hypot(dx, heli.pos.z) <= HELI_CUT.farthestM;
}

/** The beam falling on the car is worth cutting a shot short for. */
function interruption(game: Game, heli: HeliView | null): ShotKind | null {
  const { kind, heliCool, shotAge } = game.cine;
  const keeps = SHOTS[kind].showsHeli || kind === 'flyby' || kind === 'heliTop';
  return heli?.watching && !keeps && heliCool <= 0 && shotAge > HELI_CUT.interruptsAfter
    ? heliShotFor(game, heli)
    : null;
}

function nextShot(game: Game, heli: HeliView | null): ShotKind {
  const { cine, police } = game;
  const fromAbove = cine.wantTop || (game.menuIdle.idle && cine.kind !== 'heliTop' && Math.random() < IDLE_TOP_CHANCE);
  cine.wantTop = false;
  if (fromAbove && isSkyOpen(game, SKY.topStarts)) return 'heliTop';

  const offered = cine.heliCool <= 0 ? heliShotFor(game, heli) : null;
  if (offered && Math.random() < HELI_CUT.chance) return offered;

  cine.heliCool--;
  do cine.shot = (cine.shot + 1) % SEQUENCE.length;
  while (SEQUENCE[cine.shot] === 'heliTop' && !isSkyOpen(game, SKY.topStarts));
  const kind = SEQUENCE[cine.shot] === 'copPov' && !nearestChaser(police) ? 'lookback' : SEQUENCE[cine.shot];
  return kind === 'lookback' && police.count === 0 ? 'orbit' : kind;
}

function nearestChaser({ units }: PoliceManager): TrafficVehicle | null {
  let nearest: TrafficVehicle | null = null;
  for (const { car } of units) if (isBetween(car.z, CHASER_Z.taken) && (!nearest || car.z < nearest.z)) nearest = car;
  return nearest;
}

export function startShot(game: Game, kind: ShotKind, heli: HeliView | null): void {
  const { cine, police, player } = game;
  const { lasts, hand, showsHeli } = SHOTS[kind];
  cine.kind = kind;
  cine.shotT = lasts * drawWithin(Math.random, TAKE.length);
  cine.shotAge = 0;
  cine.copRef = police.nearest;
  cine.chaserRef = nearestChaser(police);
  cine.side = drawSign(Math.random);
  if (kind === 'wheel' && !hasRoomBesideCar(game)) cine.side = -cine.side;
  // From the other side, the car itself would hide its pursuer.
  if (kind === 'lookback' && cine.copRef) cine.side = cine.copRef.x < player.x ? -1 : 1;
  cine.orbitA = randRange(0, 2 * Math.PI);
  cine.flyZ = -Math.max(FLYBY.leastAheadM, FLYBY.secondsAhead * player.speed);
  cine.hand = hand * drawWithin(Math.random, TAKE.hand);
  cine.handT = randRange(0, TAKE.handClock);
  if (showsHeli) cine.heliCool = Math.random() < 0.5 ? 1 : 2;
  if (heli) turnToHeli(game, heli, 1);
}

function hasRoomBesideCar(game: Game): boolean {
  const { cine, player, route, worldDistance } = game;
  const { asideM } = isPortrait(game) ? WHEEL.portrait : WHEEL.wide;
  const wallX = ROAD_HALF_WIDTH + route.shoulderAt(worldDistance, cine.side);
  return Math.abs(player.x + cine.side * asideM) <= wallX - WHEEL_WALL_GAP_M;
}

const bearing = new Vector3();

function turnToHeli({ cine, player }: Game, { pos }: HeliView, share: number): void {
  cine.toHeli.lerp(bearing.set(pos.x - player.x, 0, pos.z).normalize(), share).normalize();
}
