/** "Desempenho", the one tab of the garage where a car gets faster. Every purchase takes a second tap. */
import { canTune, levelsOf, perfBuy, perfInfo, perfTableOf, perfTire, perfType } from '@/account/api/carPerformance';
import { onClickIn, setShown, within } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import { oneOf } from '@/base/fields';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { SecondPress } from '@/base/SecondPress';
import { serverNow } from '@/base/serverClock';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import {
  type CarPerf,
  INDUCTIONS,
  type InductionType,
  isStockPerf,
  PERF_MAX,
  PERF_PARTS,
  PERF_TIRES,
  type PerfPart,
  type PerfTire,
  perfLevelSum,
} from '@/cars/upgrades/carPerf';
import type { Game } from '@/core/Game';
import { type Currency, missingText, updateWalletChip } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { isStoreBuild } from '@/shell/appShell';
import { tr, trHtml } from '@/shell/text/texts';
import { openGemShop } from '@/shop/shopEntrance';
import { nativeStoreAvailable } from '@/shop/store/storePlugins';
import { canUseLook } from '../look/shownLook';
import type { GarageView, PanelPart } from '../panel/panelPart';
import { meters, statRows } from './meterMarkup';
import './performance.lazy.css';
import { nextLevel, offers, Selection } from './performanceMarkup';
import { tableAt, type Upgrade, upgradeName, upgradePrice, withUpgrade } from './performancePrices';
import { inductionWords, partWords, tireWords } from './performanceTexts';
import { markPerfSeen } from './upgradeNudge';

/**
 * Shows what a car's upgrades are and would become, and sends purchases and swaps to the account's
 * API. What is drawn comes from the account's levels and price table, the local selection, and the
 * ids of the armed and the busy button; repaint redraws it all from these. A tap either changes
 * the selection or leads towards a request. While a purchase or swap is under way, busy holds back
 * the next one. After a success the new state is drawn and the changed place highlighted.
 */
const CONFIRM_WITHIN_MS = 3500;
const HIGHLIGHT_MS = 1500;
/** The summary counts as gone when it is this far out of view. */
const SUMMARY_EDGE_PX = 2;

/**
 * These three turn the text of a data attribute into a known value, or null if it is absent or not
 * in the list. The tap and hover code relies on that null to tell which kind of button it has.
 */
const asPart = (id?: string) => oneOf(id, PERF_PARTS, null);
const asTire = (id?: string) => oneOf(id, PERF_TIRES, null);
/**
 * 'stock' is put beside the INDUCTIONS, so that a button can name it as well.
 */
const asInduction = (id?: string) => oneOf(id, ['stock', ...INDUCTIONS] as const, null);

function frame(): Markup {
  // Built once; later paints fill the empty elements. The title and the meters occur twice, in the
  // small bar and in the summary, so both copies have to be redrawn together. The small bar is
  // hidden from screen readers because it repeats the summary.
  return html`<p class="nothing pfm-soon hidden"><b>${tr('gar.pf.soon')}</b></p>
    <div class="pfm-panel" id="perf-panel">
      <div class="pfm-mini" aria-hidden="true"><div><p class="pfm-title"></p><div class="pfm-meters"></div></div></div>
      <section class="pfm-sum" aria-label="${tr('gar.pf.sumAria')}">
        <h3 class="pfm-title"></h3><span class="wallet-chip" role="group" aria-label="${tr('gar.pf.walletAria')}"></span>
        <div class="pfm-meters"></div><p class="pfm-note">${tr('gar.pf.rule')}</p>
      </section>
      <p class="pfm-why"></p>
      <div class="pfm-offers"></div>
      <details><summary>${tr('gar.pf.moreNums')}</summary><div class="pfm-numbers"></div>
        <p class="pfm-note">${tr('gar.pf.fine')}</p></details>
      <p class="pfm-note">${tr('gar.pf.note')}</p>
    </div>`;
}

export class PerformanceUi implements PanelPart {
  /**
   * Starts empty so that the first paint counts as a change of car and takes over the model.
   */
  private model = '';
  private selection = new Selection();
  /** The second tap on a buy button, by its id. */
  private readonly sure = new SecondPress(CONFIRM_WITHIN_MS);
  /** The id of the button whose request is under way. */
  private busy = '';
  /**
   * Covers the loading of the price table alone; purchases and swaps are held back by busy.
   */
  private readonly loading = new OneAtATime();

