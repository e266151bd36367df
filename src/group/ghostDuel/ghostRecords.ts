/** What the relay and the game say to each other about the ghost car that challenges a driver in free roam. */

export type GhostMsg =
  /** An offer, and the ms in which to accept it. */
  | { a: 'approach'; ms: number }
  /** The duel begins; with `crash`, the ghost will not make it to the line. */
  | { a: 'start'; crash: boolean }
  | { a: 'gone' }
  | { a: 'result'; result: 'win' | 'lose'; granted: boolean }
  /** Where somebody else's ghost is. */
  | { a: 'ghost'; d: number; x: number };
