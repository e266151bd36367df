/** A whole car, kept under a name: what the device and the server agree on. */
import type { CarLook } from '@/cars/look/carLook';

export const MAX_SAVED_LOOKS = 20;
export const PRESET_NAME_LENGTH = 24;

export interface SavedLook {
  id: string;
  name: string;
  look: CarLook;
  /** When it was last saved. */
  at: number;
  /** Who sold it in the market. */
  from?: string;
}

export function cleanPresetName(value: unknown): string {
  return (
    String(value ?? '')
      .replace(/[<>&"'`]/g, '')
      .replace(/\s+/g, ' ')
      .trim()
      .slice(0, PRESET_NAME_LENGTH)
      // The cut may have gone through a letter of two code units, or left a blank at the end.
      .replace(/\p{Surrogate}$/u, '')
      .trim()
  );
}
