/** Moving through the list: its categories, the groups inside one, and what the player has or lacks. */
import { elById } from '@/base/dom/elements';
import { fitTexts } from '@/base/dom/fitTexts';
import { hScroller, type Scroller } from '@/base/dom/hScroller';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { icon } from '@/shell/look/icon';
import { type TextKey, tr } from '@/shell/text/texts';
import { shopPlacements } from './catalogue/placements';
import { SHOP_CATEGORIES, type ShopCategory } from './catalogue/shopTables';
import { paintCountdowns } from './list/countdowns';
import { paintWanted } from './list/gemsPane';
import { balanceGrids } from './list/gridBalance';
import type { ShopUi } from './ShopUi';
import type { OwnedFilter } from './shopState';

/**
 * Stands for no choice of group, and is what `applyFilter` assumes where none is stored. No group
 * may use it as its id.
 */
export const ALL_GROUPS = 'todos';

const NAV_ICONS: Readonly<Record<ShopCategory, string>> = {
  destaques: 'star',
  diamantes: 'gem',
  carros: 'car',
  visual: 'drop',
  pacotes: 'pack',
  passe: 'pass',
};
const OWNED_FILTERS: readonly (readonly [OwnedFilter, TextKey])[] = [
  ['all', 'loja.bar.everything'],
  ['no', 'loja.bar.notOwned'],
  ['yes', 'loja.bar.owned'],
];
/**
 * Worded by what an empty result means: under `no` the player has everything, under `yes` nothing
 * yet.
 */
const EMPTY_NOTES: Readonly<Record<OwnedFilter, TextKey>> = {
  all: 'loja.empty.nothing',
  no: 'loja.empty.all',
  yes: 'loja.empty.none',
};

const listOf = () => elById('shop-list');
const paneOf = ({ root }: ShopUi, cat: string) => root.querySelector<HTMLElement>(`[data-pane="${cat}"]`);

/** Whether there is anything to see in a category. */
export function catOn({ stock }: Pick<ShopUi, 'stock'>, cat: ShopCategory): boolean {
  // `destaques` has to be on at all times, since `goCat` falls back to it. The cars may have a
  // showcase or an open rainbow sale without any catalogue entry, so those are asked before the
  // catalogue.
  const { catalog, vitrine, rainbow } = stock;
  if (cat === 'destaques' || cat === 'diamantes') return true;
  if (cat === 'carros' && (vitrine !== null || rainbow?.open)) return true;
  return catalog.some((entry) => shopPlacements(entry).some((place) => place.cat === cat));
}

export function navHtml(): Markup {
  // The market button has no `data-cat`: `paintNav` passes it over, and a tap on it goes to the
  // general tap rules instead of changing category.
  return html`${SHOP_CATEGORIES.map(
    ({ id, nameKey, shortKey }) => html`<button type="button" data-cat="${id}">${icon(NAV_ICONS[id])}
      <span class="long">${tr(nameKey)}</span><span class="short" aria-hidden="true">${tr(shortKey)}</span></button>`,
  )}<button type="button" data-market>${icon('market')}
      <span class="long">${tr('loja.nav.mercado')}</span><span class="short" aria-hidden="true">${tr('loja.nav.mercadoShort')}</span>${icon('out')}</button>`;
}

/** Until the catalogue has come, every category stands there. */
export function paintNav(shop: ShopUi): void {
  const isStocked = shop.stock.catalog.length > 0;
  for (const button of shop.root.querySelectorAll<HTMLElement>('#shop-nav [data-cat]')) {
    const cat = button.dataset.cat as ShopCategory;
    button.hidden = isStocked && !catOn(shop, cat);
    button.ariaCurrent = cat === shop.place.cat ? 'page' : null;
  }
}

// The groups of a pane

interface SubGroup {
  /**
   * Has to equal the `data-grp` of the group's block, as `applyFilter` compares the two.
   */
  id: string;
  name: string;
}

/** Chips for the groups; and for whoever has an account, what is owned and what is not. */
export function filterBarHtml(groups: readonly SubGroup[], withOwned: boolean): Markup {
  // Chips are all built unpressed. `applyFilter` marks the chosen one from `shop.place`, so it has
  // to run after the bar is built.
  const chip = ({ id, name }: SubGroup) =>
    html`<button type="button" class="chip" data-sub="${id}" aria-pressed="false">${name}</button>`;
  const choice = ([value, key]: readonly [OwnedFilter, TextKey]) =>
    html`<button type="button" data-own="${value}" aria-pressed="false">${tr(key)}</button>`;
  const segment = html`<div class="seg" role="group" aria-label="${tr('loja.bar.show')}">${OWNED_FILTERS.map(choice)}</div>`;
  return html`<div class="shop-bar">
    <div class="shop-chips" role="group" aria-label="${tr('loja.bar.subs')}">${[{ id: ALL_GROUPS, name: tr('loja.bar.all') }, ...groups].map(chip)}</div>
    ${withOwned && segment}</div>`;
}

