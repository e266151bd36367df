/** How each kind of item is shown on a car: the looks that it steps through, and where the camera goes. */
import { keysOf } from '@/base/fields';
import { takesBanner } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CAR_PACKS, PACK_MODELS } from '@/cars/catalogue/modelIds';
import { findById } from '@/cars/cosmetics/colorTable';
import { LASERS } from '@/cars/cosmetics/lights';
import { RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import { themeLaser } from '@/cars/cosmetics/themeLines';
import { premiumTrail, TRAILS } from '@/cars/cosmetics/trails';
import { RIM_STYLES } from '@/cars/cosmetics/wheels';
import {
  GAPCAM_DEFAULT,
  GAPCAM_THEMES,
  parseGapcam,
  parseTow,
  TOW_COLORS,
  takesRoofLadder,
  towCode,
  towFocusPart,
} from '@/cars/look/accessoryCodes';
import type { CarLook } from '@/cars/look/carLook';
import { decalKitDefault, writeDecals } from '@/cars/look/decals';
import { normalizePlate, PLATE_STYLES } from '@/cars/look/plateText';
import { KIT_SLOT, type SoundKit, setSoundKitSlot, soundKitByItem, turboLevelOf } from '@/cars/look/soundKits';
import { BANNER, STRIPE_PARTS, STRIPE_TYPES, stripeDefaults, writeStripes } from '@/cars/look/stripes';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { partItemLooks } from '@/cars/parts/partSlots';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { poseFor } from '../panel/choices/choiceInput';

type Patch = Partial<CarLook>;

export interface Variant {
  /** The fields that change; one that is undefined comes off. */
  patch: Patch;
  /** Empty for a variant that needs no label. */
  name: string;
  pose: string | null;
}

interface Subject {
  item: string;
  /** What follows the kind. */
  value: string;
  look: CarLook;
  playerName: string;
}

const SAMPLE = {
  plate: 'CORVENA',
  tape: 'ya',
  camber: 6,
  laser: 'red',
  turboLevel: '2',
  ladderCar: 'unico',
  bannerCar: 'aero',
} as const;
const NO_STRIPES: Patch = { fa1: undefined, fa2: undefined, fa3: undefined, fat: undefined };

const only = (patch: Patch, pose: string | null = null): Variant[] => [{ patch, name: '', pose }];

function each(table: readonly { id: string; name: string }[], pose: string, patchOf: (id: string) => Patch): Variant[] {
  return table.map(({ id, name }) => ({ patch: patchOf(id), name: dataText(name), pose }));
}

/** A car of the season comes in the season's paint, whatever the device remembers of it. */
function asCar(model: string): Variant {
  const paint = isRainbowCar(model) && { paint: RAINBOW_PAINT.id };
  return { patch: { model, ...paint }, name: CAR_SPECS[model].name, pose: null };
}

function oneCar({ value }: Subject): Variant[] {
  return Object.hasOwn(CAR_SPECS, value) ? [asCar(value)] : [];
}

function laser({ value, look }: Subject): Variant[] {
  if (value === 'rgb' || themeLaser(value)) return only({ laser: value }, 'laser');
  const isPlain = look.laser !== 'off' && findById(LASERS, look.laser);
  return only({ laser: isPlain ? look.laser : SAMPLE.laser }, 'laser');
}

function towStrap({ item, look }: Subject): Variant[] {
  const colour = TOW_COLORS.find((candidate) => candidate.item === item);
  if (!colour) return [];
  // The camera looks at the nose from the left, from where a strap on the right alone is hidden.
  const ts = towCode({ where: 'f', side: 'b', ...parseTow(look.ts), color: colour.code });
  return only({ ts }, towFocusPart(ts));
}

/** On a car without a pole a skin comes with one. */
function gapcam({ item, look }: Subject): Variant[] {
  const gc = parseGapcam(look.gc) ? look.gc : GAPCAM_DEFAULT;
  const skin = GAPCAM_THEMES.find((theme) => theme.item === item);
  return only({ gc, ...(skin && { gt: skin.code }) }, 'gc');
}

/** The bundle shows its first. */
function stripe({ item, look }: Subject): Variant[] {
  const { code, def } = STRIPE_TYPES.find((type) => type.item === item) ?? STRIPE_TYPES[0];
  const isPlaced = code !== BANNER || takesBanner(CAR_SPECS[look.model]);
  const stripes = writeStripes({ layers: [stripeDefaults(code)], text: '' });
  const patch = { ...(!isPlaced && asCar(SAMPLE.bannerCar).patch), ...NO_STRIPES, ...stripes };
  return only(patch, def & STRIPE_PARTS.sides ? 'decalL' : 'decalH');
}

function extra({ value, look }: Subject): Variant[] {
  if (value === 'camber') return only({ cb: look.cb ?? SAMPLE.camber, stance: 'low' }, 'camber');
  if (value !== 'escada') return only({ fx: look.fx ?? SAMPLE.tape }, 'fx');
  return only({ ...(!takesRoofLadder(look.model) && asCar(SAMPLE.ladderCar).patch), esc: 1 }, 'esc');
}

const BY_KIND: Readonly<Record<string, (subject: Subject) => Variant[]>> = {
  cars: ({ value }) =>
    keysOf(CAR_PACKS)
      .filter((pack) => value === 'all' || value === pack)
      .flatMap((pack) => PACK_MODELS[pack].map(asCar)),
  x: oneCar,
  car: oneCar,
  plate({ look, playerName }) {
    const plateText = look.plateText || normalizePlate(playerName) || SAMPLE.plate;
    return each(PLATE_STYLES, 'bumperR', (plateStyle) => ({ plateStyle, plateText }));
  },
  trails: () => each(TRAILS, 'trail', (trail) => ({ trail })),
  trail: ({ value }) => only(premiumTrail(value) || findById(TRAILS, value) ? { trail: value } : {}, 'trail'),
  rims: () =>
    each(
      RIM_STYLES.filter(({ shop }) => shop),
      'rim',
      (rim) => ({ rim }),
    ),
  rim: ({ value }) => only({ rim: value }, 'rim'),
  wcol: ({ value }) => only({ wheels: value }, 'rim'),
  paint: ({ value }) => only({ paint: value }),
  neon: ({ value }) => only({ neon: value }),
  pack: () => only({ paint: 'chameleon', neon: 'rgb' }),
  vip: () => only({ paint: 'rgb', neon: 'rgb' }),
  nitro: () => only({}, 'trail'),
  decal: ({ value }) => only(writeDecals(decalKitDefault(value)), 'decalL'),
  fx: stripe,
  tow: towStrap,
  acc: gapcam,
  gct: gapcam,
  perso: extra,
  laser,
};

/** A turbo that is hidden would show nothing. */
function soundPart({ slot, code }: SoundKit, look: CarLook): Variant[] {
  let sx = setSoundKitSlot(look.sx, slot, code);
  if (slot === KIT_SLOT.turbo && turboLevelOf(sx) === 0)
    sx = setSoundKitSlot(sx, KIT_SLOT.turboLevel, SAMPLE.turboLevel);
  return only({ sx }, slot === KIT_SLOT.filter || slot === KIT_SLOT.turbo ? 'hood' : 'trail');
}

function bodyParts({ item, look }: Subject): Variant[] {
  const looks = partItemLooks(item) ?? [];
  return looks.map(({ name, look: patch }) => {
    const [slot, ...otherSlots] = keysOf(patch);
    const pose = otherSlots.length === 0 ? poseFor(slot, patch[slot] ?? '', look.model) : null;
    return { patch, name: looks.length > 1 ? dataText(name) : '', pose };
  });
}

export function soundKitOnSale(item: string): SoundKit | null {
  return switchOn('escape2') ? soundKitByItem(item) : null;
}

/** Never empty: an item that no car can show leaves the look as it is. */
export function variantsOf(item: string, look: CarLook, playerName: string): Variant[] {
  const [kind, value = ''] = item.split(':');
  const kit = soundKitOnSale(item);
  const variantsOfKind = Object.hasOwn(BY_KIND, kind) ? BY_KIND[kind] : bodyParts;
  const variants = kit ? soundPart(kit, look) : variantsOfKind({ item, value, look, playerName });
  return variants.length > 0 ? variants : only({});
}
