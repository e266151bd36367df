/** The journey of the first ten races as the server tells it. */

export interface JourneyStep {
  id: string;
  /** The race that gives it. */
  at: number;
  /** The step asks for an online race instead. */
  online?: boolean;
  done: boolean;
  gold?: number;
  item?: string;
  name?: string;
  /** A car lent for some days. */
  car?: string;
  days?: number;
}

export interface JourneyRecord {
  steps: JourneyStep[];
  next?: string;
  /** How many steps are done. */
  n: number;
  /** How many races are left until the next step. */
  left: number;
}

export interface JourneyGot {
  gold?: number;
  item?: string;
  name?: string;
  car?: string;
  until?: number;
  /** Gold in place of an item that was owned already. */
  back?: number;
}
