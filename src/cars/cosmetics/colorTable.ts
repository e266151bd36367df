/** The shape that all colour tables share, and the lookup that is safe for ids from strangers. */
import { isHexColour } from '@/base/cssColor';

export interface ColorEntry {
  readonly id: string;
  readonly name: string;
  /** 24-bit RGB. */
  readonly hex: number;
  /** The inventory item that unlocks it; free colours have none. */
  readonly item?: string;
  /** A CSS background, for colours that one flat tone would misrepresent. */
  readonly swatch?: string;
}

/** Whether the value is a colour that the player mixed. */
export const isCustomColor = isHexColour;

export function findById<Entry extends { readonly id: unknown }>(table: readonly Entry[], id: unknown): Entry | null {
  for (const entry of table) if (entry.id === id) return entry;
  return null;
}
