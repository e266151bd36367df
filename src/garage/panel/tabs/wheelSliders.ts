/** The spacer and the camber. While a slider is dragged the wheels are only moved; the car is rebuilt when it is let go. */
import { setShown, within } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { CarLook } from '@/cars/look/carLook';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import {
  CAMBER_STEPS,
  camberInset,
  MAX_OFFSET_STEP,
  maxCamber,
  offsetAmount,
  wheelSpacer,
} from '@/cars/wheels/wheelFit';
import { previewCamber, previewSpacer } from '@/player/model/wheelPreview';
import { fmtNumber } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { chooseExtra, lockHint, markLocked } from '../../extras/soldExtras';
import { setLook } from '../../look/editLook';
import { followDrag } from '../choices/followDrag';
import {
  markPicked,
  onPick,
  optionBlock,
  ownSegments,
  pickButtons,
  setOptionValue,
  setSlider,
  slider,
} from '../choices/optionBlocks';
import type { GaragePanel } from '../GaragePanel';
import type { StripTile } from '../OptionStrip';
import type { GarageView } from '../panelPart';

/** Where the builder puts a wheel: this far inside the body's side, and a little further out on a lowered car. */
const WHEEL_INSET_M = { stock: 0.035, low: 0.01 } as const;
/**
 * The slider's scale ends at mostDegrees on every car. What a given car can take comes from
 * camberLimit and is applied separately.
 */
const CAMBER = { item: 'perso:camber', mostDegrees: 10 } as const;

export const wordPreview = (word: string): Markup => html`<b class="gsel-val">${word}</b>`;

function measuresOf({ model }: CarLook) {
  // A model that names no tyre width gets the default one, so the sums below have a number to work
  // with.
  const { width, wheelR, tireWidth = SPEC_DEFAULTS.tireWidth } = CAR_SPECS[model];
  return { width, wheelR, tireWidth };
}

/** For each side, to half a centimetre. */
function spacerCm(look: CarLook, offset: number): string {
  const { width, tireWidth } = measuresOf(look);
  // The middle argument is the distance from the car's centre line to the wheel. With a width of
  // 1.8 m and a tyre of 0.2 m that is 0.8 - 0.035 = 0.765 m, or 0.79 m on a lowered car.
  const roomM = wheelSpacer(width, (width - tireWidth) / 2 - WHEEL_INSET_M[look.stance], tireWidth);
  // Metres times 200 are half centimetres, rounded and then halved: 0.023 m gives 4.6, rounded to
  // 5, shown as 2.5 cm.
  return fmtNumber(Math.round(offsetAmount(offset, roomM) * 200) / 2);
}

export function spacerTile(panel: GaragePanel): StripTile {
  const { game } = panel;
  const name = tr('garh.offset');
  const root = optionBlock(name, slider(name, MAX_OFFSET_STEP));
  const input = within<HTMLInputElement>(root, 'input');
  // The offset is passed in apart from the look, because during a drag the look still holds the
  // old value.
  const show = (look: CarLook, offset: number): void => {
    setSlider(input, offset);
    setOptionValue(root, offset > 0 ? tr('garh.spacer', { cm: spacerCm(look, offset) }) : tr('garh.stock'));
  };
  const drag = followDrag(input, {
    move(offset) {
      panel.focus('offset');
      // There may be no model on show; the slider and its text still follow the drag then.
      if (game.player.model) previewSpacer(game.player.model, offset);
      show(game.look, offset);
    },
    // The look is written here and not in move, so a whole drag makes one change.
    release: (offset) => setLook(game, 'offset', offset),
  });
  // While the slider is held, the option's paint leaves it alone; a repaint in the middle of a
  // drag would throw it back to the saved offset.
  return {
    key: 'offset',
    name,
    option: { root, paint: ({ look }) => drag.held || show(look, look.offset) },
    preview: ({ look }) => wordPreview(look.offset > 0 ? `+${spacerCm(look, look.offset)} cm` : tr('garh.stock')),
  };
}

function camberLimit(look: CarLook): number {
  const { wheelR, tireWidth } = measuresOf(look);
  // The limit depends on the stance as well as the wheel, so lowering or raising the car can
  // change it.
  return maxCamber(wheelR, tireWidth, look.stance === 'low');
}

const camberText = (degrees: number): string => (degrees > 0 ? tr('p2.cb.deg', { n: degrees }) : tr('p2.cb.straight'));
/**
 * A look without a camber counts as 0. A saved value above the car's limit is cut for display
 * alone: with 8 saved and a limit of 5 this gives 5, and the look keeps its 8.
 */
const shownCamber = (look: CarLook): number => Math.min(look.cb ?? 0, camberLimit(look));

export function camberTile(panel: GaragePanel): StripTile {
  const { game } = panel;
  const name = tr('p2.cb.title');
  const steps = CAMBER_STEPS.map((degrees) => [degrees, camberText(degrees)] as const);
  const root = optionBlock(name, [
    ownSegments('step', steps),
    slider(tr('p2.cb.aria'), CAMBER.mostDegrees),
    html`<p class="kicker"></p><p class="opt-hint">${tr('p2.cb.hint')}</p>${lockHint()}`,
  ]);
  const input = within<HTMLInputElement>(root, 'input');
  const show = (degrees: number): void => {
    setSlider(input, degrees);
    setOptionValue(root, camberText(degrees));
  };
  // The step buttons and the released slider both end here, so both go through chooseExtra with
  // the same item. Zero degrees is stored as undefined, which shownCamber reads back as 0.
  const setCamber = (degrees: number): void => {
    panel.focus('camber');
    chooseExtra(panel, { field: 'cb', value: degrees || undefined, item: CAMBER.item, name });
  };
  const drag = followDrag(input, {
    move(wanted) {
      // The slider reaches further than some cars allow. With a limit of 6, a pull to 9 previews
      // 6, and show puts the slider back to 6.
      const degrees = Math.min(wanted, camberLimit(game.look));
      const { wheelR, tireWidth } = measuresOf(game.look);
      panel.focus('camber');
      if (game.player.model) previewCamber(game.player.model, degrees, camberInset(degrees, wheelR, tireWidth));
      show(degrees);
    },
    release: setCamber,
  });
  onPick(root, 'step', (degrees) => setCamber(Number(degrees)));

  // Used by this tile's own paint and also handed over with the tile, so that both give the same
  // answer.
  const locked = ({ owned }: GarageView) => !owned.includes(CAMBER.item);
  function paint(view: GarageView): void {
    const { look, owned } = view;
    const limit = camberLimit(look);
    setShown(root, p2ItemShown(CAMBER.item, owned));
    markLocked(root, locked(view));
    markPicked(root, 'step', look.cb ?? 0);
    // A step equal to the limit can still be picked: with a limit of 5, step 5 is enabled and
    // anything above it is not. This is redone at each paint because the limit changes with the
    // car.
    for (const step of pickButtons(root, 'step')) step.disabled = Number(step.dataset.value) > limit;
    setText(within(root, '.kicker'), tr('p2.cb.max', { n: limit }));
    // As with the spacer, a repaint must not move a slider that is being dragged.
    if (!drag.held) show(shownCamber(look));
  }
  return {
    key: 'camber',
    name,
    option: { root, paint },
    locked,
    preview: ({ look }) => wordPreview(camberText(shownCamber(look))),
  };
}
