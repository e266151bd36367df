/** The market's three lists: what is for sale, what the player could sell, and what the player sells. */
import { type MarketAct, type MarketAnswer, market } from '@/account/api/money/economy';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { carName } from '@/cars/catalogue/carCatalogue';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { gemsHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { fillAfterSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { fmtNumber } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { MarketUi } from './MarketUi';
import { buildCardHtml, listingCardHtml, ownCardHtml, percent } from './marketCards';
import type { Build, MarketTab } from './marketEntrance';
import { readListing } from './marketListing';

/**
 * The request's own shape gives the filters their types, so a pack or sort that the server's act
 * does not know fails to compile.
 */
type Browse = Extract<MarketAct, { act: 'browse' }>;

const SKELETON_CARDS = 6;
/**
 * The car filter's value for no choice, compared with model ids in renderBuy and never sent. The
 * pack has an 'all' of its own, which does go to the server.
 */
const ALL = 'all';

/**
 * The ids are sent as they stand; the names are text keys, turned into words at each drawing.
 */
const PACKS: readonly (readonly [NonNullable<Browse['pack']>, TextKey])[] = [
  ['all', 'mkt.all'],
  ['free', 'mkt.packFree'],
  ['jdm', 'mkt.packJdm'],
  ['de', 'mkt.packDe'],
  ['br', 'mkt.packBr'],
  ['us', 'mkt.packUs'],
];
const SORTS: readonly (readonly [NonNullable<Browse['sort']>, TextKey])[] = [
  ['new', 'mkt.sortNew'],
  ['cheap', 'mkt.sortCheap'],
  ['expensive', 'mkt.sortExpensive'],
];

/** What the player has chosen to see. The car is sorted out here, the rest by the server. */
export class MarketFilters {
  pack: NonNullable<Browse['pack']> = 'all';
  sort: NonNullable<Browse['sort']> = 'new';
  /**
   * While this is falsy, the request names no seller and the line above the filters is left out.
   */
  seller = '';
  car = ALL;
}

/** A later call overtakes an earlier one. */
export async function loadTab(ui: MarketUi, tab: MarketTab): Promise<void> {
  // The count is taken before any branch, so opening the sell tab, which asks nothing, also
  // outdates a request still under way. Otherwise a late answer would paint its list over that
  // tab.
  const load = ++ui.loads;
  if (tab === 'sell') {
    renderSell(ui);
    return;
  }
  // The player's own ads need an account. Browsing is not held back here, and renderSell makes the
  // same check for its tab.
  if (tab === 'mine' && !ui.account.loggedIn) {
    setHtml(ui.body, loginHtml('mkt.loginMine'));
    return;
  }
  const { pack, sort, seller } = ui.filters;
  // A function, because the filters are drawn both with the skeleton and with a failure, and only
  // on the buy tab. While the answer is awaited, the car choices come from the listings still held
  // from an earlier load.
  const filters = () => tab === 'buy' && filtersHtml(ui);
  const waiting = tr(tab === 'buy' ? 'mkt.loadingMarket' : 'mkt.loading');
  setHtml(ui.body, html`${filters()}${skeletonHtml(SKELETON_CARDS, 'card', 'div', waiting)}`);
  // Spreading a falsy seller adds no field. The car is not sent either, since renderBuy picks it
  // out of the listings that come back.
  const act: MarketAct = tab === 'buy' ? { act: 'browse', pack, sort, ...(seller && { seller }) } : { act: 'mine' };
  const answer = await market(ui.account, act);
  // This stands ahead of every write to the ui, so an overtaken answer changes neither the rules
  // nor the listings.
  if (load !== ui.loads) return;
  if (!answer.ok) {
    // After an ordinary error the filters stay, so that another choice can be tried. When the
    // market is closed they go, as there is nothing to filter.
    setHtml(ui.body, html`${!answer.missing && filters()}${failureHtml(answer)}`);
    return;
  }
  // Rules and listings are set before either list is drawn, because both renderers read them from
  // the ui. An answer without rules keeps the ones already held, and one without listings empties
  // the list.
  ui.rules = answer.rules ?? ui.rules;
  ui.listings = (answer.listings ?? []).map(readListing);
  if (tab === 'buy') renderBuy(ui);
  else renderMine(ui, answer);
}

/** A market that is closed is no error. */
export function failureHtml({ missing, error }: MarketAnswer): Markup {
  // Plain text for a closed market; a real error is an alert, which screen readers announce, and
  // has a general text to fall back on.
  if (missing) return html`<p class="nothing">${error}</p>`;
  return html`<p class="market-msg bad" role="alert">${error || tr('mkt.error')}</p>`;
}

function loginHtml(titleKey: TextKey): Markup {
  return html`<button type="button" class="row market-login" data-login>
    ${icon('market')}
    <span><b>${tr(titleKey)}</b><small>${tr('mkt.loginSub')}</small></span><span class="btn">${tr('mkt.signIn')}</span></button>`;
}

function paint(ui: MarketUi, content: Markup): void {
  // The scan comes after the fill, since it works on the cards that the fill puts into the body.
  fillAfterSkeleton(ui.body, content);
  scanThumbs(ui.body, { ahead: true });
}

// What is for sale

function selectHtml(filter: 'pack' | 'car' | 'sort', label: string, value: string, options: (readonly string[])[]) {
  // A list with a single option is disabled. With no listings the car list holds only ALL, so
  // there is nothing to choose.
  return html`<label><span>${label}</span>
    <select class="field" id="market-${filter}" data-filter="${filter}" ${options.length < 2 && 'disabled'}>
      ${options.map(([id, name]) => html`<option value="${id}" ${id === value && 'selected'}>${name}</option>`)}
    </select></label>`;
}

function filtersHtml({ filters, listings }: MarketUi): Markup {
  const { seller, pack, car, sort } = filters;
  const named = (table: readonly (readonly [string, TextKey])[]) => table.map(([id, key]) => [id, tr(key)] as const);
  // Three listings of one model give one option. The order follows the names that are shown, not
  // the ids, and ALL is put in front after the sorting.
  const models = [...new Set(listings.map(({ model }) => model))]
    .map((model) => [model, carName(model)] as const)
    .sort(([, a], [, b]) => a.localeCompare(b, 'pt-BR'));
  const name = html`<span translate="no">${seller}</span>`;
  return html`${
    seller &&
    html`<p class="market-seller">${trHtml('mkt.sellerAds', { name })}
      <button type="button" class="cv-sec" data-all aria-label="${tr('mkt.seeAllAria')}">${tr('mkt.seeAll')}</button></p>`
  }
    <div class="market-filters" role="group" aria-label="${tr('mkt.filtersAria')}">
      ${selectHtml('pack', tr('mkt.fPack'), pack, named(PACKS))}
      ${selectHtml('car', tr('mkt.fCar'), car, [[ALL, tr('mkt.all')], ...models])}
      ${selectHtml('sort', tr('mkt.fSort'), sort, named(SORTS))}
    </div>`;
}

export function renderBuy(ui: MarketUi): void {
  const { filters, listings } = ui;
  // A new answer may hold no listing of the chosen car. Without this reset the grid would be
  // empty, under a list that has no option for that choice.
  if (!listings.some(({ model }) => model === filters.car)) filters.car = ALL;
  const shown = listings.filter(({ model }) => filters.car === ALL || model === filters.car);
  const count = tr('mkt.count', { n: fmtNumber(shown.length) });
  // Which text is shown depends on the pack alone: with 'all' the market has nothing to show,
  // otherwise it may be only this pack.
  const nothing = html`<div class="nothing"><b>${tr(filters.pack === 'all' ? 'mkt.empty' : 'mkt.emptyPack')}</b>
    <span>${trHtml('mkt.emptySub')}</span></div>`;
  paint(
    ui,
    html`${filtersHtml(ui)}
      <details class="market-how"><summary>${tr('mkt.howTitle')}</summary><p>${trHtml('mkt.howText')}</p></details>
      ${shown.length > 0 ? html`<h2>${count}</h2><div class="market-grid">${shown.map(listingCardHtml)}</div>` : nothing}`,
  );
}

/** Answers whether the server has to be asked again. */
export function changeFilter(ui: MarketUi, filter: string, value: string): boolean {
  // The filter's name becomes the key, so it must be the name of a field of MarketFilters; its
  // type, a plain string, does not check that. A new pack brings other cars, so the car goes back
  // to ALL. For other filters the last argument is false, which Object.assign ignores.
  Object.assign(ui.filters, { [filter]: value }, filter === 'pack' && { car: ALL });
  // The car is chosen among listings already held, so drawing them again with renderBuy is enough.
  return filter !== 'car';
}

// What the player could sell

/** The car as it stands, and the saved ones. */
export function buildsToSell({ game }: MarketUi): Build[] {
  // The look of the current car is copied one level deep, so a later change of a field on
  // game.look does not reach this build. The saved ones are handed on as the store holds them.
  return [{ name: carName(game.look.model), look: { ...game.look } }, ...game.presetStore.list];
}

function factsHtml({ rules }: MarketUi): Markup {
  // Here payout is a share of the price, while fee is an amount in gems.
  const { itemShare, fee, payout, pendingHours, days } = rules;
  const facts = [
    [tr('mkt.factPrice'), tr('mkt.factPriceSub', { share: percent(itemShare) })],
    [trHtml('mkt.factFee', { fee: gemsHtml(fee) }), tr('mkt.factFeeSub')],
    [tr('mkt.factPct', { pct: percent(payout) }), tr('mkt.factPctSub', { h: pendingHours })],
    [tr('mkt.factDays', { days }), tr('mkt.factDaysSub')],
  ];
  return html`<ul class="market-facts">${facts.map(([fact, line]) => html`<li><b>${fact}</b><small>${line}</small></li>`)}</ul>`;
}

function renderSell(ui: MarketUi): void {
  // This tab is drawn from what the game already holds and makes no request, so the login is
  // checked here and not after an answer.
  if (!ui.account.loggedIn) {
    setHtml(ui.body, loginHtml('mkt.loginSell'));
    return;
  }
  // The current car is always among them, so a length of one means that no look has been saved,
  // and the tip is shown.
  const builds = buildsToSell(ui);
  paint(
    ui,
    html`${factsHtml(ui)}<h2>${tr('mkt.whichCar')}</h2>
      <div class="market-grid">${builds.map(buildCardHtml)}</div>
      ${builds.length === 1 && html`<p class="market-msg">${trHtml('mkt.tip')}</p>`}`,
  );
}

// What the player sells

function renderMine(ui: MarketUi, { sold = 0, earned = 0 }: MarketAnswer): void {
  const { listings, rules } = ui;
  // Ads of another status keep their card but take no place. Two active ones and one expired, with
  // maxActive at 5, read "2 / 5" above three cards.
  const active = listings.filter(({ status }) => status === 'active').length;
  const stats = [
    [fmtNumber(sold), tr('mkt.statSales')],
    [gemsHtml(earned), tr('mkt.statEarned')],
    [`${active} / ${rules.maxActive}`, tr('mkt.statActive')],
  ];
  const nothing = html`<div class="nothing"><b>${tr('mkt.mineEmpty')}</b><span>${trHtml('mkt.mineEmptySub')}</span></div>`;
  paint(
    ui,
    html`<ul class="market-facts is-stats">${stats.map(([value, label]) => html`<li><b>${value}</b><small>${label}</small></li>`)}</ul>
      ${listings.length > 0 ? html`<ul class="market-grid">${listings.map(ownCardHtml)}</ul>` : nothing}`,
  );
}

/** The first press asks back. */
export async function removeListing(ui: MarketUi, button: HTMLButtonElement): Promise<void> {
  if (ui.deal.busy) return;
  // The class on the button is the only memory of the first press, so drawing the list again
  // forgets it.
  if (!button.classList.contains('active')) {
    button.classList.add('active');
    button.textContent = tr('mkt.confirm');
    return;
  }
  button.disabled = true;
  // There is no sheet behind this deal, hence the null.
  const answer = await ui.runDeal(null, () => market(ui.account, { act: 'remove', id: button.dataset.remove ?? '' }));
  if (answer?.ok) {
    // The player may have gone to another tab during the wait; only the list that held the ad is
    // loaded again.
    if (ui.tab === 'mine') await ui.show('mine');
    return;
  }
  // The 'active' class stays, so the next press tries again without asking first. No answer at all
  // is treated like an error without a text.
  button.disabled = false;
  button.textContent = answer?.error || tr('mkt.error');
}