/** Shows the cards and groups that the pane's two filters let through. */
export function applyFilter(shop: ShopUi, pane: HTMLElement): void {
  const cat = pane.dataset.pane ?? '';
  const sub = shop.place.subs.get(cat) ?? ALL_GROUPS;
  const own = shop.place.owns.get(cat) ?? 'all';
  let anyShown = false;
  for (const group of pane.querySelectorAll<HTMLElement>('[data-grp]')) {
    const cards = [...group.querySelectorAll<HTMLElement>('.lj-card')];
    // A card goes when its state differs from the one asked for. Under `yes`, an owned card gives
    // true !== true and stays, and one not owned gives false !== true and is hidden. Under `all`
    // none is hidden.
    for (const card of cards) card.hidden = own !== 'all' && card.matches('.is-owned') !== (own === 'yes');
    // `every` is true for an empty array, so without the length check a group that holds no cards
    // would count as empty and vanish.
    const isEmpty = cards.length > 0 && cards.every((card) => card.hidden);
    group.hidden = isEmpty || (sub !== ALL_GROUPS && group.dataset.grp !== sub);
    // Blocks marked `is-extra` do not count, so the note about an empty result can appear even
    // while one of them is on show.
    anyShown ||= !group.hidden && !group.matches('.is-extra');
  }
  for (const chip of pane.querySelectorAll<HTMLElement>('.shop-bar [data-sub]')) {
    chip.ariaPressed = String(chip.dataset.sub === sub);
  }
  for (const choice of pane.querySelectorAll<HTMLElement>('.shop-bar [data-own]')) {
    choice.ariaPressed = String(choice.dataset.own === own);
    choice.classList.toggle('active', choice.dataset.own === own);
  }
  const note = pane.querySelector<HTMLElement>('.shop-empty');
  if (note) {
    note.hidden = anyShown;
    setText(note, tr(EMPTY_NOTES[own]));
  }
  // Comes after the chips were marked, because it looks for the pressed one. The grids are
  // balanced last, when it is settled which cards are hidden.
  revealChip(pane);
  balanceGrids(shop);
}

/**
 * Keyed weakly by the row, so that the scroller of a row thrown away by a rebuild can go with it.
 */
const scrollers = new WeakMap<Element, Scroller>();

function watchStrips(pane: HTMLElement): void {
  for (const row of pane.querySelectorAll<HTMLElement>('.shop-chips, .shop-strip')) {
    const next = tr(row.matches('.shop-chips') ? 'loja.bar.more' : 'loja.bar.seeMore');
    scrollers.set(row, hScroller(row, { prev: tr('loja.bar.back'), next }));
  }
}

function revealChip(pane: HTMLElement): void {
  const chips = pane.querySelector('.shop-chips');
  const pressed = chips?.querySelector('[aria-pressed="true"]');
  if (chips && pressed) scrollers.get(chips)?.reveal(pressed);
}

// Panes

/** Builds a pane that has not been shown yet. */
export function fillPane(shop: ShopUi, pane: HTMLElement): void {
  const id = pane.dataset.pane ?? '';
  const content = shop.list.lazyPanes.get(id);
  if (!content) return;
  // Taken out before building, so a later call returns at once and leaves the pane's elements and
  // scrollers in place.
  shop.list.lazyPanes.delete(id);
  setHtml(pane, content);
  // Has to come before `applyFilter`, which brings the pressed chip into view through the scroller
  // registered here.
  watchStrips(pane);
  paintCountdowns(pane);
  // Filters chosen earlier are still stored, and apply to the new markup too. `prepareList` shows
  // a pane without `goCat`, so this cannot be left to that.
  if (pane.querySelector('.shop-bar')) applyFilter(shop, pane);
  scanThumbs(pane, { ahead: true });
  fitTexts(pane);
}

export function showPane(shop: ShopUi, cat: ShopCategory): void {
  // The wanted pane is unhidden before it is filled, since a hidden one has no layout to measure.
  for (const pane of shop.root.querySelectorAll<HTMLElement>('[data-pane]')) pane.hidden = pane.dataset.pane !== cat;
  const pane = paneOf(shop, cat);
  if (pane) fillPane(shop, pane);
}

/** Each category's list stays where it was left, unless it is to start at its top. */
export function goCat(shop: ShopUi, wanted: ShopCategory, scroll: 'keep' | 'reset' = 'keep'): void {
  const { place } = shop;
  // A link or button may name a category with nothing in it, which would show an empty pane.
  const cat = catOn(shop, wanted) ? wanted : 'destaques';
  const list = listOf();
  // The panes share one scrolling list, so the position is read before they are swapped: a shorter
  // pane could cut it down. On a tap on the current category nothing is saved.
  if (cat !== place.cat) place.scrolls.set(place.cat, list.scrollTop);
  place.cat = cat;
  showPane(shop, cat);
  paintNav(shop);
  if (cat === 'diamantes') paintWanted(shop);
  const pane = paneOf(shop, cat);
  // Needed even though `fillPane` filters: a pane built earlier is not filled again, and `goGroup`
  // may have changed its group since.
  if (pane?.querySelector('.shop-bar')) applyFilter(shop, pane);
  else balanceGrids(shop);
  // Set last, when the pane has its final height, or the browser could clamp it. Leave `carros` at
  // 600 and open `visual` for the first time: it starts at 0, and going back to `carros` restores
  // 600.
  list.scrollTop = scroll === 'reset' ? 0 : (place.scrolls.get(cat) ?? 0);
}

/** To one group of a category, or with `ALL_GROUPS` to all of them. */
export function goGroup(shop: ShopUi, cat: ShopCategory, sub: string): void {
  // Stored first, because `goCat` filters by it. The list then starts at its top, as a remembered
  // position belongs to what was shown under the earlier choice.
  shop.place.subs.set(cat, sub);
  goCat(shop, cat, 'reset');
}
