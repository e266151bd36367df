/** Riding along in another player's car: taking a seat in it, changing cars, and getting out. */
import { cabinKey } from '../cabin/cabinKey';
import { dropCabin } from '../cabin/dropCabin';
import { disposeGhost } from '../people/watchedCrew';
import { carMatrix } from '../view/carSpace';
import type { CockpitDirector } from './CockpitDirector';
import type { SpectateTarget } from './directorRecords';

/** Called in every step of a ride. Answers whether the car can be seen from inside in this one. */
export function spectate(director: CockpitDirector, target: SpectateTarget | null, ghost: boolean): boolean {
  const { watched } = director;
  const wasWatching = watched.spec !== null;
  watched.spec = target;
  watched.specGhost = ghost;
  if (target && target.id !== watched.specId) {
    watched.specId = target.id;
    watched.specYaw = target.root.rotation.y;
    disposeGhost(director);
  }
  watched.specOk = canRideAlong(director);
  if (!target && wasWatching) getOut(director);
  return watched.specOk;
}

/** The cabin of the very car that is being watched stands, and is ready to be seen. */
export function canRideAlong(director: CockpitDirector): boolean {
  const { cabin, watched } = director;
  return watched.spec !== null && isReady(director) && cabin.key === cabinKey(director) && carMatrix(director);
}

/** A cabin is not shown before it has been drawn out of sight; one that is seen already stays. */
export function isReady({ cabin, shown }: CockpitDirector): boolean {
  return cabin.parts !== null && (shown || !cabin.warmQ);
}

function getOut(director: CockpitDirector): void {
  director.watched.specId = -1;
  dropCabin(director);
}
