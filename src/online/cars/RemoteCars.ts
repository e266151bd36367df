/**
 * The other players' cars of the match. `remoteRoster` says whose there are, `remoteStates` takes what is reported of
 * them, and `remoteFrame` places, dresses and lights those that can be seen.
 */
import { Group, type PerspectiveCamera } from 'three';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import { TagLayout } from '../tags/TagLayout';
import { CarChoice } from './carChoice';
import { FadeState } from './fades/fadeCar';
import { GhostField } from './GhostField';
import { BuildQueue } from './look/remoteBuilds';
import { ReceiveClock } from './motion/remoteSmoothing';
import type { RemoteCar } from './RemoteCar';

export class RemoteCars {
  /** The parent of every car. */
  readonly group = new Group();
  readonly cars: RemoteCar[] = [];
  /** The time base of the cars' states and of the frames that draw them. */
  readonly rc = new ReceiveClock();
  readonly builds = new BuildQueue();
  readonly choice = new CarChoice();
  readonly fades = new FadeState();
  readonly ghosts = new GhostField();
  /** The running cars as the traffic sees them. */
  readonly obstacles: LaneObstacle[] = [];
  /** Of the name tags. */
  readonly tags = new TagLayout();
  /** The player's distance in the last frame. */
  lastMyD = 0;

  /** Handed in once: the camera, and a way to compile what is about to be seen, in cheap materials or in full ones. */
  camera: PerspectiveCamera | null = null;
  prepare: (parts: Group, lite: boolean) => Promise<unknown> = async () => {};
  /** Where a driver may be that looks like a player, coming from `previousX`. */
  botLim = (_d: number, x: number, _previousX: number): number => x;
  /** The picture's height in page pixels. */
  viewportHeight = Infinity;

  /**
   * Whose car is seen and heard: the driver's whom the player watches, rides with or follows in a replay, or null for
   * the player's own. Sound, smoke, HUD and camera all ask here.
   */
  watchId: number | null = null;

  /** Handed in before every update: this client's latency in seconds, its car, and how it looks at the others. */
  myLag = 0;
  myX = 0;
  /** The car seen from inside. */
  insideId: number | null = null;
  /** Cars stand where they were reported, as on the grid and in a replay. */
  hold = false;
  /** How solid a car in the way stays, 0.25 to 1. */
  fadeLevel = 1;
  /** Few cars, and cheap ones. */
  lite = false;
  /** In lower case. */
  friends: ReadonlySet<string> = new Set();
  party: ReadonlySet<string> = new Set();
}
