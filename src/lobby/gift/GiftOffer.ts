/**
 * The gift box in the lobby's top bar: the one offer that this player is made now, with the time that it lasts, and the
 * sheet behind it. The same clock asks for the club's gift of the day and for a Pix that was left unpaid.
 */
import { track } from '@/account/api/telemetry';
import { request } from '@/account/client/session';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClickIn, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { serverNow } from '@/base/serverClock';
import { readText, writeText } from '@/base/storage';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { warmStage } from '@/scenery/stages/stageHold';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { tr, trHtml } from '@/shell/text/texts';
import type { DailyOffer, ShopEntry } from '@/shop/catalogue/shopEntry';
import { dealLeftText } from '@/shop/list/countdowns';
import { claimClubDaily } from '@/shop/offers/clubDaily';
import { choiceView, dayView, type GiftView, giftHtml, packView } from '@/shop/offers/giftSheet';
import { OfertaDia } from '@/shop/offers/OfertaDia';
import { PixLembrete } from '@/shop/offers/PixLembrete';
import { type PackOffer, packOffer } from '@/shop/offers/packOffers';
import { openShop } from '@/shop/shopEntrance';
import { nativeStoreAvailable } from '@/shop/store/storePlugins';
import { iapOfferPrice } from '@/shop/store/storePrices';
import { funnel } from '@/site/funnelSteps';
import { playEscape } from '@/sound/cues/gameCues';
import { giftIntro } from './giftIntro';
import './giftOffer.lazy.css';

const START_KEY = 'corvena.offer';
const TICK_MS = 1000;

/** What is shown: a pack that is sold once, the offer of the day, or the choice that came with one. */
type Shown =
  { kind: 'pack'; pack: PackOffer } | { kind: 'day'; offer: DailyOffer } | { kind: 'choice'; offer: DailyOffer | null };

/** What the shop sells of it; nothing for a choice that is all that is left of an offer. */
function entryOf(shown: Shown | null): { id: string; ends: number } | null {
  if (shown?.kind === 'pack') return { id: shown.pack.item, ends: shown.pack.ends };
  return shown?.offer ? { id: shown.offer.id, ends: shown.offer.ends } : null;
}

export class GiftOffer {
  private readonly oferta: OfertaDia;
  private readonly pixLem: PixLembrete;
  private readonly button = mountMarkup(html`<button type="button" class="ico-btn hidden" id="gift-btn">
    ${icon('gift')}<b class="gift-left" id="gift-timer"></b><i class="count" aria-hidden="true">!</i></button>`);
  private readonly sheet = mountMarkup(html`<div class="support hidden" id="gift">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="gift-title"></div></div>`);
  private shown: Shown | null = null;
  /** For whom the server has been told when the first offer began. */
  private startToldFor = '';

  constructor(private readonly game: Game) {
    this.oferta = new OfertaDia(game.account, (offer) => this.storePrice(offer));
    this.pixLem = new PixLembrete(game);
    elById('menu').querySelector('.tb-right')?.prepend(this.button);
    this.button.addEventListener('click', () => game.state === 'menu' && this.openGiftSheet());
    onClickIn(this.sheet, 'button', (button) => this.press(button));
    document.addEventListener('visibilitychange', () => this.tick());
    setInterval(() => this.tick(), TICK_MS);
    this.tick();
  }

  private get hasPack(): boolean {
    return this.shown?.kind === 'pack';
  }

  /** Whether a pack that is sold once is on offer now, and not the offer of the day. */
  offersPack(): boolean {
    this.updateOffer();
    return this.hasPack;
  }

  openGiftSheet(): void {
    this.updateOffer();
    if (!this.shown) return;
    if (!this.hasPack) this.oferta.opened();
    if (this.shown.kind === 'day') funnel('odo');
    this.fill();
    const close = () => closeDialog(this.sheet);
    openDialog(this.sheet, { onBackdrop: close, onEscape: close });
    giftIntro(this.sheet);
  }

  /** After a purchase: the next offer, or the choice that came with the last one. */
  async refresh(): Promise<void> {
    await this.oferta.refresh(true);
    this.updateOffer();
  }

  /** Leads from the shop to the choice of a pack. */
  async pickPack(): Promise<void> {
    await this.refresh();
    if (this.shown?.kind === 'choice' && this.game.state === 'menu') this.openGiftSheet();
  }

  private tick(): void {
    const { game, pixLem } = this;
    if (document.hidden || !isUnhidden(elById('menu'))) return;
    this.updateOffer();
    void claimClubDaily(game.account, (gift) => showToast(game.hud, gift));
    void pixLem.check();
  }

