/** The small dialog in which the trunk asks for one of the player's cars. Only one is open at a time. */
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { within } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts } from '@/shell/text/texts';
import type { TrunkController } from '../TrunkController';
import { sectionItems, type TrunkItem } from './trunkInventory';

registerTexts({ 'cx.tk.current': 'Carro de agora', 'cx.tk.cancel': 'Cancelar' });

const FOCUS_ORDER = ['[data-car]', '.acts .primary', '.acts button'];

export interface PickDialog {
  readonly card: HTMLElement;
  /** Aborts when the dialog closes. */
  readonly life: AbortSignal;
  /** The first car that can be chosen gets the focus, or else the way on, or else the way out. */
  focusFirst(): void;
}

export function carsFirstCurrent({ inv }: TrunkController): TrunkItem[] {
  const cars = sectionItems(inv, 'cars');
  return [...cars.filter(({ on }) => on), ...cars.filter(({ on }) => !on)];
}

/** @param leave is what Escape and a press beside the dialog do */
export function openPickDialog(trunk: TrunkController, leave: () => void): PickDialog {
  closePick(trunk);
  const root = mountMarkup(html`<div class="support hidden tk-pick">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="tk-pick-t"></div></div>`);
  trunk.pick = root;
  const card = within(root, '.dialog');
  const life = openDialog(root, { onEscape: leave, onBackdrop: leave });
  return {
    card,
    life,
    focusFirst() {
      const first = FOCUS_ORDER.map((selector) => card.querySelector<HTMLElement>(`${selector}:not(:disabled)`));
      first.find((button) => button !== null)?.focus({ preventScroll: true });
    },
  };
}

export function closePick(trunk: TrunkController): void {
  const { pick } = trunk;
  trunk.pick = null;
  dropDialog(pick);
}
