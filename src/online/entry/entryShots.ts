/** The flight before the go: all cars from ahead, or the rival's alone, then the player's, and up behind it. */
import { Vector3 } from 'three';
import { smoothstep } from '@/base/maths';
import type { Side } from '@/track/routeModel';

/** Across the road a point goes by the player's car: `mine` of its place, `side` metres to the chosen side, and `x`. */
interface Point {
  mine: number;
  /** By the rival's car instead, also along the road. */
  atRival?: true;
  side: number;
  x: number;
  y: number;
  z: number;
}

export interface Shot {
  /** In shares of the flight. */
  until: number;
  caption: 'room' | 'rival' | 'me' | null;
  from: Point;
  to: Point;
  aim: Point;
}

// biome-ignore format: one point a line
const RIVAL_SHOT: Shot = {
  until: 0.42, caption: 'rival',
  from: { mine: 0, atRival: true, side: 5.6, x: 0, y: 1.5, z: -8.5 },
  to: { mine: 0, atRival: true, side: 3.1, x: 0, y: 0.95, z: -5.8 },
  aim: { mine: 0, atRival: true, side: 0, x: 0, y: 0.75, z: 0 },
};

// biome-ignore format: one point a line
const SHOTS: readonly Shot[] = [
  {
    until: 0.45, caption: 'room',
    from: { mine: 1, side: 0, x: 9, y: 10, z: -34 },
    to: { mine: 1, side: 0, x: 4.5, y: 6.5, z: -24 },
    aim: { mine: 0.6, side: 0, x: 0, y: 0.4, z: 2 },
  },
  {
    until: 0.78, caption: 'me',
    from: { mine: 1, side: -5.2, x: 0, y: 1.3, z: -8 },
    to: { mine: 1, side: -3, x: 0, y: 0.9, z: -5.6 },
    aim: { mine: 1, side: 0, x: 0, y: 0.75, z: 0 },
  },
  {
    until: 1, caption: null,
    from: { mine: 0.9, side: 0, x: 0, y: 1.6, z: 5.2 },
    to: { mine: 0.7, side: 0, x: 0, y: 5.6, z: 10.5 },
    aim: { mine: 0.8, side: 0, x: 0, y: 0.6, z: -12 },
  },
];

const DUEL_SHOTS: readonly Shot[] = [RIVAL_SHOT, ...SHOTS.slice(1)];

/** Where a car stands from the player's, across the road and along it. */
export type Place = Pick<Vector3, 'x' | 'z'>;

const start = new Vector3();

function place(point: Point, myX: number, rival: Place | null, side: number, out: Vector3): Vector3 {
  const by = point.atRival ? rival : null;
  return out.set(point.mine * myX + (by?.x ?? 0) + point.side * side + point.x, point.y, point.z + (by?.z ?? 0));
}

/** From the side on which there is more of the road, or past the rival from the player's other side. */
export function flightSide(myX: number, rival: Place | null): Side {
  return (rival ? rival.x < myX : myX > 0) ? -1 : 1;
}

/**
 * Writes the camera's place and what it looks at, for `p` from 0 to 1. Answers the shot, the same object all through it.
 * @param side the same for a whole flight, whoever steers meanwhile
 */
export function flyOver(p: number, side: Side, myX: number, rival: Place | null, pos: Vector3, look: Vector3): Shot {
  const shots = rival ? DUEL_SHOTS : SHOTS;
  const index = shots.findIndex(({ until }) => p < until);
  const shot = shots[index];
  const begins = index > 0 ? shots[index - 1].until : 0;
  const eased = smoothstep(begins, shot.until, p);
  place(shot.to, myX, rival, side, pos)
    .sub(place(shot.from, myX, rival, side, start))
    .multiplyScalar(eased)
    .add(start);
  place(shot.aim, myX, rival, side, look);
  return shot;
}