  private updateOffer(): void {
    this.warmStore();
    void this.oferta.refresh();
    const before = this.shown;
    this.shown = this.choose();
    setShown(this.button, this.shown !== null);
    this.tellShop();
    if (!this.shown) {
      closeDialog(this.sheet);
      return;
    }
    warmStage('premios');
    if (this.shown.kind === 'day') funnel('odv');
    if (this.shown.kind === 'day' && this.shown.offer.odKind === 'sc') funnel('scv');
    const isOpen = isUnhidden(this.sheet);
    if (before?.kind !== this.shown.kind) {
      this.button.ariaLabel = tr(this.hasPack ? 'oferta.welcome' : 'oferta.title');
      if (isOpen) this.fill();
    }
    const entry = entryOf(this.shown);
    const left = entry ? dealLeftText(entry.ends) : tr('oferta.choose');
    setText(elById('gift-timer'), left);
    const inSheet = this.sheet.querySelector('.gift-left');
    if (inSheet) setText(inSheet, left);
  }

  /** What has been paid for comes before what is for sale. */
  private choose(): Shown | null {
    const { packPicks, offer } = this.oferta;
    if (packPicks > 0) return { kind: 'choice', offer };
    const pack = this.packNow();
    if (pack) return { kind: 'pack', pack };
    return offer && { kind: 'day', offer };
  }

  /** In the apps that sell through a store, its price decides what can be offered. */
  private warmStore(): void {
    if (!nativeStoreAvailable()) return;
    const { shop } = this.game.screens;
    void shop.warm();
    void shop.inst?.warmIap();
  }

  private storePrice(offered: Pick<ShopEntry, 'id' | 'od'>): string {
    const { inst } = this.game.screens.shop;
    return inst ? iapOfferPrice(inst, offered) : '';
  }

  /** From the first race on. Its day begins where it can be bought. */
  private packNow(): PackOffer | null {
    const { onb, account } = this.game;
    if (onb.races < 1 || account.owned.includes('starter') || !this.canSell('starter')) return null;
    const pack = packOffer(this.offerStart(), account.owned);
    return pack && this.canSell(pack.item) ? pack : null;
  }

  /** An app's store may not have told its price yet. */
  private canSell(id: PackOffer['item']): boolean {
    return !isStoreBuild() || this.storePrice({ id }) !== '';
  }

  /** The account's own start counts on all its devices. */
  private offerStart(): number {
    const { user, playerKey } = this.game.account;
    if (switchOn('ofertaDia') && user?.offerStart) return user.offerStart;
    const stored = Number(readText(START_KEY));
    const start = stored > 0 ? stored : serverNow();
    if (start !== stored) writeText(START_KEY, String(start));
    if (switchOn('ofertaDia') && user && this.startToldFor !== playerKey) void this.tellStart(start, playerKey);
    return start;
  }

  private async tellStart(at: number, player: string): Promise<void> {
    const { account } = this.game;
    this.startToldFor = player;
    const reply = await request(account, 'POST /api/oferta/inicio', { at });
    if (reply.ok && account.user && account.playerKey === player) account.user.offerStart = reply.offerStart;
  }

  /** The shop shows the same offer at its top. */
  private tellShop(): void {
    this.game.screens.shop.ui.offerNow = entryOf(this.shown);
  }

  private fill(): void {
    const { shown, sheet } = this;
    if (!shown) return;
    const changes = shown.kind === 'day' && shown.offer.odKind !== 'sc';
    const panel = sheet.firstElementChild as HTMLElement;
    redraw(panel, giftHtml(this.viewOf(shown), tr(changes ? 'oferta.changesIn' : 'oferta.endsIn')));
    scanThumbs(panel);
    this.updateOffer();
  }

  private viewOf(shown: Shown): GiftView {
    if (shown.kind === 'pack') return packView(shown.pack, this.storePrice({ id: shown.pack.item }));
    if (shown.kind === 'day') return dayView(shown.offer, this.storePrice(shown.offer));
    return choiceView(this.game.account.owned);
  }

  private press(button: HTMLButtonElement): void {
    const { pack } = button.dataset;
    if (pack) void this.takePack(pack);
    else closeDialog(this.sheet);
    if (button.id === 'gift-go') this.goToShop();
  }

  private goToShop(): void {
    const { game, shown } = this;
    if (shown?.kind === 'day') {
      funnel('odr');
      void openShop(game, shown.offer.id);
    }
    if (shown?.kind !== 'pack') return;
    track(game.account, 'offerOpen');
    funnel('offer');
    void openShop(game, shown.pack.item);
  }

  private async takePack(pack: string): Promise<void> {
    const { game, sheet } = this;
    const free = [...sheet.querySelectorAll<HTMLButtonElement>('[data-pack]:not(:disabled)')];
    for (const button of free) button.disabled = true;
    const error = await this.oferta.choose(pack);
    for (const button of free) button.disabled = false;
    if (error === null) playEscape(game.audio);
    showToast(game.hud, error === null ? trHtml('oferta.packDone') : error || tr('oferta.packFail'));
    this.updateOffer();
    if (this.shown?.kind === 'choice') this.fill();
    else closeDialog(sheet);
  }
}
