/** What the inside of the car takes from the game: its objects, and what its people see of the road. */
import { Vector3 } from 'three';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { rq } from '@/core/graphics/GraphicsState';
import { showToast } from '@/hud/race/Notices';
import { sendCarAction } from '@/online/relay/clientMessages';
import { bendWithRoad } from '@/render/bend/worldBend';
import { openShop } from '@/shop/shopEntrance';
import { playHornAt } from '@/sound/cues/gameCues';
import { playPassengerSound } from '@/sound/cues/sceneCues';
import type { CockpitHost, RoadSignals } from './director/directorRecords';

const HORN_LEVEL = 0.8;
/** What the mirror zooms on, in metres behind the car. */
const BEHIND = { from: 2, to: 90, height: 0.7 } as const;
/** Who is worth a look, in metres along the road and across it. */
const SIGHT = {
  police: 45,
  truck: { from: 2, to: 35, across: 2.2 },
  car: { along: 7, across: 4.5 },
  blitz: 60,
  height: 0.9,
} as const;

interface Place {
  readonly x: number;
  readonly z: number;
}

/**
 * Plain fields are read from the game once, here; what must be current at each call is a function.
 * `signals` and `point` belong to this host and are overwritten by each reading.
 */
export function cockpitHost(game: Game): CockpitHost {
  const { scene, renderer, rig, player, world, effects, input, account, avatar, audio } = game;
  const signals: RoadSignals = {
    policeNear: false,
    blitzNear: false,
    truckAhead: false,
    lookAt: null,
    ranked: false,
    ghosts: 0,
  };
  const point = new Vector3();
  return {
    scene,
    renderer,
    rig,
    player,
    world,
    outside: effects.outside,
    pad: input.pad,
    account,
    avatar,
    gauge: audio.gauge,
    look: () => game.look,
    quality: () => rq(game),
    micro: () => game.graphics.micro,
    // Fades out in a tunnel: `rainK` 0.8 with `tunnelK` 0.25 gives 0.6, and a `tunnelK` of 1 gives
    // none.
    rain: () => game.weather.rainK * (1 - game.zone.tunnelK),
    behind: (out) => nearestBehind(game, out),
    passengerSignals: () => readRoad(game, signals, point),
    carSend: (act, key, to) => sendCarAction(game.mp, act, key, to),
    playPassengerSound: (name) => playPassengerSound(audio, name),
    playHorn: (id) => playHornAt(audio, id, HORN_LEVEL),
    toast: (message) => showToast(game.hud, message),
    openShop: (item) => void openShop(game, item),
  };
}

/**
 * `out` holds the best place so far during the search, and is of use to the caller only when the
 * answer is true.
 */
function nearestBehind({ player, traffic, rivals, remotes }: Game, out: Vector3): boolean {
  out.set(0, 0, 0);
  for (let i = 0; i < traffic.cars.length; i++) takeNearer(out, player.x, traffic.cars[i]);
  for (let i = 0; i < rivals.active.length; i++) takeNearer(out, player.x, rivals.active[i]);
  for (let i = 0; i < remotes.cars.length; i++) {
    const { group } = remotes.cars[i];
    if (group.visible) takeNearer(out, player.x, group.position);
  }
  // `takeNearer` takes nothing closer than 2 m, so 0 can only mean that nobody was found.
  if (out.z === 0) return false;
  // Only after the search, which compares distances on the unbent road.
  bendWithRoad(out);
  out.y += BEHIND.height;
  return true;
}

/** While `out.z` is 0, nobody has been found. */
function takeNearer(out: Vector3, playerX: number, { x, z }: Place): void {
  if (z < BEHIND.from || z > BEHIND.to) return;
  // Nearest in a straight line from the player: with the player at x = 0, a car at (3, 4) is 5 m
  // off and loses to one at (0, 4.5).
  if (out.z === 0 || Math.hypot(x - playerX, z) < Math.hypot(out.x - playerX, out.z)) out.set(x, 0, z);
}

/** Called every frame: both records are the same each time. */
function readRoad(game: Game, signals: RoadSignals, point: Vector3): RoadSignals {
  const { police, blitz, worldDistance, online, mp } = game;
  const blitzAhead = blitz.distance - worldDistance;
  signals.policeNear = police.status === 'pursuit';
  // With `blitz.distance` at 1000, this is true from a `worldDistance` of 940 up to 1000 and false
  // once past. A negative `blitz.distance` never counts.
  signals.blitzNear = blitz.distance >= 0 && blitzAhead >= 0 && blitzAhead <= SIGHT.blitz;
  signals.ranked = online.match?.rk !== undefined;
  signals.ghosts = signals.ranked && isDriving(game) ? mp.spectators.specN : 0;

  const unit = signals.policeNear ? police.nearest : null;
  const truck = truckAhead(game);
  signals.truckAhead = truck !== null;
  // Police within 45 m, ahead or behind, come first, then a truck ahead, then the nearest car
  // beside. A police unit farther off leaves the look to the others.
  const seen = unit && Math.abs(unit.z) < SIGHT.police ? unit : (truck ?? carBeside(game));
  // Null when there is nobody; otherwise `point` itself, so the bend and the height added below
  // reach `lookAt` too. Whoever keeps it past the next reading must copy it.
  signals.lookAt = seen && point.set(seen.x, 0, seen.z);
  if (!seen) return signals;
  bendWithRoad(point);
  point.y += SIGHT.height;
  return signals;
}

/**
 * Ahead is negative z. Answers the first truck in the order of the list, which need not be the
 * nearest.
 */
function truckAhead({ traffic, player }: Game): Place | null {
  const { from, to, across } = SIGHT.truck;
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    const near = car.z <= -from && car.z >= -to && Math.abs(car.x - player.x) < across;
    if (near && car.kind === 'truck') return car;
  }
  return null;
}

function carBeside({ traffic, player }: Game): Place | null {
  const { along, across } = SIGHT.car;
  let nearest: Place | null = null;
  for (let i = 0; i < traffic.cars.length; i++) {
    const car = traffic.cars[i];
    if (Math.abs(car.z) >= along || Math.abs(car.x - player.x) >= across) continue;
    // Compares along the road only: a car 1 m ahead and 4 m across wins over one 3 m behind in the
    // same lane.
    if (!nearest || Math.abs(car.z) < Math.abs(nearest.z)) nearest = car;
  }
  return nearest;
}