  constructor(
    private readonly root: HTMLElement,
    private readonly game: Game,
  ) {
    setHtml(root, frame());
    // One listener on the root serves the buttons that repaint draws later, so they need none of
    // their own.
    onClickIn(root, 'button', (button) => this.onTap(button));
    root.addEventListener('pointerover', ({ pointerType, target }) => {
      // Touch sends pointerover as well, at the moment of a tap, so only a mouse may preview by
      // hovering.
      if (pointerType === 'mouse') this.paintMeters(this.hovered(target as Element));
    });
    // With nothing under the mouse the meters return to the selection.
    root.addEventListener('pointerleave', () => this.paintMeters());
    // The root's parent is taken as the scrolling box, so the root has to be in its place before
    // this object is made.
    root.parentElement?.addEventListener('scroll', () => this.placeMiniBar(), { passive: true });
    addEventListener('resize', () => this.placeMiniBar());
  }

  private get levels(): CarPerf {
    // Looked up at each use, so no copy of the levels is kept here that could fall behind the
    // account.
    return levelsOf(this.game.account, this.model);
  }

  private get table() {
    // The prices depend on the server's time as well as on the stored table, so the result can
    // change while the account's table stays the same.
    return tableAt(perfTableOf(this.game.account), serverNow());
  }

  paint({ look }: GarageView): void {
    markPerfSeen();
    // The selection and the armed button belong to one car. If the armed id were kept, a first tap
    // on the next car could pass for the confirming one.
    if (look.model !== this.model) {
      this.model = look.model;
      this.selection = new Selection();
      this.sure.armed = '';
    }
    this.repaint();
    // Not awaited: the panel is drawn at once with what is known and again when the table arrives.
    void this.loadTable();
  }

  /** Also when the day's deal is over: the next day has another. */
  private async loadTable(): Promise<void> {
    const { account } = this.game;
    // The table counts as known while its deal is the one that holds now. A missing table or
    // yesterday's deal leads to a request, unless one is running or nobody is logged in.
    const known = account.perfTable !== null && account.perfTable.deal === this.table.deal;
    if (known || this.loading.busy || !account.user) return;
    await this.loading.run(() => perfInfo(account));
    // This calls repaint and not paint, so a failed request does not set off another at once. The
    // next paint may try again.
    this.repaint();
  }

  private repaint(): void {
    const { root, levels: perf, table, selection, sure, busy } = this;
    const { user, perfOff } = this.game.account;
    setShown(within(root, '.pfm-soon'), perfOff);
    setShown(within(root, '.pfm-panel'), !perfOff);
    const title = isStockPerf(perf)
      ? trHtml('gar.pf.stock')
      : trHtml('gar.pf.level', { n: perfLevelSum(perf), max: PERF_MAX });
    for (const heading of root.querySelectorAll<HTMLElement>('.pfm-title')) redraw(heading, title);
    setShown(within(root, '.wallet-chip'), user !== null);
    if (user) updateWalletChip(within(root, '.wallet-chip'), user);

    const why = this.whyNot();
    // Without an account the buttons stay enabled even though a reason is shown, because onTap
    // answers such a tap by opening the account.
    const disabled = user !== null && why !== '';
    redraw(within(root, '.pfm-why'), html`${why}`);
    redraw(
      within(root, '.pfm-offers'),
      offers({ perf, table, wallet: user, disabled, selection, armed: sure.armed, busy }),
    );
    redraw(within(root, '.pfm-numbers'), statRows(perf));
    this.paintMeters();
    // The bar's place is measured in the next frame, since the redraw may have moved the meters.
    requestAnimationFrame(() => this.placeMiniBar());
  }

  /** Why this car cannot be improved; empty when it can. */
  private whyNot(): string {
    const { account } = this.game;
    // The missing login is checked first, so a visitor is told to log in before hearing anything
    // about the car.
    if (!account.user) return tr('gar.pf.whyLogin');
    if (canTune(account, this.model)) return '';
    // Here the car cannot be tuned. If its look can be used all the same, the text speaks of a
    // loan, otherwise of a locked car.
    return tr(canUseLook(this.game) ? 'gar.pf.whyLoaned' : 'gar.pf.whyLocked');
  }

  /** The meters show what the thing under the mouse would change, or else the selected one. */
  private paintMeters(hovered: Upgrade | null = null): void {
    const { levels } = this;
    const { tireSel, aspSel, partSel, open } = this.selection;
    // The order is hovered, tyre, induction, part. An opened induction block counts as 'ind' only
    // when no part is selected.
    const upgrade = hovered ?? this.upgradeOf(tireSel, aspSel, partSel ?? (open ? 'ind' : null));
    // With no upgrade in view the levels are compared with themselves, so the meters show no
    // change.
    const markup = meters(levels, upgrade ? withUpgrade(levels, upgrade) : levels);
    for (const box of this.root.querySelectorAll<HTMLElement>('.pfm-meters')) redraw(box, markup);
  }

