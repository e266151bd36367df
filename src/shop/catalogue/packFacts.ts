/** What a pack of any kind holds, what the same costs one by one, and the remark beside a price. Prices are in gems. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CAR_PACKS, PACK_MODELS, type PackKey } from '@/cars/catalogue/modelIds';
import { TRAILS } from '@/cars/cosmetics/trails';
import { PREMIUM_ITEMS, partItemLooks } from '@/cars/parts/partSlots';
import { fmtAmount, walletAmount } from '@/economy/currency';
import { carThumbAttr } from '@/garage/icons/itemPictures';
import { dataText } from '@/shell/text/dataTexts';
import { type TextEnd, type TextParams, tr, trHtml } from '@/shell/text/texts';
import { shopImageUrl } from '../shopImageUrl';
import { type ShopEntry, VIP_DAYS } from './shopEntry';

/**
 * Cars of a single pack come with `thumb` and `fallback`, other pieces with `img`, and trails with
 * a name alone.
 */
export interface PackContent {
  name: string;
  img?: string;
  /** The attribute that asks for a car's picture, and what lies behind it meanwhile. */
  thumb?: Markup;
  fallback?: string;
}

/** A share of twelve months, or the sum of the pieces and what the pack saves. */
export type Savings = { pct: number } | { sum: number; save: number };

type Catalog = readonly ShopEntry[];

/**
 * Takes `undefined` too, so that the result of a `find` can be passed straight in.
 */
const gemPrice = (entry: ShopEntry | undefined): number => walletAmount(entry, 'gems');
const sumOf = (entries: Catalog): number => entries.reduce((sum, entry) => sum + gemPrice(entry), 0);
/**
 * Without `includes` the entry is itself the one pack. The key is what follows the first colon of
 * an id.
 */
const carPacksIn = ({ id, includes = [id] }: ShopEntry) => includes.map((item) => item.split(':')[1] as PackKey);
const modelsOf = (carPack: PackKey) => PACK_MODELS[carPack] ?? [];
const carsIn = (entry: ShopEntry) => carPacksIn(entry).flatMap(modelsOf);
/**
 * Follows the order of the catalogue, not of `includes`, and passes over ids that are not on sale.
 */
const included = ({ includes = [] }: ShopEntry, catalog: Catalog) => catalog.filter(({ id }) => includes.includes(id));

/** What the kind `pack` holds: paints and neons. */
export function visualsIn(catalog: readonly ShopEntry[]): readonly ShopEntry[] {
  return catalog.filter(({ kind }) => kind === 'item');
}

/** Among paints, "Pintura" goes without saying. */
export function shortVisualName({ name }: ShopEntry): string {
  return dataText(name).replace(/^Pintura /, '');
}

/**
 * Only exactly 1 takes the singular; 0 goes with the plural.
 */
const count = (n: number, one: TextEnd<'loja.count.'>, many: TextEnd<'loja.count.'>) =>
  tr(n === 1 ? `loja.count.${one}` : `loja.count.${many}`, { n });

/** "10 carros"; empty for what is no pack. */
export function packCountText(entry: ShopEntry, catalog: Catalog): string {
  switch (entry.kind) {
    case 'cars':
      return count(carsIn(entry).length, 'car1', 'cars');
    case 'trails':
      return count(TRAILS.length, 'trail1', 'trails');
    case 'pack':
      return count(visualsIn(catalog).length, 'visual1', 'visuals');
    case 'rims':
      // Counted from the contents, so the number agrees with the list on the sheet, which leaves
      // out the ids ending in ':all'.
      return count(packContents(entry, catalog).length, 'rim1', 'rims');
    case 'kit':
      return count(entry.includes?.length ?? 0, 'part1', 'parts');
    case 'parts':
      return count(packContents(entry, catalog).length, 'part1', 'parts');
    default:
      return '';
  }
}

function pieceContent(id: string, catalog: Catalog): PackContent {
  const sold = catalog.find((entry) => entry.id === id);
  const part = partItemLooks(id)?.[0].name;
  // The catalogue's name comes first, then that of the part's first look, and the bare id when
  // neither is known.
  const name = sold ? dataText(sold.name) : part ? dataText(part) : id;
  return { img: shopImageUrl(id), name };
}

function carContents(entry: ShopEntry, catalog: Catalog): PackContent[] {
  const carPacks = carPacksIn(entry);
  // One pack shows its cars one by one, with the pack's picture behind each. Several packs show
  // one square per pack instead.
  if (carPacks.length === 1) {
    const fallback = shopImageUrl(entry.id);
    return modelsOf(carPacks[0]).map((model) => ({
      thumb: carThumbAttr(model),
      fallback,
      name: CAR_SPECS[model].name,
    }));
  }
  return carPacks.map((carPack) => {
    const { item, name } = CAR_PACKS[carPack];
    // The number of cars is put after the name, so "Pacote" is dropped from its start as needless:
    // "Pacote X" with 10 cars becomes "X · 10".
    const shown = dataText(catalog.find(({ id }) => id === item)?.name ?? name).replace(/^Pacote /, '');
    return { img: shopImageUrl(item), name: `${shown} · ${modelsOf(carPack).length}` };
  });
}

