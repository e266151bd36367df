/**
 * All that the rules of looks know of the world. They are handed it, and never ask the page, so that the server and
 * the page decide alike.
 */
import type { OwnedList } from './ownedItems';

export interface LookSwitches {
  /** The cars of the second season pass exist. */
  readonly s2Cars: boolean;
  readonly carriola: boolean;
  /** Looks keep their exhaust sound kit. */
  readonly escapeKits: boolean;
  /** The parts that used to be free are items. */
  readonly basicParts: boolean;
}

/** By model, the trunk pieces installed on that car; they count there only. */
export type InstalledPieces = Readonly<Record<string, OwnedList>>;

/** What one player may use at one moment. */
export interface LookRights {
  readonly switches: LookSwitches;
  readonly vip: boolean;
  readonly owned: OwnedList;
  /** The pieces of the trunk that are installed, by car. */
  readonly tk?: InstalledPieces;
  /** For how much longer the basic parts may be tried. */
  readonly basicTrialMs?: number;
  /** The basic parts that an older player keeps, and that are not in `owned` yet. */
  readonly keptParts?: OwnedList;
}

/** The trunk pieces installed on one car. */
export function piecesOn(tk: InstalledPieces | undefined, model: string | undefined): OwnedList {
  const pieces = tk && model && Object.hasOwn(tk, model) ? tk[model] : null;
  return Array.isArray(pieces) ? pieces : [];
}

/** The rights as they count on one car: with its trunk pieces. */
export function rightsOnCar(rights: LookRights, model: string | undefined): LookRights {
  const pieces = piecesOn(rights.tk, model);
  return pieces.length === 0 ? rights : { ...rights, owned: [...rights.owned, ...pieces] };
}
