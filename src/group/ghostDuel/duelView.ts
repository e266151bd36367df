/** What the ghost's duel shows of itself. */

export const DUEL = {
  metres: 3000,
  countdownS: 3,
  /** In which the player can accept. */
  offerMs: 15_000,
  /** The outcome leaves by itself; and the longest wait for the relay's word. */
  resultMs: 6000,
  finishWaitMs: 8000,
} as const;

export type DuelPhase = 'idle' | 'approach' | 'countdown' | 'race' | 'result';

export interface DuelResult {
  result: 'win' | 'lose';
  /** The win has brought the tag. */
  granted: boolean;
  demo?: boolean;
}

export interface DuelView {
  phase: DuelPhase;
  /** The ms left to accept, the seconds left until the start, or the player's share of the way. */
  n: number;
  /** The ghost's share of the way. */
  ghost: number;
  result: DuelResult | null;
}
