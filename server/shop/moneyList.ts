// What is sold for real money: gems, VIP days, and what an account buys once.
import type { BackEnd } from '../BackEnd';
import { switchOn } from '../status/switches';
import type { CatalogueEntry } from './catalogue';

/** The entry's id, and the item that its buyer owns. */
export const NO_ADS_ITEM = 'semanuncios';

/** The larger, the more of it is a bonus. */
const GEM_PACKS = [
  { name: '100 diamantes', amount: 100, bonus: 0, price: 4.9 },
  { name: '220 diamantes', amount: 220, bonus: 20, price: 9.9 },
  { name: '480 diamantes', amount: 480, bonus: 80, price: 19.9 },
  { name: '1.300 diamantes', amount: 1300, bonus: 300, price: 49.9 },
  { name: '2.800 diamantes', amount: 2800, bonus: 800, price: 99.9 },
  { name: '6.000 diamantes', amount: 6000, bonus: 2000, price: 199.9 },
  { name: '13.900 diamantes', amount: 13_900, bonus: 5900, price: 399.9 },
] as const;

export const GEMS_FOR_SALE = GEM_PACKS.map(
  (pack): CatalogueEntry => ({ id: `coins:${pack.amount}`, kind: 'coins', desc: 'Recarga de diamantes.', ...pack }),
);

export const VIP_FOR_SALE: readonly CatalogueEntry[] = [
  {
    id: 'vip:30',
    kind: 'vip',
    name: 'VIP por 30 dias',
    desc: 'Todo o visual da loja, placa, título e diamantes extras na diária.',
    days: 30,
    gems: 250,
    price: 9.9,
  },
  {
    id: 'vip:365',
    kind: 'vip',
    name: 'VIP por 1 ano',
    desc: 'Um ano inteiro com todo o visual da loja, placa, título e diamantes extras na diária.',
    days: 365,
    gems: 2400,
    price: 94.9,
  },
];

const NO_ADS: CatalogueEntry = {
  id: NO_ADS_ITEM,
  kind: 'bundle',
  name: 'Sem anúncios para sempre',
  desc: 'As recompensas de vídeo chegam na hora, sem assistir.',
  price: 19.9,
  noAds: true,
};

const WELCOME: CatalogueEntry = {
  id: 'starter',
  kind: 'bundle',
  name: 'Pacote de boas-vindas',
  desc: '1 carro exclusivo Rubi à sua escolha, 150 diamantes e VIP por 3 dias.',
  price: 4.9,
  bundleExclPick: 'red',
  bundleGems: 150,
  vipDays: 3,
};

/** While cars wait for a level, the welcome pack opens all of them and gives three rubies. */
const WELCOME_WITH_CARS: CatalogueEntry = {
  ...WELCOME,
  desc: 'Todos os carros da pista livre, 3 carros exclusivos Rubi à sua escolha, 150 diamantes e VIP por 3 dias.',
  bundleExclPicks: 3,
  bundleFreeCars: true,
};

const COMEBACK: CatalogueEntry = {
  id: 'comeback',
  kind: 'bundle',
  name: 'Pacote de volta',
  desc: 'O pacote com os 8 rastros e 150 diamantes.',
  price: 4.9,
  bundleItems: ['trails:all'],
  bundleGems: 150,
};

export function oncePacks(backEnd: BackEnd): readonly CatalogueEntry[] {
  return [switchOn(backEnd, 'progCarros') ? WELCOME_WITH_CARS : WELCOME, COMEBACK, NO_ADS];
}
