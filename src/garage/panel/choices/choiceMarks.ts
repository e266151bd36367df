/** Marks the buttons of the look's fields: which one is chosen, which are locked, lent, or not to be seen yet. */
import { markActive, setShown } from '@/base/dom/elements';
import { isOneOf } from '@/base/fields';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCustomColor } from '@/cars/cosmetics/colorTable';
import { ORIGINAL_PAINT } from '@/cars/cosmetics/paints';
import { themeLineOf } from '@/cars/cosmetics/themeLines';
import type { CarLook } from '@/cars/look/carLook';
import { loanLeftFor, loanLeftText } from '@/cars/owned/itemLoans';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import { itemOwned, laserOwned, rimOwned, trailOwned } from '@/cars/owned/ownedItems';
import { factoryPart } from '@/cars/parts/factoryKits';
import { PART_KEYS, partAllowed, UNICA } from '@/cars/parts/partSlots';
import { tr } from '@/shell/text/texts';
import type { GarageView } from '../panelPart';

/** The model's own paint, for as long as the player has not painted over it. */
export function keptFixedPaint({ model, repaint }: CarLook): string | undefined {
  // `repaint` names the model that was painted over, so it counts for that model alone: with
  // `repaint` at kaze, an aero still keeps its fixed paint, if it has one.
  return repaint === model ? undefined : CAR_SPECS[model].fixedPaint;
}

/** The value whose button stands for what the car really wears. */
export function chosenValue(look: CarLook, field: keyof CarLook): string {
  if (field === 'paint' && keptFixedPaint(look)) return ORIGINAL_PAINT;
  // A factory part that this model does not have for the field counts as `stock`, so the stock
  // button lights up.
  return look[field] === UNICA && !factoryPart(look.model, field) ? 'stock' : String(look[field]);
}

/**
 * Parts go by `rights`, the other fields by `vip` and `owned`. The item's id matters only in the
 * last line, for fields without a rule of their own.
 */
function chipOk(field: keyof CarLook, value: string, item: string, { vip, owned, rights }: GarageView): boolean {
  if (isOneOf(field, PART_KEYS)) return partAllowed(field, value, rights);
  if (field === 'rim') return rimOwned(value, vip, owned);
  if (field === 'laser') return laserOwned(value, vip, owned);
  if (field === 'trail') return trailOwned(value, vip, owned);
  // VIP does not open an item that belongs to a theme line; that one has to be owned.
  return itemOwned(item, vip && !themeLineOf(item), owned);
}

/** Paints every `data-look` container under the root. */
export function paintChoices(root: Element, view: GarageView): void {
  for (const container of root.querySelectorAll<HTMLElement>('[data-look]')) {
    const field = container.dataset.look as keyof CarLook;
    const chosen = chosenValue(view.look, field);
    for (const button of container.querySelectorAll<HTMLElement>('button[data-value]')) {
      const { value = '', item, listed } = button.dataset;
      markActive(button, value === chosen);
      // A button without an item can be chosen but is never locked, lent or hidden here.
      if (!item) continue;
      const usable = chipOk(field, value, item, view);
      button.classList.toggle('locked', !usable);
      markLoan(button, usable ? loanLeftFor(item) : 0);
      // `owned` hides the button until the item is usable. Any other non-empty value leaves it to
      // the release rule, so a locked item may still be seen.
      if (listed) setShown(button, listed === 'owned' ? usable : p2ItemShown(item, view.owned));
    }
    markPicker(container, chosen);
  }
}

function markLoan(button: HTMLElement, leftMs: number): void {
  // A button still marked from an earlier paint goes on even with no time left, so that its title
  // and class are put back.
  if (leftMs <= 0 && !button.matches('.is-loan')) return;
  // The first title is kept once. Later paints add the time left to that one, and not to a title
  // that already carries it.
  button.dataset.title ??= button.title;
  const loan = leftMs > 0 ? ` · ${tr('garh.loan', { left: loanLeftText(leftMs) })}` : '';
  button.title = button.dataset.title + loan;
  button.classList.toggle('is-loan', leftMs > 0);
}

function markPicker(container: Element, chosen: string): void {
  const input = container.querySelector<HTMLInputElement>('input[type="color"]');
  const swatch = input?.parentElement;
  if (!input || !swatch) return;
  const mixed = isCustomColor(chosen);
  swatch.classList.toggle('active', mixed);
  // Null removes the property, so a colour mixed earlier does not linger once a listed one is
  // chosen.
  swatch.style.setProperty('--pick', mixed ? chosen : null);
  // While the player mixes, the look lags behind the picker.
  if (mixed && document.activeElement !== input) input.value = chosen;
}
