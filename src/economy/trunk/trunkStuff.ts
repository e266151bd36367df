/** What lies in the open trunk: the record that the inventory fills and the 3D interior furnishes. */
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import type { TrunkPiece } from '@/cars/owned/ownedItems';
import { sectionItems, type TrunkInventory, type TrunkItem } from './lists/trunkInventory';

/** The classic list's tabs. Each has its own corner in the trunk, which the interior lights and the camera faces. */
export type TrunkTab = 'pecas' | 'visual' | 'carros' | 'extras';

export interface TrunkStuff {
  rims: number;
  /** One can for each colour, as 24-bit numbers. */
  paints: number[];
  /** Body parts, or the charms and horns that wait for a car. */
  parts: number;
  /** The colour of the glowing strip; null when nothing that glows is owned. */
  neon: number | null;
  plate: boolean;
  /** One key for each car. */
  cars: number;
  /** Tags, titles and event prizes. */
  extras: number;
  /** The tier of each container held. */
  containers: string[];
}

export const NO_STUFF: TrunkStuff = {
  rims: 0,
  paints: [],
  parts: 0,
  neon: null,
  plate: false,
  cars: 0,
  extras: 0,
  containers: [],
};

const PINK = 0xff2bd6;
const VIOLET = 0x8b3dff;
/** A piece that glows lends its kind's colour to the strip. */
const GLOWS: Readonly<Record<string, number>> = { neon: PINK, laser: 0x3ad8ff, trail: VIOLET };

type Held = Pick<TrunkStuff, 'cars' | 'containers'>;

const heldIn = (inventory: TrunkInventory, containers: string[]): Held => ({
  cars: sectionItems(inventory, 'cars').length,
  containers,
});

/** All that the player owns. */
export function stuffOwned(inventory: TrunkInventory, partCount: number, containers: string[]): TrunkStuff {
  const items = (...sections: string[]) => sections.flatMap((id) => sectionItems(inventory, id));
  const colours = (rows: readonly TrunkItem[]) => rows.flatMap(({ hex }) => hex ?? []);
  const paintsCar = ({ use }: TrunkItem) => use.t === 'look' && use.key === 'paint';
  const glowing = items('neons', 'laser', 'trails');
  return {
    ...heldIn(inventory, containers),
    rims: items('rims').length,
    paints: colours([...items('paints'), ...items('events').filter(paintsCar)]),
    parts: partCount,
    neon: glowing.length > 0 ? (colours(items('neons', 'laser'))[0] ?? VIOLET) : null,
    plate: items('plates').length > 0,
    extras: items('tags', 'events').length,
  };
}

/** Only the pieces that wait for a car. */
export function stuffWaiting(
  inventory: TrunkInventory,
  pieces: readonly TrunkPiece[],
  containers: string[],
): TrunkStuff {
  const waiting = pieces.filter(({ car }) => !car);
  const ofKinds = (...kinds: string[]) => waiting.filter(({ cat }) => kinds.includes(cat));
  const glowing = waiting.find(({ cat }) => Object.hasOwn(GLOWS, cat));
  return {
    ...heldIn(inventory, containers),
    rims: ofKinds('rim').length,
    paints: ofKinds('paint', 'paintrgb').map(
      (piece) => SPECIAL_PAINTS.find(({ item }) => item === piece.item)?.hex ?? PINK,
    ),
    parts: ofKinds('charm', 'horn').length,
    neon: glowing ? GLOWS[glowing.cat] : null,
    plate: ofKinds('plate').length > 0,
    extras: 0,
  };
}
