/** The five camera shots of the instant replay. They change by themselves until the player picks one. */
import { Vector3 } from 'three';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'replay.shot.chase': 'Perseguição',
  'replay.shot.trackside': 'Beira da pista',
  'replay.shot.front': 'Para-choque',
  'replay.shot.orbit': 'Giro',
  'replay.shot.heli': 'Helicóptero',
});

export const REPLAY_SHOTS = ['chase', 'trackside', 'front', 'orbit', 'heli'] as const;
type Shot = (typeof REPLAY_SHOTS)[number];

const FOV: Readonly<Record<Shot, number>> = { chase: 60, trackside: 38, front: 58, orbit: 45, heli: 42 };
/** Real seconds, in slow motion too. */
const SHOT_S = 3.5;
/** The trackside camera stands still on the road: this far ahead at first, until the car has left it behind. */
const TRACKSIDE = { x: 8.8, y: 1.3, aheadM: 32, behindM: 40 } as const;
const ORBIT = { rate: 0.55, radiusM: 7, y: 2.2 } as const;

export class InstantShots {
  /** Which shot the cycle has reached, and for how long it has shown. */
  shotIdx = 0;
  shotT = 0;
  /** The player's choice. */
  manual: Shot | null = null;
  /** Where the trackside camera stands, on the road. */
  trackD = 0;
  readonly view: CameraOverride = { pos: new Vector3(), look: new Vector3(), fov: 60, hard: true };
}

const currentShot = ({ manual, shotIdx }: InstantShots): Shot => manual ?? REPLAY_SHOTS[shotIdx];

export const shotName = (shots: InstantShots): string => tr(`replay.shot.${currentShot(shots)}`);

export function resetShots(shots: InstantShots, distance: number): void {
  shots.shotIdx = shots.shotT = 0;
  shots.manual = null;
  placeTrackside(shots, distance);
}

function placeTrackside(shots: InstantShots, distance: number): void {
  shots.trackD = distance + TRACKSIDE.aheadM;
}

export function stepShots(shots: InstantShots, dt: number, distance: number): void {
  if (shots.manual) return;
  shots.shotT += dt;
  if (shots.shotT <= SHOT_S) return;
  shots.shotIdx = (shots.shotIdx + 1) % REPLAY_SHOTS.length;
  shots.shotT = 0;
  placeTrackside(shots, distance);
}

/** The player takes over, beginning with the shot after the present one. */
export function nextShot(shots: InstantShots, distance: number): void {
  shots.manual = REPLAY_SHOTS[(REPLAY_SHOTS.indexOf(currentShot(shots)) + 1) % REPLAY_SHOTS.length];
  placeTrackside(shots, distance);
}

/** On a straight road, with the car at z = 0. `time` is the playback's. The record is reused. */
export function shotView(shots: InstantShots, x: number, distance: number, time: number): CameraOverride {
  const { view } = shots;
  const shot = currentShot(shots);
  view.fov = FOV[shot];
  view.look.set(x, 0.7, 0);
  switch (shot) {
    case 'chase':
      view.pos.set(0.8 * x, 3.4, 8.5);
      view.look.set(x, 0.9, -12);
      break;
    case 'trackside':
      view.pos.set(x > 0 ? -TRACKSIDE.x : TRACKSIDE.x, TRACKSIDE.y, distance - shots.trackD);
      if (view.pos.z > TRACKSIDE.behindM) placeTrackside(shots, distance);
      break;
    case 'front':
      view.pos.set(x + 0.4, 0.55, -4.4);
      view.look.set(x, 0.8, 3);
      break;
    case 'orbit': {
      const angle = ORBIT.rate * time;
      view.pos.set(x + ORBIT.radiusM * Math.sin(angle), ORBIT.y, ORBIT.radiusM * Math.cos(angle));
      break;
    }
    case 'heli':
      view.pos.set(x + 6, 16, 18);
      view.look.set(x, 0, -6);
  }
  return view;
}
