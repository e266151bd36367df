/** Everything that belongs to one run. Each start makes a new record, so nothing can leak from the run before. */
import type { SOLO_MODES } from '@/account/runs/runRules';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { ReplayMarks } from '../effects/replayMarks';
import { RUN_TIMING } from '../gameStates';
import { RaceQuality } from '../graphics/autoQuality';
import { ZoeiraState } from '../race/zoeira';

export type RunMode = (typeof SOLO_MODES)[number];

class ReviveState {
  /** Bought in this run. */
  revives = 0;
  /** In the crash under way. */
  offered = false;
  open = false;
  readonly payment = new OneAtATime();
  /** Declines the offer when its time is up. */
  timer: ReturnType<typeof setTimeout> | undefined;
}

export class RunState {
  /** Metres driven since "Vai!". The road under the car is `game.worldDistance`, which rolls in the countdown too. */
  distance = 0;
  /** Where the run began: 0, or in a match a negative distance from the second row of the grid on. */
  startOffset = 0;
  /** The metres of the countdown, by which the road under the car is ahead of `distance` from "Vai!" on. */
  wdOffset = 0;
  /** Seconds of running. */
  raceTime = 0;
  /** Seconds with the nitro burning. */
  boostTime = 0;

  /** Seconds until the start. */
  countdown: number = RUN_TIMING.countdown;
  /** The least that it has been: it may rise again for a driver who still loads, but the road does not roll back. */
  leastCountdown: number = RUN_TIMING.countdown;
  /** The digit of the countdown that was shown last. */
  lastCount = RUN_TIMING.countdown + 1;
  /** Where the pause screen returns to. */
  pausedFrom: 'countdown' | 'running' = 'running';
  /** Seconds since the crash or the arrest. */
  crashTimer = 0;
  crashSpeed = 0;
  readonly revive = new ReviveState();

  /** The clock of a shared traffic schedule: negative in the countdown. */
  raceClock = 0;
  /** Seconds until its cars look again for the player's flashing headlights. */
  yieldCheck = 0;
  /** Seconds left in which hits are ignored. */
  ghost = 0;
  /** The staff's hammer has struck this car. */
  readonly zoeira = new ZoeiraState();

  nearMisses = 0;
  /** Near misses in a row, each within the combo window of the one before. */
  combo = 0;
  /** Seconds left of that window. */
  comboTimer = 0;
  bestCombo = 0;
  escapes = 0;

  /** The road distances of a duel's speed cameras, ascending, and where the car was when they last looked. */
  rachaRadars: readonly number[] = [];
  rachaWd = 0;

  /** For the instant replay. */
  readonly marks = new ReplayMarks();

  /** "Novo recorde!" shows once a run. */
  recordShown = false;
  /** A hypercar at full power: a practice run that sets no record. */
  hyperRun = false;
  readonly quality = new RaceQuality();
  /** The car's performance counts in this run: its tyres smoke and it can do a burnout. */
  perfRun = false;
}
