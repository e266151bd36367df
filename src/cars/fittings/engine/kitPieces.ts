/** What the visible intake kit is put together from: its materials, and primitives at its two levels of detail. */
import {
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  FrontSide,
  LatheGeometry,
  type Material,
  type MeshStandardMaterial,
  type Side,
  TorusGeometry,
  Vector2,
} from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { getOrMake } from '@/base/collections/getOrMake';
import { clamp } from '@/base/maths';
import type { Outline } from '@/cars/catalogue/CarSpec';
import type { Vec3 } from '@/cars/fittings/shapes/solids';
import { bareMat } from '@/cars/paint/carMaterials';

export interface KitPiece {
  mat: Material;
  geo: BufferGeometry;
}

export type Finish = readonly [color: number, metalness: number, roughness: number];

export const FINISHES = {
  bright: [0xd2d5da, 1, 0.24],
  inletAlloy: [0xc0c4ca, 1, 0.35],
  brushed: [0xa9adb3, 0.85, 0.5],
  castIron: [0x3b3733, 0.65, 0.72],
  matteBlack: [0x0e0e10, 0, 0.8],
  hole: [0x050506, 0, 1],
  kitDark: [0x15161a, 0.5, 0.5],
  flangeDark: [0x141416, 0.6, 0.35],
  barMetal: [0x2a2c31, 0.9, 0.35],
  blackTurbine: [0x111113, 0.6, 0.5],
  blackWastegate: [0x0c0c0d, 0.6, 0.4],
} as const satisfies Record<string, Finish>;

const materials = new Map<string, MeshStandardMaterial>();

/** Equal requests share one material for good. */
export function kitMaterial(finish: Finish, side: Side = FrontSide): MeshStandardMaterial {
  const key = [...finish, side].join('|');
  return getOrMake(materials, key, () => bareMat(...finish, { side }));
}

export function colouredMetal(color: number): Finish {
  return [color, 0.8, 0.3];
}

/** Collects the pieces of one assembly. Round shapes stand along +y and are asked for with a nominal count of sides. */
export class KitBench {
  readonly pieces: KitPiece[] = [];

  /** A reduced kit has fewer sides and none of the small pieces. */
  constructor(readonly reduced: boolean) {}

  add(geo: BufferGeometry, finish: Finish | Material, at: Vec3 = [0, 0, 0]): void {
    this.pieces.push({ geo: geo.translate(...at), mat: 'uuid' in finish ? finish : kitMaterial(finish) });
  }

  /** Builds an assembly in a frame of its own, and takes its pieces over once `place` has moved each. */
  fit<Answer>(assemble: (bench: KitBench) => Answer, place: (geo: BufferGeometry) => void): Answer {
    const own = new KitBench(this.reduced);
    const answer = assemble(own);
    for (const { geo } of own.pieces) place(geo);
    this.pieces.push(...own.pieces);
    return answer;
  }

  sides(nominal: number): number {
    return this.reduced ? clamp(Math.round(nominal / 6), 5, 8) : clamp(Math.round(nominal / 4), 6, 12);
  }

  drum(radius: number, height: number, nominal: number, footRadius = radius): BufferGeometry {
    return new CylinderGeometry(radius, footRadius, height, this.sides(nominal));
  }

  tube(radius: number, height: number, nominal: number): BufferGeometry {
    return new CylinderGeometry(radius, radius, height, this.sides(nominal), 1, true);
  }

  disc(radius: number): BufferGeometry {
    return new CircleGeometry(radius, this.sides(48)).rotateX(-Math.PI / 2);
  }

  ring(radius: number, thickness: number): BufferGeometry {
    return new TorusGeometry(radius, thickness, this.reduced ? 3 : 4, this.sides(48)).rotateX(Math.PI / 2);
  }

  roundedBox(size: Vec3, corner: number): BufferGeometry {
    return new RoundedBoxGeometry(...size, 1, corner);
  }

  /** Turns a profile of (radius, height). */
  lathe(profile: Outline): BufferGeometry {
    const points = profile.filter((_, k) => !this.reduced || k % 2 === 0 || k === profile.length - 1);
    return new LatheGeometry(
      points.map((point) => new Vector2(...point)),
      this.sides(48),
    );
  }
}
