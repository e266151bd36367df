/** What the player has changed of a car on one device, laid over what another has made of it meanwhile. */
import { changedFields, withFields } from '@/base/layChanges';
import type { CarLook } from '@/cars/look/carLook';
import { DECAL_FIELDS } from '@/cars/look/decals';
import { STRIPE_FIELDS } from '@/cars/look/stripes';

/** What a profile keeps: the car and, while something on it is lent, the one that is there afterwards. */
export interface ProfileCar {
  look: CarLook;
  own?: CarLook;
}

/** Half of one design on half of another would be nobody's. */
const ONE_DESIGN: readonly (readonly (keyof CarLook)[])[] = [
  STRIPE_FIELDS,
  DECAL_FIELDS,
  ['paint', 'repaint'],
  ['k3', 'k3s'],
];

export function layLook(now: CarLook, was: CarLook, sent: CarLook): CarLook {
  const changed = changedFields(was, sent);
  if (changed.length === 0) return now;
  // A car of another model is chosen whole: its fields mean nothing on the one before.
  if (now.model !== sent.model || was.model !== sent.model) return sent;
  const designs = ONE_DESIGN.filter((fields) => fields.some((field) => changed.includes(field)));
  return withFields(now, sent, [...changed, ...designs.flat()]);
}

export function layCar(now: ProfileCar, was: ProfileCar, sent: ProfileCar): ProfileCar {
  const look = layLook(now.look, was.look, sent.look);
  const own = layLook(ownOf(now), ownOf(was), ownOf(sent));
  return changedFields(look, own).length > 0 ? { look, own } : { look };
}

export function sameCar(a: ProfileCar, b: ProfileCar): boolean {
  return changedFields(a.look, b.look).length === 0 && changedFields(ownOf(a), ownOf(b)).length === 0;
}

const ownOf = ({ look, own }: ProfileCar): CarLook => own ?? look;
