/** The shop's own words for what the server sells: categories and groups. The texts of the keys lie with the shop's others. */
import type { ExclusiveTier } from '@/cars/catalogue/exclusiveCars';
import type { TextKey } from '@/shell/text/texts';

export type ShopCategory = 'destaques' | 'diamantes' | 'carros' | 'visual' | 'pacotes' | 'passe';

interface CategoryNames {
  readonly id: ShopCategory;
  readonly nameKey: TextKey;
  /** Where there is little room. */
  readonly shortKey: TextKey;
}

/** In the order of the navigation. */
export const SHOP_CATEGORIES: readonly CategoryNames[] = [
  { id: 'destaques', nameKey: 'loja.nav.destaques', shortKey: 'loja.nav.destaques' },
  { id: 'diamantes', nameKey: 'loja.nav.diamantes', shortKey: 'loja.nav.diamantes' },
  { id: 'carros', nameKey: 'loja.nav.carros', shortKey: 'loja.nav.carros' },
  { id: 'visual', nameKey: 'loja.nav.visual', shortKey: 'loja.nav.visualShort' },
  { id: 'pacotes', nameKey: 'loja.nav.pacotes', shortKey: 'loja.nav.pacotes' },
  { id: 'passe', nameKey: 'loja.nav.passe', shortKey: 'loja.nav.passeShort' },
];

interface SubGroup {
  readonly id: string;
  /** In Portuguese; a translation stands under the group's own key. */
  readonly name: string;
}

/** Their translations: "loja.sub.<id>". */
export const VISUAL_GROUPS = [
  { id: 'pinturas', name: 'Pinturas' },
  { id: 'rodas', name: 'Rodas' },
  { id: 'efeitos', name: 'Rastros e efeitos' },
  { id: 'aerofolios', name: 'Aerofólios' },
  { id: 'parachoques', name: 'Para-choques e saias' },
  { id: 'escapes', name: 'Escapamentos' },
  { id: 'ecu', name: 'Módulos de ECU' },
  { id: 'turbos', name: 'Turbinas' },
  { id: 'filtros', name: 'Filtros' },
  { id: 'fogo', name: 'Saídas de fogo' },
  { id: 'pecas', name: 'Kits e outras peças' },
  { id: 'acessorios', name: 'Acessórios' },
  { id: 'placa', name: 'Placa' },
] as const satisfies readonly SubGroup[];

/** Their translations: "loja.packSub.<id>". */
export const PACK_GROUPS = [
  { id: 'carros', name: 'Carros' },
  { id: 'visual', name: 'Pinturas, rastros e rodas' },
  { id: 'pecas', name: 'Peças e kits' },
] as const satisfies readonly SubGroup[];

export type VisualGroup = (typeof VISUAL_GROUPS)[number]['id'];
export type PackGroup = (typeof PACK_GROUPS)[number]['id'];

/** An exclusive car without a tier of its own counts as `red`. */
export const TIER_TEXTS: Readonly<Record<ExclusiveTier, { nameKey: TextKey; descKey: TextKey }>> = {
  red: { nameKey: 'loja.tier.red', descKey: 'loja.exclDesc.red' },
  gold: { nameKey: 'loja.tier.gold', descKey: 'loja.exclDesc.gold' },
  hyper: { nameKey: 'loja.tier.hyper', descKey: 'loja.exclDesc.hyper' },
  secret: { nameKey: 'loja.tier.secret', descKey: 'loja.exclDesc.secret' },
};

/** So many times its gems come with the first pack. */
export const FIRST_FACTOR = 2;
/** By their gems. */
export const LARGE_PACKS = { large: 2800, larger: 6000, largest: 13_900 } as const;
/** Half as many gems again on the large packs, after so many purchases. */
export const LOYALTY = {
  packs: Object.values(LARGE_PACKS).map((gems) => `coins:${gems}`),
  factor: 1.5,
  purchases: 3,
} as const;
/** What the texts tell of it. */
export const LOYALTY_TERMS = { ...LARGE_PACKS, percent: (LOYALTY.factor - 1) * 100 } as const;

/** So many exclusive cars are on sale at a time. */
export const VITRINE = { slots: 3 } as const;
