/**
 * All that a player owns beyond what everybody has, in sections, with what a press on each row does. It is worked out
 * anew for every drawing, from the account and the car that stands in the garage.
 */
import type { AccountUser } from '@/account/accountUser';
import { ownedTags } from '@/account/tags/nameLine';
import { tagLabel } from '@/account/tags/tagLabels';
import { asRecord, textOr } from '@/base/fields';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { ColorEntry } from '@/cars/cosmetics/colorTable';
import { eventLooks } from '@/cars/cosmetics/eventLooks';
import { eventLookText } from '@/cars/cosmetics/eventLookText';
import { LASER_RGB, LASERS, NEON_SPECIAL } from '@/cars/cosmetics/lights';
import { EXCLUSIVE_PAINTS, PAINTS, RAINBOW_PAINT, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { THEME_LASERS, THEME_NEONS, THEME_PAINTS, THEME_WHEEL_COLORS } from '@/cars/cosmetics/themeLines';
import { EXCL_TRAILS, PREMIUM_TRAILS, TRAILS } from '@/cars/cosmetics/trails';
import { RIM_STYLES } from '@/cars/cosmetics/wheels';
import type { CarLook } from '@/cars/look/carLook';
import { PLATE_STYLES } from '@/cars/look/plateText';
import { carOwned } from '@/cars/owned/carOwnership';
import {
  exclusivePaintOwned,
  itemId,
  itemOwned,
  laserOwned,
  type OwnedList,
  rimOwned,
  trailOwned,
} from '@/cars/owned/ownedItems';
import { garageModels, rightsOf } from '@/cars/owned/pageLooks';
import { type CarPerf, isStockPerf, normalizePerf, PERF_MAX, perfLevelSum } from '@/cars/upgrades/carPerf';
import { INDUCTION_TEXTS, PART_TEXTS, PERF_TIRE_TEXTS } from '@/cars/upgrades/perfTexts';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { TrunkIcon } from '../trunkIcons';

registerTexts({
  'cx.inv.cars': 'Carros',
  'cx.inv.carsEmpty': 'Nenhum carro ainda.',
  'cx.inv.carsNote': 'Os carros que você pode escolher na garagem.',
  'cx.inv.goCar': 'Ir para o carro',
  'cx.inv.paints': 'Pinturas',
  'cx.inv.paintsEmpty': 'Só as {count} cores comuns, que são de todo mundo.',
  'cx.inv.paintsNote': 'Além das {count} cores comuns da garagem.',
  'cx.inv.legendPaint': 'Pintura lendária',
  'cx.inv.rainbow': 'Coleção RAINBOW',
  'cx.inv.rims': 'Rodas',
  'cx.inv.rimsEmpty': 'Só as rodas de fábrica e as comuns da garagem.',
  'cx.inv.neons': 'Neons',
  'cx.inv.neonsEmpty': 'Só os neons comuns da garagem.',
  'cx.inv.trails': 'Rastros',
  'cx.inv.trailsEmpty': 'Nenhum rastro ainda.',
  'cx.inv.laser': 'Laser no farol',
  'cx.inv.laserName': 'Laser {name}',
  'cx.inv.laserEmpty': 'Nenhum laser ainda.',
  'cx.inv.plates': 'Placas',
  'cx.inv.plateName': 'Placa {name}',
  'cx.inv.platesEmpty': 'Só a placa padrão. A personalizada fica na Loja.',
  'cx.inv.tags': 'Tags e títulos',
  'cx.inv.tagsEmpty': 'Nenhuma tag ainda. Elas aparecem ao cumprir desafios.',
  'cx.inv.titleName': 'Título: {title}',
  'cx.inv.choose': 'Escolher',
  'cx.inv.change': 'Trocar',
  'cx.inv.parts': 'Peças de visual',
  'cx.inv.partsEmpty': 'Nenhuma peça da loja ainda.',
  'cx.inv.vipParts': 'Peças comuns do VIP',
  'cx.inv.vipWhile': 'Enquanto o VIP estiver ativo',
  'cx.inv.pack': 'Pacote',
  'cx.inv.pack.parts': 'Todas as peças',
  'cx.inv.pack.wings': 'Pacote de aerofólios',
  'cx.inv.pack.bumpers': 'Pacote de para-choques',
  'cx.inv.pack.exhausts': 'Pacote de escapamentos',
  'cx.inv.pack.kit': 'Kit Premium',
  'cx.inv.perf': 'Desempenho por carro',
  'cx.inv.perfEmpty': 'Nenhum carro melhorado ainda.',
  'cx.inv.level': 'Nível {lv} de {max} · {bits}',
  'cx.inv.tire': 'Pneu {name}',
  'cx.inv.open': 'Abrir',
  'cx.inv.events': 'Eventos e temporadas',
  'cx.inv.eventsEmpty': 'Prêmios de eventos e de temporadas aparecem aqui.',
  'cx.inv.paintName': 'Pintura {name}',
  'cx.inv.neonName': 'Neon {name}',
});

/** What a press on a row does. */
export type TrunkUse =
  | { readonly t: 'look'; readonly key: keyof CarLook; readonly value: string }
  | { readonly t: 'model'; readonly id: string }
  /** Leads into that tab of the garage. */
  | { readonly t: 'tab'; readonly tab: string }
  | { readonly t: 'perf'; readonly model: string }
  /** Tags and titles are chosen on the account screen. */
  | { readonly t: 'tags' };

/**
 * One row of the list, and also one car in the pick dialogs, which use the items of the section
 * "cars".
 */
export interface TrunkItem {
  /**
   * Identifies what was owned, which need not be the value that the look stores: a theme neon's
   * row carries its shop item, while its use carries the neon's id. For cars it is the model, and
   * the pick dialogs pass it on as the chosen car.
   */
  readonly id: string;
  readonly name: string;
  /**
   * A colour for the dot before the name. Rows without it are drawn with no dot.
   */
  readonly hex?: number;
  readonly sub?: string;
  /** A tag, to be drawn as its chip. */
  readonly tag?: string;
  /** On the car now. */
  readonly on?: boolean;
  readonly use: TrunkUse;
  /**
   * The button's word; without it the list falls back to "Usar".
   */
  readonly useLabel?: string;
}

export interface TrunkSection {
  /**
   * TAB_SECTIONS and the callers of sectionItems refer to sections by this id. If it is changed
   * here alone, the section silently vanishes from its tab and counts as empty.
   */
  readonly id: string;
  readonly icon: TrunkIcon;
  readonly title: string;
  readonly items: readonly TrunkItem[];
  /** Stands in the place of no items. */
  readonly empty: string;
  readonly note?: string;
}

export interface HeldContainer {
  readonly id: string;
  readonly name: string;
  /**
   * Where the container came from, or an empty text if the record does not tell.
   */
  readonly from: string;
}

export interface TrunkInventory {
  /** Always the same ones, in the same order. */
  readonly sections: readonly TrunkSection[];
  readonly containers: readonly HeldContainer[];
  /** Rows of all sections, and containers. */
  readonly total: number;
}

/** By item, what the shop calls it. */
export type ShopNames = ReadonlyMap<string, string>;

/**
 * The facts that the section builders share, with the gaps of a missing user filled in: owned is
 * then an empty list and vip is false. Only tags and tuned cars need the user itself and handle
 * null on their own.
 */
interface Holder {
  readonly user: AccountUser | null;
  readonly vip: boolean;
  readonly owned: OwnedList;
  readonly look: CarLook;
  readonly names: ShopNames;
}

/**
 * Bounds for what the account record may bring: at most 200 containers, and 40 characters for each
 * of their texts.
 */
const CONTAINER_LIMITS = { count: 200, textLength: 40 } as const;
/**
 * Items that unlock a whole group at once, matched by their full id. None of them begins with one
 * of the prefixes below: "wings:all" does not start with "wing:".
 */
const PART_PACKS: Readonly<Record<string, TextKey>> = {
  'parts:all': 'cx.inv.pack.parts',
  'wings:all': 'cx.inv.pack.wings',
  'bumpers:all': 'cx.inv.pack.bumpers',
  'exhausts:all': 'cx.inv.pack.exhausts',
  'kit:premium': 'cx.inv.pack.kit',
};
const PART_ITEM_PREFIXES = ['wing:', 'bumper:', 'skirt:', 'exhaust:', 'hood:', 'mirror:'];
/**
 * Starts of the item ids of RAINBOW cars. "car:rb_urus" matches the first, and so brings the paint
 * along with the car.
 */
const RAINBOW_CARS = ['car:rb_', 'car:rk_'];

/**
 * Works everything out from its arguments and keeps nothing between calls, so it has to be called
 * again after a change of account, look or shop names. Without a user the same sections come back,
 * filled as for a player with no VIP and no items.
 */
export function buildTrunkInventory(user: AccountUser | null, look: CarLook, names: ShopNames): TrunkInventory {
  const holder: Holder = { user, vip: user?.vip === true, owned: user?.owned ?? [], look, names };
  const sections = [
    carSection(holder),
    paintSection(holder),
    rimSection(holder),
    neonSection(holder),
    trailSection(holder),
    laserSection(holder),
    plateSection(holder),
    tagSection(holder),
    partSection(holder),
    perfSection(holder),
    eventSection(holder),
  ];
  const containers = heldContainers(user);
  // The total covers the part rows too, though no tab lists them. With 12 rows in all sections and
  // 3 containers it is 15.
  const rows = sections.reduce((sum, { items }) => sum + items.length, 0);
  return { sections, containers, total: rows + containers.length };
}

/**
 * An id that matches no section gives an empty list instead of an error, so callers can take a row
 * by number and check just that.
 */
export function sectionItems({ sections }: TrunkInventory, id: string): readonly TrunkItem[] {
  return sections.find((section) => section.id === id)?.items ?? [];
}

/**
 * The least that wearing needs. The colour is optional, so that rims, trails and plate styles fit
 * as well as colours.
 */
type WornEntry = Pick<ColorEntry, 'id' | 'name'> & { readonly hex?: number };

/** A row that puts one value into the look; `sold` is the item that unlocked it, where that names the row. */
function wearing(look: CarLook, key: keyof CarLook, { id, name, hex }: WornEntry, sold = id): TrunkItem {
  // Whether the row is worn is decided by the entry's own id, the value that the look stores, and
  // not by the sold item that may name the row.
  return { id: sold, name: dataText(name), hex, on: look[key] === id, use: { t: 'look', key, value: id } };
}

/**
 * Asks for the exact item in the owned list. The VIP plays no part here, so entries filtered this
 * way have to be owned themselves.
 */
const soldFor = (owned: OwnedList) => (entry: { readonly item: string }) => owned.includes(entry.item);

function carSection({ vip, owned, look }: Holder): TrunkSection {
  const rights = rightsOf(vip, owned);
  // Models missing from the catalogue are dropped first, as the rows below read their name from
  // it. Object.hasOwn keeps inherited names such as "toString" from passing as a car.
  const models = garageModels(owned).filter((id) => Object.hasOwn(CAR_SPECS, id) && carOwned(id, rights));
  const items = models.map((id) => ({
    id,
    name: CAR_SPECS[id].name,
    on: look.model === id,
    use: { t: 'model', id } as const,
    useLabel: tr('cx.inv.goCar'),
  }));
  const texts = { title: tr('cx.inv.cars'), empty: tr('cx.inv.carsEmpty'), note: tr('cx.inv.carsNote') };
  return { id: 'cars', icon: 'car', items, ...texts };
}

function paintSection({ vip, owned, look }: Holder): TrunkSection {
  const paint = (entry: ColorEntry) => wearing(look, 'paint', entry);
  // The rainbow paint has no item of its own to look for here. It is listed for anyone who has a
  // RAINBOW car, and also while it is on the current car, so that a worn paint does not lack its
  // row.
  const hasRainbow =
    look.paint === RAINBOW_PAINT.id || owned.some((item) => RAINBOW_CARS.some((start) => item.startsWith(start)));
  // The groups follow different rules: special paints may come with the VIP or by item, legendary
  // ones are judged from the owned list without regard to the VIP, and theme paints need their
  // exact item.
  const items = [
    ...SPECIAL_PAINTS.filter(({ id }) => itemOwned(itemId('paint', id), vip, owned)).map(paint),
    ...EXCLUSIVE_PAINTS.filter(({ id }) => exclusivePaintOwned(id, owned)).map((entry) => ({
      ...paint(entry),
      sub: tr('cx.inv.legendPaint'),
    })),
    ...THEME_PAINTS.filter(soldFor(owned)).map(paint),
    ...(hasRainbow ? [{ ...paint(RAINBOW_PAINT), sub: tr('cx.inv.rainbow') }] : []),
  ];
  // Counts the common paints, which are not listed as rows but just mentioned in the note and in
  // the text for an empty section.
  const count = PAINTS.length;
  const texts = { empty: tr('cx.inv.paintsEmpty', { count }), note: tr('cx.inv.paintsNote', { count }) };
  return { id: 'paints', icon: 'paint', title: tr('cx.inv.paints'), items, ...texts };
}

function rimSection({ vip, owned, look }: Holder): TrunkSection {
  // Rims without the shop mark are left out even if usable. The two groups fill different fields
  // of the look, "rim" and "wheels", so one row of each can be in use at the same time.
  const items = [
    ...RIM_STYLES.filter(({ id, shop }) => shop && rimOwned(id, vip, owned)).map((rim) => wearing(look, 'rim', rim)),
    ...THEME_WHEEL_COLORS.filter(soldFor(owned)).map((entry) => wearing(look, 'wheels', entry, entry.item)),
  ];
  return { id: 'rims', icon: 'wheel', title: tr('cx.inv.rims'), items, empty: tr('cx.inv.rimsEmpty') };
}

function neonSection({ vip, owned, look }: Holder): TrunkSection {
  // Both groups fill the same field of the look. Theme neons are named by their item, the special
  // ones by their own id.
  const items = [
    ...NEON_SPECIAL.filter(({ id }) => itemOwned(itemId('neon', id), vip, owned)).map((entry) =>
      wearing(look, 'neon', entry),
    ),
    ...THEME_NEONS.filter(soldFor(owned)).map((entry) => wearing(look, 'neon', entry, entry.item)),
  ];
  return { id: 'neons', icon: 'neon', title: tr('cx.inv.neons'), items, empty: tr('cx.inv.neonsEmpty') };
}

function trailSection({ vip, owned, look }: Holder): TrunkSection {
  // The usual trails go through trailOwned, which takes the VIP into account; the exclusive and
  // premium ones need their exact item.
  const trails = [
    ...TRAILS.filter(({ id }) => trailOwned(id, vip, owned)),
    ...[...EXCL_TRAILS, ...PREMIUM_TRAILS].filter(soldFor(owned)),
  ];
  const items = trails.map((trail) => ({ ...wearing(look, 'trail', trail), sub: dataText(trail.description) }));
  return { id: 'trails', icon: 'trail', title: tr('cx.inv.trails'), items, empty: tr('cx.inv.trailsEmpty') };
}

function laserSection({ vip, owned, look }: Holder): TrunkSection {
  // The name is set after the spread and so replaces the plain one that wearing gave.
  const row = (entry: ColorEntry, name: string, sold?: string): TrunkItem => ({
    ...wearing(look, 'laser', entry, sold),
    name: tr('cx.inv.laserName', { name }),
  });
  // "off" is left out, because it is a setting of the look and not something that a player holds.
  const usable = ({ id }: ColorEntry) => id !== 'off' && laserOwned(id, vip, owned);
  // Common colours are lower-cased to read well after the word "Laser"; the RGB one and the theme
  // names keep their capitals.
  const items = [
    ...LASERS.filter(usable).map((entry) => row(entry, dataText(entry.name).toLowerCase())),
    ...[LASER_RGB].filter(usable).map((entry) => row(entry, entry.name)),
    ...THEME_LASERS.filter(soldFor(owned)).map((entry) => row(entry, dataText(entry.name), entry.item)),
  ];
  return { id: 'laser', icon: 'laser', title: tr('cx.inv.laser'), items, empty: tr('cx.inv.laserEmpty') };
}

function plateSection({ vip, owned, look }: Holder): TrunkSection {
  // A single item opens all plate styles together, so this section has either every style or none.
  const styles = itemOwned('plate:custom', vip, owned) ? PLATE_STYLES : [];
  const items = styles.map((style) => ({
    ...wearing(look, 'plateStyle', style),
    name: tr('cx.inv.plateName', { name: dataText(style.name) }),
  }));
  return { id: 'plates', icon: 'plate', title: tr('cx.inv.plates'), items, empty: tr('cx.inv.platesEmpty') };
}

function tagSection({ user }: Holder): TrunkSection {
  // All rows here lead to the account screen, where the choice is made, so they share one use and
  // are not marked as worn.
  const use = { t: 'tags' } as const;
  const title = user?.title;
  const items: TrunkItem[] = (user ? ownedTags(user) : []).map((tag) => ({
    id: tag,
    name: tagLabel(tag),
    tag,
    use,
    useLabel: tr('cx.inv.choose'),
  }));
  // The title goes before the tags. It has no tag field, so the list draws it as plain text and
  // not as a chip.
  if (title) {
    items.unshift({ id: 'title', name: tr('cx.inv.titleName', { title }), use, useLabel: tr('cx.inv.change') });
  }
  return { id: 'tags', icon: 'tag', title: tr('cx.inv.tags'), items, empty: tr('cx.inv.tagsEmpty') };
}

/** The shop's name of an item; "wing:roof2" is "Roof2" until the shop has told it. */
export function partItemName(item: string, names: ShopNames): string {
  // Without a name from the shop the id has to do: what follows the first colon, with underscores
  // as spaces and a capital in front, so "hood:long_nose" becomes "Long nose". An id without a
  // colon is kept whole, since indexOf gives -1 and the cut then starts at 0.
  const known = names.get(item);
  if (known) return dataText(known);
  const words = item.slice(item.indexOf(':') + 1).replaceAll('_', ' ');
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** No tab lists these rows, since the parts have a grid of their own; they count in the total. */
function partSection({ vip, owned, names }: Holder): TrunkSection {
  const use = { t: 'tab', tab: 'parts' } as const;
  // Goes through the owned list in its own order. Packs are told by their full id and single parts
  // by their prefix; everything else, such as cars and paints, gives an empty list, which flatMap
  // drops.
  const items: TrunkItem[] = owned.flatMap((id) => {
    if (Object.hasOwn(PART_PACKS, id)) return { id, name: tr(PART_PACKS[id]), sub: tr('cx.inv.pack'), use };
    const isPart = PART_ITEM_PREFIXES.some((start) => id.startsWith(start));
    return isPart ? { id, name: partItemName(id, names), use } : [];
  });
  // The parts that come with the VIP are summed up in one row at the top, so they add 1 to the
  // total however many they are.
  if (vip) items.unshift({ id: 'vip', name: tr('cx.inv.vipParts'), sub: tr('cx.inv.vipWhile'), use });
  return { id: 'parts', icon: 'part', title: tr('cx.inv.parts'), items, empty: tr('cx.inv.partsEmpty') };
}

function perfSection({ user }: Holder): TrunkSection {
  // The stored record is not relied on to have the right shape. Unknown models go first, because
  // their name is read from the catalogue below; the rest are normalized before the stock check,
  // so an empty record counts as an untuned car and gets no row.
  const tuned = Object.entries(asRecord(user?.perf))
    .filter(([model]) => Object.hasOwn(CAR_SPECS, model))
    .map(([model, stored]) => ({ model, perf: normalizePerf(stored) }))
    .filter(({ perf }) => !isStockPerf(perf));
  // The line under the name gives the sum of the levels and then the single ones, as in "Nível 9
  // de 25 · Turbo 4, Motor 3, Freios 2, Pneu Slick".
  const items = tuned.map(({ model, perf }) => ({
    id: model,
    name: CAR_SPECS[model].name,
    sub: tr('cx.inv.level', { lv: perfLevelSum(perf), max: PERF_MAX, bits: tuningOf(perf).join(', ') }),
    use: { t: 'perf', model } as const,
    useLabel: tr('cx.inv.open'),
  }));
  return { id: 'perf', icon: 'perf', title: tr('cx.inv.perf'), items, empty: tr('cx.inv.perfEmpty') };
}

/** "Turbo 4", "Motor 3", "Pneu Slick". */
function tuningOf(perf: CarPerf): string[] {
  const { type, tire } = perf;
  // Parts come in this fixed order, and those at level 0 are left out to keep the line short.
  const levels = (['motor', 'tank', 'brakes', 'susp'] as const)
    .filter((part) => perf[part] > 0)
    .map((part) => `${dataText(PART_TEXTS[part].short)} ${perf[part]}`);
  // The induction goes in front of the other parts and is named by its type, so "Turbo 4" stands
  // for type "turbo" with ind 4. With the stock type its level is not told.
  if (type !== 'stock') levels.unshift(`${dataText(INDUCTION_TEXTS[type].name)} ${perf.ind}`);
  // "rua" is the tire that goes unmentioned; any other is named at the end, without a level.
  if (tire !== 'rua') {
    levels.push(tr('cx.inv.tire', { name: dataText(PERF_TIRE_TEXTS[tire].name) }));
  }
  return levels;
}

function eventSection({ owned, look }: Holder): TrunkSection {
  // What eventLooks returns is filtered once more by the exact item, so a look that it lists but
  // the player does not own gets no row. The name is put in after the spread to replace the plain
  // one.
  const rows = (kind: 'paint' | 'neon', wording: TextKey): TrunkItem[] =>
    eventLooks(kind, owned)
      .filter(soldFor(owned))
      .map((entry) => ({
        ...wearing(look, kind, entry, entry.item),
        name: tr(wording, { name: eventLookText(entry, 'n') }),
        sub: eventLookText(entry, 'e'),
      }));
  // Paints stand before neons. Each kind fills its own field of the look, so one row of each can
  // be in use together.
  const items = [...rows('paint', 'cx.inv.paintName'), ...rows('neon', 'cx.inv.neonName')];
  return { id: 'events', icon: 'event', title: tr('cx.inv.events'), items, empty: tr('cx.inv.eventsEmpty') };
}

function heldContainers(user: AccountUser | null): HeldContainer[] {
  const containers = user?.containers;
  // No user, or a field that is not a list, simply means that no containers are held.
  if (!Array.isArray(containers)) return [];
  const { count, textLength } = CONTAINER_LIMITS;
  // Entries without a string id are removed before the limit is applied, so they do not take up
  // places: of 210 entries with 15 bad ones, all 195 good ones stay. Of 250 good ones the first
  // 200 are kept, and the total counts just those.
  return containers
    .map(asRecord)
    .filter(({ id }) => typeof id === 'string')
    .slice(0, count)
    .map(({ id, name, from }) => ({
      id: String(id),
      name: textOr(name, textLength, 'Container'),
      from: textOr(from, textLength, ''),
    }));
}
