/** All that the game keeps of replays: the last seconds of the run, and what plays of them. */
import type { Game } from '@/core/Game';
import { InstantReplay } from './InstantReplay';
import { RoadCast } from './instant/RoadCast';
import { instantHost } from './instantReplayFlow';
import { type ReplayCamEnv, replayCamEnv } from './replayCamera';

/** What the engine and the siren sound like while a replay plays; `on` is false while it is paused. */
export class ReplaySound {
  on = false;
  boosting = false;
  braking = false;
  siren = 0;
  sirenPan = 0;
}

export class ReplayState {
  readonly instant: InstantReplay;
  readonly camEnv: ReplayCamEnv;
  readonly rplSound = new ReplaySound();

  constructor(game: Game) {
    const { traffic, rivals, blitz, specials } = game;
    const homes = [traffic.group, rivals.group, blitz.group, specials.touge.block.group];
    this.instant = new InstantReplay(new RoadCast(homes, rivals), instantHost(game));
    this.camEnv = replayCamEnv(game);
  }
}
