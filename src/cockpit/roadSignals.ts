/** What is seen of the road from inside the car: by the people in it, and by whoever looks back. */
import { Vector3 } from 'three';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { bendWithRoad } from '@/render/bend/worldBend';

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

/** What the people in the car see of the road. Read in every frame, it is the same record and point each time. */
const signals = {
  policeNear: false,
  blitzNear: false,
  truckAhead: false,
  /** The point of the world that is worth a look. */
  lookAt: null as Vector3 | null,
  ranked: false,
  /** Who watches this ranked race. */
  ghosts: 0,
};
const point = new Vector3();

export type RoadSignals = Readonly<typeof signals>;

interface Place {
  readonly x: number;
  readonly z: number;
}

/** Writes where the nearest car behind is; false when there is none. */
export function nearestBehind({ player, traffic, rivals, remotes }: Game, out: Vector3): boolean {
  out.set(0, 0, 0);
  for (let i = 0; i < traffic.cars.length; i++) takeNearer(out, player.x, traffic.cars[i]);
  for (let i = 0; i < rivals.active.length; i++) takeNearer(out, player.x, rivals.active[i]);
  for (let i = 0; i < remotes.cars.length; i++) {
    const { group } = remotes.cars[i];
    if (group.visible) takeNearer(out, player.x, group.position);
  }
  if (out.z === 0) return false;
  bendWithRoad(out);
  out.y += BEHIND.height;
  return true;
}

/** While `out.z` is 0, nobody has been found. */
function takeNearer(out: Vector3, playerX: number, { x, z }: Place): void {
  if (z < BEHIND.from || z > BEHIND.to) return;
  if (out.z === 0 || Math.hypot(x - playerX, z) < Math.hypot(out.x - playerX, out.z)) out.set(x, 0, z);
}

export function roadSignals(game: Game): RoadSignals {
  const { police, blitz, worldDistance, online, mp } = game;
  const blitzAhead = blitz.distance - worldDistance;
  signals.policeNear = police.status === 'pursuit';
  signals.blitzNear = blitz.distance >= 0 && blitzAhead >= 0 && blitzAhead <= SIGHT.blitz;
  signals.ranked = online.match?.rk !== undefined;
  signals.ghosts = signals.ranked && isDriving(game) ? mp.spectators.specN : 0;

  const unit = signals.policeNear ? police.nearest : null;
  const truck = truckAhead(game);
  signals.truckAhead = truck !== null;
  const seen = unit && Math.abs(unit.z) < SIGHT.police ? unit : (truck ?? carBeside(game));
  signals.lookAt = seen && point.set(seen.x, 0, seen.z);
  if (!seen) return signals;
  bendWithRoad(point);
  point.y += SIGHT.height;
  return signals;
}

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
    if (!nearest || Math.abs(car.z) < Math.abs(nearest.z)) nearest = car;
  }
  return nearest;
}
