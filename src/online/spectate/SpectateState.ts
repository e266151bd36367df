/** How the player watches another driver's car, and the camera that follows it. */
import { Vector3 } from 'three';
import type { SpectateTarget } from '@/cockpit/director/directorRecords';
import type { GapPose } from '@/cockpit/gapcam/gapcamPose';
import type { CameraOverride } from '@/player/camera/CameraRig';

/** From behind, from ahead, a film that cuts by itself, from a seat in the car, from the meet's pit, from the car's own pole. */
export type SpecCamera = 'tras' | 'frente' | 'auto' | 'carona' | 'pit' | 'gap';

/** The film's present shot. */
export class CinemaShot {
  /** Index into the list of shots; −1 starts over. */
  shot = -1;
  /** Seconds left, and seconds gone. */
  t = 0;
  age = 0;
  side = 1;
  orbitA = 0;
  flyZ = -110;
  flyX = 7;
  fov = 50;
  /** Where it wants the camera, and what it looks at. */
  readonly pos = new Vector3();
  readonly look = new Vector3();
}

export class SpectateState {
  /** Whoever was cut off comes back under another id, but by the same name. */
  specName = '';
  /** When the watched car was first missed, and when it was first seen out. Milliseconds; 0 for neither. */
  specGoneAt = 0;
  specLostAt = 0;
  /** The watched car's smoothed distance; −1 while unset. */
  specD = -1;
  specCam: SpecCamera = 'tras';
  /** The camera is taken; else the next step cuts to it. */
  specCamOn = false;
  /** The camera is in the car, whose steering is read off its sway. */
  specInsideNow = false;
  specSteer = 0;
  specTgt: SpectateTarget | null = null;
  /** The pole's camera has the view. */
  specGapNow = false;
  readonly specGapPose: GapPose = { pos: new Vector3(), look: new Vector3(), up: new Vector3(), fov: 90 };
  /** The pose, as if the road were straight. */
  readonly specPos = new Vector3();
  readonly specLook = new Vector3();
  readonly specCine = new CinemaShot();
  /** What the camera rig is handed: the same pose, bent with the road. */
  readonly out: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: 56, hard: true };
}
