// What a look is made of: every item that it needs beside its car.
import { findById } from '@/cars/cosmetics/colorTable';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { LASER_RGB, NEON_SPECIAL } from '@/cars/cosmetics/lights';
import { exclusivePaint, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { themeLaser, themeNeon, themePaint, themeWheelColor } from '@/cars/cosmetics/themeLines';
import { rimItem } from '@/cars/cosmetics/wheels';
import { gapcamTheme, parseTow, towColor } from '@/cars/look/accessoryCodes';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { decalKitItem, hasDecalKit } from '@/cars/look/decals';
import { KIT_SLOT, soundKitEntry, soundKitSlot } from '@/cars/look/soundKits';
import { readStripes, stripeType } from '@/cars/look/stripes';
import type { LookSwitches } from '@/cars/owned/lookRights';
import { itemId } from '@/cars/owned/ownedItems';
import { basicPartItem } from '@/cars/parts/basicPartItems';
import { PART_KEYS, partOptionItem } from '@/cars/parts/partSlots';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';

/**
 * A lookup that finds nothing may answer any of the empty values; itemsOfLook drops them by
 * keeping strings only.
 */
type Item = string | null | undefined | false;

function colourItems({ paint, neon, wheels, laser, nc }: CarLook): Item[] {
  // A laser that is neither the RGB one nor a theme's falls back to the plain 'laser:farol'. This
  // is worked out for 'off' too, but the list below leaves it out then.
  const laserItem = laser === LASER_RGB.id ? LASER_RGB.item : (themeLaser(laser)?.item ?? 'laser:farol');
  return [
    (findById(SPECIAL_PAINTS, paint) ?? themePaint(paint) ?? eventPaint(paint))?.item,
    exclusivePaint(paint) && itemId('paint', paint),
    (findById(NEON_SPECIAL, neon) ?? themeNeon(neon) ?? eventNeon(neon))?.item,
    themeWheelColor(wheels)?.item,
    laser !== 'off' && laserItem,
    findById(NITRO_COLORS, nc)?.item,
  ];
}

/**
 * An option without an item of its own counts as a basic part only while the basicParts switch is
 * on. With the switch off it adds nothing, so the same look can need fewer items.
 */
function partItems(look: CarLook, { basicParts }: LookSwitches): Item[] {
  return [
    rimItem(look.rim),
    ...PART_KEYS.map(
      (slot) => partOptionItem(slot, look[slot]) ?? (basicParts ? basicPartItem(slot, look[slot]) : null),
    ),
    ...[KIT_SLOT.ecu, KIT_SLOT.filter, KIT_SLOT.turbo, KIT_SLOT.flame].map(
      (slot) => soundKitEntry(slot, soundKitSlot(look.sx, slot))?.item,
    ),
  ];
}

function accessoryItems(look: CarLook): Item[] {
  // A text or a style other than the default is enough, and both together still need just the one
  // plate item.
  const ownPlate = look.plateText !== '' || look.plateStyle !== LOOK_DEFAULTS.plateStyle;
  return [
    look.trail !== 'off' && itemId('trail', look.trail),
    ownPlate && 'plate:custom',
    look.fx && 'perso:fitax',
    look.esc && 'perso:escada',
    look.cb ? 'perso:camber' : null,
    look.gc && 'acc:gapcam',
    gapcamTheme(look.gt)?.item,
    towColor(parseTow(look.ts)?.color ?? '')?.item,
    hasDecalKit(look) && decalKitItem(look),
    ...(readStripes(look)?.layers ?? []).map(({ m }) => stripeType(m)?.item),
  ];
}

/** Each once, whether it is sold, won or neither. */
export function itemsOfLook(look: CarLook, switches: LookSwitches): string[] {
  const items = [...colourItems(look), ...partItems(look, switches), ...accessoryItems(look)];
  // Two stripe layers of one type give the same item twice, and the set keeps one. Items that the
  // shop does not sell stay in, because buildOf must see them to refuse the look.
  return [...new Set(items.filter((item) => typeof item === 'string'))];
}
