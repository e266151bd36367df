/** What a press in the classic list does: a part goes onto a chosen car, a row is used or leads to its screen. */
import { html, setHtml } from '@/base/dom/html';
import { setLook } from '@/garage/look/editLook';
import { selectModel } from '@/garage/look/modelSwitch';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import type { TrunkController } from '../TrunkController';
import { carsFirstCurrent, closePick, openPickDialog } from './carPick';
import type { OwnedPart } from './ownedParts';
import { sectionItems, type TrunkItem } from './trunkInventory';

registerTexts({
  'cx.tk.pickHint': 'Escolha o carro para colocar a peça. Ela continua sua e serve em todos.',
  'cx.tk.already': 'Já está nele',
  'cx.tk.put': 'Colocar',
  'cx.tk.onCar': 'no {car}',
  'cx.tk.onYourCar': 'no seu carro',
});

/** Asks which car gets the part. */
export function openPick(trunk: TrunkController, index: number): void {
  // The number comes from the card's data-part. If no part stands at that place, no dialog opens.
  const part = trunk.parts[index];
  if (!part) return;
  const cars = carsFirstCurrent(trunk);
  // There are three cases: the current car that wears the part says it is already there, the
  // current car without it is marked as the current one, and any other car offers to put it on.
  const stateOf = ({ on }: TrunkItem) => tr(on ? (part.on ? 'cx.tk.already' : 'cx.tk.current') : 'cx.tk.put');
  // Nothing here waits for the server, so unlike the install dialog this one can be left at any
  // moment.
  const dialog = openPickDialog(trunk, () => closePick(trunk));
  setHtml(
    dialog.card,
    html`<div class="tk-pick-top"><span class="pic"><img src="${shopImageUrl(part.picture)}" alt=""></span>
        <div><small>${part.group}</small><h2 id="tk-pick-t">${part.name}</h2></div></div>
      <p>${tr('cx.tk.pickHint')}</p>
      <div class="tk-cars">${cars.map(
        (car) => html`<button type="button" class="btn" data-car="${car.id}" ${car.on && part.on && html`disabled`}>
          <b translate="no">${car.name}</b><small>${stateOf(car)}</small></button>`,
      )}</div>
      <div class="acts"><button type="button" class="ghost" data-pick-x id="tk-pick-close">${tr('cx.tk.cancel')}</button></div>`,
  );
  // When the current car already wears the part its button is disabled, and the focus goes to the
  // next car. With no other car it lands on the cancel button, as this dialog has no primary one.
  dialog.focusFirst();
  dialog.card.addEventListener('click', ({ target }) => {
    // A press often hits the name or the small text inside a button, so the car is looked for from
    // there upwards.
    const car = (target as Element).closest<HTMLElement>('[data-car]')?.dataset.car;
    if (car) putPart(trunk, part, car);
    else if ((target as Element).closest('[data-pick-x]')) closePick(trunk);
  });
}

/** The part stays usable on every car; only the chosen one wears it. */
function putPart(trunk: TrunkController, { key, value, name }: OwnedPart, car: string): void {
  const { game } = trunk;
  // The name serves the toast alone; if the inventory does not list the car, its id stands in.
  const carName = sectionItems(trunk.inv, 'cars').find(({ id }) => id === car)?.name;
  closePick(trunk);
  // The order matters: setLook is not told which car is meant, so the chosen one must be the
  // current car first, or the part would go onto the car that stood there before.
  if (game.look.model !== car) selectModel(game, car);
  setLook(game, key, value);
  showToast(game.hud, html`<strong>${name}</strong> ${tr('cx.tk.onCar', { car: carName ?? car })}`);
  // Drawn again after the look has changed, since the mark for "on the car" depends on it.
  trunk.renderList();
}

/**
 * Finds the item again by section and row number, as rowHtml wrote them, and does nothing if it is
 * gone. A look is put on and the player stays in the trunk; all the other kinds leave it.
 */
export function useRow(trunk: TrunkController, section: string, index: number): void {
  const item = sectionItems(trunk.inv, section)[index];
  if (!item) return;
  const { game } = trunk;
  const { use } = item;
  switch (use.t) {
    case 'look':
      setLook(game, use.key, use.value);
      showToast(game.hud, `${item.name} ${tr('cx.tk.onYourCar')}`);
      trunk.renderList();
      break;
    case 'model':
      selectModel(game, use.id);
      trunk.leaveTo();
      break;
    case 'tab':
      trunk.leaveTo(use.tab);
      break;
    case 'perf':
      // The tab's name says nothing about a car, so the tuned car is selected before its tab is
      // opened.
      selectModel(game, use.model);
      trunk.leaveTo('perf');
      break;
    case 'tags':
      trunk.leaveTo();
      void game.commands.openAccount();
  }
}
