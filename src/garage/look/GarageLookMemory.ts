/** What was last built on each model since the page opened, so that browsing away and back loses nothing. */
import type { CarLook } from '@/cars/look/carLook';

export class GarageLookMemory {
  private readonly looks = new Map<string, CarLook>();
  /** Whose they are, by the device's key; empty for a guest. */
  private owner = '';

  /** Keeps the look under its model, and answers the one last built on the new model. */
  swap(look: CarLook, newModel: string, owner: string): CarLook | null {
    if (owner !== this.owner) this.looks.clear();
    this.owner = owner;
    if (look.model === newModel) return null;
    this.looks.set(look.model, { ...look });
    const earlier = this.looks.get(newModel);
    return earlier ? { ...earlier } : null;
  }
}
