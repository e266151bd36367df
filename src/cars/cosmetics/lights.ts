/** The colours of the neon under a car and of the lasers in its headlamps. */
import { type ColorEntry, findById } from './colorTable';
import { themeLaser } from './themeLines';

/**
 * None of these carries an `item`, unlike the entry below. `off` is an entry like the others, and
 * its black is told apart by id, not by colour.
 */
export const NEONS: readonly ColorEntry[] = [
  { id: 'off', name: 'Desligado', hex: 0x000000 },
  { id: 'blue', name: 'Azul', hex: 0x33ccff },
  { id: 'purple', name: 'Roxo', hex: 0xa040ff },
  { id: 'red', name: 'Vermelho', hex: 0xff2a3a },
  { id: 'green', name: 'Verde', hex: 0x3dff6a },
  { id: 'white', name: 'Branco', hex: 0xe8f0ff },
  { id: 'pink', name: 'Rosa', hex: 0xff3d8e },
  { id: 'yellow', name: 'Amarelo', hex: 0xffc20e },
];

export const NEON_SPECIAL: readonly ColorEntry[] = [
  { id: 'rgb', name: 'RGB (muda de cor)', hex: 0xff2bd6, item: 'neon:rgb' },
];

/** One item, `laser:farol`, unlocks all four colours. */
export const LASERS: readonly ColorEntry[] = [
  { id: 'off', name: 'Desligado', hex: 0x000000 },
  { id: 'red', name: 'Vermelho', hex: 0xff1424 },
  { id: 'violet', name: 'Violeta', hex: 0xa447ff },
  { id: 'green', name: 'Verde', hex: 0x2bff4e },
  { id: 'blue', name: 'Azul', hex: 0x2a7dff },
];

/**
 * Derived from the full list, so a new laser colour joins it without a second edit.
 */
export const COLOURED_LASERS = LASERS.filter(({ id }) => id !== 'off');

/**
 * `satisfies` checks the shape but keeps the exact type, so `item` is known to be present although
 * other entries may lack it.
 */
export const LASER_RGB = { id: 'rgb', name: 'RGB', hex: 0xffffff, item: 'laser:rgb' } as const satisfies ColorEntry;

/**
 * Covers RGB, the plain colours and then the theme lines: `sakura` is found only in the last. An
 * unknown id gives null.
 */
export function laserName(id: string): string | null {
  // RGB stands in neither table, so without this line it would have no name.
  if (id === LASER_RGB.id) return LASER_RGB.name;
  return (findById(LASERS, id) ?? themeLaser(id))?.name ?? null;
}
