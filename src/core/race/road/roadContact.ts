/** Tells the car's physics what the road is like under it: where its edges are and how hard it turns. */
import type { PlayerCar } from '@/player/PlayerCar';
import { wallCurveFactor } from '@/player/wallLimits';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { Side } from '@/track/routeModel';

/** A changing shoulder is measured this far ahead of and behind the car's centre. */
const SHOULDER_REACH_M = 2;
/** The share of a curve's centrifugal pull that pushes the car outward. */
const CURVE_DRIFT = 0.22;

/** `wallsBite`: leaning on the outer wall of a curve can end in a crash. */
export function shapeRoadForCar(player: PlayerCar, route: RouteGenerator, distance: number, wallsBite: boolean): void {
  const { road } = player;
  const segment = route.segmentAt(distance);
  road.squeezeDrag = segment.prof !== undefined || route.inTaper(distance);
  road.shoulderL = road.squeezeDrag ? narrowestShoulder(route, distance, -1) : segment.shoulder;
  road.shoulderR = road.squeezeDrag ? narrowestShoulder(route, distance, 1) : segment.shoulder;

  const curvature = route.curvatureAt(distance);
  road.curveDrift = -curvature * player.speed ** 2 * CURVE_DRIFT;
  road.wallCurve = wallsBite ? wallCurveFactor(curvature) : 0;
}

function narrowestShoulder(route: RouteGenerator, distance: number, side: Side): number {
  const behind = route.shoulderAt(distance - SHOULDER_REACH_M, side);
  return Math.min(behind, route.shoulderAt(distance + SHOULDER_REACH_M, side));
}
