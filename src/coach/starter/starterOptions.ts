/** What a new player can choose for the first car: four groups, their categories, and a picture for each option. */
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import type { ColorEntry } from '@/cars/cosmetics/colorTable';
import { LASERS, NEON_SPECIAL, NEONS } from '@/cars/cosmetics/lights';
import { PAINTS, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { TRAILS } from '@/cars/cosmetics/trails';
import { CALIPER_COLORS, RIM_SIZES, RIM_STYLES, TIRES, WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import type { CarLook } from '@/cars/look/carLook';
import { type PartKey, slotOf } from '@/cars/parts/partSlots';
import { partIcon } from '@/garage/icons/partIcons';
import { rimIcon, rimSizeIcon } from '@/garage/icons/rimIcons';
import { trailStreak } from '@/garage/icons/trailStreak';
import { swatchFill } from '@/garage/panel/choices/swatches';
import { drawnIcon, icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextEnd, type TextKey, tr } from '@/shell/text/texts';

// Some of these keys are put together at run time, `dica.st.` plus a part's key or an option's
// value, so a search for `dica.st.low` finds no use of it. Renaming a part, a stance or a tint
// means renaming its text here too.
registerTexts({
  'start.paint': 'Cor',
  'start.specials': 'Especiais',
  'start.rims': 'Rodas',
  'start.wheelColor': 'Cor da roda',
  'dica.st.colors': 'Cores',
  'dica.st.design': 'Desenho',
  'dica.st.rimSize': 'Aro',
  'dica.st.tires': 'Pneus',
  'dica.st.calipers': 'Pinças',
  'dica.st.parts': 'Peças',
  'dica.st.bumperF': 'Para-choque frente',
  'dica.st.bumperR': 'Para-choque trás',
  'dica.st.skirts': 'Saias',
  'dica.st.wing': 'Aerofólio',
  'dica.st.hood': 'Capô',
  'dica.st.exhaust': 'Escape',
  'dica.st.mirrors': 'Retrovisores',
  'dica.st.plates': 'Placa',
  'dica.st.stance': 'Suspensão',
  'dica.st.stock': 'Original',
  'dica.st.low': 'Rebaixada',
  'dica.st.tint': 'Vidros',
  'dica.st.clear': 'Sem película',
  'dica.st.dark': 'Fumê',
  'dica.st.limo': 'Limo',
  'dica.st.lights': 'Luzes',
  'dica.st.neon': 'Neon',
  'dica.st.laser': 'Laser no farol',
  'dica.st.trail': 'Rastro',
  'dica.st.none': 'Sem',
});

export interface StarterOption {
  /**
   * Text even where the table's id is a number, as `pictured` turns each id into a string.
   */
  readonly value: string;
  readonly name: string;
  readonly picture: Markup;
}

export interface StarterCategory {
  /**
   * The same as `key`, except where two categories set one field: the special paints set `paint`
   * too, and need an id of their own to be told apart.
   */
  readonly id: string;
  readonly label: string;
  /** The field of the look that it sets. */
  readonly key: keyof CarLook;
  /** The camera's pose; null for the whole car. */
  readonly focus: string | null;
  readonly options: readonly StarterOption[];
}

export interface StarterGroup {
  readonly id: string;
  readonly label: string;
  readonly icon: string;
  readonly categories: readonly StarterCategory[];
}

/**
 * The tiles follow this order. The number plate is left out because `starterGroups` puts it last,
 * after the stance and the tint.
 */
const BODY_PARTS: readonly PartKey[] = ['bumperF', 'bumperR', 'skirts', 'wing', 'hood', 'exhaust', 'mirrors'];
/**
 * Thickness of the rubber in the drawing, by tyre id. Each id in `TIRES` needs an entry: the loose
 * key type lets a missing one through, and the radius would then become NaN.
 */
const SIDEWALLS: Readonly<Record<string, number>> = { street: 6, semislick: 4.5, slick: 3.5, drift: 2.2 };
/**
 * How far the body sinks in the drawing. The keys are also the values stored in the look and the
 * ends of the text keys.
 */
const BODY_DROPS = { stock: 0, low: 2.2 } as const;
/**
 * Opacity of the pale blue fill: the darker the film, the less of it is seen.
 */
const GLASS_LIGHT = { clear: 0.85, dark: 0.35, limo: 0.06 } as const;

/**
 * The markup is passed on as trusted, so shapes may hold only literals and numbers from the tables
 * above, not text from elsewhere.
 */
const drawing = (shapes: string) => drawnIcon(trustedMarkup(shapes));

/**
 * A stroke lies half on each side of its circle, so taking half the wall off the radius keeps the
 * outer edge at 11. A street tyre of 6 has radius 8 and reaches from 5 to 11; a drift tyre of 2.2
 * has radius 9.9 and reaches from 8.8 to 11.
 */
const tyreDrawing = (wall: number) =>
  drawing(
    `<circle cx="12" cy="12" r="${11 - wall / 2}" stroke-width="${wall}" opacity=".55"/><circle cx="12" cy="12" r="1.5"/>`,
  );

/**
 * Only the body is shifted, and the wheels stay at height 17. With a drop of 2.2 the sill moves
 * from 14 to 16.2, which closes the gap above them.
 */
const stanceDrawing = (drop: number) =>
  drawing(`<path transform="translate(0 ${drop})" stroke-width="1.2" d="M1 14v-3l5-1 3-3h6l4 3 4 1v3z"/>
    <path stroke-width="4.5" d="M6 17h.01M18 17h.01"/>`);

const glassDrawing = (light: number) =>
  drawing(`<path stroke-width="1.2" fill="#bfe0f2" fill-opacity="${light}" d="M2 17 8 7h12l2 10zM13 7v10"/>`);

/**
 * An entry with the id `off` has no colour to show and gets the cross instead of a swatch.
 */
function colours(entries: readonly ColorEntry[]): StarterOption[] {
  return entries.map((entry) => ({
    value: entry.id,
    name: dataText(entry.name),
    picture: entry.id === 'off' ? nothing() : html`<i class="swatch" style="--c:${swatchFill(entry)}"></i>`,
  }));
}

function pictured<Id extends string | number>(
  entries: readonly { readonly id: Id; readonly name: string }[],
  picture: (id: Id) => Markup,
): StarterOption[] {
  // The picture is made from the id as the table has it, before it becomes text, so a function
  // that expects a number gets one.
  return entries.map(({ id, name }) => ({ value: String(id), name: dataText(name), picture: picture(id) }));
}

/**
 * For options that have no table of their own: the keys of `amounts` give the values and the
 * order, and the numbers only shape the pictures. The bound on `Name` makes the compiler refuse a
 * key without a text.
 */
function drawn<Name extends TextEnd<'dica.st.'>>(
  amounts: Readonly<Record<Name, number>>,
  picture: (amount: number) => Markup,
): StarterOption[] {
  return keysOf(amounts).map((value) => ({
    value,
    name: tr(`dica.st.${value}`),
    picture: picture(amounts[value]),
  }));
}

const nothing = () => icon('x');

function category(
  key: keyof CarLook,
  label: TextKey,
  options: StarterOption[],
  focus: string | null = null,
): StarterCategory {
  return { id: key, label: tr(label), key, focus, options };
}

/**
 * One key does four jobs here: the field of the look, the end of the label's text key, the source
 * of the icons and the camera's pose. A part added to the list therefore needs a text and a pose
 * of the same name.
 */
function partCategory(part: PartKey): StarterCategory {
  return category(
    part,
    `dica.st.${part}`,
    pictured(slotOf(part).options, (id) => partIcon(part, id)),
    part,
  );
}

export function starterGroups(): StarterGroup[] {
  // Both categories set `paint`, so choosing in one replaces a choice made in the other. The
  // spread comes before `id`, or the second would keep the id `paint`.
  const paint = [
    category('paint', 'dica.st.colors', colours(PAINTS)),
    { ...category('paint', 'start.specials', colours(SPECIAL_PAINTS)), id: 'special' },
  ];
  const wheels = [
    category('rim', 'dica.st.design', pictured(RIM_STYLES, rimIcon), 'rim'),
    category('wheels', 'start.wheelColor', colours(WHEEL_COLORS), 'rim'),
    category('rimSize', 'dica.st.rimSize', pictured(RIM_SIZES, rimSizeIcon), 'rim'),
    category(
      'tire',
      'dica.st.tires',
      pictured(TIRES, (id) => tyreDrawing(SIDEWALLS[id])),
      'rim',
    ),
    category('caliperColor', 'dica.st.calipers', colours(CALIPER_COLORS), 'rim'),
  ];
  const body = [
    ...BODY_PARTS.map(partCategory),
    category('stance', 'dica.st.stance', drawn(BODY_DROPS, stanceDrawing)),
    category('tint', 'dica.st.tint', drawn(GLASS_LIGHT, glassDrawing)),
    partCategory('plates'),
  ];
  // Put in front of the trails by hand, since their pictures come from `trailStreak`, which draws
  // a streak and not the cross. For neon and laser, `colours` takes care of `off`.
  const noTrail = { value: 'off', name: tr('dica.st.none'), picture: nothing() };
  const lights = [
    category('neon', 'dica.st.neon', colours([...NEONS, ...NEON_SPECIAL])),
    category('laser', 'dica.st.laser', colours(LASERS)),
    category('trail', 'dica.st.trail', [noTrail, ...pictured(TRAILS, trailStreak)]),
  ];
  // The ids end up as `data-group` in the dialog, where the test of the starter looks for
  // `carroceria`.
  return [
    { id: 'cor', label: tr('start.paint'), icon: 'drop', categories: paint },
    { id: 'rodas', label: tr('start.rims'), icon: 'wheel', categories: wheels },
    { id: 'carroceria', label: tr('dica.st.parts'), icon: 'part', categories: body },
    { id: 'luzes', label: tr('dica.st.lights'), icon: 'lights', categories: lights },
  ];
}
