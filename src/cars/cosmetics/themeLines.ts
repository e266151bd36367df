/** The three theme lines, which dress a car from paint to tow strap. Each piece is unlocked by its own item only. */
import { type ColorEntry, findById } from './colorTable';

/**
 * The order here is the order of every theme table. The type below comes from this list, so a new
 * line makes the compiler ask for its row in each table and in `ODD_ITEMS`.
 */
const THEME_LINES = ['sakura', 'toxico', 'tempestade'] as const;

export type ThemeLine = (typeof THEME_LINES)[number];

export interface ThemeColor extends ColorEntry {
  readonly line: ThemeLine;
  /**
   * Required here, though a colour entry may go without one: no theme piece is free.
   */
  readonly item: string;
  readonly swatch: string;
}

/**
 * Leave `id` out when the piece is named after its line.
 */
type ThemeRow = { id?: string; name: string; hex: number; swatch: string };

/** One entry a line; an entry is named after its line unless it has an id of its own. */
function themeTable(itemKind: string, rows: Record<ThemeLine, ThemeRow>): readonly ThemeColor[] {
  // Goes through the list of lines rather than the keys of `rows`, so the order in which a table
  // is written does not matter.
  return THEME_LINES.map((line) => {
    const id = rows[line].id ?? line;
    // The settled id follows the spread, so it is set even when the row has none: a `paint` row
    // for `sakura` gives `paint:sakura`, while the `wcol` row with id `rosaouro` gives
    // `wcol:rosaouro`.
    return { ...rows[line], id, line, item: `${itemKind}:${id}` };
  });
}

export const THEME_PAINTS = themeTable('paint', {
  sakura: {
    name: 'Sakura',
    hex: 0xf4a6c4,
    swatch: 'radial-gradient(circle at 30% 28%, #fff4f8 0%, #ffc7da 22%, #f08db2 55%, #b8507e 100%)',
  },
  toxico: {
    name: 'Tóxica',
    hex: 0x7cff1e,
    swatch: 'radial-gradient(circle at 32% 30%, #f2ffd0 0%, #b6ff3a 24%, #4fd60f 58%, #164a06 100%)',
  },
  tempestade: {
    name: 'Tempestade',
    hex: 0x1d2c4a,
    swatch:
      'linear-gradient(150deg, transparent 44%, #e6f4ff 46%, #6cc4ff 48%, transparent 51%), ' +
      'radial-gradient(circle at 34% 30%, #4f6f9c 0%, #22365a 34%, #0d1626 72%, #05080f 100%)',
  },
});

export const THEME_NEONS = themeTable('neon', {
  sakura: { name: 'Sakura', hex: 0xff8cc6, swatch: '#ff8cc6' },
  toxico: { name: 'Tóxico', hex: 0x8dff1a, swatch: '#8dff1a' },
  tempestade: { name: 'Tempestade', hex: 0x3aa8ff, swatch: '#3aa8ff' },
});

/**
 * All three have ids of their own, so each must also stand in `ODD_ITEMS`, or `themeLineOf` will
 * not recognise it.
 */
export const THEME_WHEEL_COLORS = themeTable('wcol', {
  sakura: {
    id: 'rosaouro',
    name: 'Rosa-ouro',
    hex: 0xd9988c,
    swatch: 'linear-gradient(135deg, #8a4f4a 0%, #e8b2a6 45%, #fbe0d8 55%, #b9786e 100%)',
  },
  toxico: {
    id: 'acido',
    name: 'Verde ácido',
    hex: 0x86f21a,
    swatch: 'linear-gradient(135deg, #2f6a08 0%, #9dff2e 50%, #4caf10 100%)',
  },
  tempestade: {
    id: 'eletrico',
    name: 'Azul elétrico',
    hex: 0x2f8cff,
    swatch: 'linear-gradient(135deg, #0b2c6e 0%, #4aa6ff 48%, #c9ecff 54%, #1f63d6 100%)',
  },
});

export const THEME_LASERS = themeTable('laser', {
  sakura: { name: 'Sakura', hex: 0xff7ab8, swatch: '#ff7ab8' },
  toxico: { name: 'Tóxico', hex: 0x8dff1a, swatch: '#8dff1a' },
  tempestade: { name: 'Tempestade', hex: 0x48b4ff, swatch: '#48b4ff' },
});

/** The items whose id is not the name of their line. */
const ODD_ITEMS: Readonly<Record<ThemeLine, readonly string[]>> = {
  sakura: ['wcol:rosaouro', 'fx:galho'],
  toxico: ['wcol:acido', 'fx:respingo', 'trail:toxic'],
  tempestade: ['wcol:eletrico', 'fx:raio', 'trail:storm'],
};

export const themePaint = (id: string) => findById(THEME_PAINTS, id);
export const themeNeon = (id: string) => findById(THEME_NEONS, id);
export const themeWheelColor = (id: string) => findById(THEME_WHEEL_COLORS, id);
export const themeLaser = (id: string) => findById(THEME_LASERS, id);

/**
 * Tells which line an item belongs to, or null: `neon:toxico` by its id, `trail:storm` through the
 * exceptions, and `paint:rgb` not at all.
 */
export function themeLineOf(item: string): ThemeLine | null {
  const id = item.slice(item.indexOf(':') + 1);
  // The id must equal the line, so `paint:col_sakura_noite` is not a piece of `sakura`. Exceptions
  // are compared with their kind, so `trail:toxic` counts but `toxic` under another kind does not.
  return THEME_LINES.find((line) => line === id || ODD_ITEMS[line].includes(item)) ?? null;
}
