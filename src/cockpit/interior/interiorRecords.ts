/** A finished cabin, as whoever shows it gets it. */
import type { Color, Group, Material, Mesh, Vector3 } from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { SteeringWheel } from '../steeringWheel/wheelRecords';

export type CabinDetail = 'high' | 'mid' | 'low';

/** A capsule of light that falls on every surface of the cabin; its ends are in the car's frame, stance included. */
export interface CabinGlow {
  a: Vector3;
  b: Vector3;
  radius: number;
  /** Linear. */
  color: Color;
  k: number;
}

export interface InteriorParts {
  /** Its matrix is the car's, written every frame. `userData.belts` holds each seat's belt path, by the seat's side. */
  readonly root: Group;
  readonly layout: CabinFrame;
  readonly wheel: SteeringWheel;
  readonly cluster: Mesh;
  readonly center: Mesh;
  /** Housing, glass and stem. */
  readonly mirror: Group;
  /** Its material changes with what the mirror shows. */
  readonly mirrorGlass: Mesh;
  /** It makes room for whoever sits beside the driver. */
  readonly seatItem: Group | null;
  readonly glows: readonly CabinGlow[];
  readonly pillarMat: Material;
  readonly grilleMat: Material;
  readonly ledMeshes: readonly Mesh[];
  readonly tris: number;
  /** Frees what this cabin owns, and nothing that cabins share. */
  dispose(): void;
}
