// The price of everything that changes how a car looks or sounds. Prizes, event goods and exclusive cars are not here:
// they are won, or have a window of their own.
import type { LaunchSwitch } from '@/base/launchTable';
import { numbered } from '@/base/numberedText';
import { CAR_PACKS, PACK_MODELS } from '@/cars/catalogue/modelIds';
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { themeLineOf } from '@/cars/cosmetics/themeLines';
import { TRAILS } from '@/cars/cosmetics/trails';
import { RIM_STYLES, rimItem } from '@/cars/cosmetics/wheels';
import { SOUND_KITS_BASIC, SOUND_KITS_EXTRA, type SoundKit } from '@/cars/look/soundKits';
import { BUNDLED_STRIPES, STRIPE_TYPES } from '@/cars/look/stripes';
import { ALL_PART_ITEMS, PART_BUNDLES, PREMIUM_ITEMS } from '@/cars/parts/partSlots';
import { INTERIOR_PACK } from '@/cockpit/interior/interiorItems';
import type { ShopKind } from '@/shop/catalogue/shopEntry';
import { BASIC_PART_GOLD, KNOWN_GEMS } from '@/shop/knownPrices';
import type { CatalogueEntry } from './catalogue';

/**
 * Ties every gold price made by forGoldOrGems to its gem price: 45 gems become 900 gold. Changing
 * it moves all of them at once, but not the basic parts, which have a fixed price in gold.
 */
export const GOLD_PER_GEM = 20;
/**
 * The keys serve as shop kinds too, and all but fogo2 are also the part before the colon in a
 * sound item's id. Renaming one would break the lookup in SOUND_PARTS.
 */
const SOUND_GEMS = { ecu: 45, filtro: 30, turbo: 70, fogo: 50, fogo2: 90 } as const;
const STRIPE_GEMS = { plain: 40, theme: 90 } as const;

/**
 * The optional last element holds further fields of the entry, such as the contents of a pack, and
 * can also replace those that the helper sets.
 */
type Row = readonly [id: string, name: string, gems: number, more?: Partial<CatalogueEntry>];

/** A theme line's items have a switch of their own. */
function forGems(kind: ShopKind, rows: readonly Row[], needs: readonly LaunchSwitch[] = []): CatalogueEntry[] {
  // The row's own fields are spread last and win over the ones set here, needs included. With
  // ['corNitro'] handed in, a plain item keeps just that switch, while one that belongs to a theme
  // line gets 'corNitro', 'perso2' and 'perso2Temas'.
  return rows.map(([id, name, gems, more]) => ({
    id,
    kind,
    name,
    gems,
    needs: themeLineOf(id) ? [...needs, 'perso2', 'perso2Temas'] : needs,
    ...more,
  }));
}

/**
 * Gold is reckoned from the finished entry, so a gem price replaced in the row's last element
 * counts here too. A gold price given there would be overwritten. Items that may cost gems only
 * have to go through forGems instead.
 */
function forGoldOrGems(kind: ShopKind, rows: readonly Row[], needs?: readonly LaunchSwitch[]): CatalogueEntry[] {
  return forGems(kind, rows, needs).map((entry) => ({ ...entry, gold: (entry.gems ?? 0) * GOLD_PER_GEM }));
}

/** The game names its price before it has heard this list. */
const known = (id: string, name: string): Row => [id, name, KNOWN_GEMS[id]];
/**
 * Some tables hold entries without an item. Turning those into an empty list lets flatMap drop
 * them, so no undefined gets into the contents of a pack.
 */
const itemsOf = (table: readonly { item?: string }[]) => table.flatMap(({ item }) => item ?? []);

const PACKS = Object.values(CAR_PACKS);

/**
 * A pack added to CAR_PACKS gets its own row and joins the contents of the full pack by itself.
 * The number in the title counts models, not packs, since each pack may hold several. At 1200 gems
 * the full pack costs as much as three single ones.
 */
const CARS = forGoldOrGems('cars', [
  ...PACKS.map(({ item, name }): Row => [item, name, 400]),
  [
    'cars:all',
    numbered('Pacote com os {n} carros', Object.values(PACK_MODELS).flat().length),
    1200,
    { includes: itemsOf(PACKS) },
  ],
]);

/**
 * The six items in the first group cost 610 gems one by one, against 420 for the pack. The pack's
 * contents come from SPECIAL_PAINTS and not from the rows above, so a new paint there joins the
 * pack but still needs a row here to be sold alone. The theme colours go through forGems and
 * therefore have no price in gold.
 */
