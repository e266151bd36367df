/** What every replay camera has in common: it stays inside the road and under its roofs, and it bends with the world. */
import type { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { Game } from '@/core/Game';
import { type BendOffset, bendOffset } from '@/render/bend/worldBend';
import { inForkTunnel } from '@/road/forks/ForkRuntime';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** The road as a camera meets it, by road distance. */
export interface ReplayCamEnv {
  /** The room from the middle of the road to the wall; side −1 is the left one. */
  edge(distance: number, side: number): number;
  /** The height of the roof, infinite in the open. */
  roof(distance: number): number;
  bend(x: number, z: number, out: BendOffset): BendOffset;
}

/** In metres. */
const ROOM = { toWall: 0.7, toRoof: 1, lowestUnderRoof: 0.95, lowest: 0.45 } as const;
const ROOF = { deepTunnel: 4.8, tunnel: 9.4 } as const;

const offset: BendOffset = { x: 0, y: 0 };

export function replayCamEnv(game: Game): ReplayCamEnv {
  return {
    edge: (distance, side) => ROAD_HALF_WIDTH + game.route.shoulderAt(distance, side),
    roof(distance) {
      const { type, biome } = game.route.segmentAt(distance);
      if (type === 'tunnel') return biome === 'tunel' ? ROOF.deepTunnel : ROOF.tunnel;
      return inForkTunnel(game.specials.forks, distance) ? ROOF.tunnel : Number.POSITIVE_INFINITY;
    },
    bend: bendOffset,
  };
}

/** Both points count from the followed car, which is at z = 0 and `distance` metres down the road. */
export function clampReplayCam(pos: Vector3, look: Vector3, distance: number, env: ReplayCamEnv): void {
  const below = distance - pos.z;
  const left = env.edge(below, -1) - ROOM.toWall;
  const right = env.edge(below, 1) - ROOM.toWall;
  if (left > 0 && right > 0) pos.x = clamp(pos.x, -left, right);

  const roof = Math.min(env.roof(below), env.roof(distance));
  pos.y = Math.min(pos.y, Math.max(ROOM.lowestUnderRoof, roof - ROOM.toRoof));
  pos.y = Math.max(pos.y, ROOM.lowest);
  for (const point of [pos, look]) {
    env.bend(point.x, point.z, offset);
    point.x += offset.x;
    point.y += offset.y;
  }
}

/** The shorter way round between two angles, in radians. */
export function lerpAngle(a: number, b: number, t: number): number {
  return a + Math.atan2(Math.sin(b - a), Math.cos(b - a)) * t;
}
