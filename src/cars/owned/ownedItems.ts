/**
 * Whether a player may use a cosmetic, from the account's list of item strings and its VIP flag. VIP opens what the
 * shop sells to everybody; prizes, theme lines and cars go by the list alone.
 */
import { asRecord, isFiniteNumber } from '@/base/fields';
import { EXCLUSIVE_IDS, exclusiveTier, isRankedOrPass } from '@/cars/catalogue/exclusiveCars';
import { findById } from '@/cars/cosmetics/colorTable';
import { LASER_RGB } from '@/cars/cosmetics/lights';
import { exclusivePaint } from '@/cars/cosmetics/paints';
import { themeLaser, themeNeon, themePaint, themeWheelColor } from '@/cars/cosmetics/themeLines';
import { EXCL_TRAILS, premiumTrail } from '@/cars/cosmetics/trails';
import { rimItem } from '@/cars/cosmetics/wheels';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';

/** Item strings, each a kind and an id joined by a colon. */
export type OwnedList = readonly string[];

export interface TrunkPiece {
  id: string;
  item: string;
  name: string;
  cat: string;
  at: number;
  from: string;
  /** The model that it is installed on, or empty. */
  car: string;
}

const TRUNK_LIMITS = { pieces: 300, nameLength: 40 } as const;
const THEME_LOOKUPS = { paint: themePaint, neon: themeNeon, laser: themeLaser, wheels: themeWheelColor } as const;

export function itemId(kind: string, id: string): string {
  return `${kind}:${id}`;
}

export function itemOwned(item: string, vip: boolean, owned: OwnedList): boolean {
  return owned.includes(item) || (item.startsWith('cars:') ? owned.includes('cars:all') : vip);
}

export function rimOwned(rim: string, vip: boolean, owned: OwnedList): boolean {
  const item = rimItem(rim);
  return item === null || itemOwned(item, vip, owned) || owned.includes('rims:all');
}

export function trailOwned(trail: string, vip: boolean, owned: OwnedList): boolean {
  if (trail === 'off' || owned.includes(itemId('trail', trail))) return true;
  return !premiumTrail(trail) && !findById(EXCL_TRAILS, trail) && itemOwned('trails:all', vip, owned);
}

export function laserOwned(laser: string, vip: boolean, owned: OwnedList): boolean {
  const soldAlone = laser === LASER_RGB.id ? LASER_RGB : themeLaser(laser);
  if (soldAlone) return owned.includes(soldAlone.item);
  return laser === 'off' || itemOwned('laser:farol', vip, owned);
}

export function nitroColorOwned(id: string, owned: OwnedList): boolean {
  const color = findById(NITRO_COLORS, id);
  return color !== null && (!color.item || owned.includes(color.item));
}

/** Ids of no theme line pass. */
export function themeItemOwned(kind: keyof typeof THEME_LOOKUPS, id: string, owned: OwnedList): boolean {
  const entry = THEME_LOOKUPS[kind](id);
  return entry === null || owned.includes(entry.item);
}

/** Other paints pass. The ranked and pass editions rank as gold but do not wear it, so they do not unlock it. */
export function exclusivePaintOwned(id: string, owned: OwnedList): boolean {
  const paint = exclusivePaint(id);
  if (!paint) return true;
  const wearsIt = (car: string) => exclusiveTier(car) === paint.tier && !isRankedOrPass(car);
  return EXCLUSIVE_IDS.some((car) => wearsIt(car) && owned.includes(itemId('x', car)));
}

function readTrunkPiece(entry: unknown): TrunkPiece | null {
  const { id, item, name, cat, at, from, car } = asRecord(entry);
  if (typeof id !== 'string' || typeof item !== 'string') return null;
  const text = (value: unknown) => (typeof value === 'string' ? value : '');
  return {
    id,
    item,
    name: (text(name) || item).slice(0, TRUNK_LIMITS.nameLength),
    cat: text(cat),
    at: isFiniteNumber(at) ? at : 0,
    from: text(from),
    car: text(car),
  };
}

/** Null for an account without a trunk, whose pieces then count on every car. */
export function trunkList(account: { readonly trunk?: unknown } | null): TrunkPiece[] | null {
  const trunk = account?.trunk;
  if (!Array.isArray(trunk)) return null;
  return trunk.flatMap((entry) => readTrunkPiece(entry) ?? []).slice(0, TRUNK_LIMITS.pieces);
}
