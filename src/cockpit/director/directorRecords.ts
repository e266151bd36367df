/** What the director is handed by the game, and what it is told in every frame. */
import type { Object3D, Scene, Vector3 } from 'three';
import type { AccountClient } from '@/account/AccountClient';
import type { Markup } from '@/base/dom/html';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';
import type { CameraRig } from '@/player/camera/CameraRig';
import type { GamepadReader } from '@/player/input/pad/GamepadReader';
import type { PlayerCar } from '@/player/PlayerCar';
import type { GameRenderer } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import type { WorldStreamer } from '@/road/world/WorldStreamer';
import type { AvatarStore } from '@/social/avatar/AvatarStore';
import type { Gauge } from '@/sound/engine/engineVoice';
import type { DollSound } from '../passengers/doll/dollRecords';
import type { PassengerAct } from '../passengers/passengerAction';

/** What the people in the car see of the road. The game reuses the record and its point. */
export interface RoadSignals {
  policeNear: boolean;
  blitzNear: boolean;
  truckAhead: boolean;
  /** The point of the world that is worth a look. */
  lookAt: Vector3 | null;
  ranked: boolean;
  /** Who watches this ranked race. */
  ghosts: number;
}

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

export interface CockpitHost {
  readonly scene: Scene;
  readonly renderer: GameRenderer;
  readonly rig: CameraRig;
  readonly player: PlayerCar;
  readonly world: WorldStreamer;
  /** Effects that would stand inside the cabin. */
  readonly outside: Object3D;
  readonly pad: GamepadReader;
  readonly account: AccountClient;
  readonly avatar: AvatarStore;
  readonly gauge: Readonly<Gauge>;
  look(): CarLook;
  quality(): RenderTier;
  /** The weakest devices. */
  micro(): boolean;
  /** 0 to 1, and none in a tunnel. */
  rain(): number;
  /** Writes where the nearest car behind is; false when there is none. */
  behind(out: Vector3): boolean;
  passengerSignals(): RoadSignals;
  carSend(act: PassengerAct, key?: string | number, to?: number): void;
  playPassengerSound(name: DollSound): void;
  playHorn(id: string): void;
  toast(message: Markup | string): void;
  /** Leaves the garage for this item in the shop. */
  openShop(item: string): void;
}
