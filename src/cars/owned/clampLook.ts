/**
 * Holds a sanitised look against what its player owns. One list of rules says both whether anything is locked and
 * how to take it off, so the two answers cannot drift apart.
 */
import { keysOf } from '@/base/fields';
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
import { type CarLook, LOOK_DEFAULTS, type LookExtras } from '@/cars/look/carLook';
import { decalsLocked, writeDecals } from '@/cars/look/decals';
import { soundKitOwnedPart } from '@/cars/look/soundKits';
import { ownedStripeLayers, replaceStripes, stripesLocked } from '@/cars/look/stripes';
import { PART_KEYS, partAllowed } from '@/cars/parts/partSlots';
import { carOwned } from './carOwnership';
import { type LookRights, rightsOnCar } from './lookRights';
import {
  exclusivePaintOwned,
  itemOwned,
  laserOwned,
  nitroColorOwned,
  type OwnedList,
  rimOwned,
  themeItemOwned,
  trailOwned,
} from './ownedItems';
import { isRainbowCar } from './rainbowSale';

type LookTest = (look: CarLook, rights: LookRights) => boolean;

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
    allows: (look, { owned }) => !look[field] || isOwned(owned, String(look[field])),
    takeOff: (look) => delete look[field],
  };
}

/** Whether a sold or earned colour is owned; no entry means that the colour is not of that kind. */
function colorOwned(entry: { item?: string } | null, { vip, owned }: Pick<LookRights, 'vip' | 'owned'>): boolean {
  return !entry?.item || itemOwned(entry.item, vip, owned);
}

const SOUND_KIT_RULE: LookRule = {
  allows: ({ sx }, { owned }) => !sx || soundKitOwnedPart(sx, owned) === sx,
  takeOff(look, owned) {
    look.sx = soundKitOwnedPart(look.sx, owned);
    if (look.sx) return;
    delete look.sx;
    delete look.sxc;
  },
};

const PLATE_RULE: LookRule = {
  allows: ({ plateText, plateStyle }, { vip, owned }) =>
    (!plateText && plateStyle === LOOK_DEFAULTS.plateStyle) || itemOwned('plate:custom', vip, owned),
  takeOff: (look) => Object.assign(look, { plateText: '', plateStyle: LOOK_DEFAULTS.plateStyle }),
};

const DECAL_RULE: LookRule = {
  allows: (look, { owned }) => !decalsLocked(look, owned),
  takeOff: (look) => Object.assign(look, writeDecals(null)),
};

const STRIPE_RULE: LookRule = {
  allows: (look, { owned }) => !stripesLocked(look, owned),
  takeOff: (look, owned) => replaceStripes(look, ownedStripeLayers(look, owned)),
};

/** In order: the rainbow paint is judged after the model, so that it goes when its car goes. */
const RULES: readonly LookRule[] = [
  choice('paint', ({ paint }, rights) => colorOwned(findById(SPECIAL_PAINTS, paint), rights)),
  choice('neon', ({ neon }, rights) => colorOwned(findById(NEON_SPECIAL, neon), rights)),
  choice('paint', ({ paint }, { owned }) => colorOwned(eventPaint(paint), { vip: false, owned })),
  choice('neon', ({ neon }, { owned }) => colorOwned(eventNeon(neon), { vip: false, owned })),
  choice('model', ({ model }, rights) => carOwned(model, rights)),
  choice('paint', ({ paint, model }) => paint !== RAINBOW_PAINT.id || isRainbowCar(model)),
  choice('paint', ({ paint }, { owned }) => exclusivePaintOwned(paint, owned)),
  choice('trail', ({ trail }, { vip, owned }) => trailOwned(trail, vip, owned)),
  choice('rim', ({ rim }, { vip, owned }) => rimOwned(rim, vip, owned)),
  choice('laser', ({ laser }, { vip, owned }) => laserOwned(laser, vip, owned)),
  extra('nc', (owned, color) => nitroColorOwned(color, owned)),
  SOUND_KIT_RULE,
  extra('gc', hasGapcam),
  extra('gt', (owned, theme) => gapcamThemeOwned(theme, owned)),
  extra('ts', (owned, strap) => towOwned(strap, owned)),
  extra('fx', hasTapeItem),
  extra('esc', hasLadderItem),
  extra('cb', hasCamberItem),
  choice('paint', ({ paint }, { owned }) => themeItemOwned('paint', paint, owned)),
  choice('neon', ({ neon }, { owned }) => themeItemOwned('neon', neon, owned)),
  choice('wheels', ({ wheels }, { owned }) => themeItemOwned('wheels', wheels, owned)),
  ...PART_KEYS.map((slot) => choice(slot, (look, rights) => partAllowed(slot, look[slot], rights))),
  PLATE_RULE,
  DECAL_RULE,
  STRIPE_RULE,
];

export function lookHasLocked(look: CarLook, rights: LookRights): boolean {
  const rightsHere = rightsOnCar(rights, look.model);
  return RULES.some((rule) => !rule.allows(look, rightsHere));
}

/** A copy with every choice that the player may not use taken off. */
export function clampLook(look: CarLook, rights: LookRights): CarLook {
  // Trunk pieces count on the car that the player will really drive.
  const rightsHere = rightsOnCar(rights, carOwned(look.model, rights) ? look.model : LOOK_DEFAULTS.model);
  const clamped = { ...look };
  for (const rule of RULES) if (!rule.allows(clamped, rightsHere)) rule.takeOff(clamped, rightsHere.owned);
  return clamped;
}

/**
 * The look once some of it is no longer the player's. A lost choice gives way to the `earlier` one, if that is still
 * theirs. A car that goes back takes along all that it wore.
 */
export function restoreLook(look: CarLook, earlier: CarLook | null, rights: LookRights): CarLook {
  let restored = clampLook(look, rights);
  if (!earlier) return restored;
  if (restored.model !== look.model) return clampLook(earlier, rights);
  for (const field of keysOf(look)) {
    if (restored[field] === look[field] || earlier[field] === undefined) continue;
    const candidate = { ...restored, [field]: earlier[field] };
    if (!lookHasLocked(candidate, rights)) restored = candidate;
  }
  return restored;
}
