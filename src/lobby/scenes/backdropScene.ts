/** What the menu asks of a scene that it can stand the player's car in. */
import type { Box3, Group, Vector3 } from 'three';
import type { SquadScene } from '@/group/squad/scene/SquadScene';
import type { CameraOverride } from '@/player/camera/CameraRig';
import type { VenueTier } from '@/scenery/venueTier';
import type { FreeArea } from '../layout/freeArea';

export interface BackdropFrame {
  dt: number;
  /** The picture's width over its height, and what the menu leaves free of it. */
  aspect: number;
  free: Readonly<FreeArea>;
  /** Reduced motion, and the photosensitive mode. */
  calm: boolean;
  photo: boolean;
}

export interface BackdropScene {
  readonly tier: VenueTier;
  readonly root: Group;
  /** Of the scene that has places for a whole party. */
  readonly squad?: SquadScene;
  /** The police cars' models, which belong with the traffic. */
  readonly copCars: readonly Group[];
  /** The pose that the camera takes. */
  readonly cam: CameraOverride;
  /** Null without a helicopter. */
  readonly heliPos: Readonly<Vector3> | null;
  /** Levels from 0 to 1: the searchlight on the car, and the sirens' two colours. */
  readonly sweep: number;
  readonly red: number;
  readonly blue: number;
  /** The box of the player's car, in the scene's frame. */
  placeCar(box: Box3): void;
  update(frame: BackdropFrame): void;
  dispose(): void;
}
