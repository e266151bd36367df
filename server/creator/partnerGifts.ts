// What a partner may give to supporters: one of the shop's paints and one of its trails.
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { TRAILS } from '@/cars/cosmetics/trails';

export const PARTNER_GIFTS = [
  ...SPECIAL_PAINTS.map(({ id, name }) => ({ key: `paint:${id}`, kind: 'paint', name })),
  ...TRAILS.map(({ id, name }) => ({ key: `trail:${id}`, kind: 'trail', name })),
];

export const USUAL_GIFTS = ['paint:chameleon', 'trail:neon'];
