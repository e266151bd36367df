/** Turns the colour ids of a look into names and colours, across all the tables that a field may draw from. */
import { type ColorEntry, findById, isCustomColor } from './colorTable';
import { EVENT_NEONS, EVENT_PAINTS } from './eventLooks';
import { NEON_SPECIAL, NEONS } from './lights';
import { EXCLUSIVE_PAINTS, PAINTS, RAINBOW_PAINT, SPECIAL_PAINTS } from './paints';
import { THEME_NEONS, THEME_PAINTS, THEME_WHEEL_COLORS } from './themeLines';
import { WHEEL_COLORS } from './wheels';

type ColorList = readonly ColorEntry[];

/** A free table stands for its whole family, sold and earned colours included. */
const FAMILIES = new Map<ColorList, ColorList>([
  [PAINTS, [...PAINTS, ...SPECIAL_PAINTS, ...EVENT_PAINTS, ...EXCLUSIVE_PAINTS, ...THEME_PAINTS, RAINBOW_PAINT]],
  [NEONS, [...NEONS, ...NEON_SPECIAL, ...EVENT_NEONS, ...THEME_NEONS]],
  [WHEEL_COLORS, [...WHEEL_COLORS, ...THEME_WHEEL_COLORS]],
]);

/** What a panel or caliper can be besides a colour. */
export const ZONE_FINISHES = [
  { id: 'stock', name: 'Original' },
  { id: 'body', name: 'Igual à lataria' },
  { id: 'carbon', name: 'Fibra de carbono' },
] as const;

/** Every entry that a field drawing from this table may hold. */
export function colorFamily(list: ColorList): ColorList {
  return FAMILIES.get(list) ?? list;
}

/** The entry of an id or a custom colour; an unknown id gives the list's first entry. */
export function colorEntry(list: ColorList, id: string): ColorEntry {
  if (isCustomColor(id)) {
    return { id, name: `Personalizada ${id.toUpperCase()}`, hex: Number.parseInt(id.slice(1), 16) };
  }
  return findById(colorFamily(list), id) ?? list[0];
}

export function zoneColorName(id: string, list: ColorList = PAINTS): string {
  return (findById(ZONE_FINISHES, id) ?? colorEntry(list, id)).name;
}
