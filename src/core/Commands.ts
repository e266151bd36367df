/** What `core` and the features may ask of the whole game. `flow` fills the record, since it alone knows the order. */
import type { CarreiraTentativa } from '@/career/race/careerAttempt';
import type { Settings } from '@/shell/settings/settings';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { Contact } from './effects/impacts';
import type { RunMode } from './run/RunState';
import type { RunEnd, RunFigures } from './runSummary';
import type { StateChange } from './stateChange';

/** What happens in a race that a newcomer may want a word about. */
export type TipMoment = 'pursuit' | 'radar' | 'blitz' | 'brokeBlitz' | 'chaseMode';

export interface Commands {
  /** What always follows a change of `game.state`. */
  readonly stateChanges: readonly StateChange[];
  /** What "Jogar" in the lobby does: a new player is led to a first run, all others to the modes. */
  play(): void;
  startMode(mode: RunMode): void;
  /** Starts a prepared fase of the career; false when no run can start now, and nothing has changed. */
  beginCareer(attempt: CarreiraTentativa): boolean;
  /** Starts the race of the match that the player is in: on the grid, or at once on a free-roam road. */
  startMatch(): void;
  pause(): void;
  /** Into a traffic car, or into a wall or barrier at a point. A learner is forgiven, and a live's run may have lives. */
  crash(obstacle: TrafficVehicle | Contact): void;
  busted(): void;
  /** The viewers of a live want a roadblock. Answers whether there is room for one. */
  procBlitz(): boolean;
  finishRace(reason: RunEnd): void;
  /** The player's part in a match is over, or a life in a free-roam room: what was recorded of it goes to the server. */
  reportOnline(mode: 'online' | 'free', figures: RunFigures, ending?: 'finish' | 'end'): void;
  toMenu(): void;
  /** Leaves whatever scene stands behind the lobby. */
  endLobbyScene(): void;
  /** A tournament brings its own sky; null gives back that of the calendar. */
  setPanelSky(kind: string | null): void;
  tip(moment: TipMoment): void;
  /** From the menu, the pause or the summary; resolves once the screen shows. */
  openAccount(): Promise<void>;
  /** The screen of the online modes, from the menu. */
  openOnline(): void;
  applySetting<Key extends keyof Settings>(key: Key, value: Settings[Key]): void;
}
