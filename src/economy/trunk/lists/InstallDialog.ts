/** Installs a piece on one car for good: choose the car, confirm, done. The server decides, and the record it answers counts. */
import { trunkInstall } from '@/account/api/money/economy';
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { carName } from '@/cars/catalogue/carCatalogue';
import type { TrunkPiece } from '@/cars/owned/ownedItems';
import { ownedForCar } from '@/cars/owned/pageLooks';
import { selectModel } from '@/garage/look/modelSwitch';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { askForContainers } from '../containerWatch';
import type { TrunkController } from '../TrunkController';
import { carsFirstCurrent, closePick, openPickDialog, type PickDialog } from './carPick';
import { catName, pieceArt, pieceName } from './piecesView';
import type { TrunkItem } from './trunkInventory';

registerTexts({
  'cx.tk2.pickT': 'Instalar em qual carro?',
  'cx.tk2.pickHint': 'Vale só no carro escolhido',
  'cx.tk2.has': 'Já tem',
  'cx.tk2.current': 'Carro de agora',
  'cx.tk2.choose': 'Escolher',
  'cx.tk2.noCars': 'Nenhum carro seu para instalar agora.',
  'cx.tk2.confirmT': 'Instalar no {car}?',
  'cx.tk2.confirmTxt': 'Não dá para trocar de carro depois',
  'cx.tk2.confirm': 'Instalar',
  'cx.tk2.back': 'Voltar',
  'cx.tk2.busy': 'Instalando',
  'cx.tk2.doneT': 'Instalada no {car}',
  'cx.tk2.doneTxt': 'Já liberada na Garagem',
  'cx.tk2.close': 'Fechar',
  'cx.tk2.goGarage': 'Ver na Garagem',
  'cx.tk2.fail': 'Não deu para instalar agora. Tente de novo.',
  'cx.tk2.toast': '<strong>{name}</strong> instalada no {car}',
});

/** The garage's tab that shows a piece of each kind; the others stand among the extras. */
const TAB_OF_KIND: Readonly<Record<string, string>> = { rim: 'wheels', paint: 'colors', paintrgb: 'colors' };

/**
 * What view hands to draw for the current step. The confirm and done steps leave out body, since
 * title, hint and actions tell all they need.
 */
interface StepView {
  readonly title: string;
  readonly hint: string;
  readonly body?: Markup;
  readonly actions: Markup;
}

/**
 * Goes from choosing the car to confirming to done, with a way back from confirm to the choice.
 * The step, the car and the error are its whole state, and draw rebuilds the entire card from
 * them, so a change shows after the next draw.
 */
export class InstallDialog {
  private readonly dialog: PickDialog;
  private step: 'car' | 'confirm' | 'done' = 'car';
  private car = '';
  /**
   * Its busy flag locks the dialog: press ignores buttons, leave refuses to close, and view draws
   * the confirm buttons disabled.
   */
  private readonly installing = new OneAtATime();
  private error = '';

  constructor(
    private readonly trunk: TrunkController,
    private readonly piece: TrunkPiece,
  ) {
    this.dialog = openPickDialog(trunk, () => this.leave());
    // The listener sits on the card, which stays for the dialog's whole life, while draw keeps
    // replacing the buttons inside it.
    onClickIn(this.dialog.card, 'button', (button) => this.press(button));
    this.draw();
  }

  /** While the server is asked, there is no way out. */
  private leave(): void {
    // Escape and a press beside the dialog come straight here, past the busy check in press, so it
    // has to be checked here too.
    if (!this.installing.busy) closePick(this.trunk);
  }

  /**
   * A button with data-car is a choice of car and leads to the confirm step; the others tell their
   * purpose in data-act. Whatever is not matched, such as "close", ends in leave.
   */
  private press({ disabled, dataset: { car, act } }: HTMLButtonElement): void {
    if (disabled || this.installing.busy) return;
    if (car) this.show('confirm', car);
    else if (act === 'back') this.show('car');
    else if (act === 'ok') void this.install();
    else if (act === 'garage') this.toGarage();
    else this.leave();
  }

  /**
   * Without a car argument the one chosen before is kept, as install and the way back need it. The
   * error is wiped, so a message meant to be seen must be set after this call.
   */
  private show(step: typeof this.step, car = this.car): void {
    this.step = step;
    this.car = car;
    this.error = '';
    this.draw();
  }

