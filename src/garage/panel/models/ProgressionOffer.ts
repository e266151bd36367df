/** How a locked car is opened: bought ahead of the level that it waits for, or in the shop. */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { carName } from '@/cars/catalogue/carCatalogue';
import { isProgLocked, type Progression, progEntry } from '@/cars/owned/carProgression';
import { gemsHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { refreshGarage } from '../../look/applyLook';
import { onProgUnlock } from '../../look/progUnlock';
import { modelPackOf } from '../../modelPacks';
import type { GaragePanel } from '../GaragePanel';
import type { GarageView, PanelPart } from '../panelPart';
import { type CarSale, carSale } from './carSale';

/**
 * Offers one button for a locked car and a banner for the pack's cars that still wait for a level.
 * `paint` decides what the button means and leaves it in `sale` and `progArm`; `press` acts on
 * that state, so it relies on a paint having run for the current car. A sale opens the shop at
 * once, while a level unlock needs two presses on the same model, the first of which only changes
 * the label.
 */
const LOCK = icon('lock');

export class ProgressionOffer implements PanelPart {
  private readonly banner = elById('prog-banner');
  private readonly button = elById<HTMLButtonElement>('btn-garage-unlock');
  /** The model that a first press has named. Only the second one pays. */
  private progArm = '';
  private sale: CarSale | null = null;

  constructor(private readonly panel: GaragePanel) {
    this.button.addEventListener('click', () => void this.press());
  }

  paint(view: GarageView): void {
    const { look, owned } = view;
    const { model } = look;
    const progression = this.panel.game.account.user?.pc;
    const pack = modelPackOf(model);
    // One waiting car in the pack is enough, even if the car on show is already open.
    const waiting = progression?.cars.some((car) => !car.ok && modelPackOf(car.m) === pack) ?? false;
    setShown(this.banner, waiting);
    if (progression && waiting) redraw(this.banner, bannerText(progression));

    // Moving to another car withdraws the first press, so coming back needs two presses again.
    if (this.progArm !== model) this.progArm = '';
    const car = isProgLocked(model, owned) ? progEntry(progression, model) : null;
    // The level unlock comes first; the shop is considered only without one, so the button never
    // has both meanings.
    this.sale = car ? null : carSale(view);
    setShown(this.button, car !== null || this.sale !== null);
    const label = this.progArm ? tr('garh.payAgain') : [LOCK, tr('garh.unlockNow')];
    if (car) redraw(this.button, html`${label} ${gemsHtml(car.g)}`);
    else if (this.sale) redraw(this.button, html`${LOCK}${this.sale.label}`);
  }

  close(): void {
    this.progArm = '';
  }

  private async press(): Promise<void> {
    const { game } = this.panel;
    if (this.sale) return openShop(game, this.sale.target);
    const { model } = game.look;
    const confirmed = this.progArm === model;
    // Cleared before the payment starts, so a further press would have to name the car again.
    this.progArm = confirmed ? '' : model;
    // Repaints after `progArm` has changed, which brings the "pay again" label or takes it away.
    refreshGarage(game);
    if (!confirmed) return;

    // Disabled until the unlock has settled, so a quick third press cannot start a second one.
    this.button.disabled = true;
    await onProgUnlock(game, model);
    this.button.disabled = false;
  }
}

function bannerText({ next }: Progression): Markup {
  const nextCar = next && tr('garh.progNext', { n: next.l, name: carName(next.m) });
  return html`${icon('go')}${tr('garh.progBanner')} <b>${nextCar}</b>`;
}
