/** What a press in any `data-look` container of the panel does: it sets that field, tries it on, or says how to get it. */
import { onClickIn } from '@/base/dom/elements';
import type { CarLook } from '@/cars/look/carLook';
import { factoryExhaustSide } from '@/cars/parts/factoryKits';
import { UNICA } from '@/cars/parts/partSlots';
import { setLook } from '../../look/editLook';
import { startTryOn } from '../../preview/tryOn';
import type { GaragePanel } from '../GaragePanel';

/** A colour picker reports every pixel that it crosses, and each report would rebuild the car. */
const PICKER_REST_MS = 160;

function fieldOf(target: EventTarget | null): keyof CarLook | undefined {
  return (target as Element).closest<HTMLElement>('[data-look]')?.dataset.look as keyof CarLook | undefined;
}

/** Not every exhaust leaves at the back. */
export function poseFor(field: keyof CarLook, value: string, model: string): string {
  if (field !== 'exhaust') return field;
  if (value === 'hood' || value === 'hoodmini') return 'hood';
  return value === 'side' || (value === UNICA && factoryExhaustSide(model)) ? 'exhaustSide' : field;
}

export function bindChoices(panel: GaragePanel): void {
  onClickIn(panel.root, 'button', (button) => {
    const field = fieldOf(button);
    if (field) choose(panel, field, button);
  });
  bindPickers(panel);
}

function choose(panel: GaragePanel, field: keyof CarLook, button: HTMLElement): void {
  const { game } = panel;
  const { value, item = '', how } = button.dataset;
  if (how) panel.say(how, 'warn');
  if (value === undefined) return;
  panel.focus(poseFor(field, value, game.look.model));
  if (button.matches('.locked')) {
    startTryOn(game, field, value, item);
    // The bar that offers the item takes room from the list.
    requestAnimationFrame(() => button.scrollIntoView({ block: 'nearest' }));
  } else setLook(game, field, value);
}

function bindPickers({ root, game }: GaragePanel): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const onColour = ({ target, type }: Event): void => {
    const field = fieldOf(target);
    if (!field || !(target instanceof HTMLInputElement) || target.type !== 'color') return;
    const apply = () => setLook(game, field, target.value.toLowerCase());
    clearTimeout(timer);
    if (type === 'change') apply();
    else timer = setTimeout(apply, PICKER_REST_MS);
  };
  root.addEventListener('input', onColour);
  root.addEventListener('change', onColour);
}
