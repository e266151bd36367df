/** The bar above the garage's foot while a locked choice is on the car: it names it, sells it, or takes it off. */
import { buyWithCoins } from '@/account/api/money/shop';
import { refresh } from '@/account/client/session';
import { onClickIn, setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { itemDisplayName } from '@/cars/owned/lookLocks';
import type { Game } from '@/core/Game';
import { type Currency, gemsHtml, walletAmount } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { loadPrices, priceOf } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { playEscape } from '@/sound/cues/gameCues';
import type { TryOn } from '../GarageState';
import { patchLook } from '../look/editLook';
import type { GaragePanel } from '../panel/GaragePanel';
import type { PanelPart } from '../panel/panelPart';
import { dropTryOn } from './tryOn';
import './tryOn.lazy.css';
import { seeShop, tryOnOffer } from './tryOnOffer';

registerTexts({
  'loja.try.preview': 'Prévia',
  'loja.try.off': 'Tirar',
  'loja.try.buyForGems': 'Comprar por {n} diamantes',
  'loja.try.fail': 'Não deu para comprar agora.',
  'loja.try.bought': 'Comprado: {name} · já está no carro',
});

function nameOf({ name, patch, keys: [key] }: TryOn): string {
  return name || itemDisplayName(key, String(patch[key]));
}

export class TryOnUi implements PanelPart {
  private readonly game: Game;
  private readonly bar: HTMLElement;
  /** The try-on that the bar is about. A purchase and its error belong to that one only. */
  private tried: TryOn | null = null;
  private purchase = new OneAtATime();
  private error = '';
  /** The server has said no, and the shop may know more. */
  private refused = false;

  constructor(private readonly panel: GaragePanel) {
    this.game = panel.game;
    this.bar = mountMarkup(html`<div id="tryon" class="hidden" role="status"></div>`, panel.notes);
    onClickIn(this.bar, 'button', ({ dataset }) => this.press(dataset.does));
  }

  paint(): void {
    const { tryOnState } = this.game.garage;
    if (tryOnState !== this.tried) {
      this.tried = tryOnState;
      this.purchase = new OneAtATime();
      this.error = '';
      this.refused = false;
    }
    setShown(this.bar, tryOnState !== null);
    if (tryOnState) this.show(tryOnState);
  }

  private show(tried: TryOn): void {
    const offer = tryOnOffer(tried.item, priceOf(tried.item), this.game.account.user);
    const { bar } = this;
    const { busy } = this.purchase;
    const isOwned = offer.main.does === 'wear';
    const error = isOwned ? '' : this.error;
    const { main, altGems, notes } = this.refused && !isOwned ? { main: seeShop(), notes: [] } : offer;
    const markup = html`
      <div class="tryon-text">
        <p><span class="kicker">${icon('lock')}${tr('loja.try.preview')}</span>
          <b id="tryon-name">${nameOf(tried)}</b></p>
        <small id="tryon-sub" class="${error && 'bad'}">${error || notes.map((note, nth) => [nth > 0 && ' · ', note])}</small>
      </div>
      <div class="tryon-acts">
        <button type="button" class="ghost" id="tryon-off" data-does="off">${tr('loja.try.off')}</button>
        ${
          altGems &&
          !busy &&
          html`<button type="button" class="btn" id="tryon-alt" data-does="gems"
            aria-label="${tr('loja.try.buyForGems', { n: altGems })}"
            ><small class="or">${tr('loja.cur.or')}</small>${gemsHtml(altGems)}</button>`
        }
        <button type="button" class="primary" id="tryon-main" data-does="${main.does}"
          ${(busy || !main.does) && 'disabled'}>${busy ? tr('loja.buying') : main.label}</button>
      </div>`;
    redraw(bar, markup);
  }

  private press(does: string | undefined): void {
    const { game, tried } = this;
    if (does === 'off') dropTryOn(game);
    if (!tried || this.purchase.busy) return;
    if (does === 'gold' || does === 'gems') void this.buyTryOn(tried, does);
    if (does === 'wear') patchLook(game, tried.patch, tried.keys);
    if (does === 'shop') void openShop(game, tried.item);
  }

  private async buyTryOn(tried: TryOn, currency: Currency): Promise<void> {
    const { game } = this;
    const reply = await this.purchase.run(() => {
      this.error = '';
      this.paint();
      const price = walletAmount(priceOf(tried.item), currency);
      return buyWithCoins(game.account, tried.item, currency, price);
    });
    if (!reply) return;
    // A refusal means that the wallet, the items or the prices on show were out of date.
    if (!reply.ok && !reply.net) {
      void refresh(game.account);
      void loadPrices(game.account);
    }
    if (game.garage.tryOnState !== tried) return;
    if (!reply.ok) return this.fail(reply.error || tr('loja.try.fail'), !reply.net);

    patchLook(game, tried.patch, tried.keys);
    playEscape(game.audio);
    this.panel.say(tr('loja.try.bought', { name: nameOf(tried) }));
  }

  /** After a lost answer the buttons stay: another press asks under the same key. */
  private fail(error: string, refused: boolean): void {
    this.refused = refused;
    this.error = error;
    this.paint();
  }
}
