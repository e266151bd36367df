/** The tow strap: whether it hangs there, at which end and side, and in which colour. Each colour is an item. */
import { cssColor } from '@/base/cssColor';
import { setShown, within } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import {
  ownedTowColors,
  parseTow,
  TOW_COLORS,
  type Tow,
  type TowColor,
  towCode,
  towColor,
  towFocusPart,
  towOwned,
} from '@/cars/look/accessoryCodes';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { setLook } from '../look/editLook';
import {
  markPicked,
  onPick,
  optionBlock,
  ownSegments,
  pickButtons,
  setOptionValue,
} from '../panel/choices/optionBlocks';
import { HUE_WHEEL, swatch } from '../panel/choices/swatches';
import type { GaragePanel } from '../panel/GaragePanel';
import type { GarageView, PanelOption } from '../panel/panelPart';
import { startTryOn } from '../preview/tryOn';
import { lockHint, markLocked } from './soldExtras';

/**
 * The order decides: a colour marked `rgb` gets the hue wheel, then a pattern of its own wins over
 * the plain hex.
 */
const fillOf = ({ rgb, swatch: pattern, hex }: TowColor) => (rgb ? HUE_WHEEL : (pattern ?? cssColor(hex)));

/**
 * Changes that put a strap on the car pass through `hang`, which either wears it or starts a
 * try-on, depending on ownership. `working` supplies the strap that both painting and changes
 * start from, so the controls show what "on" would hang.
 */
export class TowStrapUi implements PanelOption {
  readonly root: HTMLElement;
  /**
   * Names the ends both on the buttons and in the option's value.
   */
  private readonly ends = { f: tr('perso2.tow.w.f'), r: tr('perso2.tow.w.r'), a: tr('perso2.tow.w.a') };
  /** Where the strap was last asked for; it waits here while there is none. */
  private place: Pick<Tow, 'where' | 'side'> = { where: 'f', side: 'r' };

  constructor(private readonly panel: GaragePanel) {
    const sides = { l: tr('perso2.tow.s.l'), r: tr('perso2.tow.s.r'), b: tr('perso2.tow.s.b') };
    // The order of TOW_COLORS must be kept, as `paint` matches buttons to colours by index.
    const colours = TOW_COLORS.map((colour) =>
      swatch({ fill: fillOf(colour), title: dataText(colour.name), value: colour.code }),
    );
    this.root = optionBlock(tr('xg.i.tow'), [
      html`<div class="ts-on">${ownSegments('on', Object.entries({ on: tr('perso2.tow.on'), off: tr('p2.fx.off') }))}</div>
        <button type="button" class="btn ts-buy">${tr('perso2.tow.buy')}</button>
        <div class="sw-colors" data-pick="colour">${colours}</div>
        <div class="opt-row while-on">${tr('perso2.tow.where')}${ownSegments('where', Object.entries(this.ends))}</div>
        <div class="opt-row while-on">${tr('perso2.tow.side')}${ownSegments('side', Object.entries(sides))}</div>
        <p class="opt-hint">${tr('perso2.tow.hint')}</p>${lockHint()}`,
    ]);
    within(this.root, '.ts-buy').addEventListener('click', () => {
      // Nothing is hung here. The code is built just to find the camera's pose for the strap that
      // would hang there.
      panel.focus(towFocusPart(towCode(this.working(panel.view))));
      void openShop(panel.game, TOW_COLORS[0].item);
    });
    // An empty change hangs the working strap as it is; "off" clears the field, while `place`
    // keeps its last values.
    onPick(this.root, 'on', (value) => (value === 'on' ? this.hang({}) : setLook(panel.game, 'ts', undefined)));
    onPick(this.root, 'colour', (color) => this.hang({ color }));
    onPick(this.root, 'where', (where) => this.move({ where: where as Tow['where'] }));
    onPick(this.root, 'side', (side) => this.move({ side: side as Tow['side'] }));
  }

  paint(view: GarageView): void {
    const { root } = this;
    const { look, owned } = view;
    const hasAny = ownedTowColors(owned).length > 0;
    // A strap that is tried on is not owned, but the look in view then differs from the game's
    // own. The second test lets it count as on, so its colour is marked and named.
    const on = towOwned(look.ts, owned) || look.ts !== this.panel.game.look.ts;
    const { where, side, color } = this.working(view);
    // With no colour owned, the option shows only once `perso2` is on, and then with the buy
    // button in place of the on and off choice.
    setShown(root, hasAny || switchOn('perso2'));
    setShown(within(root, '.ts-on'), hasAny);
    setShown(within(root, '.ts-buy'), !hasAny);
    markLocked(root, !hasAny);
    root.classList.toggle('is-off', !on);
    markPicked(root, 'on', on ? 'on' : 'off');
    markPicked(root, 'where', where);
    markPicked(root, 'side', side);
    // `working` names a colour even when nothing hangs, so it is passed on only while the strap is
    // on. End and side are marked regardless, as they tell where it would go.
    markPicked(root, 'colour', on ? color : null);
    for (const [index, button] of pickButtons(root, 'colour').entries()) {
      const { item, name } = TOW_COLORS[index];
      const locked = !owned.includes(item);
      setShown(button, p2ItemShown(item, owned));
      button.classList.toggle('locked', locked);
      // The colour has no visible text, so the spoken label also has to say that it is locked.
      button.ariaLabel = locked ? tr('perso2.tow.locked', { name: dataText(name) }) : dataText(name);
    }
    setOptionValue(root, on ? `${dataText(towColor(color)?.name ?? '')} · ${this.ends[where]}` : tr('p2.fx.off'));
  }

  /** The strap on the car, or the one that "on" would hang there. */
  private working({ look, owned }: GarageView): Tow {
    // Without a strap the colour is the first one owned, or the first of the list if there is
    // none. Someone who owns only the third colour thus gets that one from "on", and no try-on.
    return parseTow(look.ts) ?? { ...this.place, color: (ownedTowColors(owned)[0] ?? TOW_COLORS[0]).code };
  }

  private hang(change: Partial<Tow>): void {
    const { game, view } = this.panel;
    const tow = { ...this.working(view), ...change };
    const code = towCode(tow);
    this.panel.focus(towFocusPart(code));
    // Ownership is checked on the finished code, after the change. Moving a strap that is being
    // tried on therefore starts a try-on again and does not save it; the item named for it is that
    // of the colour.
    if (towOwned(code, view.owned)) setLook(game, 'ts', code);
    else startTryOn(game, 'ts', code, towColor(tow.color)?.item ?? '');
  }

  private move(change: Partial<Tow>): void {
    const { view } = this.panel;
    // Remembered before anything else, so that `working` already gives the new place in the
    // repaint below.
    this.place = { ...this.place, ...change };
    // With no strap in view, picking an end or side leaves the look alone and just repaints the
    // marks. The choice takes effect when a strap is next hung.
    if (view.look.ts) this.hang(change);
    else this.paint(view);
  }
}
