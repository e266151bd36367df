/** The one door to `game.state`: whoever changes it brings about all that such a change always means. */
import type { Game } from './Game';
import type { GameState } from './gameStates';

export interface StateChange {
  from: ReadonlySet<GameState>;
  to: ReadonlySet<GameState>;
  /** The game is in its new state by now. */
  follow(game: Game): void;
}

/** What belongs to one way of getting there alone is done by the caller, before or after this. */
export function changeState(game: Game, to: GameState): void {
  const from = game.state;
  const door: { state: GameState } = game;
  door.state = to;
  for (const change of game.commands.stateChanges) {
    if (change.from.has(from) && change.to.has(to)) change.follow(game);
  }
}
