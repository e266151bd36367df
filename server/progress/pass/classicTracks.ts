// The classic pass: thirty levels with a free and a premium track, and what the shop sells of it while it is open.
import type { PassReward, PassTrack } from '@/progress/pass/passRecords';
import type { CatalogueEntry } from '../../shop/catalogue';
import { timeOf } from '../../time/calendar';

export const CLASSIC = {
  season: 's1',
  name: 'Temporada 1 · Noite Neon',
  levels: 30,
  /** The second pass takes over. */
  endsAt: timeOf('2026-10-19'),
  /** For every level that is reached by playing. */
  gold: { free: 60, premium: 100 },
} as const;

/** In the place of an item that the player has already. */
const HELD_ITEM: PassReward = { gems: 20 };
export const insteadOfHeld = () => HELD_ITEM;

// biome-ignore format: a level a line
const FREE: Readonly<Record<number, PassReward>> = {
  2: { gold: 100 },
  4: { gems: 5 },
  6: { gold: 150 },
  8: { item: 'rim:steelie' },
  10: { gems: 10 },
  12: { gold: 200 },
  14: { gems: 5 },
  16: { item: 'mirror:chrome' },
  18: { gold: 250 },
  20: { gems: 10 },
  22: { gold: 300 },
  24: { item: 'nitro:cyan' },
  26: { gems: 10 },
  28: { gold: 400 },
  30: { item: 'neon:rgb' },
};

// biome-ignore format: a level a line
const PREMIUM: Readonly<Record<number, PassReward>> = {
  1: { item: 'trails:all' },
  3: { gems: 10 },
  5: { item: 'car:ryu35' },
  7: { gems: 10 },
  8: { item: 'car:s2_kaminari' },
  10: { gems: 15 },
  11: { item: 'car:sterngt' },
  13: { gems: 15 },
  15: { item: 'car:s2_albion' },
  17: { gems: 15 },
  18: { item: 'car:mavero' },
  20: { item: 'paint:chameleon' },
  22: { item: 'car:s2_cascavel' },
  24: { gems: 20 },
  26: { item: 'car:carga69' },
  28: { gems: 25 },
  30: { item: 'x:ps_s1_neon' },
};

export const CLASSIC_TRACKS: Readonly<Record<PassTrack, Readonly<Record<number, PassReward>>>> = {
  free: FREE,
  premium: PREMIUM,
};

/** Owned, it opens the premium track. */
export const CLASSIC_PREMIUM = 'pass:s1';

const CLOSED_BY = ['passe2'] as const;

export const PASS_FOR_SALE: readonly CatalogueEntry[] = [
  {
    id: CLASSIC_PREMIUM,
    kind: 'pass',
    name: 'Passe Premium',
    desc: 'A trilha Premium da temporada inteira, com os níveis que você já alcançou.',
    descCars:
      'A trilha Premium inteira: carros de todos os pacotes, o carro exclusivo do Passe, pinturas, rastros, diamantes e a tag PASSE.',
    gems: 500,
    price: 9.9,
    unless: CLOSED_BY,
  },
  {
    id: 'pass:skip5',
    kind: 'passlv',
    name: '+5 níveis do Passe',
    desc: 'Sobe 5 níveis na hora. O ouro dos níveis só vem jogando.',
    gems: 100,
    levels: 5,
    unless: CLOSED_BY,
  },
];
