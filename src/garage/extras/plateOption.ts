/** The licence plate: its style, and seven characters of the player's own. */
import { onSubmit, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { findById } from '@/cars/cosmetics/colorTable';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { normalizePlate, PLATE_LENGTH, PLATE_STYLES } from '@/cars/look/plateText';
import { itemOwned } from '@/cars/owned/ownedItems';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { setLook } from '../look/editLook';
import { letteringBlocked } from '../look/lettering';
import { chipGrid, choiceOption } from '../panel/choices/optionBlocks';
import type { GaragePanel } from '../panel/GaragePanel';
import type { GarageView, PanelOption } from '../panel/panelPart';

/**
 * One item covers both the styles beyond the default and the player's own text.
 */
const PLATE_ITEM = 'plate:custom';

/**
 * The submit handler and the button's label both ask this, so the word on the button matches what
 * a press does.
 */
export const ownsPlate = ({ vip, owned }: GarageView): boolean => itemOwned(PLATE_ITEM, vip, owned);

/**
 * The style is chosen by chips and the text by a form. Both sit in one option, whose own `paint`
 * is wrapped below so that the form is kept up to date as well.
 */
export function plateOption(panel: GaragePanel): PanelOption {
  // The default style has a null item, while the other styles ask for the plate item.
  const chips = PLATE_STYLES.map(({ id, name }) => ({
    value: id,
    name: dataText(name),
    icon: html`<i class="mini-plate is-${id}" aria-hidden="true" translate="no">ABC 123</i>`,
    item: id === LOOK_DEFAULTS.plateStyle ? null : PLATE_ITEM,
  }));
  const form = html`<form class="plate-form">
      <input class="field" maxlength="${PLATE_LENGTH}" placeholder="${tr('garh.plateText')}" aria-label="${tr('garh.plateText')}"
        autocomplete="off" autocapitalize="characters" spellcheck="false" enterkeyhint="done">
      <button class="btn"></button>
    </form><p class="opt-hint plate-hint" role="status"></p>`;
  const { root, paint } = choiceOption(tr('xg.i.plate'), [chipGrid('plateStyle', chips), form], ({ look }) =>
    plateName(look),
  );
  const input = within<HTMLInputElement>(root, 'input');
  input.addEventListener('focus', () => panel.focus('plateText'));
  input.addEventListener('input', () => tidyWhileTyping(input));
  // Ownership is read from the panel at the moment of the press, since it may have changed after
  // the form was built. Without the item the shop opens and the typed text is left alone. The text
  // is normalized once more here because typing may leave a space at its end.
  onSubmit(within(root, 'form'), () => {
    if (!ownsPlate(panel.view)) return void openShop(panel.game, PLATE_ITEM);
    input.value = normalizePlate(input.value);
    applyText(panel, input.value, within(root, '.plate-hint'));
  });
  return {
    root,
    paint(view) {
      paint(view);
      // A repaint may come while the player is typing, and would then replace the unfinished text
      // with the stored one.
      if (document.activeElement !== input) input.value = view.look.plateText;
      setText(within(root, 'form button'), tr(ownsPlate(view) ? 'garh.apply' : 'garh.unlock'));
    },
  };
}

/**
 * With the text "JOAO 7" this gives the style's name, a dot and "JOAO 7". Without a text, the
 * default style gets a wording of its own and the others show just their name.
 */
function plateName({ plateStyle, plateText }: CarLook): string {
  const style = dataText(findById(PLATE_STYLES, plateStyle)?.name ?? '');
  if (plateText) return `${style} · ${plateText}`;
  return plateStyle === LOOK_DEFAULTS.plateStyle ? tr('garh.plateDefault') : style;
}

/** A space at the end stays: another word may follow it. */
function tidyWhileTyping(input: HTMLInputElement): void {
  // For "joão" the tidied "JOAO" differs and is written back. For "JOAO " it equals the trimmed
  // value, so the field is not touched and the caret stays put.
  const tidy = normalizePlate(input.value);
  if (tidy !== input.value.trimEnd()) input.value = tidy;
}

/**
 * An empty text skips the word check and clears the plate. A refused one changes the hint alone,
 * and the look keeps the text it had. The `bad` mark is toggled on each call, so an accepted text
 * removes it again.
 */
function applyText({ game }: GaragePanel, text: string, hint: HTMLElement): void {
  const refused = text !== '' && letteringBlocked(text);
  hint.classList.toggle('bad', refused);
  if (refused) {
    setText(hint, tr('garh.plateBad'));
  } else {
    setText(hint, tr(text ? 'garh.plateOk' : 'garh.plateStd'));
    setLook(game, 'plateText', text);
  }
}