const COLOURS = [
  ...forGoldOrGems('item', [
    ['paint:rgb', 'Pintura RGB', 150],
    ['paint:chrome', 'Pintura Cromado preto', 100],
    ['paint:chrome2', 'Pintura Cromado espelho', 100],
    ['paint:chameleon', 'Pintura Camaleão', 120],
    ['paint:matte', 'Pintura Preto fosco', 60],
    ['neon:rgb', 'Neon RGB', 80],
  ]),
  ...forGoldOrGems('pack', [
    [
      'pack:visual',
      'Pacote de pinturas e neon',
      420,
      { includes: [...itemsOf(SPECIAL_PAINTS), 'neon:rgb'], unpacks: true },
    ],
  ]),
  ...forGems('tema', [
    known('paint:sakura', 'Pintura Sakura'),
    known('paint:toxico', 'Pintura Tóxica'),
    known('paint:tempestade', 'Pintura Tempestade'),
    known('neon:sakura', 'Neon Sakura'),
    known('neon:toxico', 'Neon Tóxico'),
    known('neon:tempestade', 'Neon Tempestade'),
    known('wcol:rosaouro', 'Rodas Rosa-ouro'),
    known('wcol:acido', 'Rodas Verde ácido'),
    known('wcol:eletrico', 'Rodas Azul elétrico'),
    known('laser:sakura', 'Laser Sakura'),
    known('laser:toxico', 'Laser Tóxico'),
    known('laser:tempestade', 'Laser Tempestade'),
  ]),
];

/**
 * The six rims cost 285 gems one by one and 200, or 4000 gold, as a pack. The pack takes its
 * contents from RIM_STYLES, and styles for which rimItem finds no item are left out.
 */
const RIMS = [
  ...forGoldOrGems('rim', [
    ['rim:star5', 'Roda Estrela 5 raios fundo', 45],
    ['rim:split10', 'Roda Duplo 10', 45],
    ['rim:mesh3', 'Roda Colmeia 3 peças', 60],
    ['rim:blade', 'Roda Lâmina', 45],
    ['rim:steelie', 'Roda Oito furos', 30],
    ['rim:deep3', 'Roda 3 raios tala funda', 60],
  ]),
  ...forGoldOrGems('rims', [
    ['rims:all', 'Pacote de rodas', 200, { includes: RIM_STYLES.flatMap(({ id }) => rimItem(id) ?? []) }],
  ]),
];

/**
 * The packs take their contents from the part tables, so a part added there must get a row here as
 * well to be sold alone. The stickers have a call of their own because the switches apply to a
 * whole call: put among the other parts, they would either lose 'adesivos' or force it on all of
 * them. The premium kit is sold for gems only.
 */
const PARTS = [
  ...forGoldOrGems('part', [
    ['wing:sedan', 'Aerofólio Sedã de pista', 45],
    ['wing:swan', 'Aerofólio Pescoço de cisne', 60],
    ['wing:roof2', 'Aerofólio Teto lâmina dupla', 45],
    ['wing:active', 'Aerofólio Asa ativa', 60],
    ['bumper:lipline', 'Para-choque Lip com friso', 40],
    ['bumper:jdm', 'Para-choque Largo intercooler', 50],
    ['skirt:kit', 'Saias Kit largo', 40],
    ['exhaust:quad', 'Escapamento 4 saídas', 40],
    ['exhaust:oval', 'Escapamento Oval', 30],
    ['exhaust:big', 'Escapamento Bocão', 35],
    ['exhaust:hoodmini', 'Escapamento Curto no capô', 70],
    ['hood:open', 'Capô Aberto', 50],
    ['mirror:chrome', 'Retrovisor Clássico cromado', 25],
  ]),
  ...forGoldOrGems('parts', [
    ['wings:all', 'Pacote de aerofólios', 150, { includes: PART_BUNDLES['wings:all'] }],
    ['bumpers:all', 'Pacote de para-choques e saias', 95, { includes: PART_BUNDLES['bumpers:all'] }],
    ['exhausts:all', 'Pacote de escapamentos', 75, { includes: PART_BUNDLES['exhausts:all'] }],
    ['parts:all', 'Pacote de peças', 340, { includes: ALL_PART_ITEMS }],
  ]),
  ...forGoldOrGems('part', [['decal:tovan01', 'Kit de adesivos Tovan', 120]], ['adesivos']),
  ...forGems('kit', [['kit:premium', 'Kit Premium', 450, { includes: PREMIUM_ITEMS }]]),
];

