/**
 * The other players' cars of the match: what is reported of them goes in by `receive`, and every frame places, dresses
 * and lights the ones that can be seen.
 */
import { Group, type PerspectiveCamera } from 'three';
import type { RemoteCar } from './RemoteCar';
import { ReceiveClock } from './remoteSmoothing';

export class RemoteCars {
  /** The parent of every car. */
  readonly group = new Group();
  readonly cars: RemoteCar[] = [];
  readonly rc = new ReceiveClock();

  /** Handed in before every update: this client's latency in seconds, its car, and how it looks at the others. */
  myLag = 0;
  myX = 0;
  camera: PerspectiveCamera | null = null;
  /** The car being watched, and the one that is seen from inside. */
  watchId: number | null = null;
  insideId: number | null = null;
  /** Cars stand where they were reported, as on the grid and in a replay. */
  hold = false;
  /** How solid a car in the way stays, 0.25 to 1. */
  fadeLevel = 1;
  lite = false;
  /** In lower case. */
  friends: ReadonlySet<string> = new Set();
  party: ReadonlySet<string> = new Set();
}
