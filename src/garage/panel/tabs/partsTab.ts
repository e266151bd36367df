/** "Peças": the eight slots of the bodywork with each model's own factory parts, the premium kit and the trial's clock. */
import { setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { basicPartItem } from '@/cars/parts/basicPartItems';
import { basicTrialLeft, basicTrialLeftText } from '@/cars/parts/basicParts';
import { factoryPart } from '@/cars/parts/factoryKits';
import {
  PART_SLOTS,
  type PartKey,
  type PartOption,
  type PartSlot,
  PREMIUM_ITEMS,
  PREMIUM_KIT_ITEM,
  partItemOwned,
  partOption,
  UNICA,
} from '@/cars/parts/partSlots';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText, uniquePartName } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { partIcon } from '../../icons/partIcons';
import { refreshGarage } from '../../look/applyLook';
import { poseFor } from '../choices/choiceInput';
import { chosenValue } from '../choices/choiceMarks';
import { type Chip, changingOption, chipGrid } from '../choices/optionBlocks';
import type { GaragePanel } from '../GaragePanel';
import { OptionStrip, type StripTile } from '../OptionStrip';
import type { GarageView, PanelPart } from '../panelPart';

/** The trial's line is brought up to date this often, and once more just after its end. */
const TRIAL_CLOCK = { everyMs: 30_000, afterEndMs: 50 } as const;

/**
 * The trial line, the strip and the kit card are created in this order and painted together from
 * the same view. Only the strip has a camera pose to give, and only the trial line has something
 * to stop on closing, its timer.
 */
export function mountParts(pane: HTMLElement, panel: GaragePanel): PanelPart {
  pane.classList.add('parts');
  const trial = trialLine(pane, panel);
  const strip = new OptionStrip(pane, panel, tr('garh.partNav'), PART_SLOTS.map(slotTile));
  const parts = [trial, strip, kitCard(pane, panel)];
  return {
    paint(view) {
      for (const part of parts) part.paint(view);
    },
    focus: (view) => strip.focus(view),
    close: trial.close,
  };
}

function slotTile(slot: PartSlot): StripTile {
  const { key } = slot;
  const name = dataText(slot.label);
  // The chips are worked out from the view because the factory part depends on the model, so
  // another car can have one chip more or less in the same slot.
  const grid = ({ look }: GarageView) => chipGrid(key, slotChips(slot, look.model));
  return {
    key,
    name,
    option: changingOption(name, grid, (view) => chosenName(key, view)),
    // The icon goes by chosenValue, as the name does, while the pose below is given the raw value
    // from the look.
    preview: ({ look }) => partIcon(key, chosenValue(look, key)),
    focus: ({ look }) => poseFor(key, look[key], look.model),
  };
}

function chosenName(key: PartKey, { look }: GarageView): string {
  const value = chosenValue(look, key);
  // Stays false for any value but UNICA. With UNICA on a model that has no factory part in this
  // slot, the name is looked up among the ordinary options, and an unknown value ends as empty
  // text.
  const own = value === UNICA && factoryPart(look.model, key);
  return own ? uniquePartName(own.name) : dataText(partOption(key, value)?.name ?? '');
}

/** The model's factory part stands right after the stock one. */
function slotChips({ key, options }: PartSlot, model: string): Chip[] {
  const chips = options.map((option) => optionChip(key, option));
  const own = factoryPart(model, key);
  if (!own) return chips;
  const title = tr('uq.exclTitle', { name: uniquePartName(own.name) });
  // The first option must be the stock one, since the factory part is slipped in behind it:
  // options a, b, c become a, UNICA, b, c.
  return [
    chips[0],
    { value: UNICA, name: uniquePartName(own.short), title, icon: partIcon(key, UNICA) },
    ...chips.slice(1),
  ];
}

function optionChip(key: PartKey, { id, item, premium, name: ownName }: PartOption): Chip {
  const name = dataText(ownName);
  const chip = { value: id, name, icon: partIcon(key, id) };
  // A premium option is sold as the whole kit, so its chip carries the kit's item whatever item
  // the option itself has. This test therefore comes before the one for a single item.
  if (premium) return { ...chip, item: PREMIUM_KIT_ITEM, title: name + tr('garh.tipKit'), className: 'part-premium' };
  // An option with an item of its own gets the shop's hint in its title. The rest take their item
  // from basicPartItem and have no title.
  return item ? { ...chip, item, title: name + tr('garh.tipShopVip') } : { ...chip, item: basicPartItem(key, id) };
}

/** The shop shows the whole kit on the car. */
function kitCard(pane: HTMLElement, panel: GaragePanel): PanelPart {
  const card = mountMarkup(
    html`<button type="button" class="row kit-card">${partIcon('hood', 'blower')}
      <span>${tr('garh.kit')}<small></small></span><b></b></button>`,
    pane,
  );
  card.addEventListener('click', () => {
    panel.focus('hood');
    // Ownership is read from the class that the last paint set. With the whole kit owned, a tap
    // just moves the camera to the hood.
    if (!card.matches('.is-owned')) void openShop(panel.game, PREMIUM_KIT_ITEM);
  });
  return {
    paint({ vip, owned }) {
      // One missing piece is enough for the card to go on offering the kit.
      const has = PREMIUM_ITEMS.every((item) => partItemOwned(item, vip, owned));
      card.classList.toggle('is-owned', has);
      setText(within(card, 'small'), tr(has ? 'garh.kitOwned' : 'garh.kitSee'));
      setText(within(card, 'b'), tr(has ? 'garh.kitYours' : 'garh.kitGo'));
    },
  };
}

function trialLine(pane: HTMLElement, { game }: GaragePanel): PanelPart {
  const line = mountMarkup(html`<p class="kicker basic-trial" role="status"></p>`, pane);
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    paint({ vip }) {
      // With the switch off or for a VIP the time left counts as 0, which hides the line and sets
      // no timer.
      const leftMs = switchOn('pecasBasicas') && !vip ? basicTrialLeft() : 0;
      setShown(line, leftMs > 0);
      // This comes before the early return. Paint runs after every change, so timers would
      // otherwise pile up, and one would still fire after the player became a VIP.
      clearTimeout(timer);
      if (leftMs === 0) return;
      setText(line, tr('garh.trial', { left: basicTrialLeftText(leftMs) }));
      // The timer fires once, and a later paint has to set the next. With 90,000 ms left it waits
      // 30,000; with 12,000 left it waits 12,050, so that the refresh falls just after the end.
      timer = setTimeout(() => refreshGarage(game), Math.min(leftMs + TRIAL_CLOCK.afterEndMs, TRIAL_CLOCK.everyMs));
    },
    // Without this the pending timer would still refresh the garage after the tab has gone.
    close: () => clearTimeout(timer),
  };
}
