/** Which car stands in the garage: the tabs of the packs, the arrows, its name, and whether it may leave. */
import { elById, markActive, onClick, setShown } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { CAR_PACKS } from '@/cars/catalogue/modelIds';
import { carOwned } from '@/cars/owned/carOwnership';
import { itemOwned } from '@/cars/owned/ownedItems';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { selectModel } from '../../look/modelSwitch';
import { modelBeside } from '../../look/neighbours';
import { type ModelPack, modelPackOf, packModels } from '../../modelPacks';
import type { GaragePanel } from '../GaragePanel';
import type { GarageView, PanelPart } from '../panelPart';
import { lockLine } from './lockLine';

/**
 * Paints the header from the view it is given and turns presses on the arrows and pack tabs into a
 * change of model. Presses go through `selectModel` and touch no element here; names, counts,
 * locks and the leave button are written by `paint` alone. `shownPack` links one paint to the
 * next, so the row of tabs scrolls only when the pack has changed, and `close` clears it so that
 * the next opening scrolls again. The pack tabs are collected once, so they must be in the page
 * before this is constructed.
 */
export class ModelHeader implements PanelPart {
  private readonly packRow = elById('model-packs');
  private readonly packTabs = [...this.packRow.querySelectorAll<HTMLElement>('[data-pack]')];
  private readonly scroller = hScroller(this.packRow);
  private shownPack: ModelPack | null = null;

  constructor(private readonly panel: GaragePanel) {
    const { game } = panel;
    onClick('model-prev', () => selectModel(game, modelBeside(game, -1)));
    onClick('model-next', () => selectModel(game, modelBeside(game, 1)));
    for (const tab of this.packTabs) tab.addEventListener('click', () => this.openPack(tab.dataset.pack as ModelPack));
  }

  paint(view: GarageView): void {
    const { model } = view.look;
    const { name, style } = CAR_SPECS[model];
    // Worked out once and shared by the lock line and the leave button, so the two cannot
    // disagree.
    const locked = !carOwned(model, view.rights);
    setText(elById('model-name'), name);
    setText(elById('model-style'), dataText(style));
    this.paintPacks(view);
    this.paintLock(view, locked);
    paintDone(locked);
  }

  close(): void {
    this.shownPack = null;
  }

  private openPack(pack: ModelPack): void {
    const { game, view } = this.panel;
    // Pressing the tab of the current pack keeps the car that stands there instead of jumping to
    // the pack's first.
    if (pack === modelPackOf(view.look.model)) return;
    const models = packModels(pack, view.owned);
    // The rainbow pack opens at the first car the player may use: if only the third and fifth are
    // owned, at the third. Without one, it opens at the first car, as other packs do.
    const own = pack === 'rainbow' ? models.find((model) => carOwned(model, view.rights)) : undefined;
    selectModel(game, own ?? models[0]);
  }

  private paintPacks(view: GarageView): void {
    const { look, owned } = view;
    const shown = modelPackOf(look.model);
    for (const tab of this.packTabs) {
      const pack = tab.dataset.pack as ModelPack;
      const models = packModels(pack, owned);
      // Hiding empty packs also keeps `openPack` from being pressed for a pack that has no first
      // car.
      setShown(tab, models.length > 0);
      markActive(tab, pack === shown);
      tab.classList.toggle('locked', isPackLocked(pack, models, view));
      if (pack !== shown) continue;
      // Counted from one: the car at index 2 of 12 reads "3 / 12".
      setText(elById('model-count'), `${models.indexOf(look.model) + 1} / ${models.length}`);
      // Scrolling at every repaint would pull the row back while the player looks through other
      // packs.
      if (shown !== this.shownPack) this.scroller.reveal(tab, 'smooth');
    }
    this.shownPack = shown;
  }

  private paintLock(view: GarageView, locked: boolean): void {
    const element = elById('model-lock');
    const line = lockLine(view, locked, this.panel.game.account.user);
    setShown(element, line !== null);
    element.classList.toggle('is-locked', locked);
    // The element is reused for each car, so an empty string must wipe the tier of the car before.
    element.dataset.tier = exclusiveTier(view.look.model) ?? '';
    redraw(element, html`${locked && icon('lock')}${line}`);
  }
}

function isPackLocked(pack: ModelPack, models: readonly string[], { vip, owned, rights }: GarageView): boolean {
  if (pack === 'free') return false;
  // In these two packs a single owned car is enough to open the tab; the packs below go by the
  // pack's item or VIP.
  if (pack === 'roleta' || pack === 'rainbow') return !models.some((model) => carOwned(model, rights));
  return !itemOwned(CAR_PACKS[pack].item, vip, owned);
}

/** Leaving with a locked car is no achievement, and its button does not shine. */
function paintDone(locked: boolean): void {
  const done = elById('btn-garage-done');
  done.classList.toggle('ghost', locked);
  done.classList.toggle('primary', !locked);
  done.title = locked ? tr('garh.exitTip') : '';
  setText(done, tr(locked ? 'garh.exit' : 'garh.done'));
}
