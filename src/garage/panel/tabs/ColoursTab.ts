/** "Cores": which of the eight parts is painted, and in what. The body alone takes the special finishes. */
import { markActive, setShown, within } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { eventLooks } from '@/cars/cosmetics/eventLooks';
import { exclusivePaintStyle, PAINT_ZONES, PAINTS, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { THEME_PAINTS } from '@/cars/cosmetics/themeLines';
import type { CarLook } from '@/cars/look/carLook';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { keptFixedPaint } from '../choices/choiceMarks';
import { changingOption } from '../choices/optionBlocks';
import {
  colourName,
  dot,
  eventSwatches,
  legendSwatches,
  namedSwatches,
  paletteSwatches,
  specialSwatches,
  swatchFill,
  themeSwatches,
} from '../choices/swatches';
import type { GaragePanel } from '../GaragePanel';
import type { GarageView, PanelPart } from '../panelPart';

/**
 * Lets the player pick one zone of the car and the paint for it. A tap on a chip stores its zone
 * in colorPart and repaints, and the one swatch block below the chips then shows the choices for
 * that zone. Nothing here writes the look: the swatches sit under a data-look with the name of the
 * field they belong to, and a new colour is shown by the next paint.
 */
type Zone = (typeof PAINT_ZONES)[number];

/**
 * The first entry has to be the body. It is the zone a car starts on, and the comparisons with
 * BODY decide which swatches, which name and which fill are used.
 */
const BODY = PAINT_ZONES[0];
const CARBON_FILL = 'repeating-linear-gradient(45deg, #15171b 0 2px, #33373d 0 4px)';

export class ColoursTab implements PanelPart {
  private colorPart = BODY;
  private readonly chips: HTMLElement;
  /**
   * The callbacks read colorPart when they are called, so this one block serves whichever zone is
   * chosen. Its label starts empty because paint writes the zone's name into it.
   */
  private readonly swatches = changingOption(
    '',
    (view) => (this.colorPart === BODY ? bodySwatches(view) : zoneSwatches(this.colorPart)),
    ({ look }) => (this.colorPart === BODY ? bodyName(look) : colourName(PAINTS, look[this.colorPart.key])),
  );

  constructor(
    private readonly pane: HTMLElement,
    panel: GaragePanel,
  ) {
    this.chips = mountMarkup(html`<nav class="part-chips" aria-label="${tr('garh.colorNav')}"></nav>`, pane);
    const scroller = hScroller(this.chips);
    for (const zone of PAINT_ZONES) {
      const markup = html`<button type="button" class="chip" data-part="${zone.key}">${dot('')}${dataText(zone.name)}</button>`;
      const chip = mountMarkup(markup, this.chips);
      chip.addEventListener('click', () => {
        // The zone is set first, because both paint and focus read colorPart.
        this.colorPart = zone;
        this.paint(panel.view);
        scroller.reveal(chip, 'smooth');
        panel.focus(this.focus());
      });
    }
    pane.append(this.swatches.root);
  }

  focus(): string {
    return this.colorPart.key;
  }

  paint(view: GarageView): void {
    const { look } = view;
    const onePiece = isCarriola(look.model);
    // This car shows no chips. A zone left over from the car before would have no chip to leave it
    // by, so the choice falls back to the body.
    if (onePiece) this.colorPart = BODY;
    setShown(this.chips, !onePiece);
    // Dots filled with var(--body-color) take their colour from here, so zones that follow the
    // body change along with it.
    this.pane.style.setProperty('--body-color', bodyFill(look));
    for (const [index, zone] of PAINT_ZONES.entries()) {
      // Chips and zones are matched by position, which holds because the constructor adds one chip
      // for each zone in the same order.
      const chip = this.chips.children[index];
      markActive(chip, zone === this.colorPart);
      // The body passes 'body' instead of its own value, which leads to the variable set above and
      // so covers a fixed paint too.
      within(chip, '.dot').style.setProperty('--c', zoneFill(zone === BODY ? 'body' : look[zone.key]));
    }
    setText(within(this.swatches.root, '.opt-label b'), dataText(this.colorPart.name));
    this.swatches.paint(view);
  }
}

function bodyFill(look: CarLook): string {
  // A fixed paint that is still kept wins over look.paint, here and in bodyName, so that the dot
  // and the name agree.
  const fixed = keptFixedPaint(look);
  return fixed ? exclusivePaintStyle(fixed).swatch : swatchFill(colorEntry(PAINTS, look.paint));
}

function bodyName(look: CarLook): string {
  const fixed = keptFixedPaint(look);
  return fixed
    ? tr('garh.sigPaint', { name: dataText(exclusivePaintStyle(fixed).name) })
    : colourName(PAINTS, look.paint);
}

function zoneFill(value: string): string {
  // Both words mean the body's colour on the dot, although zoneSwatches offers them under
  // different names.
  if (value === 'stock' || value === 'body') return 'var(--body-color)';
  return value === 'carbon' ? CARBON_FILL : swatchFill(colorEntry(PAINTS, value));
}

function bodySwatches({ look: { model }, owned }: GarageView): Markup {
  const groups = [
    paletteSwatches(PAINTS),
    specialSwatches(SPECIAL_PAINTS, isRainbowCar(model)),
    eventSwatches(eventLooks('paint', owned), owned),
    legendSwatches(owned, CAR_SPECS[model].fixedPaint),
    themeSwatches(THEME_PAINTS, owned),
  ];
  return html`<div data-look="paint">${groups}</div>`;
}

function zoneSwatches({ key }: Zone): Markup {
  const names = { stock: tr('garh.stock'), body: tr('garh.body'), carbon: tr('garh.carbon') };
  // Each key becomes the value to store: 'carbon' gives the carbon name and the striped fill.
  const finishes = Object.entries(names).map(([value, name]) => ({ value, name, fill: zoneFill(value) }));
  return html`<div data-look="${key}">${namedSwatches(finishes)}${paletteSwatches(PAINTS)}</div>`;
}
