/** The eight body-part slots of a look: the options of each, the items and bundles that sell them, who may fit what. */
import { isOneOf } from '@/base/fields';
import { findById } from '@/cars/cosmetics/colorTable';
import type { LookParts } from '@/cars/look/carLook';
import type { LookRights } from '@/cars/owned/lookRights';
import { basicPartAllowed, basicPartItem } from './basicPartItems';

/**
 * PART_DEFAULTS must cover this union, so a new key without a default fails to compile. PART_SLOTS
 * is not checked that way and has to be extended by hand.
 */
export type PartKey = keyof LookParts | 'plates';

export interface PartOption {
  /**
   * Unique only within its slot: 'triple' is both a wing and a front bumper, so an id means
   * nothing without its slot key.
   */
  readonly id: string;
  readonly name: string;
  /** The item that unlocks it. */
  readonly item?: string;
  /** Of the premium kit, which VIP does not include. */
  readonly premium?: boolean;
  /** In no bundle. */
  readonly solo?: boolean;
}

export interface PartSlot {
  readonly key: PartKey;
  readonly label: string;
  /**
   * Leaves out the factory option, which slotOptionIds adds, since its name depends on the car.
   */
  readonly options: readonly PartOption[];
}

/**
 * In no options list, so partOption finds nothing for it and partAllowed lets it through. Whether
 * a given car really has such a part is for factoryPart to say.
 */
export const UNICA = 'unica';
/**
 * The `as const` keeps the literal names, from which factoryKits derives its slot type.
 */
export const UNICA_SLOTS = ['wing', 'bumperF', 'skirts', 'bumperR', 'exhaust', 'hood'] as const;

/**
 * Shared by every slot except the plates, which are either on or off.
 */
const STOCK: PartOption = { id: 'stock', name: 'Original' };

/**
 * An option without `item` must either be listed in BASIC_PARTS or be meant as free for everybody,
 * as 'stock', 'none', 'on' and 'off' are; a test holds the two tables together. The order of the
 * slots carries over to PART_KEYS and to the lists of items below.
 */
export const PART_SLOTS: readonly PartSlot[] = [
  {
    key: 'wing',
    label: 'Aerofólio',
    options: [
      STOCK,
      { id: 'none', name: 'Sem' },
      { id: 'duck', name: 'Ducktail' },
      { id: 'lip', name: 'Lip' },
      { id: 'hoop', name: 'Arco' },
      { id: 'gt', name: 'Asa GT' },
      { id: 'pedestal', name: 'Pedestal baixo' },
      { id: 'roof', name: 'Teto hatch' },
      { id: 'sedan', name: 'Sedã de pista', item: 'wing:sedan' },
      { id: 'swan', name: 'Pescoço de cisne', item: 'wing:swan' },
      { id: 'roof2', name: 'Teto lâmina dupla', item: 'wing:roof2' },
      { id: 'active', name: 'Asa ativa', item: 'wing:active' },
      { id: 'triple', name: 'Asa 3 planos', item: 'kit:wing3', premium: true },
    ],
  },
  {
    key: 'bumperF',
    label: 'Para-choque dianteiro',
    options: [
      STOCK,
      { id: 'sport', name: 'Esportivo' },
      { id: 'track', name: 'Pista' },
      { id: 'triple', name: '3 entradas' },
      { id: 'lipline', name: 'Lip com friso', item: 'bumper:lipline' },
      { id: 'jdm', name: 'Largo intercooler', item: 'bumper:jdm' },
    ],
  },
  {
    key: 'skirts',
    label: 'Saias laterais',
    options: [STOCK, { id: 'sport', name: 'Esportivas' }, { id: 'kit', name: 'Kit largo', item: 'skirt:kit' }],
  },
  {
    key: 'bumperR',
    label: 'Para-choque traseiro',
    options: [STOCK, { id: 'sport', name: 'Esportivo' }, { id: 'track', name: 'Pista' }],
  },
  {
    key: 'exhaust',
    label: 'Escapamento',
    options: [
      STOCK,
      { id: 'dual', name: 'Duplo lateral' },
      { id: 'center', name: 'Central' },
      { id: 'quad', name: '4 saídas', item: 'exhaust:quad' },
      { id: 'oval', name: 'Oval', item: 'exhaust:oval' },
      { id: 'big', name: 'Bocão', item: 'exhaust:big' },
      { id: 'hoodmini', name: 'Curto no capô', item: 'exhaust:hoodmini', solo: true },
      { id: 'hood', name: 'Saída no capô', item: 'kit:hoodpipe', premium: true },
      { id: 'side', name: 'Lateral com fogo', item: 'kit:sidepipe', premium: true },
    ],
  },
  {
    key: 'hood',
    label: 'Capô',
    options: [
      STOCK,
      { id: 'vents', name: 'Com saídas' },
      { id: 'scoop', name: 'Com tomada' },
      { id: 'open', name: 'Aberto', item: 'hood:open' },
      { id: 'engine', name: 'Motor à mostra', item: 'kit:engine', premium: true },
      { id: 'blower', name: 'Blower 3 bocas', item: 'kit:blower', premium: true },
    ],
  },
  {
    key: 'mirrors',
    label: 'Retrovisores',
    options: [
      STOCK,
      { id: 'race', name: 'Corrida' },
      { id: 'aero', name: 'Aerodinâmico' },
      { id: 'chrome', name: 'Clássico cromado', item: 'mirror:chrome' },
    ],
  },
  {
    key: 'plates',
    label: 'Placas',
    options: [
      { id: 'on', name: 'Com placa' },
      { id: 'off', name: 'Sem placa' },
    ],
  },
];

