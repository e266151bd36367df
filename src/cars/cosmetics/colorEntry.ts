/** Turns the colour ids of a look into names and colours, across all the tables that a field may draw from. */
import { type ColorEntry, findById, isCustomColor } from './colorTable';
import { eventNeon, eventPaint } from './eventLooks';
import { NEON_SPECIAL, NEONS } from './lights';
import { EXCLUSIVE_PAINTS, PAINTS, RAINBOW_PAINT, SPECIAL_PAINTS } from './paints';
import { THEME_NEONS, THEME_PAINTS, THEME_WHEEL_COLORS } from './themeLines';
import { WHEEL_COLORS } from './wheels';

type ColorList = readonly ColorEntry[];

interface Family {
  readonly sold: ColorList;
  earned?(id: string): ColorEntry | null;
}

/** A free table stands for its whole family. */
const FAMILIES = new Map<ColorList, Family>([
  [PAINTS, { sold: [...SPECIAL_PAINTS, ...EXCLUSIVE_PAINTS, ...THEME_PAINTS, RAINBOW_PAINT], earned: eventPaint }],
  [NEONS, { sold: [...NEON_SPECIAL, ...THEME_NEONS], earned: eventNeon }],
  [WHEEL_COLORS, { sold: THEME_WHEEL_COLORS }],
]);

/** What a panel or caliper can be besides a colour. */
export const ZONE_FINISHES = [
  { id: 'stock', name: 'Original' },
  { id: 'body', name: 'Igual à lataria' },
  { id: 'carbon', name: 'Fibra de carbono' },
] as const;

/** The entry of that id, if a field that draws from this table may hold it. */
export function familyColor(list: ColorList, id: unknown): ColorEntry | null {
  const { sold = [], earned } = FAMILIES.get(list) ?? {};
  return findById(list, id) ?? findById(sold, id) ?? earned?.(String(id)) ?? null;
}

/** The entry of an id or a custom colour; an unknown id gives the list's first entry. */
export function colorEntry(list: ColorList, id: string): ColorEntry {
  if (isCustomColor(id)) {
    return { id, name: `Personalizada ${id.toUpperCase()}`, hex: Number.parseInt(id.slice(1), 16) };
  }
  return familyColor(list, id) ?? list[0];
}

export function zoneColorName(id: string, list: ColorList = PAINTS): string {
  return (findById(ZONE_FINISHES, id) ?? colorEntry(list, id)).name;
}