export function packContents(entry: ShopEntry, catalog: Catalog): PackContent[] {
  switch (entry.kind) {
    case 'pack':
      return visualsIn(catalog).map((item) => ({ img: shopImageUrl(item.id), name: shortVisualName(item) }));
    case 'rims':
    case 'parts':
      // An id ending in ':all' is no piece of its own, so it gets no square.
      return (entry.includes ?? []).filter((id) => !id.endsWith(':all')).map((id) => pieceContent(id, catalog));
    case 'trails':
      return TRAILS.map(({ name }) => ({ name: dataText(name) }));
    case 'cars':
      return carContents(entry, catalog);
    default:
      return [];
  }
}

/** The square of one piece. */
export function contentPictureHtml({ img, thumb, fallback }: PackContent): Markup {
  const behind = fallback && html`style="background-image:url('${fallback}')"`;
  const image = img && html`<img src="${img}" alt="" loading="lazy" decoding="async">`;
  // Only a piece with neither picture nor thumbnail is marked empty.
  return html`<span class="pc-pic ${!img && !thumb && 'is-empty'}" ${thumb} ${behind}>${image}</span>`;
}

export function packContentsHtml(contents: readonly PackContent[]): Markup {
  // No contents means no heading either.
  if (contents.length === 0) return html``;
  const items: HtmlValue = contents.map(
    (content) => html`<li>${contentPictureHtml(content)}<span>${content.name}</span></li>`,
  );
  return html`<h3>${trHtml('loja.contents', { n: contents.length })}</h3><ul class="pack-contents">${items}</ul>`;
}

/** How much less a year costs than twelve months; null when that cannot be told. */
function yearlyShare(entry: ShopEntry, catalog: Catalog): number | null {
  const { days = 0 } = entry;
  const monthly = gemPrice(catalog.find(({ kind, days: term }) => kind === 'vip' && term === VIP_DAYS.month));
  // Terms shorter than a year are not compared. The test on the monthly price also keeps the
  // division below from dividing by zero.
  if (days < VIP_DAYS.year || monthly <= 0) return null;
  // Scales the monthly price to the term: at 100 gems a month, twelve months cost 1200, so a price
  // of 900 gives 25. A dearer year gives a negative number, which the callers sort out.
  return Math.round((1 - gemPrice(entry) / ((monthly * days) / VIP_DAYS.month)) * 100);
}

/** What the pieces cost one by one; 0 for what has none. */
function separatePrice(entry: ShopEntry, catalog: Catalog): number {
  if (entry.kind === 'pack') return sumOf(visualsIn(catalog));
  // Pieces missing from the catalogue add nothing to the sum. Other kinds give 0, which
  // `packSavings` reads as nothing to compare.
  return ['rims', 'parts', 'cars'].includes(entry.kind) ? sumOf(included(entry, catalog)) : 0;
}

export function packSavings(entry: ShopEntry, catalog: Catalog): Savings | null {
  if (entry.kind === 'vip') {
    const pct = yearlyShare(entry, catalog);
    return pct !== null && pct >= 0 ? { pct } : null;
  }
  const sum = separatePrice(entry, catalog);
  const save = sum - gemPrice(entry);
  // Pieces worth 1000 against a price of 800 save 200. A pack dearer than its pieces gives `null`;
  // one that costs the same is kept with a saving of 0.
  return sum > 0 && save >= 0 ? { sum, save } : null;
}

const note = (key: TextEnd<'loja.note.'>, params?: TextParams) => tr(`loja.note.${key}`, params);

function packNote(entry: ShopEntry, catalog: Catalog): string {
  const savings = packSavings(entry, catalog);
  // The test for 'sum' also narrows the type to the savings of packs. A saving of 0 is not worth a
  // remark.
  if (!savings || !('sum' in savings) || savings.save === 0) return note('forever');
  return note('sep', { sum: fmtAmount(savings.sum), save: fmtAmount(savings.save) });
}

function singleCarNote({ pack, packName = '', price }: ShopEntry, catalog: Catalog): string {
  const whole = catalog.find(({ id }) => id === pack);
  // Points to the pack only when the car has no price of its own and its pack is on sale.
  if (!whole || price) return note('forever');
  const qty = fmtAmount(gemPrice(whole));
  return note('carPack', { pack: dataText(packName || whole.name), qty, n: carsIn(whole).length });
}

export function priceNoteText(entry: ShopEntry, catalog: Catalog, byCard = false): string {
  // Rounded to whole gems: 1000 gems for 8 pieces give 125 each. As a function it divides only in
  // the cases that ask for it.
  const perPiece = (pieces: number) => ({ n: fmtAmount(Math.round(gemPrice(entry) / pieces)) });
  switch (entry.kind) {
    case 'coins':
      // A bonus is mentioned in preference to the way of paying.
      if (entry.bonus) return note('bonus', { qty: fmtAmount(entry.bonus) });
      return note(byCard ? 'pixCard' : 'pixOnce');
    case 'vip': {
      const pct = yearlyShare(entry, catalog);
      // A share of 0 or less is no saving, so the other note is shown.
      return pct !== null && pct > 0 ? note('vipSave', { pct }) : note('vipAdd');
    }
    case 'trails':
      return note('perTrail', perPiece(TRAILS.length));
    case 'kit':
      return note('kit', { n: PREMIUM_ITEMS.length });
    case 'excl':
    case 'rainbow':
      return note(entry.kind);
    case 'car':
      return singleCarNote(entry, catalog);
    case 'cars':
      // With `includes` the packs inside can be priced one by one; a single pack has no such sum,
      // so the price per car is told.
      return entry.includes ? packNote(entry, catalog) : note('perCar', perPiece(carsIn(entry).length));
    case 'rims':
    case 'parts':
    case 'pack':
      return packNote(entry, catalog);
    default:
      return note('forever');
  }
}
