/** Where the shop files an entry: its category, the group inside it, and whether it stands there as a pack. */
import type { ShopEntry, ShopKind } from './shopEntry';
import type { PackGroup, ShopCategory, VisualGroup } from './shopTables';

export interface Placement {
  cat: ShopCategory;
  grp: string;
  /** Stands first in its group, with its contents. */
  pack: boolean;
}

const PART_GROUPS: readonly [start: string, group: VisualGroup][] = [
  ['wing', 'aerofolios'],
  ['bumper', 'parachoques'],
  ['skirt', 'parachoques'],
  ['exhaust', 'escapes'],
];

export function partGroupOf(id: string): VisualGroup {
  return PART_GROUPS.find(([start]) => id.startsWith(start))?.[1] ?? 'pecas';
}

const colourGroup = (id: string): VisualGroup => (id.startsWith('neon') ? 'efeitos' : 'pinturas');

const THEME_GROUPS: readonly [start: string, group: VisualGroup][] = [
  ['neon:', 'efeitos'],
  ['laser:', 'efeitos'],
  ['wcol:', 'rodas'],
  ['gct:', 'acessorios'],
];
const themeGroup = (id: string) => THEME_GROUPS.find(([start]) => id.startsWith(start))?.[1] ?? 'pinturas';

type GroupRule = VisualGroup | ((id: string) => VisualGroup);

/** A look that is sold by itself. */
const SINGLE_LOOKS: Partial<Record<ShopKind, GroupRule>> = {
  item: colourGroup,
  laser: 'efeitos',
  laserrgb: 'efeitos',
  nitro: 'efeitos',
  trail: 'efeitos',
  plate: 'placa',
  rim: 'rodas',
  part: partGroupOf,
  ecu: 'ecu',
  filtro: 'filtros',
  turbo: 'turbos',
  fogo: 'fogo',
  fogo2: 'fogo',
  acc: 'acessorios',
  tow: 'acessorios',
  perso: (id) => (id === 'perso:camber' ? 'rodas' : 'acessorios'),
  tema: themeGroup,
  faixa: 'pinturas',
};

/** Packs stand beside what they hold, and once more among the packs. */
const LOOK_PACKS: Partial<Record<ShopKind, readonly [GroupRule, PackGroup]>> = {
  pack: ['pinturas', 'visual'],
  trails: ['efeitos', 'visual'],
  rims: ['rodas', 'visual'],
  parts: [partGroupOf, 'pecas'],
  kit: ['pecas', 'pecas'],
};

const OTHERS: Partial<Record<ShopKind, readonly Placement[]>> = {
  coins: [{ cat: 'diamantes', grp: 'diamantes', pack: false }],
  vip: [{ cat: 'passe', grp: 'vip', pack: false }],
  pass: [{ cat: 'passe', grp: 'passe', pack: false }],
  cars: [
    { cat: 'carros', grp: 'pacotes', pack: true },
    { cat: 'pacotes', grp: 'carros', pack: true },
  ],
};

/** Sold only in a showcase or as a deal. */
const SHOWCASED: Partial<Record<ShopKind, Placement>> = {
  excl: { cat: 'carros', grp: 'vitrine', pack: false },
  rainbow: { cat: 'carros', grp: 'rainbow', pack: false },
  car: { cat: 'destaques', grp: 'ofertas', pack: false },
};

export function shopPlacements({ id, kind, noAds }: ShopEntry): readonly Placement[] {
  if (noAds) return [{ cat: 'passe', grp: 'semanuncios', pack: false }];
  const groupBy = (rule: GroupRule) => (typeof rule === 'string' ? rule : rule(id));
  const single = SINGLE_LOOKS[kind];
  if (single) return [{ cat: 'visual', grp: groupBy(single), pack: false }];
  const packed = LOOK_PACKS[kind];
  if (!packed) return OTHERS[kind] ?? [];
  return [
    { cat: 'visual', grp: groupBy(packed[0]), pack: true },
    { cat: 'pacotes', grp: packed[1], pack: true },
  ];
}

/** Where a link to the entry leads. */
export function primaryPlacement(entry: ShopEntry): Placement | undefined {
  return SHOWCASED[entry.kind] ?? shopPlacements(entry)[0];
}
