/** What the director is told in every frame of the other car that the player rides along in. */
import type { Object3D } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';

/** The exhaust of a car in which the camera sits keeps its flames out of the way. */
export interface ExhaustView {
  inside: boolean;
}

/** The other player's car in which the player rides along. Its model's group is a direct child of `root`. */
export interface SpectateTarget {
  id: number;
  name: string;
  look: CarLook;
  root: Object3D;
  model: BuiltCar;
  speed: number;
  boosting: boolean;
  steer: number;
  exhaust?: ExhaustView | null;
}