  private upgradeOf(tire: PerfTire | null, asp: InductionType | null, part: PerfPart | null): Upgrade | null {
    // The first of the three that is set wins. 'stock' is a non-empty text, so going back to stock
    // induction counts as a choice too.
    if (tire) return { tire };
    if (asp) return { asp };
    // A part stands for its next level, worked out from the car's present levels.
    return part && nextLevel(this.levels, part);
  }

  private hovered(target: Element): Upgrade | null {
    // The mouse may be over an icon or text inside the button, so the search goes upwards. If it
    // finds nothing, all three values are null and the meters fall back to the selection.
    const data = target.closest<HTMLElement>('[data-pftire], [data-pfasp], [data-pfpart]')?.dataset;
    return this.upgradeOf(asTire(data?.pftire), asInduction(data?.pfasp), asPart(data?.pfpart));
  }

  /** The small meters take over when the large ones have scrolled away. */
  private placeMiniBar(): void {
    const top = this.root.parentElement ? screenBox(this.root.parentElement).top : 0;
    const { bottom } = screenBox(within(this.root, '.pfm-sum .pfm-meters'));
    // With the box's top at 100, a bottom edge at 97 brings the small bar in, while 98 does not.
    within(this.root, '.pfm-mini').classList.toggle('stuck', bottom < top - SUMMARY_EDGE_PX);
  }

  private onTap({ id, dataset }: HTMLButtonElement): void {
    const { pftype, pfuse, cur } = dataset;
    // A buy button carries cur and a swap button pftype or pfuse; a button with none of them just
    // selects. Selecting is tested first because it needs neither an account nor an idle
    // connection.
    if (!cur && !pftype && !pfuse) this.select(dataset);
    else if (!this.game.account.user) this.game.commands.openAccount();
    else if (this.busy) return;
    else if (cur) this.pressBuy(id, dataset);
    else void this.swap(asTire(pfuse), asInduction(pftype));
  }

  private select({ pfasp, pftire, pfopen }: DOMStringMap): void {
    const { selection, levels } = this;
    const { open, partSel, aspSel, tireSel } = selection;
    // A tap normally fills one of the three. The others come out null and clear their selections
    // below, so at most one thing is selected.
    const [asp, tire, part] = [asInduction(pfasp), asTire(pftire), asPart(pfopen)];
    // A second tap on the one in use lets go of it.
    selection.aspSel = asp === levels.type && asp === aspSel ? null : asp;
    // The same rule as for the induction: a tyre that is not in use stays selected when it is
    // tapped again.
    selection.tireSel = tire === levels.tire && tire === tireSel ? null : tire;
    // A second tap on a part closes it. 'ind' is never kept as the selected part; its block has
    // its own flag, open, which stays as it was when something else is tapped.
    selection.partSel = part === 'ind' || part === partSel ? null : part;
    if (part === 'ind') selection.open = !open;
    // Looking at something else cancels a purchase that was waiting for its second tap.
    this.sure.armed = '';
    this.repaint();
  }

  private async swap(tire: PerfTire | null, asp: InductionType | null): Promise<void> {
    const { account, hud } = this.game;
    // A tyre goes before an induction type. If neither was recognised, nothing is sent.
    const request = tire ? perfTire(account, this.model, tire) : asp && perfType(account, this.model, asp);
    if (!request) return;
    // Any non-empty text will do here, as onTap only tests whether busy is set.
    this.busy = 'swap';
    const reply = await request;
    this.busy = '';
    if (!reply.ok) return showToast(hud, reply.error || tr('gar.pf.errSwap'));
    if (asp) showToast(hud, trHtml('gar.pf.toastInd', { name: inductionWords(asp).name }));
    if (tire) showToast(hud, trHtml('gar.pf.toastTire', { name: tireWords(tire).name }));
    // The place has to equal the data-up of the offer, which is why the tyre's id gets the prefix.
    this.showFitted(tire ? `tire-${tire}` : 'ind');
  }

