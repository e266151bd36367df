/**
 * Holds a sanitised look against what its player owns. One list of rules says both whether anything is locked and
 * how to take it off, so the two answers cannot drift apart.
 */
import { findById } from '@/cars/cosmetics/colorTable';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { NEON_SPECIAL } from '@/cars/cosmetics/lights';
import { RAINBOW_PAINT, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import {
  gapcamThemeOwned,
  hasCamberItem,
  hasGapcam,
  hasLadderItem,
  hasTapeItem,
  towOwned,
} from '@/cars/look/accessoryCodes';
import { type CarLook, LOOK_DEFAULTS, type LookExtras, type LookParts } from '@/cars/look/carLook';
import { decalsLocked, writeDecals } from '@/cars/look/decals';
import { soundKitOwnedPart } from '@/cars/look/soundKits';
import { ownedStripeLayers, replaceStripes, stripesLocked } from '@/cars/look/stripes';
import { PART_KEYS, partAllowed, partDefault } from '@/cars/parts/partSlots';
import { carOwned } from './carOwnership';
import {
  exclusivePaintOwned,
  itemOwned,
  laserOwned,
  nitroColorOwned,
  type OwnedList,
  ownedForCar,
  rimOwned,
  themeItemOwned,
  trailOwned,
} from './ownedItems';
import { isRainbowCar } from './rainbowSale';

type LookTest = (look: CarLook, vip: boolean, owned: OwnedList) => boolean;

interface LookRule {
  allows: LookTest;
  takeOff(look: CarLook, owned: OwnedList): void;
}

/** A choice that falls back to the default look's. */
function choice(field: keyof CarLook, allows: LookTest): LookRule {
  return { allows, takeOff: (look) => Object.assign(look, { [field]: LOOK_DEFAULTS[field] }) };
}

/** An extra that is removed. VIP opens none of them. */
function extra(field: keyof LookExtras, isOwned: (owned: OwnedList, code: string) => boolean): LookRule {
  return {
    allows: (look, _vip, owned) => !look[field] || isOwned(owned, String(look[field])),
    takeOff: (look) => delete look[field],
  };
}

/** Whether a sold or earned colour is owned; no entry means that the colour is not of that kind. */
function colorOwned(entry: { item?: string } | null, vip: boolean, owned: OwnedList): boolean {
  return !entry?.item || itemOwned(entry.item, vip, owned);
}

const SOUND_KIT_RULE: LookRule = {
  allows: ({ sx }, _vip, owned) => !sx || soundKitOwnedPart(sx, owned) === sx,
  takeOff(look, owned) {
    look.sx = soundKitOwnedPart(look.sx, owned);
    if (look.sx) return;
    delete look.sx;
    delete look.sxc;
  },
};

const PLATE_RULE: LookRule = {
  allows: ({ plateText, plateStyle }, vip, owned) =>
    (!plateText && plateStyle === LOOK_DEFAULTS.plateStyle) || itemOwned('plate:custom', vip, owned),
  takeOff: (look) => Object.assign(look, { plateText: '', plateStyle: LOOK_DEFAULTS.plateStyle }),
};

const DECAL_RULE: LookRule = {
  allows: (look, _vip, owned) => !decalsLocked(look, owned),
  takeOff: (look) => Object.assign(look, writeDecals(null)),
};

const STRIPE_RULE: LookRule = {
  allows: (look, _vip, owned) => !stripesLocked(look, owned),
  takeOff: (look, owned) => replaceStripes(look, ownedStripeLayers(look, owned)),
};

/** In order: the rainbow paint is judged after the model, so that it goes when its car goes. */
const RULES: readonly LookRule[] = [
  choice('paint', ({ paint }, vip, owned) => colorOwned(findById(SPECIAL_PAINTS, paint), vip, owned)),
  choice('neon', ({ neon }, vip, owned) => colorOwned(findById(NEON_SPECIAL, neon), vip, owned)),
  choice('paint', ({ paint }, _vip, owned) => colorOwned(eventPaint(paint), false, owned)),
  choice('neon', ({ neon }, _vip, owned) => colorOwned(eventNeon(neon), false, owned)),
  choice('model', ({ model }, vip, owned) => carOwned(model, vip, owned)),
  choice('paint', ({ paint, model }) => paint !== RAINBOW_PAINT.id || isRainbowCar(model)),
  choice('paint', ({ paint }, _vip, owned) => exclusivePaintOwned(paint, owned)),
  choice('trail', ({ trail }, vip, owned) => trailOwned(trail, vip, owned)),
  choice('rim', ({ rim }, vip, owned) => rimOwned(rim, vip, owned)),
  choice('laser', ({ laser }, vip, owned) => laserOwned(laser, vip, owned)),
  extra('nc', (owned, color) => nitroColorOwned(color, owned)),
  SOUND_KIT_RULE,
  extra('gc', hasGapcam),
  extra('gt', (owned, theme) => gapcamThemeOwned(theme, owned)),
  extra('ts', (owned, strap) => towOwned(strap, owned)),
  extra('fx', hasTapeItem),
  extra('esc', hasLadderItem),
  extra('cb', hasCamberItem),
  choice('paint', ({ paint }, _vip, owned) => themeItemOwned('paint', paint, owned)),
  choice('neon', ({ neon }, _vip, owned) => themeItemOwned('neon', neon, owned)),
  choice('wheels', ({ wheels }, _vip, owned) => themeItemOwned('wheels', wheels, owned)),
  ...PART_KEYS.map((slot) => choice(slot, (look, vip, owned) => partAllowed(slot, look[slot], vip, owned))),
  PLATE_RULE,
  DECAL_RULE,
  STRIPE_RULE,
];

export function lookHasLocked(look: CarLook, vip: boolean, owned: OwnedList): boolean {
  const ownedHere = ownedForCar(owned, look.model);
  return RULES.some((rule) => !rule.allows(look, vip, ownedHere));
}

/** A copy with every choice that the player may not use taken off. */
export function clampLook(look: CarLook, vip: boolean, owned: OwnedList): CarLook {
  // Trunk pieces count on the car that the player will really drive.
  const ownedHere = ownedForCar(owned, carOwned(look.model, vip, owned) ? look.model : LOOK_DEFAULTS.model);
  const clamped = { ...look };
  for (const rule of RULES) if (!rule.allows(clamped, vip, ownedHere)) rule.takeOff(clamped, ownedHere);
  return clamped;
}

/** Whether a guest would lose something of this look. */
export function lookUsesPaid(look: CarLook): boolean {
  return lookHasLocked(look, false, []);
}

/** The look as a guest may drive it. */
export function clampLookFree(look: CarLook): CarLook {
  return clampLook(look, false, []);
}

/** The body parts of a look that the player may use on its model; the rest are stock. */
export function lookParts(look: CarLook | null, vip = false, owned: OwnedList = []): LookParts {
  const ownedHere = ownedForCar(owned, look?.model);
  const part = (slot: keyof LookParts) =>
    look && partAllowed(slot, look[slot], vip, ownedHere) ? look[slot] : partDefault(slot);
  return {
    wing: part('wing'),
    bumperF: part('bumperF'),
    skirts: part('skirts'),
    bumperR: part('bumperR'),
    exhaust: part('exhaust'),
    hood: part('hood'),
    mirrors: part('mirrors'),
  };
}
