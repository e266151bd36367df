/**
 * What the inside of a car can be made of, which of it is sold, and who may use it. The game and the server decide by
 * these same rules, so nothing here draws or asks for the page.
 */
import { asRecord, isFiniteNumber, keysOf } from '@/base/fields';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import type { HornId } from '@/sound/cues/horns';
import { CHARMS, type CharmId } from '../charms/charmCatalogue';
import { PLAQUES } from '../displays/plaqueCatalogue';
import { WHEEL_STYLES } from '../steeringWheel/wheelStyles';
import { factoryInterior, type InteriorExtras, type InteriorLook, type InteriorPick } from './interiorChoice';
import {
  BELT_COLORS,
  type ColourOption,
  HEADLINER_COLORS,
  INSERT_MATERIALS,
  LEATHER_COLORS,
  LED_COLORS,
  STITCH_COLORS,
  TRIM_MATERIALS,
} from './interiorOptions';

export type InteriorKey = keyof (InteriorLook & InteriorExtras);
type ItemsOf<Value extends string = string> = Readonly<Record<Value, string>>;
/** Of an option that is sold whatever it is, but for the one that a car comes with. */
type Sold<Value extends string> = ItemsOf<Exclude<Value, 'none' | 'std'>>;

export const INTERIOR_PACK = 'int:pack:all';

const itemsOf = <Value extends string>(kind: string, ...values: Value[]) =>
  Object.fromEntries(values.map((value) => [value, `int:${kind}:${value}`])) as ItemsOf<Value>;

/** What is not listed is free. */
export const INTERIOR_ITEMS: Partial<Readonly<Record<InteriorKey, ItemsOf>>> = {
  insert: itemsOf('mat', 'quilted', 'suede'),
  shell: itemsOf('mat', 'carbon'),
  trim: itemsOf('mat', 'wood', 'piano'),
  wheel: itemsOf('wheel', 'drift', 'rally', 'classic', 'hyper', 'yoke'),
  item: itemsOf('item', 'bag', 'helmet', 'toolbox') satisfies Sold<InteriorExtras['item']>,
  plaque: itemsOf('plaque', 'fe', 'role', 'passageiro'),
  charm: itemsOf('charm', 'dice', 'tree', 'ball', 'rosary', 'tire', 'plush') satisfies Sold<CharmId>,
  horn: itemsOf('horn', 'truck', 'duck', 'clown', 'melody') satisfies Sold<HornId>,
};

/** A VIP has these without buying them. */
const VIP_CHARMS = ['dice', 'tree', 'ball'];
const VIP_INTERIOR_KEYS: readonly InteriorKey[] = ['insert', 'shell', 'trim', 'plaque'];

/** Whoever wants to use an option of one car. */
export interface InteriorOwner {
  /** With what is lent, and with the pieces that belong to this one car. */
  readonly owned: ReadonlySet<string>;
  readonly vip: boolean;
  /** The packs that hold an item. */
  packsOf(item: string): readonly string[];
}

/** The shop's item behind an option; null for a free one. */
export function interiorItemOf(key: InteriorKey, value: unknown): string | null {
  const items = INTERIOR_ITEMS[key];
  return items && typeof value === 'string' && Object.hasOwn(items, value) ? items[value] : null;
}

/** What an item of the shop changes inside a car; null for the pack, which holds all of them. */
export function pickOfItem(item: string): InteriorPick | null {
  for (const key of keysOf(INTERIOR_ITEMS)) {
    const found = Object.entries(INTERIOR_ITEMS[key] ?? {}).find(([, id]) => id === item);
    if (found) return readInterior({ [key]: found[0] });
  }
  return null;
}

/** `base` is how the car leaves the factory, which costs nothing. */
export function interiorChoiceUsable(key: InteriorKey, value: unknown, base: InteriorPick, owner: InteriorOwner) {
  const item = interiorItemOf(key, value);
  if (item === null || value === base[key] || owner.owned.has(item)) return true;
  if (owner.packsOf(item).some((pack) => owner.owned.has(pack))) return true;
  return owner.vip && (VIP_INTERIOR_KEYS.includes(key) || (key === 'charm' && VIP_CHARMS.includes(String(value))));
}

const idsOf = (table: readonly { readonly id: string }[]) => table.map(({ id }) => id);
const hexesOf = (table: readonly ColourOption[]) => table.map(({ hex }) => hex);

/** What a saved record can hold. The light's strength is any share, and the carpet is the factory's alone. */
const LISTED: Readonly<Record<Exclude<InteriorKey, 'ledK' | 'carpet'>, readonly unknown[]>> = {
  wheel: idsOf(WHEEL_STYLES),
  insert: idsOf(INSERT_MATERIALS),
  shell: ['leather', 'carbon'],
  leather: hexesOf(LEATHER_COLORS),
  insertColor: hexesOf(LEATHER_COLORS),
  stitch: hexesOf(STITCH_COLORS),
  accent: hexesOf(STITCH_COLORS),
  trim: idsOf(TRIM_MATERIALS),
  headliner: hexesOf(HEADLINER_COLORS),
  led: hexesOf(LED_COLORS),
  pedals: ['alu', 'black'],
  belt: hexesOf(BELT_COLORS),
  item: ['none', ...Object.keys(INTERIOR_ITEMS.item ?? {})],
  charm: idsOf(CHARMS),
  horn: ['std', ...Object.keys(INTERIOR_ITEMS.horn ?? {})],
  plaque: ['none', ...idsOf(PLAQUES)],
};

/** Reads a record from outside field by field. What is unknown is left out, and is then the factory's. */
export function readInterior(sent: unknown): InteriorPick {
  const raw = asRecord(sent);
  const known = keysOf(LISTED).filter((key) => Object.hasOwn(raw, key) && LISTED[key].includes(raw[key]));
  const pick: Record<string, unknown> = Object.fromEntries(known.map((key) => [key, raw[key]]));
  const ledK = Object.hasOwn(raw, 'ledK') ? raw.ledK : null;
  if (isFiniteNumber(ledK) && ledK >= 0 && ledK <= 1) pick.ledK = ledK;
  return pick;
}

/** Without the options that the owner may not use on this car. */
export function usableInterior(pick: InteriorPick, spec: CarSpec, owner: InteriorOwner): InteriorPick {
  const base = factoryInterior(spec);
  return Object.fromEntries(
    keysOf(pick)
      .filter((key) => interiorChoiceUsable(key, pick[key], base, owner))
      .map((key) => [key, pick[key]]),
  );
}
