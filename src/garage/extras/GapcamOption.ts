/** The camera on its pole: whether it is on the car, how long and how steep the pole is, where it stands, and its skin. */
import { setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import {
  GAPCAM_DEFAULT,
  GAPCAM_THEMES,
  type Gapcam,
  gapcamArmAngle,
  gapcamArmLength,
  gapcamCode,
  gapcamTheme,
  hasGapcam,
  parseGapcam,
} from '@/cars/look/accessoryCodes';
import type { CarLook } from '@/cars/look/carLook';
import { bindingsOf } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { setLook as wearLook } from '@/player/model/carModelSlot';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDec1 } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { gemsFor } from '@/shop/prices';
import { openShop } from '@/shop/shopEntrance';
import { setLook } from '../look/editLook';
import { followDrag } from '../panel/choices/followDrag';
import {
  markPicked,
  onPick,
  optionBlock,
  ownSegments,
  pickButtons,
  setOptionValue,
  setSlider,
  slider,
} from '../panel/choices/optionBlocks';
import { swatch } from '../panel/choices/swatches';
import type { GaragePanel } from '../panel/GaragePanel';
import type { GarageView, PanelOption } from '../panel/panelPart';
import { startTryOnPatch } from '../preview/tryOn';

const ITEM = 'acc:gapcam';
/**
 * The top end of both sliders.
 */
const LAST_STEP = 9;
/**
 * Named in the hint when the camera has no key bound.
 */
const USUAL_KEY = 'KeyO';
const BLACK = 'radial-gradient(circle at 32% 30%, #6d7280 0%, #2a2d36 35%, #0b0c10 100%)';

/**
 * These names serve as fields of Gapcam and as the rows' `data-step` values, so the two must stay
 * alike.
 */
type Step = 'len' | 'ang';

/**
 * Gives a full setting even for a car without a pole, so the controls have something to show and
 * to build on. The cast relies on GAPCAM_DEFAULT being a code that parses.
 */
const configOf = ({ gc }: CarLook): Gapcam => (parseGapcam(gc) ?? parseGapcam(GAPCAM_DEFAULT)) as Gapcam;

function sizeText({ len, ang }: Gapcam): string {
  // The slider steps are turned into a length and an angle first. The angle comes in radians: a
  // quarter of pi would read as 45 degrees.
  const m = fmtDec1(gapcamArmLength(len));
  return tr('gar.gc.size', { m, deg: Math.round((gapcamArmAngle(ang) * 180) / Math.PI) });
}

/**
 * Clicks do not change the controls directly. They write a new code to the look or start a try-on,
 * and `paint` sets the controls from the view it is given. Dragging a slider is the exception: it
 * updates the slider, the model and the text itself until it is let go.
 */
export class GapcamOption implements PanelOption {
  readonly root: HTMLElement;
  /**
   * `drag.held` tells `paint` to leave a slider alone while the player is moving it.
   */
  private readonly sliders: Record<Step, { input: HTMLInputElement; drag: { held: boolean } }>;

  constructor(private readonly panel: GaragePanel) {
    const sides = { l: tr('perso2.tow.s.l'), c: tr('gar.gc.centre'), r: tr('perso2.tow.s.r') };
    const bases = { t: tr('gar.gc.roof'), k: tr('gar.gc.boot') };
    // In the order of GAPCAM_THEMES, which `paintSkins` counts on when it pairs buttons with
    // themes by index.
    const skins = GAPCAM_THEMES.map(({ code, name, swatch: fill }) =>
      swatch({ fill, title: dataText(name), value: code }),
    );
    this.root = optionBlock(tr('xg.i.gapcam'), [
      html`<div class="gc-on">${ownSegments('on', Object.entries({ on: tr('gar.gc.on'), off: tr('p2.fx.off') }))}</div>
        <button type="button" class="btn gc-buy">${tr('gar.gc.buy')}</button>
        <div class="gc-tweaks while-on">
          <div class="opt-row" data-step="len">${tr('gar.gc.len')}${slider(tr('gar.gc.lenAria'), LAST_STEP)}</div>
          <div class="opt-row" data-step="ang">${tr('gar.gc.ang')}${slider(tr('gar.gc.angAria'), LAST_STEP)}</div>
          <div class="opt-row">${tr('perso2.tow.side')}${ownSegments('side', Object.entries(sides))}</div>
          <div class="opt-row">${tr('gar.gc.base')}${ownSegments('base', Object.entries(bases))}</div>
        </div>
        <div class="gc-style"><p class="sw-sub"><b>${tr('gar.gc.style')}</b></p>
          <div class="sw-colors" data-pick="skin">
            ${swatch({ fill: BLACK, title: tr('gar.gc.styleStd'), value: '' })}${skins}</div></div>
        <p class="opt-hint">${tr('gar.gc.hint')}</p><p class="opt-hint gc-how"></p>`,
    ]);
    this.root.classList.add('gc-opt');
    // The camera turns to the pole before the shop opens on this item.
    within(this.root, '.gc-buy').addEventListener('click', () => {
      panel.focus('gc');
      void openShop(panel.game, ITEM);
    });
    // An empty change still writes a code, so "on" hangs a pole with the settings from `configOf`;
    // null removes it.
    onPick(this.root, 'on', (value) => this.save(value === 'on' ? {} : null));
    onPick(this.root, 'side', (side) => this.save({ side: side as Gapcam['side'] }));
    onPick(this.root, 'base', (base) => this.save({ base: base as Gapcam['base'] }));
    onPick(this.root, 'skin', (code) => this.chooseSkin(code));
    // Must come after `root` is set, because `stepSlider` looks up its inputs there.
    this.sliders = { len: this.stepSlider('len'), ang: this.stepSlider('ang') };
  }

