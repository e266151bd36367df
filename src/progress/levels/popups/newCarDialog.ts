/** Tells of the cars that a new level has opened, and puts the player into the best of them. */
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { CAR_SPECS, carName } from '@/cars/catalogue/carCatalogue';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import type { Game } from '@/core/Game';
import { selectModel } from '@/garage/look/modelSwitch';
import { type NextCar, nextLevelCar } from '@/progress/levels/levelCars';
import { nextCarHtml } from '@/progress/levels/levelTexts';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import './newCar.lazy.css';

/** A picture that has not come by then leaves no hole. */
const PICTURE_MS = 3000;

/**
 * The last model is taken for the best, so callers must pass the list with the best at its end. Of
 * three models the third is pictured and offered, and the first two are only named. An empty list
 * shows nothing.
 */
export function showNewCarsByLevel(game: Game, models: readonly string[]): void {
  const best = models.at(-1);
  if (!best) return;
  // Two dialogs at once would share their ids, so the earlier one goes first.
  document.getElementById('pcnew')?.remove();
  const root = mountMarkup(dialogHtml(best, models.slice(0, -1), nextLevelCar(game.account.user?.pc)));
  const close = () => dropDialog(root);
  openDialog(root, { onEscape: close, onBackdrop: close, isOwn: true });
  onClickIn(root, 'button', ({ id }) => {
    // Each button closes the dialog, and only then does the one for using the car switch the
    // model.
    close();
    if (id === 'pcnew-use') selectModel(game, best);
  });
  // Works on the mounted elements, so it has to follow mountMarkup.
  scanThumbs(root);
  // The timer is not cancelled by closing. It holds this dialog's own root, so it cannot touch a
  // later dialog with the same id.
  setTimeout(() => root.querySelector('.pcnew-pic')?.classList.add('is-noshot'), PICTURE_MS);
}

function dialogHtml(best: string, others: readonly string[], next: NextCar | undefined): Markup {
  // With a single model this is an empty string, which leaves out the paragraph of further cars
  // below; the heading then uses the text for one car.
  const names = others.map(carName).join(', ');
  // A model that has no entry in CAR_SPECS gets an empty style instead of an error.
  return html`<div class="support hidden pcnew" id="pcnew">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="pcnew-t">
      <header><p class="kicker">${tr('nivel.pc.k')}</p>
      <h2 id="pcnew-t">${tr(others.length > 0 ? 'nivel.pc.newN' : 'nivel.pc.new1')}</h2></header>
      ${thumbHtml(thumbAttr({ model: best }), 'pcnew-pic')}
      <p class="pcnew-car"><b translate="no">${carName(best)}</b> <small>${dataText(CAR_SPECS[best]?.style ?? '')}</small></p>
      ${names && html`<p>${tr('nivel.pc.also', { names })}</p>`}
      ${nextCarHtml(next, 'nivel.pc.nextB')}
      <div class="acts">
        <button type="button" class="ghost" id="pcnew-close">${tr('nivel.up.close')}</button>
        <button type="button" class="primary" id="pcnew-use">${tr('nivel.pc.use')}</button>
      </div>
    </div>
  </div>`;
}