/**
 * Must keep the order of PART_SLOTS, because slotOf uses a position in this list as an index into
 * that one.
 */
export const PART_KEYS: readonly PartKey[] = PART_SLOTS.map((slot) => slot.key);

/**
 * Each value has to be an option id of its slot, which the string type does not check.
 */
export const PART_DEFAULTS: Readonly<Record<PartKey, string>> = {
  wing: 'stock',
  bumperF: 'stock',
  skirts: 'stock',
  bumperR: 'stock',
  exhaust: 'stock',
  hood: 'stock',
  mirrors: 'stock',
  plates: 'on',
};

/**
 * One entry for each option with an item, premium and solo ones included; those who use it filter
 * them. The item is copied out so that its type is a plain string and no longer optional.
 */
const SOLD_PARTS = PART_SLOTS.flatMap(({ key, options }) =>
  options.flatMap((option) => (option.item ? [{ key, option, item: option.item }] : [])),
);

/**
 * Not a bundle in BUNDLES: partItemOwned and partItemLooks each treat it on its own.
 */
export const PREMIUM_KIT_ITEM = 'kit:premium';
const ALL_PARTS_ITEM = 'parts:all';

/**
 * In slot order: 'kit:wing3', 'kit:hoodpipe', 'kit:sidepipe', 'kit:engine', 'kit:blower'.
 */
export const PREMIUM_ITEMS: readonly string[] = SOLD_PARTS.filter(({ option }) => option.premium).map(
  ({ item }) => item,
);

/**
 * For the exhaust this gives 'exhaust:quad', 'exhaust:oval' and 'exhaust:big'; 'exhaust:hoodmini'
 * is left out as solo, and the two kit exhausts as premium.
 */
function bundled(slots: readonly PartKey[]): string[] {
  const parts = SOLD_PARTS.filter(({ key, option }) => slots.includes(key) && !option.premium && !option.solo);
  return parts.map(({ item }) => item);
}

/** What `parts:all` unlocks. */
export const ALL_PART_ITEMS: readonly string[] = bundled(PART_KEYS);

/**
 * Hoods and mirrors have no bundle of their own; their items come only with `parts:all`.
 */
export const PART_BUNDLES: Readonly<Record<string, readonly string[]>> = {
  'wings:all': bundled(['wing']),
  'bumpers:all': bundled(['bumperF', 'skirts', 'bumperR']),
  'exhausts:all': bundled(['exhaust']),
};

/**
 * A Map, so that looking up a name such as 'constructor' finds nothing, where a plain object would
 * answer with an inherited member.
 */
