/** One frame of the other players' cars: where they are, which of them are drawn, and how. */
import { clamp } from '@/base/maths';
import { layoutNames } from '../tags/layoutNames';
import { chooseCars, isGone } from './carChoice';
import { beginFades, endFades, fadeCar } from './fades/fadeCar';
import { dropSilentGhosts } from './ghostCars';
import { workOnBuilds } from './look/remoteBuilds';
import { chooseDetail } from './look/remoteDetail';
import { lightCar } from './look/remoteLights';
import { poseCar } from './look/remotePose';
import { leaveWake } from './look/remoteWake';
import { stepRemoteDisplay } from './motion/remoteSmoothing';
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

/** In metres from the player. */
const IN_SIGHT = { ahead: 520, behind: 330 } as const;
const FASTEST_SCROLL = 160;

/** `myD` is the distance that the player is at, or looks from; `stepAtMs` the page time of this step. */
export function updateRemotes(remotes: RemoteCars, dt: number, myD: number, stepAtMs: number): void {
  const { cars, rc, ghosts } = remotes;
  rc.tick(dt, stepAtMs);
  if (ghosts.on) dropSilentGhosts(remotes);
  const scroll = dt > 0 ? clamp((myD - remotes.lastMyD) / dt, 0, FASTEST_SCROLL) : 0;
  remotes.lastMyD = myD;
  chooseCars(remotes, myD);
  beginFades(remotes);
  let anyFaded = false;
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    const previousX = car.vis.x;
    stepRemoteDisplay(car, rc.t, dt, car.st === 'run', remotes.hold);
    if (car.entry.hb) car.vis.x = remotes.botLim(car.vis.d, car.vis.x, previousX);
    showOrHide(remotes, car, myD);
    if (!car.group.visible) continue;
    poseCar(car, myD - car.vis.d, previousX, dt, rc.t);
    const glitched = car.glitch?.step(dt);
    if (glitched) car.plate.setName(glitched);
    // Neither lights nor flames, and nothing to see better from near.
    if (ghosts.on) continue;
    chooseDetail(remotes, car, dt);
    lightCar(car, rc.t, car.id === remotes.insideId);
    if (fadeCar(remotes, car, dt)) anyFaded = true;
    leaveWake(remotes, car, scroll, dt);
  }
  endFades(remotes, dt, anyFaded);
  layoutNames(remotes, dt);
  workOnBuilds(remotes);
}

function showOrHide({ rc, watchId }: RemoteCars, car: RemoteCar, myD: number): void {
  const aheadM = car.vis.d - myD;
  const isInSight = !isGone(car, rc.t) && aheadM < IN_SIGHT.ahead && aheadM > -IN_SIGHT.behind;
  if (!isInSight) car.listed = false;
  car.group.visible = isInSight && (car.drawn || car.id === watchId);
  if (car.trail && !car.group.visible) car.trail.group.visible = false;
}
