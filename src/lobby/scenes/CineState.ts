/** The state of the film behind the menu: its driver, the shot that is running, and the camera that takes it. */
import { Vector3 } from 'three';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { AutoPilot } from '@/traffic/pilot/AutoPilot';
import type { ShotKind } from './shotPoses';

export class CineState {
  active = false;
  readonly pilot = new AutoPilot((Date.now() & 0xffff) + 7);
  /** Seconds until the police are called again. */
  polT = 0;

  /** The place in the sequence of shots, and the shot itself, which may be one from outside the sequence. */
  shot = 0;
  kind: ShotKind = 'lookback';
  /** Seconds left of the shot, and since its start. */
  shotT = 0;
  shotAge = 0;
  /** The side of the car that it is taken from. */
  side = 1;
  /** The lobby has just faded out, and the view from above is to be next. */
  wantTop = false;
  /** How much of the lobby there is for the picture to make room for, 0 to 1. */
  uiK = 1;
  /** A panel in the lobby's place takes half of the screen, and the car gives way to it. */
  aside = false;
  /** Shots to go before the helicopter gets another. */
  heliCool = 0;
  /** The police car that a look back watches, and the one that the pursuer's view rides on. */
  copRef: TrafficVehicle | null = null;
  chaserRef: TrafficVehicle | null = null;
  orbitA = 0;
  /** Where along the road the camera of a fly-by stands. */
  flyZ = 0;
  /** The direction from the car to the helicopter, on the ground. */
  readonly toHeli = new Vector3(0, 0, -1);
  /** How unsteady the hand on the camera is, and its clock. */
  hand = 0;
  handT = 0;

  /** The pose that the shot asks for. */
  readonly tPos = new Vector3();
  readonly tLook = new Vector3();
  tFov = 50;
  /** The pose that follows it, with its velocities. */
  readonly pos = new Vector3();
  readonly posV = new Vector3();
  readonly look = new Vector3();
  readonly lookV = new Vector3();
  fov = 50;
  readonly fovV = { v: 0 };

  /** What the camera rig is handed; `raw` until it has been bent with the road. */
  readonly out = { pos: new Vector3(), look: new Vector3(), fov: 50, shiftX: 0, shiftY: 0, hard: true };
  raw = false;
  /** Of the picture in page pixels, set by the game at every resize. */
  viewWidth = 0;
}
