/** "Som": the garage's tab of sound parts. Every one of them is heard or seen at a tap, owned or not. */
import { markActive, onClickIn } from '@/base/dom/elements';
import { redraw } from '@/base/dom/redraw';
import { KIT_SLOT, setSoundKitColor, soundKitByItem } from '@/cars/look/soundKits';
import { engineKitOf, engineKitOwned } from '@/cars/upgrades/engineKit';
import { switchOn } from '@/shell/launch/launchSwitches';
import { openShop } from '@/shop/shopEntrance';
import { setLook } from '../look/editLook';
import { poseFor } from '../panel/choices/choiceInput';
import type { GaragePanel } from '../panel/GaragePanel';
import type { GarageView, PanelPart } from '../panel/panelPart';
import { dropTryOn } from '../preview/tryOn';
import { stopEcuDemo } from './ecuDemo';
import './som.lazy.css';
import { somMarkup } from './somMarkup';
import { KIT_BIT, listenTo, pickPart, switchKitPart, tryPart, withSlot } from './soundEdits';

/**
 * As strings, because openSec comes from a button's dataset.
 */
const UNDER_THE_BONNET = [KIT_SLOT.filter, KIT_SLOT.turbo].map(String);

export class SomPanel implements PanelPart {
  /**
   * Empty until a tile is tapped; showSection then falls back to the first section.
   */
  private openSec = '';

  constructor(
    private readonly root: HTMLElement,
    private readonly panel: GaragePanel,
  ) {
    root.classList.add('e2-panel');
    // Both listeners sit on the root itself, so they outlive each redraw of its contents.
    onClickIn(root, 'button', (button) => this.onTap(button));
    root.addEventListener('change', ({ target }) => this.onChange(target as HTMLInputElement));
  }

  /** Shows the player's own look: a part that is only tried on is not "Equipado". */
  paint({ owned }: GarageView): void {
    const { look } = this.panel.game;
    const kit = engineKitOwned() ? engineKitOf(look) : null;
    this.root.classList.toggle('e2-grade', switchOn('perso2'));
    redraw(this.root, somMarkup({ sx: look.sx, sxc: look.sxc, owned, kit }, switchOn('perso2')));
    // The markup is not told which section is open, so that is put back after every redraw.
    this.showSection();
  }

  focus({ look }: GarageView): string {
    return UNDER_THE_BONNET.includes(this.openSec) ? 'hood' : poseFor('exhaust', look.exhaust, look.model);
  }

  close(): void {
    // Without this a chip could stay marked, and its next tap would open the shop instead of
    // playing the part.
    this.markTrying(null);
    stopEcuDemo(this.panel.game);
  }

  /** The exhaust's section goes with the engine kit, and the first one takes its place. */
  private showSection(): void {
    const sections = [...this.root.querySelectorAll<HTMLElement>('[data-section]')];
    // The fallback leaves openSec as it was, so the chosen section returns once its markup does.
    const open = sections.find(({ dataset }) => dataset.section === this.openSec) ?? sections[0];
    for (const section of sections) section.classList.toggle('e2-hide', section !== open);
    for (const tile of this.root.querySelectorAll<HTMLElement>('[data-sec]')) {
      markActive(tile, tile.dataset.sec === open.dataset.section);
    }
  }

  private pickSec(id: string): void {
    // Set first, since showSection and focus both read it.
    this.openSec = id;
    this.markTrying(null);
    this.showSection();
    this.panel.focus(this.focus(this.panel.view));
  }

  /**
   * The class is the only record of a first tap, and clearing the old chip first keeps it on one
   * chip at most.
   */
  private markTrying(chip: Element | null): void {
    this.root.querySelector('.trying')?.classList.remove('trying');
    chip?.classList.add('trying');
  }

  private onTap(button: HTMLElement): void {
    const { game } = this.panel;
    const { sec, k3, on, ouvir, cor, c = '' } = button.dataset;
    // The order matters: listening comes before the locked test, so it works on parts not owned,
    // and fitting comes last, so a locked part never reaches it. The dataset values are strings,
    // so '0' in cor or k3 still counts as present.
    if (sec) this.pickSec(sec);
    else if (ouvir) listenTo(game, ouvir);
    else if (cor)
      setLook(game, 'sxc', setSoundKitColor(game.look.sxc, cor === '0' ? 'filter' : 'turbo', c) || undefined);
    else if (button.matches('.locked')) this.tapLocked(button);
    else {
      this.markTrying(null);
      if (k3) switchKitPart(game, Number(k3), on === '1');
      else pickPart(game, Number(button.dataset.slot), button.dataset.code ?? '');
    }
  }

  /** The first tap plays it, the second opens it in the shop. */
  private tapLocked(chip: HTMLElement): void {
    const { game } = this.panel;
    const part = soundKitByItem(chip.dataset.item ?? '');
    if (!part) return;
    const { slot, code, item } = part;
    // Tapping another locked chip moves the mark, so that one also plays before it leads to the
    // shop.
    if (chip.matches('.trying')) {
      void openShop(game, item);
      return;
    }
    // Ends a try-on begun elsewhere in the garage, which puts the car back to its panel look
    // before the part is tried.
    dropTryOn(game);
    this.markTrying(chip);
    tryPart(game, slot, code);
  }

  /**
   * A slider fires change when it is let go, not along the drag, so the look is edited once. Any
   * other input is taken as the switch of the fx bit.
   */
  private onChange({ type, value, checked }: HTMLInputElement): void {
    const { game } = this.panel;
    if (type === 'range') setLook(game, 'sx', withSlot(game, KIT_SLOT.turboLevel, value));
    else switchKitPart(game, KIT_BIT.fx, checked);
  }
}
