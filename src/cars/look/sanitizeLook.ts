/**
 * The door for looks. They come from storage, from the server and from strangers, and leave here with a known value
 * in every field. Only the form is checked; whether the player owns what a look uses is the business of `clampLook`.
 */
import { asRecord, isOneOf, oneOf, type RawRecord } from '@/base/fields';
import { CARRIOLA_ID, MODEL_IDS, RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { S2_CAR_IDS } from '@/cars/catalogue/passS2Cars';
import { familyColor, ZONE_FINISHES } from '@/cars/cosmetics/colorEntry';
import { type ColorEntry, findById, isCustomColor } from '@/cars/cosmetics/colorTable';
import { LASER_RGB, LASERS, NEONS } from '@/cars/cosmetics/lights';
import { PAINTS, RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import { THEME_LASERS } from '@/cars/cosmetics/themeLines';
import { TRAIL_IDS } from '@/cars/cosmetics/trails';
import { CALIPER_COLORS, RIM_SIZES, RIM_STYLES, TIRES, WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import type { LookSwitches } from '@/cars/owned/lookRights';
import { type PartKey, partDefault, slotOptionIds } from '@/cars/parts/partSlots';
import { ENGINE_KIT_CODE } from '@/cars/upgrades/engineKitCode';
import { camberValue, MAX_OFFSET_STEP } from '@/cars/wheels/wheelFit';
import { NITRO_COLOR_IDS } from '@/render/exhaust/nitroColors';
import { GAPCAM_CODE, gapcamTheme, TAPE_CODE, TOW_CODE } from './accessoryCodes';
import { type CarLook, LOOK_DEFAULTS, type LookExtras } from './carLook';
import { isCode, wholeWithin } from './codeDigits';
import { sanitizeDecals } from './decals';
import { cleanPlateText, PLATE_STYLES } from './plateText';
import { normalizeSoundKit, soundKitColors } from './soundKits';
import { sanitizeStripes } from './stripes';

/**
 * All that a lookup needs of a table, so paints, rims, tyres and plate styles can share the
 * helpers below.
 */
type IdTable = readonly { readonly id: string }[];

const ALL_LASERS = [...LASERS, LASER_RGB, ...THEME_LASERS];
/**
 * Read with `colorIn`, which knows only the rows themselves. A `chrome` hood therefore falls back
 * to `stock`, while `lava` stays.
 */
const PANEL_COLORS = [...ZONE_FINISHES, ...PAINTS];
const CALIPER_CHOICES = [...ZONE_FINISHES, ...CALIPER_COLORS];

/**
 * Returns the id from the table and not the value that came in, so whatever its type was, a string
 * leaves.
 */
function idIn(table: IdTable, value: unknown, fallback: string): string {
  return findById(table, value)?.id ?? fallback;
}

/**
 * A custom colour is kept exactly as written, so `#AB12CD` does not change its case.
 */
function colorIn(table: IdTable, value: unknown, fallback: string): string {
  return isCustomColor(value) ? value : idIn(table, value, fallback);
}

/**
 * Like `colorIn`, but `familyColor` decides what counts as an entry. The neon does not go through
 * here, because it takes no custom colours.
 */
function familyColorIn(table: readonly ColorEntry[], value: unknown, fallback: string): string {
  return isCustomColor(value) ? value : (familyColor(table, value)?.id ?? fallback);
}

/**
 * A model behind a switch is accepted only while that switch is on. Otherwise it falls through to
 * the last line, where it is not among `MODEL_IDS`: with its switch off `carriola` becomes the
 * default model.
 */
function readModel(value: unknown, switches: LookSwitches): string {
  if (isOneOf(value, S2_CAR_IDS) && switches.s2Cars) return value;
  if (value === CARRIOLA_ID && switches.carriola) return value;
  return oneOf(value, MODEL_IDS, LOOK_DEFAULTS.model);
}

function readPaint(value: unknown, model: string): string {
  // Must come before the lookup, and needs the repaired model, not the raw one. `rainbow_s1` on a
  // car outside `RAINBOW_IDS` gives the default paint.
  if (value === RAINBOW_PAINT.id && !RAINBOW_IDS.includes(model)) return LOOK_DEFAULTS.paint;
  return familyColorIn(PAINTS, value, LOOK_DEFAULTS.paint);
}

function readStep(value: unknown, lastStep: number): number {
  // The type is checked first because `Number` also turns null, booleans and some arrays into
  // numbers. For an offset, `'99'` becomes 10; a rim size of 2.5 becomes 3, and a blank text 0.
  return typeof value === 'number' || typeof value === 'string' ? wholeWithin(Number(value), 0, lastStep) : 0;
}

/**
 * An extra that is missing or invalid is left out instead of being set to a neutral value, so a
 * plain look has the same JSON as the default one. The order of the assignments is the order of
 * the keys.
 */
function readExtras(raw: RawRecord, switches: LookSwitches): LookExtras {
  const camber = camberValue(raw.cb);
  // With the kits switched off this is empty, which below drops the colours too.
  const soundKit = switches.escapeKits ? normalizeSoundKit(raw.sx) : '';
  const kitColors = soundKitColors(raw.sxc);
  const gapcamSkin = gapcamTheme(raw.gt);

  const extras: LookExtras = {};
  if (isCode(raw.fx, TAPE_CODE)) extras.fx = raw.fx;
  // Strictly the number 1: the text `'1'` is refused, although camber accepts `'7'`.
  if (raw.esc === 1) extras.esc = 1;
  // Camber 0 is the normal stand of the wheel and is not stored.
  if (camber) extras.cb = camber;
  if (isOneOf(raw.nc, NITRO_COLOR_IDS)) extras.nc = raw.nc;
  if (soundKit) extras.sx = soundKit;
  // Colours need a kit that is still there after the repair. `z0000` comes out empty, so an `sxc`
  // of `12` goes with it.
  if (soundKit && kitColors) extras.sxc = kitColors;
  if (raw.k3 === 1) extras.k3 = 1;
  if (isCode(raw.k3s, ENGINE_KIT_CODE)) extras.k3s = raw.k3s;
  if (isCode(raw.gc, GAPCAM_CODE)) extras.gc = raw.gc;
  // Asks `extras.gc` and not the raw field, so it must follow the line that sets it. A skin
  // without a valid camera is dropped.
  if (extras.gc && gapcamSkin) extras.gt = gapcamSkin.code;
  if (isCode(raw.ts, TOW_CODE)) extras.ts = raw.ts;
  return extras;
}

/** The order of the fields is fixed, so that equal looks are equal as JSON. */
function readLook(raw: RawRecord, switches: LookSwitches): CarLook {
  // Read first, because the paint and the repaint mark are both judged by the repaired model.
  const model = readModel(raw.model, switches);
  // Each slot has its own options and default: `unica` is a valid hood but no mirror, so the
  // mirrors go back to their default.
  const part = (slot: PartKey) => oneOf(raw[slot], slotOptionIds(slot), partDefault(slot));
  const panel = (value: unknown) => colorIn(PANEL_COLORS, value, 'stock');
  return {
    model,
    paint: readPaint(raw.paint, model),
    wheels: familyColorIn(WHEEL_COLORS, raw.wheels, LOOK_DEFAULTS.wheels),
    rim: idIn(RIM_STYLES, raw.rim, LOOK_DEFAULTS.rim),
    tire: idIn(TIRES, raw.tire, LOOK_DEFAULTS.tire),
    rimSize: readStep(raw.rimSize, RIM_SIZES.length - 1),
    offset: readStep(raw.offset, MAX_OFFSET_STEP),
    wing: part('wing'),
    stance: oneOf(raw.stance, ['stock', 'low'], LOOK_DEFAULTS.stance),
    neon: familyColor(NEONS, raw.neon)?.id ?? LOOK_DEFAULTS.neon,
    trail: oneOf(raw.trail, TRAIL_IDS, LOOK_DEFAULTS.trail),
    laser: idIn(ALL_LASERS, raw.laser, LOOK_DEFAULTS.laser),
    ...readExtras(raw, switches),
    plateText: cleanPlateText(raw.plateText),
    plateStyle: idIn(PLATE_STYLES, raw.plateStyle, LOOK_DEFAULTS.plateStyle),
    bumperF: part('bumperF'),
    bumperR: part('bumperR'),
    skirts: part('skirts'),
    hood: part('hood'),
    tint: oneOf(raw.tint, ['clear', 'dark', 'limo'], LOOK_DEFAULTS.tint),
    exhaust: part('exhaust'),
    mirrors: part('mirrors'),
    plates: part('plates'),
    hoodColor: panel(raw.hoodColor),
    roofColor: panel(raw.roofColor),
    mirrorColor: panel(raw.mirrorColor),
    bumperFColor: panel(raw.bumperFColor),
    bumperRColor: panel(raw.bumperRColor),
    skirtColor: panel(raw.skirtColor),
    wingColor: panel(raw.wingColor),
    caliperColor: colorIn(CALIPER_CHOICES, raw.caliperColor, LOOK_DEFAULTS.caliperColor),
    repaint: raw.repaint === model ? model : '',
    ...sanitizeDecals(raw),
    ...sanitizeStripes(raw),
  };
}

/** A new, valid look from anything at all. What is wrong is repaired in silence. */
export function sanitizeLook(value: unknown, switches: LookSwitches): CarLook {
  // The conversion to a record stands inside as well. One field that throws costs the whole look,
  // not just that field, and the caller gets a fresh copy, so changing its fields leaves
  // `LOOK_DEFAULTS` as it is.
  try {
    return readLook(asRecord(value), switches);
  } catch {
    // A getter that throws, or a plate that cannot be turned into text.
    return { ...LOOK_DEFAULTS };
  }
}
