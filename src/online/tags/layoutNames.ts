/** Lays out the name tags over the other players' cars, once a frame; on weak devices only now and then. */
import { bendOffset } from '@/render/bend/worldBend';
import type { RemoteCar } from '../cars/RemoteCar';
import type { RemoteCars } from '../cars/RemoteCars';
import { layoutClassic } from './classicLayout';
import { layoutClean } from './cleanLayout';
import { addItem } from './TagLayout';

const LITE = { everyS: 0.25, farthest: 60 } as const;

/** With a `dt` of 0, as in a pause, every tag is where it is going. */
export function layoutNames(remotes: RemoteCars, dt: number): void {
  const { tags, camera, lite } = remotes;
  tags.waited += dt;
  if (!camera || (lite && dt > 0 && tags.waited < LITE.everyS)) return;
  const waited = dt > 0 ? tags.waited : 0;
  tags.waited = 0;
  tags.view.open(camera, remotes.viewportHeight);
  tags.namesTo = lite ? Math.min(tags.far, LITE.farthest) : tags.far;
  collect(remotes);
  if (tags.show === 'mark' && tags.mode !== 'none') layoutClean(tags, tags.mode, waited);
  else layoutClassic(tags, waited);
}

function collect(remotes: RemoteCars): void {
  const { tags, cars } = remotes;
  const ahead = nearestCar(cars, -1);
  const behind = nearestCar(cars, 1);
  tags.count = 0;
  for (const car of cars) {
    const { plate, group } = car;
    plate.setBare(tags.show === 'name');
    if (!group.visible) continue;
    if (isLeftOut(remotes, car)) plate.hide();
    else enter(remotes, car, car === ahead || car === behind);
  }
}

/** `side` is −1 for the cars ahead, and those level with the player; 1 for those behind. */
function nearestCar(cars: readonly RemoteCar[], side: -1 | 1): RemoteCar | null {
  let nearest: RemoteCar | null = null;
  let least = Infinity;
  for (const car of cars) {
    const { z } = car.group.position;
    const isOnSide = side < 0 ? z <= 0 : z > 0;
    if (!isOnSide || !car.group.visible || Math.abs(z) >= least) continue;
    nearest = car;
    least = Math.abs(z);
  }
  return nearest;
}

/** A name has no place in the car from which the player looks out, and weak devices spare themselves the far ones. */
function isLeftOut({ tags, lite, insideId, watchId }: RemoteCars, { id, group }: RemoteCar): boolean {
  const spares = lite && tags.show !== 'mark';
  return id === insideId || (spares && id !== watchId && Math.abs(group.position.z) > LITE.farthest);
}

function enter(remotes: RemoteCars, car: RemoteCar, adjacent: boolean): void {
  const { tags, friends, party, watchId, camera } = remotes;
  const { x, z } = car.group.position;
  const item = addItem(tags, car.plate);
  const { place } = item;
  // Into the picture as the road's curves and crests bend it.
  bendOffset(x, z, place);
  place.set(x + place.x, place.y, z);
  item.z = z;
  item.watched = car.id === watchId;
  item.friend = friends.has(car.nameKey) || party.has(car.nameKey);
  item.adjacent = adjacent;
  item.human = !car.entry.bot;
  item.dist = camera ? camera.position.distanceTo(place) : Math.abs(z);
}
