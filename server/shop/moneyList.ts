// What is sold for real money: gems, VIP days, and what an account buys once.
import { numbered } from '@/base/numberedText';
import { TRAILS } from '@/cars/cosmetics/trails';
import { VIP_DAYS } from '@/shop/catalogue/shopEntry';
import { LARGE_PACKS } from '@/shop/catalogue/shopTables';
import { ONCE_PACK } from '@/shop/knownPrices';
import type { BackEnd } from '../BackEnd';
import { switchOn } from '../status/switches';
import type { CatalogueEntry } from './catalogue';

/** The entry's id, and the item that its buyer owns. */
export const NO_ADS_ITEM = 'semanuncios';

/** The larger, the more of it is a bonus. */
const GEM_PACKS = [
  { amount: 100, bonus: 0, price: 4.9 },
  { amount: 220, bonus: 20, price: 9.9 },
  { amount: 480, bonus: 80, price: 19.9 },
  { amount: 1300, bonus: 300, price: 49.9 },
  { amount: LARGE_PACKS.large, bonus: 800, price: 99.9 },
  { amount: LARGE_PACKS.larger, bonus: 2000, price: 199.9 },
  { amount: LARGE_PACKS.largest, bonus: 5900, price: 399.9 },
] as const;

export const GEMS_FOR_SALE = GEM_PACKS.map(
  (pack): CatalogueEntry => ({
    id: `coins:${pack.amount}`,
    kind: 'coins',
    name: numbered('{n} diamantes', pack.amount),
    desc: 'Recarga de diamantes.',
    ...pack,
  }),
);

export const VIP_FOR_SALE: readonly CatalogueEntry[] = [
  {
    id: 'vip:30',
    kind: 'vip',
    name: numbered('VIP por {n} dias', VIP_DAYS.month),
    desc: 'Todo o visual da loja, placa, título e diamantes extras na diária.',
    days: VIP_DAYS.month,
    gems: 250,
    price: 9.9,
  },
  {
    id: 'vip:365',
    kind: 'vip',
    name: 'VIP por 1 ano',
    desc: 'Um ano inteiro com todo o visual da loja, placa, título e diamantes extras na diária.',
    days: VIP_DAYS.year,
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

const { reais, gems, vipDays, rubiesWithCars } = ONCE_PACK;

const WELCOME: CatalogueEntry = {
  id: 'starter',
  kind: 'bundle',
  name: 'Pacote de boas-vindas',
  desc: numbered('{n} carro exclusivo Rubi à sua escolha, {n2} diamantes e VIP por {n3} dias.', 1, gems, vipDays),
  price: reais,
  bundleExclPick: 'red',
  bundleGems: gems,
  vipDays,
};

/** While cars wait for a level, the welcome pack opens all of them and gives more rubies. */
const WELCOME_WITH_CARS: CatalogueEntry = {
  ...WELCOME,
  desc: numbered(
    'Todos os carros da pista livre, {n} carros exclusivos Rubi à sua escolha, {n2} diamantes e VIP por {n3} dias.',
    rubiesWithCars,
    gems,
    vipDays,
  ),
  bundleExclPicks: rubiesWithCars,
  bundleFreeCars: true,
};

const COMEBACK: CatalogueEntry = {
  id: 'comeback',
  kind: 'bundle',
  name: 'Pacote de volta',
  desc: numbered('O pacote com os {n} rastros e {n2} diamantes.', TRAILS.length, gems),
  price: reais,
  bundleItems: ['trails:all'],
  bundleGems: gems,
};

export function oncePacks(backEnd: BackEnd): readonly CatalogueEntry[] {
  return [switchOn(backEnd, 'progCarros') ? WELCOME_WITH_CARS : WELCOME, COMEBACK, NO_ADS];
}