/**
 * Only the names are kept by hand. Each key becomes the id of an entry in BASIC_PARTS, so a line
 * added here puts another part on sale at the common price.
 */
const BASIC_PART_NAMES = {
  'wing:duck': 'Aerofólio Ducktail',
  'wing:lip': 'Aerofólio Lip',
  'wing:hoop': 'Aerofólio Arco',
  'wing:gt': 'Aerofólio Asa GT',
  'wing:pedestal': 'Aerofólio Pedestal baixo',
  'wing:roof': 'Aerofólio Teto hatch',
  'bumper:sport': 'Para-choque Esportivo',
  'bumper:track': 'Para-choque Pista',
  'bumper:triple': 'Para-choque 3 entradas',
  'rbumper:sport': 'Para-choque traseiro Esportivo',
  'rbumper:track': 'Para-choque traseiro Pista',
  'skirt:sport': 'Saias Esportivas',
  'exhaust:dual': 'Escapamento Duplo lateral',
  'exhaust:center': 'Escapamento Central',
  'hood:vents': 'Capô Com saídas',
  'hood:scoop': 'Capô Com tomada',
  'mirror:race': 'Retrovisor Corrida',
  'mirror:aero': 'Retrovisor Aerodinâmico',
};

/**
 * Built without the two helpers, because these parts have a gold price and no gems at all. They
 * share one price and one switch, so a part that should cost something else cannot stay in this
 * table.
 */
const BASIC_PARTS = Object.entries(BASIC_PART_NAMES).map(
  ([id, name]): CatalogueEntry => ({
    id,
    kind: 'basicpart',
    name,
    gold: BASIC_PART_GOLD,
    basic: true,
    needs: ['pecasBasicas'],
  }),
);

/**
 * The calls are split by kind, currency and switch, since each call sets these for all of its
 * rows. The eight trails at 40 gems make 320 against 180 for the pack, and can be had for gold.
 * The five dearer ones cost gems only and wait for 'perso2', as the nitro colours wait for
 * 'corNitro'.
 */
const EFFECTS = [
  ...forGoldOrGems('trail', [
    ['trail:neon', 'Rastro Neon Roxo', 40],
    ['trail:blueflame', 'Rastro Chama Azul', 40],
    ['trail:goldspark', 'Rastro Faísca Dourada', 40],
    ['trail:ghost', 'Rastro Fantasma', 40],
    ['trail:redbolt', 'Rastro Raio Vermelho', 40],
    ['trail:heat', 'Rastro Asfalto Quente', 40],
    ['trail:glitch', 'Rastro Glitch', 40],
    ['trail:rainbow', 'Rastro Arco-íris Caótico', 40],
  ]),
  ...forGoldOrGems('trails', [['trails:all', 'Pacote de rastros', 180, { includes: itemsOf(TRAILS) }]]),
  ...forGems(
    'trail',
    [
      ['trail:smoke', 'Rastro Fumaça Colorida', 140],
      ['trail:lightwall', 'Rastro Muro de Luz', 140],
      ['trail:sakura', 'Rastro Sakura', 160],
      ['trail:toxic', 'Rastro Ácido Tóxico', 160],
      ['trail:storm', 'Rastro Tempestade', 160],
    ],
    ['perso2'],
  ),
  ...forGoldOrGems('laser', [['laser:farol', 'Pacote de lasers', 90]]),
  ...forGems('laserrgb', [['laser:rgb', 'Laser no farol RGB', 180]]),
  ...forGems(
    'nitro',
    [
      ['nitro:red', 'Nitro vermelho', 40],
      ['nitro:pink', 'Nitro rosa', 40],
      ['nitro:white', 'Nitro branco', 40],
      ['nitro:yellow', 'Nitro amarelo', 40],
      ['nitro:cyan', 'Nitro ciano', 40],
      ['nitro:gold', 'Nitro dourado', 60],
      ['nitro:rgb', 'Nitro arco-íris', 120],
      ['nitro:sakura', 'Nitro Sakura', 80],
      ['nitro:toxico', 'Nitro Tóxico', 80],
      ['nitro:tempestade', 'Nitro Tempestade', 80],
    ],
    ['corNitro'],
  ),
];

/**
 * The kind 'tow' appears twice on purpose: the five plain straps cost 20 gems or 400 gold, while
 * the neon, RGB and theme ones can be bought with gems only. Moving a row from one call to the
 * other changes how it may be paid for.
 */
