/** Ghosts come with the first state that is reported of them, and go soon after the last. */
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';
import { addRemote, takeOut } from './remoteRoster';

const MOST_GHOSTS = 14;
const GONE_AFTER_S = 3;

/** Null for a driver of no such match, and while there are enough. */
export function callGhost(remotes: RemoteCars, id: number, d: number): RemoteCar | null {
  const { cars, ghosts } = remotes;
  const entry = ghosts.roster.get(id);
  if (!entry || cars.length >= MOST_GHOSTS) return null;
  addRemote(remotes, entry, d);
  return cars[cars.length - 1];
}

export function dropSilentGhosts(remotes: RemoteCars): void {
  const { cars, ghosts, rc } = remotes;
  for (let i = cars.length - 1; i >= 0; i--) {
    const car = cars[i];
    if (rc.t - car.at <= GONE_AFTER_S) continue;
    takeOut(remotes, car);
    ghosts.keepPlate(car.id, car.plate);
  }
}
