/** What pursuing units steer round: the traffic, and the racers among it in the traffic's own form. */
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import type { TrafficObstacle } from '@/traffic/looks/trafficTypes';
import type { TrafficManager } from '@/traffic/TrafficManager';

class RacerObstacle implements LaneObstacle {
  x = 0;
  z = 0;
  speed = 0;
  readonly build = { width: 0, length: 0 };

  follow(racer: TrafficObstacle): this {
    this.x = racer.x;
    this.z = racer.z;
    this.speed = racer.speed;
    this.build.width = racer.width;
    this.build.length = racer.length;
    return this;
  }
}

const obstacles: LaneObstacle[] = [];
const racers: RacerObstacle[] = [];

/** The answer is good until the next call. */
export function gatherObstacles({ cars, external }: TrafficManager, withRacers: boolean): readonly LaneObstacle[] {
  let count = 0;
  for (let i = 0; i < cars.length; i++) obstacles[count++] = cars[i];
  for (let i = 0; withRacers && i < external.length; i++) {
    racers[i] ??= new RacerObstacle();
    obstacles[count++] = racers[i].follow(external[i]);
  }
  obstacles.length = count;
  return obstacles;
}