  private pressBuy(id: string, { pfbuy, pftbuy, pfabuy, pfstage, cur }: DOMStringMap): void {
    const { account, hud } = this.game;
    // Anything other than 'gold' is paid in gems.
    const currency: Currency = cur === 'gold' ? 'gold' : 'gems';
    const part = asPart(pfbuy);
    // A button without a tyre, an induction type or a part is taken for a stage, with its number
    // in pfstage.
    const upgrade = this.upgradeOf(asTire(pftbuy), asInduction(pfabuy), part) ?? { stage: Number(pfstage) };
    const price = upgradePrice(this.table, this.levels, upgrade);
    if (!price || !account.user) return;
    // Checked before the press is counted, so a button that cannot be paid for is not armed. A
    // price of 500 against 320 in the wallet leaves 180 missing, which the toast names.
    const missing = price[currency] - account.user[currency];
    if (missing > 0) {
      const advice = currency === 'gold' && ` · ${tr('gar.pf.earnGold')}`;
      showToast(hud, html`<strong>${missingText(currency, missing)}</strong>${advice}`);
      if (currency === 'gems') this.offerGems();
    } else if (this.sure.press(id, () => this.repaint())) void this.buy(id, upgrade, currency);
    else this.showWhatFor(part);
  }

  private offerGems(): void {
    // A store build opens the gem shop only if the native store is available; other builds open it
    // directly.
    if (!isStoreBuild() || nativeStoreAvailable()) void openGemShop(this.game);
  }

  /** Beside a button that waits for its second tap stands what it would change. */
  private showWhatFor(part: PerfPart | null): void {
    // For a tyre, an induction type or a stage there is no part, and the selection stays as it is.
    if (part) {
      this.selection.tireSel = null;
      this.selection.aspSel = null;
      this.selection.partSel = part === 'ind' ? null : part;
    }
    // The induction block is shown by its flag and not by partSel, so it is opened here. Unlike in
    // select, a further tap does not close it.
    if (part === 'ind') this.selection.open = true;
    this.repaint();
  }

  private async buy(id: string, upgrade: Upgrade, currency: Currency): Promise<void> {
    // The model is kept from before the request, because the player may turn to another car while
    // it runs and the receipt must name the one that was paid for.
    const { model, game } = this;
    this.busy = id;
    // Drawn before the wait, so that the button shows it is busy.
    this.repaint();
    const reply = await perfBuy(game.account, model, upgrade, currency);
    // Cleared before the repaints below, or the button would be drawn as busy for good.
    this.busy = '';
    showToast(game.hud, reply.ok ? receipt(upgrade, reply.levels, model) : reply.error || tr('gar.pf.errBuy'));
    if (reply.ok) this.showFitted(placeOf(upgrade));
    else this.repaint();
    // The wallet was out of date: the gems have gone elsewhere.
    if (!reply.ok && reply.need && currency === 'gems') this.offerGems();
  }

  /** @param place the `data-up` of what has changed */
  private showFitted(place: string): void {
    // The selected part and the open block are kept, so the next level of the part just bought is
    // in view.
    this.selection.aspSel = this.selection.tireSel = null;
    this.repaint();
    const summary = within(this.root, '.pfm-sum');
    // The highlight comes after the repaint, because the redraw could replace the element or its
    // classes. If no element has this place, only the summary is highlighted.
    this.root.querySelector(`[data-up="${place}"]`)?.classList.add('pfm-pop');
    summary.classList.add('pfm-grow');
    setTimeout(() => summary.classList.remove('pfm-grow'), HIGHLIGHT_MS);
  }
}

function placeOf(upgrade: Upgrade): string {
  // The result must match a data-up in the offers. Induction types share the place 'ind', just as
  // showFitted is told after a swap.
  if ('part' in upgrade) return upgrade.part;
  if ('tire' in upgrade) return upgradeName(upgrade);
  return 'asp' in upgrade ? 'ind' : 'stage';
}

/**
 * The type comes from the levels in the reply, so a part is named for the induction that the car
 * has after the purchase.
 */
function receipt(upgrade: Upgrade, { type }: CarPerf, model: string): Markup {
  const car = CAR_SPECS[model].name;
  if ('tire' in upgrade) return trHtml('gar.pf.toastTireBuy', { name: tireWords(upgrade.tire).name, car });
  if ('asp' in upgrade) return trHtml('gar.pf.toastAsp', { name: inductionWords(upgrade.asp).name, car });
  if ('stage' in upgrade) return trHtml('gar.pf.toastStage', { n: upgrade.stage });
  return trHtml('gar.pf.toastPart', { part: partWords(upgrade.part, type).name, n: upgrade.level, car });
}
