/** Tells the player, item by item, what a look needs that they do not own, and what each such item is called. */
import { isOneOf } from '@/base/fields';
import { findById } from '@/cars/cosmetics/colorTable';
import { LASER_RGB, laserName, NEON_SPECIAL } from '@/cars/cosmetics/lights';
import { exclusivePaint, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { themeLaser, themeNeon, themePaint, themeWheelColor } from '@/cars/cosmetics/themeLines';
import { trailName } from '@/cars/cosmetics/trails';
import { RIM_STYLES } from '@/cars/cosmetics/wheels';
import { gapcamTheme, parseTow } from '@/cars/look/accessoryCodes';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { PLATE_STYLES } from '@/cars/look/plateText';
import { partLabel } from '@/cars/parts/partLabel';
import { PART_KEYS, partAllowed } from '@/cars/parts/partSlots';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr, trKnown } from '@/shell/text/texts';
import { carOwned } from './carOwnership';
import { rightsOnCar } from './lookRights';
import {
  exclusivePaintOwned,
  itemId,
  itemOwned,
  laserOwned,
  type OwnedList,
  rimOwned,
  themeItemOwned,
  trailOwned,
} from './ownedItems';
import { rightsOf } from './pageLooks';

// The last character of each tow key is the colour that `parseTow` reads from a code.
// `ITEM_NAMES.ts` builds the key from it, so `ab1` finds `perso2.tow.n.1`; a new tow colour needs
// its key here.
registerTexts({
  'gar.lock.paint': 'Pintura {name}',
  'gar.lock.neonRgb': 'Neon RGB',
  'gar.lock.neon': 'Neon {name}',
  'gar.lock.wheels': 'Rodas {name}',
  'gar.lock.laser': 'Laser no farol',
  'gar.lock.laserRgb': 'Laser no farol RGB',
  'gar.lock.trail': 'Rastro {name}',
  'gar.lock.plate': 'Placa personalizada',
  'gar.lock.rim': 'Roda {name}',
  'gar.item.laser': 'Laser no farol {name}',
  'gar.item.themeLaser': 'Laser {name}',
  'gar.item.nitro': 'Nitro {name}',
  'gar.item.gapcam': 'Gapcam {name}',
  'gar.item.plate': 'Placa {name}',
  'gar.item.other': 'Item da loja',
  'perso2.tow.n.1': 'Fita de reboque vermelha',
  'perso2.tow.n.2': 'Fita de reboque amarela',
  'perso2.tow.n.3': 'Fita de reboque azul',
  'perso2.tow.n.4': 'Fita de reboque preta',
  'perso2.tow.n.5': 'Fita de reboque roxo neon',
  'perso2.tow.n.6': 'Fita de reboque rosa',
  'perso2.tow.n.7': 'Fita de reboque RGB',
  'perso2.tow.n.8': 'Fita de reboque Sakura',
  'perso2.tow.n.9': 'Fita de reboque Tóxica',
  'perso2.tow.n.a': 'Fita de reboque Tempestade',
});

/** Factory parts are named by their model, and without one not at all. */
const NO_MODEL = '';

/**
 * A missing name becomes an empty one, and the trim then removes the gap that it leaves: "Roda
 * {name}" turns into "Roda".
 */
function named(key: TextKey, name?: string | null): string {
  return tr(key, { name: name ? dataText(name) : '' }).trim();
}

/** For a colour that is an adjective, and no proper name. */
function coloured(key: TextKey, colour?: string | null): string {
  // Lower case is applied after `dataText`, to the text that is shown, so that the colour reads as
  // part of the phrase: "Laser no farol vermelho".
  return tr(key, { name: colour ? dataText(colour).toLowerCase() : '' }).trim();
}

