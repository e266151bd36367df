/** The announced restart of the relay: when it comes, and whether it has already happened. */
import type { Game } from '@/core/Game';

export class RestartNotice {
  /** The announced restart on the wall clock; 0 for none. */
  restartAt = 0;

  get pending(): boolean {
    return this.restartAt !== 0;
  }
  /** The relay is down, or will be in a moment. */
  get restarting(): boolean {
    return this.pending && Date.now() > this.restartAt - 5000;
  }
}

/** The relay announces a restart, or calls it off. */
export function setRestart(_game: Game, _inMs: number, _isPlanned: boolean): void {}
/** A status poll has failed; or, when `hard`, the relay has closed a room. */
export function restartServerDown(_game: Game, _hard?: boolean): void {}
/** A rejoin has succeeded. */
export function restartDone(_game: Game): void {}
