/** Friends in one another's cars on a free-roam road: whom the player wants to ride with, and who sits with whom. */
import type { RideCrew } from './rideCrew';

/** Somebody who sits in the car with the player. */
export interface Mate {
  readonly id: number;
  readonly name: string;
  /** As friends, party members and silenced players are listed. */
  readonly nameKey: string;
  /** Page time until which they count as talking. */
  talksUntil: number;
}

export class RideState {
  /** Whose car the player has asked for; empty for their own. It stays for the ride, which may have to be found again. */
  rideTo = '';
  /** The shared cars of the room, by their driver. */
  readonly crews = new Map<number, RideCrew>();
  /** That of the car that the player drives, sits in or watches. */
  crewNow: RideCrew | null = null;
  mates: readonly Mate[] = [];
  /** When the strip of who talks was last looked after. */
  voicesAt = 0;
}
