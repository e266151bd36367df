// What a ranked duel, a tournament's phase or a heat of the meet makes of the relay's one race. The race runs the grid,
// the states, the places and the standings; its contest adds rules and records of its own, and writes the result.
import type { Heard } from '../frames/clientFrames';
import type { MatchRecord, RoadFeatures } from '../frames/serverFrames';
import type { Race } from './Race';
import type { Racer } from './Racer';
import type { RaceRules } from './raceRules';

export interface RaceResult {
  /** Best first; all of them are out. */
  order: readonly Racer[];
  /** On the race's clock. */
  seconds: number;
  /** Several who fell silent together when nobody else was left: that was no fault of theirs, and decides nothing. */
  fallen: readonly Racer[];
}

export interface Contest {
  /** Its road, where that is not drawn for each race. */
  readonly seed?: number;
  readonly road?: RoadFeatures;
  /** A field too large for everybody to be told everything: each driver hears of the nearest cars. */
  readonly isCrowd?: boolean;
  /** In the place of the mode's own. */
  rules?(race: Race): RaceRules;
  /** Where its cars become fast in another way: how far they have, from 0 to 1, after so many metres. */
  rampAt?(metres: number): number;
  /** What this driver's match carries beside the race itself. The whole grid stands when it is asked for. */
  matchFields(race: Race, racer: Racer): Partial<Pick<MatchRecord, 'rk' | 'tn' | 'qn' | 'goal'>>;
  /** How long the place of a driver who was cut off is kept: 5 s unless given. `Race.readmit` gives it back. */
  readonly keepsPlaceMs?: number;
  /** Friends who watch are told everything so much later. */
  readonly watchDelayMs?: number;
  /** Ten times a second until the race is over. Before the start, `Race.moveStart` can put that off. */
  tick?(race: Race, now: number): void;
  /** The frames that no other race knows, such as "lp" and "lap". */
  hear?(race: Race, racer: Racer, frame: Heard, now: number): void;
  /** Each state of a driver who still races. */
  note?(race: Race, racer: Racer, state: Heard<'state'>, now: number): void;
  /** The end of a run as its game tells it, where there is more to it than a line. Answers whether it was taken. */
  takeDone?(race: Race, racer: Racer, done: Heard<'done'>, now: number): boolean;
  /** Writes the decided result and what it pays. Only after that are the standings told; it must not throw. */
  settle(race: Race, result: RaceResult): void;
}
