/** The five seasons of the second pass: their days, cars, tags and colours. After the last they begin again. */
import type { PASSE2_SEASON_TAGS } from '@/account/tags/fixedTags';

export type Passe2SeasonId = 'sakura' | 'tempestade' | 'gelo' | 'inferno' | 'galaxia';

export type CarPack = 'cars:jdm' | 'cars:br' | 'cars:de' | 'cars:us';

export interface Passe2Season {
  name: string;
  /** The first and the last day. */
  days: readonly [start: string, end: string];
  /** In the order in which the premium track gives them. */
  cars: readonly CarPack[];
  /** The season's exclusive car, where it has one. */
  excl: string;
  /** The tag for taking part, and the one for the last level. */
  tag: keyof typeof PASSE2_SEASON_TAGS;
  tagMax: keyof typeof PASSE2_SEASON_TAGS;
  colors: { main: string; glow: string; deep: string; acc: string };
}

export const PASSE2_SEASONS: Readonly<Record<Passe2SeasonId, Passe2Season>> = {
  sakura: {
    name: 'Sakura',
    days: ['2026-10-19', '2026-11-15'],
    cars: ['cars:de', 'cars:us', 'cars:jdm', 'cars:br'],
    excl: 'x:ps_s1_neon',
    tag: 'p2sk',
    tagMax: 'p2skx',
    colors: { main: '#ff7eb6', glow: '#ffd1e6', deep: '#1c0814', acc: '#d63a78' },
  },
  tempestade: {
    name: 'Tempestade',
    days: ['2026-11-16', '2026-12-23'],
    cars: ['cars:jdm', 'cars:de', 'cars:us', 'cars:br'],
    excl: 'x:ps_s2_vento',
    tag: 'p2tp',
    tagMax: 'p2tpx',
    colors: { main: '#4aa8ff', glow: '#cdeaff', deep: '#070d1c', acc: '#2b6fd6' },
  },
  gelo: {
    name: 'Gelo',
    days: ['2026-12-24', '2027-02-07'],
    cars: ['cars:br', 'cars:jdm', 'cars:de', 'cars:us'],
    excl: '',
    tag: 'p2gl',
    tagMax: 'p2glx',
    colors: { main: '#8fe3ff', glow: '#ffffff', deep: '#06121c', acc: '#1a7fb0' },
  },
  inferno: {
    name: 'Inferno',
    days: ['2027-02-08', '2027-03-24'],
    cars: ['cars:us', 'cars:br', 'cars:jdm', 'cars:de'],
    excl: '',
    tag: 'p2if',
    tagMax: 'p2ifx',
    colors: { main: '#ff5a1f', glow: '#ffc27a', deep: '#1a0604', acc: '#c23a17' },
  },
  galaxia: {
    name: 'Galáxia',
    days: ['2027-03-25', '2027-05-08'],
    cars: ['cars:de', 'cars:jdm', 'cars:br', 'cars:us'],
    excl: '',
    tag: 'p2gx',
    tagMax: 'p2gxx',
    colors: { main: '#9b6bff', glow: '#f0e6ff', deep: '#0a0718', acc: '#6c32e0' },
  },
};

/** The car that stands for a pack. */
export const PACK_SHOWCASE_CARS: Readonly<Record<CarPack, string>> = {
  'cars:jdm': 'ryu35',
  'cars:br': 'mavero',
  'cars:de': 'sterngt',
  'cars:us': 'carga69',
};