/** Plain texts. The model is judged apart; prizes, extras, stickers and stripes are never named. */
export function lookLockReasons(look: CarLook, vip: boolean, ownedByAccount: OwnedList): string[] {
  // The caller's own array has to go into `rightsOf`, which compares it by identity to find the
  // trunk pieces. `rightsOnCar` then joins those of this model into a new list, and every test
  // below uses that one.
  const rights = rightsOnCar(rightsOf(vip, ownedByAccount), look.model);
  const { owned } = rights;
  const { paint, neon, wheels, laser, trail, rim } = look;
  // For shop items only, since VIP opens whatever is asked here. Theme lines and exclusive paints
  // have tests that take no VIP flag.
  const lacks = (item: string) => !itemOwned(item, vip, owned);
  // A text or a style of one's own is enough, and both together still give a single reason, as one
  // item opens both.
  const ownPlate = look.plateText !== '' || look.plateStyle !== LOOK_DEFAULTS.plateStyle;
  // Each entry is a text when something is lacking, and false or null otherwise. The order here is
  // the order of the reasons that callers get. An exclusive paint is named directly, because
  // `itemDisplayName` looks up special and theme paints only.
  const reasons = [
    findById(SPECIAL_PAINTS, paint) && lacks(itemId('paint', paint)) && itemDisplayName('paint', paint),
    !exclusivePaintOwned(paint, owned) && named('gar.lock.paint', exclusivePaint(paint)?.name),
    neon === 'rgb' && lacks('neon:rgb') && tr('gar.lock.neonRgb'),
    !themeItemOwned('paint', paint, owned) && itemDisplayName('paint', paint),
    !themeItemOwned('neon', neon, owned) && itemDisplayName('neon', neon),
    !themeItemOwned('wheels', wheels, owned) && itemDisplayName('wheels', wheels),
    !laserOwned(laser, vip, owned) && tr(laser === LASER_RGB.id ? 'gar.lock.laserRgb' : 'gar.lock.laser'),
    !trailOwned(trail, vip, owned) && itemDisplayName('trail', trail),
    ownPlate && lacks('plate:custom') && tr('gar.lock.plate'),
    !rimOwned(rim, vip, owned) && itemDisplayName('rim', rim),
    ...PART_KEYS.map((slot) => !partAllowed(slot, look[slot], rights) && itemDisplayName(slot, look[slot])),
  ];
  // Drops the false and null entries of everything that is owned or not of the kind asked about.
  return reasons.filter((reason) => typeof reason === 'string');
}

export function lookModelLocked(look: CarLook, vip: boolean, owned: OwnedList): boolean {
  // Trunk pieces are not joined in here, just as `clampLook` judges the car by the plain rights
  // before it picks whose pieces count.
  return !carOwned(look.model, rightsOf(vip, owned));
}

/**
 * RGB comes first because it has a fixed text. Theme lasers bear proper names and keep their
 * capital, as in "Laser Tóxico"; the others are colours and go in lower case.
 */
function laserItemName(id: string): string {
  if (id === LASER_RGB.id) return tr('gar.lock.laserRgb');
  return themeLaser(id) ? named('gar.item.themeLaser', laserName(id)) : coloured('gar.item.laser', laserName(id));
}

/** By look field; null for a value that is no item. */
const ITEM_NAMES: Readonly<Record<string, (value: string) => string | null>> = {
  // An unknown id still gives the bare "Roda" and not null, so the general shop text does not
  // replace it.
  rim: (id) => named('gar.lock.rim', findById(RIM_STYLES, id)?.name),
  trail: (id) => named('gar.lock.trail', trailName(id)),
  // Special paints win over theme paints if both know the id.
  paint: (id) => named('gar.lock.paint', (findById(SPECIAL_PAINTS, id) ?? themePaint(id))?.name),
  neon: (id) => named('gar.lock.neon', (findById(NEON_SPECIAL, id) ?? themeNeon(id))?.name),
  // Null for a colour of no theme line, such as `black`, which makes `itemDisplayName` answer with
  // the general shop text.
  wheels: (id) => themeWheelColor(id) && named('gar.lock.wheels', themeWheelColor(id)?.name),
  laser: laserItemName,
  nc: (id) => coloured('gar.item.nitro', findById(NITRO_COLORS, id)?.name),
  // A code that does not parse gives null and so ends as the general shop text.
  ts: (code) => parseTow(code) && trKnown(`perso2.tow.n.${parseTow(code)?.color}`, ''),
  gt: (code) => gapcamTheme(code) && named('gar.item.gapcam', gapcamTheme(code)?.name),
  plateStyle: (id) => named('gar.item.plate', findById(PLATE_STYLES, id)?.name),
};

/** The short name of what a look field holds, as plain text. */
export function itemDisplayName(kind: string, value: string): string {
  // Parts return before the fallback below, so that the empty name of a factory part stays empty:
  // `wing` with `unica` gives "".
  if (isOneOf(kind, PART_KEYS)) return partLabel(kind, value, NO_MODEL);
  // The kind may be any string, so `Object.hasOwn` keeps inherited keys such as `constructor` from
  // being called as a namer. With `||`, an empty name falls back as well as null.
  return (Object.hasOwn(ITEM_NAMES, kind) && ITEM_NAMES[kind](value)) || tr('gar.item.other');
}
