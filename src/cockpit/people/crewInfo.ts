/** Who is in the car with the player, and which doll stands for whom. */
import type { RiderSeat } from '../crew/rideCrew';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { Passenger } from '../passengers/doll/Passenger';
import type { CrewState } from './CrewState';

export function drivesCrew({ crewInfo, myId }: CrewState): boolean {
  return crewInfo !== null && crewInfo.driverId === myId;
}

/** Somebody rides along, and the player is one of them or drives. */
export function crewActive(crew: CrewState): boolean {
  const { crewInfo, myId } = crew;
  if (!crewInfo || crewInfo.riders.length === 0) return false;
  return drivesCrew(crew) || crewInfo.riders.some(({ id }) => id === myId);
}

/** The player's own, when they ride along in that car. */
export function mySeatIn({ crew: { crewInfo, myId } }: CockpitDirector, carId: number): RiderSeat | null {
  if (!crewInfo || crewInfo.driverId !== carId) return null;
  const { riders } = crewInfo;
  for (let n = 0; n < riders.length; n++) if (riders[n].id === myId) return riders[n].seat;
  return null;
}

/** Undefined for somebody who is not in the car. */
export function memberName({ crewInfo }: CrewState, id: number): string | undefined {
  if (crewInfo?.driverId === id) return crewInfo.driverName;
  return crewInfo?.riders.find((rider) => rider.id === id)?.name;
}

/** There is none of a driver in their own car, who is built without a head and plays no part. */
export function dollOf({ watched, own, watchedDolls }: CockpitDirector, id: number): Passenger | undefined {
  return (watched.spec ? watchedDolls.specDollIds : own.dollIds).get(id);
}