  paint(view: GarageView): void {
    const { root } = this;
    const { look, owned } = view;
    const has = hasGapcam(owned);
    // The look may carry a pole the player does not own, as when a skin is tried on. It counts as
    // off here, which keeps the controls shut.
    const isOn = has && parseGapcam(look.gc) !== null;
    const config = configOf(look);
    for (const part of ['.gc-on', '.gc-tweaks', '.gc-how']) setShown(within(root, part), has);
    setShown(within(root, '.gc-buy'), !has);
    root.classList.toggle('is-off', !isOn);
    // `inert` also keeps the keyboard out of the controls while the pole is off.
    within(root, '.gc-tweaks').inert = !isOn;
    markPicked(root, 'on', isOn ? 'on' : 'off');
    markPicked(root, 'side', config.side);
    markPicked(root, 'base', config.base);
    for (const step of ['len', 'ang'] as const) {
      const { input, drag } = this.sliders[step];
      // Setting the value in the middle of a drag would pull the handle from under the player's
      // finger.
      if (!drag.held) setSlider(input, config[step]);
    }
    this.paintSkins(view);
    const [key] = bindingsOf('gapcam');
    setText(within(root, '.gc-how'), tr('gar.gc.how', { key: keyName(key ?? USUAL_KEY) }));
    // An unowned camera shows its price while `perso2` is off. If the switch is on, or the camera
    // is owned, an absent pole simply reads as off.
    setOptionValue(root, isOn ? sizeText(config) : has || switchOn('perso2') ? tr('p2.fx.off') : `${gemsFor(ITEM)} 💎`);
  }

  private paintSkins({ look, owned }: GarageView): void {
    const { root } = this;
    // Owning one skin is enough to show the block, even with the switch off and without the camera
    // itself.
    setShown(
      within(root, '.gc-style'),
      switchOn('perso2Temas') || GAPCAM_THEMES.some(({ item }) => owned.includes(item)),
    );
    markPicked(root, 'skin', gapcamTheme(look.gt)?.code ?? '');
    // The first button is the standard skin, which has no theme and is never locked. Dropping it
    // makes index 0 the first entry of GAPCAM_THEMES.
    const [, ...skins] = pickButtons(root, 'skin');
    for (const [index, button] of skins.entries()) {
      const isLocked = !owned.includes(GAPCAM_THEMES[index].item);
      button.classList.toggle('locked', isLocked);
      setShown(button, !isLocked || switchOn('perso2Temas'));
    }
  }

  /** Null takes the pole off. */
  private save(change: Partial<Gapcam> | null): void {
    const { game, view } = this.panel;
    this.panel.focus('gc');
    // The change is laid over the present settings, so a new `len` keeps the angle, side and base.
    // Undefined clears the field.
    setLook(game, 'gc', change ? gapcamCode({ ...configOf(view.look), ...change }) : undefined);
  }

  /** A skin that is not the player's is tried on, and brings a pole if the car has none. */
  private chooseSkin(code: string): void {
    const { game, view } = this.panel;
    const theme = gapcamTheme(code);
    this.panel.focus('gc');
    // A code that has no theme leads here as well and clears `gt`, which brings back the standard
    // look.
    if (!theme || view.owned.includes(theme.item)) {
      setLook(game, 'gt', theme?.code);
      return;
    }
    // The pole goes into the patch along with the skin, since a skin alone would have nothing to
    // cover. An existing pole keeps its settings, and a car without one gets the default.
    const gc = gapcamCode(configOf(view.look));
    startTryOnPatch(game, { gc, gt: code }, ['gc', 'gt'], theme.item, `Gapcam ${dataText(theme.name)}`);
  }

  private stepSlider(step: Step): { input: HTMLInputElement; drag: { held: boolean } } {
    const { panel, root } = this;
    const input = within<HTMLInputElement>(root, `[data-step="${step}"] input`);
    const drag = followDrag(input, {
      move: (value) => {
        const { game, view } = panel;
        const config = { ...configOf(view.look), [step]: value };
        panel.focus('gc');
        setSlider(input, value);
        // While dragging, a copy of the look is put on the model and the saved look stays as it
        // was. `release` then saves the last value once, instead of a save for each step passed.
        wearLook(game.player, { ...view.look, gc: gapcamCode(config) });
        setOptionValue(root, sizeText(config));
      },
      release: (value) => this.save({ [step]: value }),
    });
    return { input, drag };
  }
}
