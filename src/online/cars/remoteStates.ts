/** What is reported of the other players' cars goes in here, and what the race asks about them comes out. */
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import type { RemoteCarState } from '../relay/relayRecords';
import { callGhost } from './ghostCars';
import { signalHazard } from './look/remoteLights';
import { feedRemoteState } from './motion/remoteSmoothing';
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

export function findRemote({ cars }: RemoteCars, id: number | null): RemoteCar | null {
  for (let i = 0; i < cars.length; i++) if (cars[i].id === id) return cars[i];
  return null;
}

/** A state of nobody's car, as of one who has just left, is dropped. */
export function receiveState(remotes: RemoteCars, state: RemoteCarState): void {
  const { rc, myLag, ghosts } = remotes;
  const car = findRemote(remotes, state.id) ?? (ghosts.on ? callGhost(remotes, state.id, state.d) : null);
  if (!car) return;
  const runs = state.st === 'run';
  feedRemoteState(car, rc.arrival(performance.now()), state, runs, car.st === 'run', myLag);
  car.boosting = state.b;
  car.flash = state.f;
  car.w = state.w;
  car.snd = state.a;
  car.heli = state.h;
  if (state.hc !== car.hc) car.lights.setColor(state.hc);
  car.hc = state.hc;
  if (runs) car.outAt = -1;
  else if (car.outAt < 0) car.outAt = rc.t;
  car.st = state.st;
}

/** The standings say that this player is out, whatever the car last reported. */
export function markOut(remotes: RemoteCars, id: number): void {
  const car = findRemote(remotes, id);
  if (car?.st !== 'run') return;
  car.st = 'out';
  car.outAt = remotes.rc.t;
}

/** The player has switched the hazard lights, or repeats that they are on. */
export function setHazard(remotes: RemoteCars, id: number, on: boolean): void {
  const car = findRemote(remotes, id);
  if (car) signalHazard(car, on, remotes.rc.t);
}

/**
 * The running cars as the traffic sees them from the player's distance, and none of the ghosts. The list and its records
 * are reused.
 */
export function remoteObstacles({ cars, obstacles, ghosts }: RemoteCars, myD: number): readonly LaneObstacle[] {
  let count = 0;
  for (let i = 0; i < cars.length && !ghosts.on; i++) {
    const { obstacle, model, showD, showV, showX, st } = cars[i];
    if (st !== 'run') continue;
    obstacle.x = showX;
    obstacle.z = myD - showD;
    obstacle.speed = showV;
    obstacle.build = model;
    obstacles[count++] = obstacle;
  }
  obstacles.length = count;
  return obstacles;
}