const ACCESSORIES = [
  ...forGoldOrGems('plate', [['plate:custom', 'Pacote de placas', 60]]),
  ...forGems('acc', [known('acc:gapcam', 'Gapcam')]),
  ...forGems('tema', [
    known('gct:sakura', 'Gapcam Sakura'),
    known('gct:toxico', 'Gapcam Tóxica'),
    known('gct:tempestade', 'Gapcam Tempestade'),
  ]),
  ...forGoldOrGems(
    'perso',
    [
      ['perso:fitax', 'Fita X nos faróis', 30],
      ['perso:escada', 'Escada no teto', 50],
      ['perso:camber', 'Camber', 50],
    ],
    ['perso2'],
  ),
  ...forGoldOrGems(
    'tow',
    [
      ['tow:red', 'Fita de reboque vermelha', 20],
      ['tow:yellow', 'Fita de reboque amarela', 20],
      ['tow:blue', 'Fita de reboque azul', 20],
      ['tow:black', 'Fita de reboque preta', 20],
      ['tow:pink', 'Fita de reboque rosa', 20],
    ],
    ['perso2'],
  ),
  ...forGems(
    'tow',
    [
      ['tow:neon', 'Fita de reboque roxo neon', 50],
      ['tow:rgb', 'Fita de reboque RGB', 70],
      known('tow:sakura', 'Fita de reboque Sakura'),
      known('tow:toxico', 'Fita de reboque Tóxica'),
      known('tow:tempestade', 'Fita de reboque Tempestade'),
    ],
    ['perso2'],
  ),
];

/**
 * The price depends only on whether a stripe type has a theme: 90 gems with one, 40 without. New
 * types in STRIPE_TYPES are priced by themselves, but join the JDM pack only when they are in
 * BUNDLED_STRIPES as well.
 */
const STRIPES = forGems('faixa', [
  ...STRIPE_TYPES.map(({ item, name, theme }): Row => [item, name, theme ? STRIPE_GEMS.theme : STRIPE_GEMS.plain]),
  ['fx:jdm', 'Pacote de faixas JDM', 200, { includes: itemsOf(BUNDLED_STRIPES) }],
]);

/** The garage names a part by its slot and a word; whoever hears that a friend has bought one needs both. */
const SOUND_PART_NAMES: Readonly<Record<string, string>> = {
  'ecu:leve': 'ECU Estalos leves',
  'ecu:forte': 'ECU Estouros fortes',
  'ecu:rajada': 'ECU Rajada longa',
  'ecu:3step': 'ECU 3-Step',
  'ecu:pipoca': 'ECU Pipoca',
  'ecu:bazuca': 'ECU Bazuca',
  'filtro:conico': 'Filtro Cônico',
  'filtro:esportivo': 'Filtro Esportivo',
  'filtro:aberto': 'Filtro de admissão aberta',
  'filtro:corneta': 'Filtro com cornetas',
  'turbo:kaze': 'Turbo Kaze T28',
  'turbo:ryu': 'Turbo Ryu GT35',
  'turbo:falke': 'Turbo Falke Biturbo',
  'turbo:stallion': 'Turbo Stallion 76',
  'turbo:cascavel': 'Turbo + Secret Weapon',
  'fogo:conico': 'Fogo Azul cônico',
  'fogo:roxo': 'Fogo Roxo',
  'fogo:verde': 'Fogo Verde',
  'fogo:dupla': 'Fogo Labareda dupla',
  'fogo:faisca': 'Fogo Faíscas',
  'fogo:antilag': 'Fogo Anti-lag',
  'fogo:troca': 'Fogo Explosão na troca',
  'fogo:neon': 'Fogo Roxo neon',
  'fogo:corrida': 'Fogo Azul de corrida',
  'fogo:rgb': 'Fogo Arco-íris',
  'fogo:sakura': 'Fogo Sakura',
  'fogo:toxico': 'Fogo Tóxico',
  'fogo:tempestade': 'Fogo Tempestade',
};

/**
 * Answers a list with a single row, the form that the helpers take. Every kit needs an entry in
 * SOUND_PART_NAMES: a key that is not there gives undefined as the name when the list is built.
 */
const soundRow = (kind: keyof typeof SOUND_GEMS, { item }: SoundKit): Row[] => [
  [item, SOUND_PART_NAMES[item], SOUND_GEMS[kind]],
];

/**
 * Each kit gets a call of its own, as the kind and with it the price can change from one to the
 * next. The extra kits all have the kind 'fogo2' whatever their id says, cost gems only and need a
 * second switch.
 */
