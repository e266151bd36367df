/** What can hang from the rear-view mirror. The server knows it too, so nothing here is modelled. */

export type CharmId = 'none' | 'dice' | 'tree' | 'ball' | 'rosary' | 'tire' | 'plush';

interface Charm {
  readonly id: CharmId;
  readonly name: string;
}

export const CHARMS: readonly Charm[] = [
  { id: 'none', name: 'Nenhum' },
  { id: 'dice', name: 'Dadinhos' },
  { id: 'tree', name: 'Cheirinho' },
  { id: 'ball', name: 'Mini bola' },
  { id: 'rosary', name: 'Terço' },
  { id: 'tire', name: 'Chaveiro de pneu' },
  { id: 'plush', name: 'Pelúcia' },
];

/** The length of the cord, in metres: a longer pendulum swings more slowly. */
export const CHARM_HANG: Readonly<Record<CharmId, number>> = {
  none: 0.1,
  dice: 0.1,
  tree: 0.1,
  ball: 0.1,
  rosary: 0.1,
  tire: 0.09,
  plush: 0.09,
};

export function charmOrNone(id: unknown): CharmId {
  return CHARMS.find((charm) => charm.id === id)?.id ?? 'none';
}