  private draw(): void {
    const { piece, dialog, error } = this;
    const { title, hint, body, actions } = this.view();
    setHtml(
      dialog.card,
      html`<div class="tk-pick-top">${pieceArt(piece)}<div><small>${catName(piece.cat)} · ${pieceName(piece)}</small>
          <h2 id="tk-pick-t">${title}</h2><span class="tag">${hint}</span></div></div>
        ${body}${error && html`<p class="tk-error" role="alert">${error}</p>`}
        <div class="acts">${actions}</div>`,
    );
    // Replacing the markup removed the button that had the focus, so the focus is set anew after
    // each drawing.
    dialog.focusFirst();
  }

  private view(): StepView {
    const car = carName(this.car);
    // The car name worked out above is not used in this step, where no car may have been chosen
    // yet.
    if (this.step === 'car') return this.carChoice();
    if (this.step === 'confirm') {
      const { busy } = this.installing;
      return {
        title: tr('cx.tk2.confirmT', { car }),
        hint: tr('cx.tk2.confirmTxt'),
        actions: html`<button type="button" class="ghost" data-act="back" ${busy && html`disabled`}>${tr('cx.tk2.back')}</button>
          <button type="button" class="primary" data-act="ok" ${busy && html`disabled aria-busy="true"`}>${tr(busy ? 'cx.tk2.busy' : 'cx.tk2.confirm')}</button>`,
      };
    }
    return {
      title: tr('cx.tk2.doneT', { car }),
      hint: tr('cx.tk2.doneTxt'),
      actions: html`<button type="button" class="ghost" data-act="close" id="tk-pick-close">${tr('cx.tk2.close')}</button>
        <button type="button" class="primary" data-act="garage">${tr('cx.tk2.goGarage')}</button>`,
    };
  }

  private carChoice(): StepView {
    const { account } = this.trunk.game;
    const option = ({ id, name, on }: TrunkItem) => {
      // A car that already has this item gets a disabled button, and "Já tem" wins over "Carro de
      // agora" when both would fit.
      const has = ownedForCar(account.owned, id).includes(this.piece.item);
      const state = tr(has ? 'cx.tk2.has' : on ? 'cx.tk2.current' : 'cx.tk2.choose');
      return html`<button type="button" class="btn" data-car="${id}" ${has && html`disabled`}><b translate="no">${name}</b><small>${state}</small></button>`;
    };
    // With no cars at all, the body is a plain sentence and cancelling is the one button left.
    const cars = carsFirstCurrent(this.trunk);
    return {
      title: tr('cx.tk2.pickT'),
      hint: tr('cx.tk2.pickHint'),
      body:
        cars.length > 0 ? html`<div class="tk-cars">${cars.map(option)}</div>` : html`<p>${tr('cx.tk2.noCars')}</p>`,
      actions: html`<button type="button" class="ghost" data-act="close" id="tk-pick-close">${tr('cx.tk.cancel')}</button>`,
    };
  }

  private async install(): Promise<void> {
    const { trunk, piece, car, dialog } = this;
    const { game } = trunk;
    // The confirm step is drawn inside the run, so that view sees it as busy and disables both
    // buttons. The piece and the car were read before the wait, and the request and the toast use
    // the same two.
    const reply = await this.installing.run(() => {
      this.show('confirm');
      return trunkInstall(game.account, piece.id, car);
    });
    // Also when it is refused: another device may have installed the piece.
    void askForContainers(game, true);
    // Closed meanwhile, with the garage or because another account has come.
    if (dialog.life.aborted) return;
    // A missing reply counts as a failure like a refused one, and the dialog's own text steps in
    // when the reply brings no error. This calls draw instead of show, which would wipe the
    // message; by now the run is over, so the buttons can be pressed again for another try.
    if (!reply?.ok) {
      this.error = reply?.error || tr('cx.tk2.fail');
      this.draw();
      return;
    }
    showToast(game.hud, trHtml('cx.tk2.toast', { name: pieceName(piece), car: carName(car) }));
    this.show('done');
  }

  private toGarage(): void {
    const { trunk, car, piece } = this;
    closePick(trunk);
    // The car that got the piece becomes the current one before the garage is shown, so that the
    // tab opens on that car. A "rim" leads to the tab "wheels", a "trail" to "extras".
    if (trunk.game.look.model !== car) selectModel(trunk.game, car);
    trunk.leaveTo(TAB_OF_KIND[piece.cat] ?? 'extras');
  }
}
