/** What the tuning tab sells: a card for each part, the stage, and the choosers of induction and tyres. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import {
  type CarPerf,
  INDUCTIONS,
  type InductionType,
  PART_MAX_LEVEL,
  PERF_PARTS,
  PERF_TIRES,
  type PerfPart,
  type PerfTire,
} from '@/cars/upgrades/carPerf';
import { amountHtml, amountLabel, type Currency, fmtAmount } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { blocks, differences, tireBars } from './meterMarkup';
import { perfIcon } from './performanceIcons';
import {
  nextStage,
  type PerfTable,
  type Price,
  stageOneByOne,
  type Upgrade,
  upgradeName,
  upgradePrice,
  withUpgrade,
} from './performancePrices';
import { inductionWords, partWords, tireWords, type Words } from './performanceTexts';

/** What the player is looking at. */
export class Selection {
  /** The induction card is unfolded. */
  open = false;
  /**
   * Null while no part is picked; the cards then all read as not pressed.
   */
  partSel: PerfPart | null = null;
  /**
   * Null here, as for the tyre below, means the player has picked nothing, and the fitted one is
   * shown instead.
   */
  aspSel: InductionType | null = null;
  tireSel: PerfTire | null = null;
}

/**
 * All that the cards are drawn from. It is handed down whole, and the functions below only read
 * it, so the same counter gives the same markup.
 */
export interface Counter {
  readonly perf: CarPerf;
  readonly table: PerfTable;
  /** Null for a guest, whose buttons lead to the sign-in. */
  readonly wallet: Readonly<Record<Currency, number>> | null;
  /**
   * Switches off buying and changing. The cards and tiles stay live, so the player can still look
   * around.
   */
  readonly disabled: boolean;
  readonly selection: Selection;
  /** The ids of the buy buttons that wait for their second tap, and for the server. */
  readonly armed: string;
  readonly busy: string;
}

/**
 * At the top level this names a level that does not exist; upgradePrice answers null for it, and
 * the card then shows the part as finished.
 */
export const nextLevel = (perf: CarPerf, part: PerfPart): Upgrade => ({ part, level: perf[part] + 1 });

export function offers(counter: Counter): Markup {
  // A deal on tyres covers the whole group, so its tag stands in the heading. A deal on a part is
  // tagged on that part's card.
  const { deal } = counter.table;
  const tyreDeal =
    deal?.part === 'tires' && html`<span class="tag">${tr('gar.pf.dealTires', { off: deal.off })}</span>`;
  return html`<h3>${tr('gar.pf.parts')}</h3>${PERF_PARTS.map((part) => partCard(counter, part))}${stageCard(counter)}
    <h3>${tr('gar.pf.tiresH')} ${tyreDeal}</h3>${tireBlock(counter)}`;
}

function priceTag(price: Price, currency: Currency): Markup {
  // `was` is set only where the deal really lowers the price, so no equal price is ever struck
  // through.
  const old = price.was && html`<s>${fmtAmount(price.was[currency])}</s>`;
  return html`<span class="cur-pair">${old}${amountHtml(currency, price[currency])}</span>`;
}

/** @param names the data attribute that says what they buy */
function buyButtons(counter: Counter, upgrade: Upgrade, price: Price, label: string, names: Markup): Markup {
  const { wallet, disabled, armed, busy } = counter;
  const button = (currency: Currency, words: string) => {
    // Names both the upgrade and the currency, as in "pf-motor-2-gold". Gold and gems therefore
    // arm separately, and since the level is part of the id, an armed button does not carry over
    // to the next level.
    const id = `pf-${upgradeName(upgrade)}-${currency}`;
    // A guest has no wallet and is never marked short. This adds only a class; the button can
    // still be pressed.
    const short = wallet !== null && wallet[currency] < price[currency];
    return html`<button type="button" class="btn ${id === armed && 'armed'} ${id === busy && 'busy'} ${short && 'short'}"
      id="${id}" ${names} data-cur="${currency}" ${disabled && html`disabled`}
      >${id === armed ? tr('gar.pf.confirm') : words}${priceTag(price, currency)}</button>`;
  };
  return html`<div class="pfm-buy">${button('gold', label)}${button('gems', tr('gar.pf.or'))}</div>`;
}

const settled = (text: string) => html`<p class="pfm-done">${text}</p>`;

