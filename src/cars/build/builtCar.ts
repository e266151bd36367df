/** What the car builder hands back: the car's group and the handles that driving, garage and previews work with. */
import type { Color, Group, Mesh, Object3D, Vector3 } from 'three';
import type { DecalHandle } from '@/cars/decals/projectedDecals';
import type { StripeHandle } from '@/cars/stripes/faixas';

/** Quality tiers of a car build, finest first. */
export type CarTier = 'high' | 'mid' | 'low' | 'micro';

export interface BuildOptions {
  /** Lofts the shell as densely as this tier while the fittings keep the build's own. */
  density?: CarTier;
  /** True adds the distant levels of detail. Given at all, the car is one of many and gets the light wheels. */
  far?: boolean;
}

/** Where flames and smoke leave the car, in the space of its group. */
export interface ExhaustOutlet {
  x: number;
  y: number;
  z: number;
  r: number;
  /** Unit direction of a sideways or upward outlet; the others point along +z. */
  dir?: readonly [number, number, number];
  /** Horizontal stretch of an oval outlet. */
  sx?: number;
  /** Distance along +z from the centre to the bodywork that the pipe passes through. */
  cut?: number;
}

/** The glass of one door mirror, in the space of the car's group. */
export interface MirrorGlass {
  /** −1 for the left one. */
  side: number;
  center: Vector3;
  size: readonly [width: number, height: number];
  normal: Vector3;
  /** The corners of its triangles. */
  lens: Vector3[];
  /** The belt's height at the mirror, and the side window's distance from the centre line there. */
  belt: number;
  glassX: number;
  /** What of the mirror's foot reaches into the cabin. */
  inside: { inner: number; minY: number; maxY: number; minZ: number; maxZ: number } | null;
}

/** Animated underglow: none, sakura, toxic, storm. */
export type NeonFxKind = 0 | 1 | 2 | 3;

export interface WheelSpacer {
  /** Metres by which each wheel stands out now, and the most that the car allows. */
  now: number;
  max: number;
  /** The calipers do not spin, so they live apart from the wheels and must be moved with them. */
  calipers: Group | null;
}

/** The full car, the mid model, the far hull. */
export type DetailLevel = 0 | 1 | 2;

/** The distant forms of a car, and which of them shows. */
export interface FarModel {
  hull: Group;
  /** Shown with the hull. Empty where the wheels are merged into it. */
  wheels: Group;
  mid?: Group;
  /** The full car's own groups. */
  body: Group;
  calipers: Group | null;
  tier: DetailLevel;
  /** The far hull shows. */
  on: boolean;
  /** What the present level has hidden. */
  readonly hidden: Object3D[];
  tris: { near: number; far: number; mid?: number };
}

/** Released with `disposeCarModel`. */
export interface BuiltCar {
  group: Group;
  /** Everything in the body paint, so that the paint can be swapped without a rebuild. */
  paintMeshes: Mesh[];
  /** At most one mesh each; owners swap their material between lit, unlit and braking. */
  headLights: Mesh[];
  tailLights: Mesh[];
  /** The red halo behind the car. Its material, like the reflection's, belongs to this car alone. */
  glow: Mesh;
  /** The tail lamps' streaks on the road. */
  reflection: Mesh;
  /** Front left, front right, rear left, rear right; spun about x by the owner. */
  wheels: Group[];
  wheelR: number;
  pipes: ExhaustOutlet[];
  length: number;
  width: number;
  /** Null without underglow. */
  neonColor: Color | null;
  neonRgb: boolean;
  neonFx: NeonFxKind;
  spacer: WheelSpacer;
  mirrors?: MirrorGlass[];
  /** Stickers and stripes, where the look has them. */
  decals?: DecalHandle;
  faixas?: StripeHandle;
  laser?: Mesh;
  far?: FarModel;
  /** Called when the car is disposed, to give back what it shares with others. */
  borrowed?: (() => void)[];
}
