/** What the player has chosen for the inside of each car, and what is only being tried on. */
import type { CharmPendulum } from '../charms/CharmPendulum';
import type { InteriorPick } from '../interior/interiorChoice';
import type { UnsentPicks } from './UnsentPicks';

/** Shown in the garage's preview and not saved. */
export interface InteriorTrial {
  model: string;
  part: InteriorPick;
  /** The shop's item that the first of these picks needs. */
  item: string;
}

export class InteriorChoices {
  /** By car model: what differs from the factory. */
  saved = new Map<string, InteriorPick>();
  trial: InteriorTrial | null = null;
  /** Grows whenever a cabin must be built anew. */
  overrideVer = 0;
  /** Hangs from the mirror. */
  charm: CharmPendulum | null = null;

  /** The session whose cars these are: null for a guest's, undefined before the first look at it. */
  token: string | null | undefined;
  /** The player whose record was asked for last; null before the first frame. */
  lastUser: string | null = null;
  /** Made with the first pick that goes to the server. */
  unsent: UnsentPicks | null = null;
  /** Counts the saves that were answered: a record that was asked for before the last one is out of date. */
  answers = 0;
  /** The cars of the device's own record that the account takes over, until the server has answered for each. */
  readonly handedOver = new Set<string>();
}