const BUNDLES = new Map([...Object.entries(PART_BUNDLES), [ALL_PARTS_ITEM, ALL_PART_ITEMS]]);

/** One step of the shop's try-on. */
export interface PartLook {
  readonly name: string;
  /**
   * Names only the slots that this step changes.
   */
  readonly look: Partial<Record<PartKey, string>>;
}

/**
 * A slot holds one option at a time, so the five premium parts cannot all be worn together; this
 * picks one for each of the three slots they belong to.
 */
const WHOLE_PREMIUM_KIT: PartLook = {
  name: 'Tudo junto',
  look: { hood: 'blower', exhaust: 'hood', wing: 'triple' },
};

export function slotOf(key: PartKey): PartSlot {
  return PART_SLOTS[PART_KEYS.indexOf(key)];
}

export function partDefault(slot: PartKey): string {
  return PART_DEFAULTS[slot];
}

/** Every value that the slot may hold in a look. */
export function slotOptionIds(slot: PartKey): string[] {
  // Adds the factory option for the slot as such, even if the car in question has no factory part
  // there.
  const ids = slotOf(slot).options.map((option) => option.id);
  return isOneOf(slot, UNICA_SLOTS) ? [...ids, UNICA] : ids;
}

export function partOption(slot: PartKey, id: string): PartOption | null {
  return findById(slotOf(slot).options, id);
}

/** The item that sells an option. Factory parts come with their car and have none. */
export function partOptionItem(slot: PartKey, id: string): string | null {
  return partOption(slot, id)?.item ?? null;
}

/**
 * Null for bundles, the premium kit and the items of basic parts, none of which are in SOLD_PARTS.
 * It takes the first match, so an item must belong to one option only.
 */
export function partOfItem(item: string): { key: PartKey; option: PartOption } | null {
  return SOLD_PARTS.find((part) => part.item === item) ?? null;
}

/**
 * 'exhaust:big' gives 'exhausts:all' and 'parts:all'; premium and solo items give an empty list.
 */
export function bundlesOf(item: string): string[] {
  return [...BUNDLES].filter(([, items]) => items.includes(item)).map(([bundle]) => bundle);
}

/**
 * The order matters. An item bought by itself counts whatever its kind. A premium item is then
 * settled by the kit alone, before VIP is looked at. What remains comes with VIP or with a bundle,
 * so a solo item, being in no bundle, needs VIP or its own purchase.
 */
export function partItemOwned(item: string, vip: boolean, owned: readonly string[]): boolean {
  if (owned.includes(item)) return true;
  if (PREMIUM_ITEMS.includes(item)) return owned.includes(PREMIUM_KIT_ITEM);
  return vip || bundlesOf(item).some((bundle) => owned.includes(bundle));
}

/**
 * An option with an item is decided by ownership alone; the trial and the kept parts count only
 * for basic ones.
 */
export function partAllowed(slot: PartKey, id: string, rights: LookRights): boolean {
  const item = partOptionItem(slot, id);
  if (item) return partItemOwned(item, rights.vip, rights.owned);
  const basicItem = basicPartItem(slot, id);
  // Null means that nothing restricts the option, as with 'stock', 'none' or the factory part.
  return basicItem === null || basicPartAllowed(basicItem, rights);
}

/**
 * Items that are no body part drop out, so the list may be shorter than the input, or empty.
 */
function looksOfItems(items: readonly string[]): PartLook[] {
  return items.flatMap((item) => {
    const part = partOfItem(item);
    return part ? [{ name: part.option.name, look: { [part.key]: part.option.id } }] : [];
  });
}

/** What the shop shows on the car for an item or a bundle; null when it is no body part. */
export function partItemLooks(item: string): PartLook[] | null {
  // The combined look comes first, then one step for each premium part: six in all.
  if (item === PREMIUM_KIT_ITEM) return [WHOLE_PREMIUM_KIT, ...looksOfItems(PREMIUM_ITEMS)];
  // An id that is no bundle is tried as a single item; 'rims:all' matches nothing, leaves the list
  // empty and gives null.
  const looks = looksOfItems(BUNDLES.get(item) ?? [item]);
  return looks.length > 0 ? looks : null;
}