function partCard(counter: Counter, part: PerfPart): Markup {
  const { perf, table, selection } = counter;
  const level = perf[part];
  const upgrade = nextLevel(perf, part);
  const price = upgradePrice(table, perf, upgrade);
  // The words depend on the induction fitted as well as on the part.
  const { name, plus } = partWords(part, perf.type);
  // The tag follows the price and not the deal alone. A level that costs one gem cannot get
  // cheaper, so it has no `was` and shows no tag even on the day of its deal.
  const deal =
    price?.was && table.deal && html`<span class="tag">${tr('gar.pf.dealToday', { off: table.deal.off })}</span>`;
  // The induction card unfolds, so it reports expanded or not; the others are toggles and report
  // pressed or not.
  const state =
    part === 'ind'
      ? html`aria-expanded="${String(selection.open)}"`
      : html`aria-pressed="${String(selection.partSel === part)}"`;
  const label = tr('gar.pf.upgrade', { n: level + 1 });
  return html`<div class="pfm-card" data-pfpart="${part}" data-up="${part}">
    <button type="button" class="pfm-top" id="pf-${part}" data-pfopen="${part}" ${state}>${perfIcon(part)}
      <b>${name} ${deal}<small>${plus}</small></b>
      <span class="pfm-level">${level > 0 ? tr('gar.pf.lvN', { n: level }) : tr('gar.pf.lvStock')}
        <span class="sr">${tr('gar.pf.ofMax', { max: PART_MAX_LEVEL })}</span>${blocks(PART_MAX_LEVEL, level)}</span>
      ${part === 'ind' && html`<svg class="ico pfm-fold"><use href="#i-right"/></svg>`}
    </button>
    ${price ? buyButtons(counter, upgrade, price, label, html`data-pfbuy="${part}"`) : settled(tr('gar.pf.maxed'))}
    ${part === 'ind' && selection.open && inductionDetails(counter)}
  </div>`;
}

function stageCard(counter: Counter): HtmlValue {
  const { perf, table } = counter;
  const stage = nextStage(perf);
  const price = upgradePrice(table, perf, { stage });
  // No card once every part is at the top level, because the next stage then lies past the last
  // one.
  if (!price) return null;
  // Small stages may save nothing because gems are rounded. With the default table, parts worth 5
  // gems cost 100 gold one by one; 15 percent off makes 4.25, rounded to 4 gems or 80 gold, so 20
  // is saved. Parts worth 2 gems stay at 2, and the saving is left out.
  const saved = stageOneByOne(table, perf).gold - price.gold;
  const saving = saved > 0 && ` · ${tr('gar.pf.stageSave', { v: amountLabel('gold', saved) })}`;
  return html`<div class="pfm-card" data-up="stage">
    <p class="pfm-top">${icon('bolt')}
      <b>${tr('gar.pf.stageTitle', { n: stage })}<small>${tr('gar.pf.stageOff', { off: table.stageOff })}${saving}</small></b></p>
    ${buyButtons(counter, { stage }, price, tr('gar.pf.stage', { n: stage }), html`data-pfstage="${stage}"`)}
  </div>`;
}

/** An induction or a tyre: one of four, bought once and then free to change to. */
interface Fitting {
  /**
   * Serves as the key of the icon and, after "pf-", as the element's id. The part cards use the
   * same prefix, so the names must not clash.
   */
  readonly id: InductionType | PerfTire;
  readonly upgrade: Upgrade;
  readonly words: Words;
  /**
   * Fitted now, which is not the same as shown: the player may be looking at another one.
   */
  readonly inUse: boolean;
  /** Null when the car owns it. */
  readonly price: Price | null;
}

function inductionOf({ perf, table }: Counter, asp: InductionType): Fitting {
  // 'stock' has no price either, so it counts as owned and can be changed back to for free.
  const price = upgradePrice(table, perf, { asp });
  return { id: asp, upgrade: { asp }, words: inductionWords(asp), inUse: asp === perf.type, price };
}

function tireOf({ perf, table }: Counter, tire: PerfTire): Fitting {
  const price = upgradePrice(table, perf, { tire });
  return { id: tire, upgrade: { tire }, words: tireWords(tire), inUse: tire === perf.tire, price };
}

/**
 * The highlight follows the tile being looked at, and the in-use mark follows the car, so two
 * tiles may stand out at once. Only gold is quoted here; the gem price appears on the buy buttons
 * below the tiles. `bars` is given for tyres only.
 */
