/** "Rodas": rim, size, colour, tyre, calipers, ride height, spacer and camber. */
import { html, type Markup } from '@/base/dom/html';
import { SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { findById } from '@/cars/cosmetics/colorTable';
import { THEME_WHEEL_COLORS } from '@/cars/cosmetics/themeLines';
import { CALIPER_COLORS, RIM_SIZES, RIM_STYLES, rimItem, TIRES, WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import type { CarLook } from '@/cars/look/carLook';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { rimIcon, rimSizeIcon } from '../../icons/rimIcons';
import { changingOption, chipGrid, choiceOption, lookSegments } from '../choices/optionBlocks';
import { colourName, dot, namedSwatches, paletteSwatches, swatchFill, themeSwatches } from '../choices/swatches';
import type { GaragePanel } from '../GaragePanel';
import { OptionStrip, type StripTile } from '../OptionStrip';
import type { GarageView, PanelPart } from '../panelPart';
import { camberTile, spacerTile, wordPreview } from './wheelSliders';

/**
 * Builds the tiles of the wheel tab and hands them to one strip. Each tile made here pairs a block
 * of choices with a small preview read from the current look. Where the choices depend on the
 * model or on what is owned, the block gets a function of the view; elsewhere its markup is made
 * once, when the tab is mounted. The look is only read here: the choices are given the name of the
 * look's field and the value to put in it.
 */
const STOCK_CALIPER_FILL = 'var(--asphalt-4)';

export function mountWheels(pane: HTMLElement, panel: GaragePanel): PanelPart {
  const tiles = [rimTile(), sizeTile(), colourTile(), tyreTile(), caliperTile(), stanceTile()];
  // The spacer and the camber come last and need the panel, because their sliders move the camera
  // and the wheels themselves. The other tiles work from the view alone.
  return new OptionStrip(pane, panel, tr('garh.wheelNav'), [...tiles, spacerTile(panel), camberTile(panel)]);
}

function nameIn(table: readonly { id: string | number; name: string }[], id: string | number): string {
  // An id that the table doesn't know gets the name of the first row instead of failing, so the
  // table must not be empty.
  return dataText((findById(table, id) ?? table[0]).name);
}

/** "Original" is another rim on every model. */
function iconOnModel(rim: string, { model }: CarLook): Markup {
  // A stock rim is drawn as the rim that the model's specification names, or as the default one if
  // it names none. Other rims look the same on every model.
  return rimIcon(rim === 'stock' ? (CAR_SPECS[model].rim ?? SPEC_DEFAULTS.rim) : rim);
}

function rimTile(): StripTile {
  const name = tr('garh.rim');
  // Built from the view because the icon of the stock rim changes with the car. The names and
  // items would be the same each time.
  const chips = ({ look }: GarageView) =>
    RIM_STYLES.map(({ id, shop }) => ({
      value: id,
      name: nameIn(RIM_STYLES, id),
      title: nameIn(RIM_STYLES, id) + (shop ? tr('garh.tipRims') : ''),
      icon: iconOnModel(id, look),
      item: rimItem(id),
    }));
  const option = changingOption(
    name,
    (view) => chipGrid('rim', chips(view)),
    ({ look }) => nameIn(RIM_STYLES, look.rim),
  );
  return { key: 'rim', name, option, preview: ({ look }) => iconOnModel(look.rim, look) };
}

function sizeTile(): StripTile {
  const name = tr('garh.rimSize');
  // Nothing in these chips depends on the car or on ownership, so they are made once.
  const chips = RIM_SIZES.map(({ id, description }) => ({
    value: id,
    name: nameIn(RIM_SIZES, id),
    title: dataText(description),
    icon: rimSizeIcon(id),
  }));
  const option = choiceOption(name, chipGrid('rimSize', chips), ({ look }) => nameIn(RIM_SIZES, look.rimSize));
  return { key: 'rimSize', name, option, preview: ({ look }) => rimSizeIcon(look.rimSize) };
}

function colourTile(): StripTile {
  const name = tr('garh.wheelColor');
  // The theme colours depend on what is owned, so this list cannot be fixed at mounting as the
  // calipers' is. The data-look holds 'wheels', the same field that the name and the preview read.
  const swatches = ({ owned }: GarageView) =>
    html`<div data-look="wheels">${paletteSwatches(WHEEL_COLORS)}${themeSwatches(THEME_WHEEL_COLORS, owned)}</div>`;
  const option = changingOption(name, swatches, ({ look }) => colourName(WHEEL_COLORS, look.wheels));
  return { key: 'wheels', name, option, preview: ({ look }) => dot(swatchFill(colorEntry(WHEEL_COLORS, look.wheels))) };
}

function tyreTile(): StripTile {
  const name = tr('garh.tire');
  // Pairs of the value to store and the word to show.
  const segments = TIRES.map(({ id }) => [id, nameIn(TIRES, id)] as const);
  const body = html`${lookSegments('tire', segments)}<p class="opt-hint">${tr('garh.tireHint')}</p>`;
  // One function gives both the block's current value and the tile's preview, so the two cannot
  // differ.
  const tyre = ({ look }: GarageView) => nameIn(TIRES, look.tire);
  return { key: 'tire', name, option: choiceOption(name, body, tyre), preview: (view) => wordPreview(tyre(view)) };
}

function caliperTile(): StripTile {
  const name = tr('garh.calipers');
  // The stock calipers are a swatch of their own in front of the palette, with a fill that is not
  // taken from CALIPER_COLORS.
  const stock = namedSwatches([{ value: 'stock', name: tr('garh.stock'), fill: STOCK_CALIPER_FILL }]);
  const body = html`<div data-look="caliperColor">${stock}${paletteSwatches(CALIPER_COLORS)}</div>`;
  // 'stock' is caught before the colour table is asked, so the preview shows the same fill as the
  // stock swatch above.
  const fill = (id: string) => (id === 'stock' ? STOCK_CALIPER_FILL : swatchFill(colorEntry(CALIPER_COLORS, id)));
  const option = choiceOption(name, body, ({ look }) => colourName(CALIPER_COLORS, look.caliperColor));
  return { key: 'caliperColor', name, option, preview: ({ look }) => dot(fill(look.caliperColor)) };
}

function stanceTile(): StripTile {
  const name = tr('garh.stance');
  // The keys are the values that stance can take. Object.entries turns them into the segments,
  // stock first, and the same object names the current one, so a new stance needs an entry here.
  const names = { stock: tr('garh.stock'), low: tr('garh.lowered') };
  const option = choiceOption(name, lookSegments('stance', Object.entries(names)), ({ look }) => names[look.stance]);
  // A lowered car has a different text on the tile than in the block; the stock text is shared.
  const preview = ({ look }: GarageView) => wordPreview(look.stance === 'low' ? tr('garh.low') : names.stock);
  return { key: 'stance', name, option, preview };
}
