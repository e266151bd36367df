/** What the game knows of a new player's first car, before its dialog has been downloaded and after it has closed. */
import type { CarLook } from '@/cars/look/carLook';

export class StarterState {
  /** From the first step towards the dialog until it closes. */
  starterOpen = false;
  /** The car has been dressed, and its first race is yet to start. */
  raceDue = false;
  /** Loaded on first use. */
  tutLook: CarLook | null = null;
  tutCarOn = false;
  /** The tutorial car wore something that the player did not get to keep. */
  tutTried = false;

  /** The look that is on the road in place of the player's; null when none is. */
  get standIn(): CarLook | null {
    return this.tutCarOn ? this.tutLook : null;
  }
}
