/** The states that the game can be in, the sets of them that rules ask about, and how long the passing ones last. */
import type { DriveInput } from '@/player/input/DriveInput';

export type GameState = 'menu' | 'countdown' | 'running' | 'paused' | 'crashing' | 'busted' | 'gameover';

const states = (...members: GameState[]): ReadonlySet<GameState> => new Set(members);

/** The race is on screen and moving. */
export const RACE_STATES = states('countdown', 'running', 'crashing', 'busted');
/** A run has begun and not ended, whether it moves or not. */
export const RUN_STATES = states(...RACE_STATES, 'paused');
export const SIREN_STATES = states('running', 'crashing', 'busted');

const RACE_PHASE = states('countdown', 'running', 'paused', 'crashing');

/** The player's car must not change under them. */
export function isRacePhase(state: GameState): boolean {
  return RACE_PHASE.has(state);
}

/** In seconds. The crash and bust times are real time, even while the scene runs in slow motion. */
export const RUN_TIMING = {
  countdown: 3,
  crashSlowMotionUntil: 0.9,
  reviveOfferAt: 0.7,
  crashEnds: 1.6,
  bustEnds: 2.2,
} as const;

/** What the car gets while nobody drives it. */
export const NO_INPUT: Readonly<DriveInput> = { steer: 0, brake: false, boost: false };

/** The road passes at this speed behind the menu, in m/s. */
export const MENU_ROLL_SPEED = 9;
