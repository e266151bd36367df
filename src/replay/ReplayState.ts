/** All that the game keeps of replays: the last seconds of the run, the online race, and what plays of either. */
import { Vector3 } from 'three';
import type { Game } from '@/core/Game';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { InstantReplay } from './instant/InstantReplay';
import { instantHost } from './instant/instantReplayFlow';
import { RoadCast } from './instant/RoadCast';
import { RaceRecording } from './raceRecording';
import { type ReplayCamEnv, replayCamEnv } from './replayCamera';
import type { SavedViewing } from './savedReplay';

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
  /** The online race that is being recorded, or has just been. */
  readonly race = new RaceRecording();
  /** The saved replay that is being watched, and the camera on it. */
  saved: SavedViewing | null = null;
  readonly savedCam: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: 60, hard: true };

  constructor(game: Game) {
    const { traffic, rivals, blitz, specials } = game;
    const homes = [traffic.group, rivals.group, blitz.group, specials.touge.block.group];
    this.instant = new InstantReplay(new RoadCast(homes, rivals), instantHost(game));
    this.camEnv = replayCamEnv(game);
  }
}
