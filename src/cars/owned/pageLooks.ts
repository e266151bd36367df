/** The rules of looks as the page asks them: with its own switches, its signed-in account and its clock. */
import { exclusiveVariant, visibleExclusiveIds } from '@/cars/catalogue/exclusiveCars';
import { MODEL_IDS, RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { type CarLook, LOOK_DEFAULTS, type LookParts } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { basicPartRights } from '@/cars/parts/basicParts';
import { partAllowed, partDefault } from '@/cars/parts/partSlots';
import { clampLook, lookHasLocked } from './clampLook';
import { type InstalledPieces, type LookRights, piecesOn, rightsOnCar } from './lookRights';
import { carriolaList, lookSwitches, ownedS2Cars } from './lookSwitches';
import { itemId, type OwnedList } from './ownedItems';
import { isRainbowCar, rainbowState } from './rainbowSale';

/** What ownership needs of the signed-in account. */
export interface Owner {
  /** With the timed loans. */
  readonly owned?: OwnedList;
  /** Without them. */
  readonly ownedReal?: OwnedList;
  /** The pieces of the trunk that are installed, by car. */
  readonly tk?: InstalledPieces;
}

let currentOwner: () => Owner | null = () => null;
/** The garage asks for the same car once for every swatch that it draws. */
let lastJoin: { owned: OwnedList; pieces: OwnedList; joined: OwnedList } | null = null;

export function setOwnerProvider(provider: () => Owner | null): void {
  currentOwner = provider;
}

/** Only the account's very own lists get its trunk pieces: another player's may be equal, but is never the same array. */
function piecesFor(owned: OwnedList): InstalledPieces | undefined {
  const owner = currentOwner();
  return owner && (owned === owner.owned || owned === owner.ownedReal) ? owner.tk : undefined;
}

/** What somebody with this list may use now. */
export function rightsOf(vip: boolean, owned: OwnedList): LookRights {
  return { switches: lookSwitches(), vip, owned, tk: piecesFor(owned), ...basicPartRights() };
}

const guestRights = (): LookRights => rightsOf(false, []);

/** The list with the trunk pieces of that car added. */
export function ownedForCar(owned: OwnedList, model: string | undefined): OwnedList {
  const pieces = piecesOn(piecesFor(owned), model);
  if (pieces.length === 0) return owned;
  if (lastJoin?.owned !== owned || lastJoin.pieces !== pieces) {
    lastJoin = { owned, pieces, joined: [...new Set([...owned, ...pieces])] };
  }
  return lastJoin.joined;
}

/** The default look with a few fields changed. */
export function lookFrom(fields: Partial<CarLook>): CarLook {
  return sanitizeLook({ ...LOOK_DEFAULTS, ...fields }, lookSwitches());
}

/** Whether a guest would lose something of this look. */
export function lookUsesPaid(look: CarLook): boolean {
  return lookHasLocked(look, guestRights());
}

/** The look as a guest may drive it. */
export function clampLookFree(look: CarLook): CarLook {
  return clampLook(look, guestRights());
}

/** The body parts of a look that the player may use on its model; the rest are stock. */
export function lookParts(look: CarLook | null, vip = false, owned: OwnedList = []): LookParts {
  const rights = rightsOnCar(rightsOf(vip, owned), look?.model);
  const part = (slot: keyof LookParts) =>
    look && partAllowed(slot, look[slot], rights) ? look[slot] : partDefault(slot);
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

/** In the garage's order. Cars that are secret, prizes or not on sale so far show only to their owners. */
export function garageModels(owned: OwnedList): string[] {
  return [
    ...MODEL_IDS.filter((id) => !exclusiveVariant(id) && !isRainbowCar(id)),
    ...visibleExclusiveIds(owned),
    ...ownedS2Cars(owned),
    ...carriolaList(owned),
    ...RAINBOW_IDS.filter((id) => rainbowState(id) !== 'soon' || owned.includes(itemId('car', id))),
  ];
}
