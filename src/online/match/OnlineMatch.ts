/**
 * What the game knows about the online match that it is in. `matchFlow` fills it from the relay, `matchEnd` closes the
 * player's own part, and every other module of the online room reads it.
 */
import type { MatchRecord, StandingsEntry, WinWhy } from '../relay/relayRecords';
import type { StartRecord } from '../startTiming';
import { LoadState } from './LoadState';

/** When everybody starts, as the relay has told it. */
export interface MatchStart extends StartRecord {
  /** The match that starts. */
  m: MatchRecord;
}

export class OnlineMatch {
  /** Its `id` is the player's own id in it. */
  match: MatchRecord | null = null;
  /** Kept after leaving, for "again", reports and the results. */
  lastMatch: MatchRecord | null = null;
  /** None in free roam and when only watching. */
  mpStart: MatchStart | null = null;
  /** When the watched race began, in seconds of the page's clock. */
  watchedFrom = 0;
  readonly loadWait = new LoadState();
  /** Starts the race shortly before the go time. */
  matchTimer: ReturnType<typeof setTimeout> | undefined;

  /** The player's own part is over: crashed, busted, finished, left, riding or watching. */
  mpOut = false;
  /** Where the player went out, in metres of road. */
  myFinalD = 0;
  mpStandings: StandingsEntry[] = [];
  /** The relay has declared the match over. */
  mpOver = false;
  /** Why a win did not count, and whose. */
  mpWinWhy: WinWhy | null = null;
  mpWinFor: number | null = null;
  /** In survival: the police are after this player, who has fallen too far behind. */
  copBehind = false;
  /** Players whose going out has been announced. */
  readonly mpAnnounced = new Set<number>();
  /** The match for which the account was refreshed after a win. */
  winRefreshFor: MatchRecord | null = null;

  /** Seconds until the live board is drawn again; 0 asks for it at once. */
  mpBoardTimer = 0;
  /** While leaving a match whose private room stays. */
  keepRoom = false;
  /** Shows how long the link has been lost. */
  dropTimer: ReturnType<typeof setTimeout> | undefined;
  dropAt = 0;

  /** Null without a match. */
  get mode(): MatchRecord['mode'] | null {
    return this.match?.mode ?? null;
  }

  /** The player watches a friend's race from the menu, and has no car in it. */
  get watchOnly(): boolean {
    return this.match?.wt === 1;
  }

  /** The player sits in a friend's car, on a free-roam road. */
  get riding(): boolean {
    return this.mode === 'free' && this.match?.ride !== undefined;
  }

  /** The player has no car of their own in the match. */
  get carless(): boolean {
    return this.watchOnly || this.riding;
  }

  /** The road belongs to the players: a street duel and a heat of the weekly meet have no traffic, nor patrols. */
  get emptyRoad(): boolean {
    return this.mode === 'racha' || this.match?.qn !== undefined;
  }

  /** Everybody started together, and the race goes on whatever this player does. */
  get timed(): boolean {
    return this.match !== null && this.match.mode !== 'free';
  }
}