const SOUND_PARTS = [
  ...SOUND_KITS_BASIC.flatMap((kit) => {
    // The kind is read from the id: 'turbo:kaze' gives 'turbo', which means 70 gems and 1400 gold.
    // The cast hides mistakes from the compiler, so a basic kit's id must have a colon and, before
    // it, one of the keys of SOUND_GEMS.
    const kind = kit.item.slice(0, kit.item.indexOf(':')) as keyof typeof SOUND_GEMS;
    return forGoldOrGems(kind, soundRow(kind, kit), ['escape2']);
  }),
  ...SOUND_KITS_EXTRA.flatMap((kit) => forGems('fogo2', soundRow('fogo2', kit), ['escape2', 'perso2'])),
];

/**
 * Kept apart from INTERIOR because the rows are used twice, once for the single items and once for
 * the contents of the full pack. An item added here therefore goes into both.
 */
const CABIN: readonly Row[] = [
  ['int:mat:quilted', 'Bancos em matelassê', 60],
  ['int:mat:suede', 'Bancos em camurça esportiva', 60],
  ['int:mat:carbon', 'Concha dos bancos em carbono', 80],
  ['int:mat:wood', 'Acabamento em madeira escura', 60],
  ['int:mat:piano', 'Acabamento piano black', 60],
  ['int:wheel:drift', 'Volante Drift', 80],
  ['int:wheel:rally', 'Volante Rally', 80],
  ['int:wheel:classic', 'Volante Clássico de madeira', 90],
  ['int:wheel:hyper', 'Volante Hiper com tela grande', 120],
  ['int:wheel:yoke', 'Volante Manche', 120],
  ['int:item:bag', 'Bolsa no banco do passageiro', 30],
  ['int:item:helmet', 'Capacete no banco do passageiro', 40],
  ['int:item:toolbox', 'Caixa de ferramentas no banco do passageiro', 30],
  ['int:plaque:fe', 'Plaqueta Sem freio, só fé', 30],
  ['int:plaque:role', 'Plaqueta Rolê Corvena', 30],
  ['int:plaque:passageiro', 'Plaqueta Passageiro não opina', 30],
];

/**
 * Separate from CABIN since these need the switch 'enfeites' besides 'cockpit', and carry a
 * different mark on their entries.
 */
const CHARMS_AND_HORNS: readonly Row[] = [
  ['int:charm:dice', 'Enfeite Dadinhos', 40],
  ['int:charm:tree', 'Enfeite Cheirinho', 40],
  ['int:charm:ball', 'Enfeite Mini bola', 40],
  ['int:charm:rosary', 'Enfeite Terço', 40],
  ['int:charm:tire', 'Enfeite Chaveiro de pneu', 40],
  ['int:charm:plush', 'Enfeite Pelúcia', 60],
  ['int:horn:truck', 'Buzina Caminhão', 60],
  ['int:horn:duck', 'Buzina Pato', 60],
  ['int:horn:clown', 'Buzina Palhaço', 60],
  ['int:horn:melody', 'Buzina Melodia', 80],
];

/**
 * The marks are added after the prices, one kind for each group of rows, while the pack brings its
 * own in its row. Bought one by one, all the items come to 1520 gems, against 700 for the pack.
 * The pack goes through forGems and so has no gold price, though each single item does.
 */
const INTERIOR = [
  ...forGoldOrGems('interior', CABIN, ['cockpit']).map((entry) => ({ ...entry, cockpit: true })),
  ...forGoldOrGems('interior', CHARMS_AND_HORNS, ['cockpit', 'enfeites']).map((entry) => ({
    ...entry,
    enfeites: true,
  })),
  ...forGems(
    'interiorpack',
    [
      [
        INTERIOR_PACK,
        'Interior completo',
        700,
        { includes: [...CABIN, ...CHARMS_AND_HORNS].map(([id]) => id), unpacks: true, cockpit: true },
      ],
    ],
    ['cockpit'],
  ),
];

/**
 * Put together once, when the module loads, so prices, names and pack contents stay fixed while
 * the server runs. A new group of goods is not for sale until it is spread in here, and the
 * entries keep the order of the groups.
 */
export const LOOK_ITEMS: readonly CatalogueEntry[] = [
  ...CARS,
  ...COLOURS,
  ...RIMS,
  ...PARTS,
  ...BASIC_PARTS,
  ...EFFECTS,
  ...ACCESSORIES,
  ...STRIPES,
  ...SOUND_PARTS,
  ...INTERIOR,
];