function fittingTile({ id, words, inUse, price }: Fitting, shown: Fitting, names: Markup, bars?: Markup): Markup {
  const status = price ? priceTag(price, 'gold') : tr(inUse ? 'gar.pf.inUse' : 'gar.pf.ownFree');
  return html`<button type="button" class="tile ${id === shown.id && 'active'} ${inUse && 'in-use'} ${!price && 'is-owned'}"
    id="pf-${id}" ${names} aria-pressed="${String(id === shown.id)}">
    <span class="name">${perfIcon(id)}${words.name}</span><span class="sub">${words.plus}</span>${bars}
    <span class="foot">${status}</span></button>`;
}

function prosAndCons({ plus, minus }: Words): Markup {
  // The drawback is left out where the words have none.
  return html`<p class="pfm-pros"><span class="up">+ ${plus}</span>${minus && html`<span class="down">− ${minus}</span>`}</p>`;
}

/**
 * Changing to something owned costs nothing, so this button has no currency, no armed state and no
 * price.
 */
function swapButton({ disabled }: Counter, { words }: Fitting, names: Markup): Markup {
  return html`<div class="pfm-buy"><button type="button" class="btn" ${names} ${disabled && html`disabled`}
    >${tr('gar.pf.use', { name: words.name })}<span class="up">${tr('gar.pf.free')}</span></button></div>`;
}

function inductionAction(counter: Counter, shown: Fitting): Markup {
  const { id, upgrade, price } = shown;
  // Price is asked first: whatever has one is not owned yet. What is left is owned, and is either
  // fitted already or free to change to.
  if (price) return buyButtons(counter, upgrade, price, tr('gar.pf.buyInd'), html`data-pfabuy="${id}"`);
  return shown.inUse ? settled(tr('gar.pf.inUseCar')) : swapButton(counter, shown, html`data-pftype="${id}"`);
}

function inductionDetails(counter: Counter): Markup {
  const { perf, selection } = counter;
  // Opens on the fitted induction until the player picks a tile.
  const shown = inductionOf(counter, selection.aspSel ?? perf.type);
  // 'stock' is put in front by hand to make it a tile like the others.
  const tiles = (['stock', ...INDUCTIONS] as const).map((asp) =>
    fittingTile(inductionOf(counter, asp), shown, html`data-pfasp="${asp}"`),
  );
  // Two comparisons with different subjects. The upper one sets the car against itself with the
  // shown induction; the lower one takes the car as it is now and raises its induction level by
  // one, whichever tile is picked.
  return html`<div class="pfm-tiles" role="group" aria-label="${tr('gar.pf.indAria')}">${tiles}</div>
    ${prosAndCons(shown.words)}
    <p class="pfm-note">${shown.words.description} ${perf.ind === 0 && tr('gar.pf.indLevels')}</p>
    ${differences(tr('gar.pf.with', { name: shown.words.name }), perf, withUpgrade(perf, shown.upgrade))}
    ${inductionAction(counter, shown)}
    <p class="pfm-note">${partWords('ind', perf.type).description}</p>
    ${differences(tr('gar.pf.atLevel', { n: perf.ind + 1 }), perf, withUpgrade(perf, nextLevel(perf, 'ind')))}`;
}

/**
 * Same order of cases as for inductions, but with its own data attributes, so a press tells buying
 * a tyre from changing to one.
 */
function tireAction(counter: Counter, shown: Fitting): Markup {
  const { id, upgrade, price } = shown;
  if (price) return buyButtons(counter, upgrade, price, tr('gar.pf.buyTire'), html`data-pftbuy="${id}"`);
  if (!shown.inUse) return swapButton(counter, shown, html`data-pfuse="${id}"`);
  // The 'rua' tyre has its own wording when it is the one in use.
  return settled(tr(id === 'rua' ? 'gar.pf.tireStockUse' : 'gar.pf.inUseCar'));
}

function tireBlock(counter: Counter): Markup {
  const { perf, selection } = counter;
  const shown = tireOf(counter, selection.tireSel ?? perf.tire);
  // The bars of each tile are worked out for the car as it is now, so they may shift when its
  // other tuning changes.
  const tiles = PERF_TIRES.map((tire) =>
    fittingTile(tireOf(counter, tire), shown, html`data-pftire="${tire}" data-up="tire-${tire}"`, tireBars(perf, tire)),
  );
  return html`<div class="pfm-card"><div class="pfm-tiles" role="group" aria-label="${tr('gar.pf.tireAria')}">${tiles}</div>
    ${prosAndCons(shown.words)}
    ${differences(tr('gar.pf.withThe', { name: shown.words.name }), perf, withUpgrade(perf, shown.upgrade))}
    ${tireAction(counter, shown)}</div>`;
}
