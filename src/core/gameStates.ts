/** The states that the game can be in, the sets of them that rules ask about, and how long the passing ones last. */
import type { DriveInput } from '@/player/input/DriveInput';

/** After a race with a goal the car rolls out in `finished`; whoever is out of a match may watch the others drive on. */
export type GameState =
  | 'menu'
  | 'countdown'
  | 'running'
  | 'paused'
  | 'crashing'
  | 'busted'
  | 'finished'
  | 'spectating'
  | 'gameover'
  | 'replay';

export const states = (...members: GameState[]): ReadonlySet<GameState> => new Set(members);

/** The race is on screen and moving. */
export const RACE_STATES = states('countdown', 'running', 'crashing', 'busted', 'finished', 'spectating');
/** A run has begun and not ended, whether it moves or not. */
export const RUN_STATES = states(...RACE_STATES, 'paused');
/** The player drives no more, and the last moment of the run plays out. */
export const ENDING_STATES = states('crashing', 'busted', 'finished');
export const SIREN_STATES = states('running', 'crashing', 'busted');
export const DETECTOR_STATES = states('countdown', 'running', 'crashing', 'busted');
/** Rain and snow are heard from the player's own car. */
export const WEATHER_STATES = states('countdown', 'running', 'crashing', 'busted', 'finished');

const RACE_PHASE = states('countdown', 'running', 'paused', 'crashing');

/** The player's car must not change under them. */
export function isRacePhase(state: GameState): boolean {
  return RACE_PHASE.has(state);
}

/** In the menus or at the summary of a run: another one may start. */
export function isBetweenRuns(state: GameState): state is 'menu' | 'gameover' {
  return state === 'menu' || state === 'gameover';
}

/** In seconds. The crash and bust times are real time, even while the scene runs in slow motion. */
export const RUN_TIMING = {
  countdown: 3,
  crashSlowMotionUntil: 0.9,
  reviveOfferAt: 0.7,
  crashEnds: 1.6,
  bustEnds: 2.2,
  /** In free roam both last this long, since the next life follows at once. */
  lifeEnds: 3,
  finishEnds: 2.4,
} as const;

/** What the car gets while nobody drives it. */
export const NO_INPUT: Readonly<DriveInput> = { steer: 0, brake: false, boost: false };

/** The road passes at this speed behind the menu, in m/s. */
export const MENU_ROLL_SPEED = 9;
