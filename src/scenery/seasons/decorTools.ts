/** The tools with which a season dresses one chunk: dice that always fall the same way, and parts merged by material. */
import {
  type BufferGeometry,
  Euler,
  Float32BufferAttribute,
  Group,
  type Material,
  Matrix4,
  Mesh,
  OctahedronGeometry,
  Quaternion,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { type Random, seededRandom, withRandom } from '@/base/seededGenerators';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { Point } from '../chunk/ChunkBuilder';

/** Lamp posts stand at both ends of a chunk and in its middle. */
const POSTS = { atZ: [0, -CHUNK_LENGTH / 2, -CHUNK_LENGTH], clearM: 2.2, tries: 8, fallbackZ: -14.4 } as const;
const LIGHT_STRING = { bulbs: 12, asideM: 0.4, y: 0.86, everyM: 4, bulbRadius: 0.075 } as const;

const ownRandom = seededRandom(1702260340);

/** The 3D library draws a random id for all that it makes, which would use up the seeded numbers of a run. */
export const quietly = <T>(build: () => T): T => withRandom(ownRandom, build);

export const bulbShape = (): BufferGeometry => new OctahedronGeometry(LIGHT_STRING.bulbRadius);

/** Gives a shape the index and the attributes that all the others have, so that any two can be merged. */
export function mergeable(shape: BufferGeometry): BufferGeometry {
  const { count } = shape.getAttribute('position');
  if (!shape.index) shape.setIndex(Array.from({ length: count }, (_, vertex) => vertex));
  if (!shape.hasAttribute('normal')) shape.computeVertexNormals();
  if (!shape.hasAttribute('uv')) shape.setAttribute('uv', new Float32BufferAttribute(2 * count, 2));
  return shape;
}

interface Pose {
  yaw?: number;
  roll?: number;
  scale?: number | Point;
}

/** Metres beyond the shoulder. */
export type Band = readonly [from: number, to: number];

export interface DecorKit<Paint extends string, Shape extends string> {
  readonly mats: Readonly<Record<Paint, Material>>;
  readonly geo: Readonly<Record<Shape, BufferGeometry>>;
  readonly density: number;
  readonly low: boolean;
}

/** One chunk's roadside while it is laid out. Every device must draw from `random` in the same order. */
export class Verge<Paint extends string, Shape extends string> {
  readonly random: Random;
  readonly low: boolean;
  /** From the middle of the road to the outer edge of the shoulder. */
  readonly edge: number;
  private readonly parts = new Map<Paint, BufferGeometry[]>();

  constructor(
    private readonly kit: DecorKit<Paint, Shape>,
    shoulder: number,
    seed: number,
  ) {
    this.random = seededRandom(seed);
    this.low = kit.low;
    this.edge = ROAD_HALF_WIDTH + shoulder;
  }

  /** A number from `least` up to `least + spread`. */
  draw(least: number, spread: number): number {
    return least + this.random() * spread;
  }

  /** A number around 0, within half of `spread` either way. */
  jitter(spread: number): number {
    return (this.random() - 0.5) * spread;
  }

  /** A whole number from 0 up to `count - 1`. */
  pick(count: number): number {
    return Math.floor(this.random() * count);
  }

  xPick(side: number, [from, to]: Band): number {
    return side * this.draw(this.edge + from, to - from);
  }

  /** A place along the chunk that is clear of the lamp posts. */
  zPick(marginM = 3): number {
    for (let tries = 0; tries < POSTS.tries; tries++) {
      const z = -this.draw(marginM, CHUNK_LENGTH - 2 * marginM);
      if (POSTS.atZ.every((postZ) => Math.abs(z - postZ) >= POSTS.clearM)) return z;
    }
    return POSTS.fallbackZ;
  }

  /** Does something so many times on average, scaled by the density; a fraction is a chance of once more. */
  scatter(often: { usual: number; low: number }, add: () => void): void {
    const mean = (this.low ? often.low : often.usual) * this.kit.density;
    const count = Math.floor(mean) + (this.random() < mean % 1 ? 1 : 0);
    for (let i = 0; i < count; i++) add();
  }

  place(paint: Paint, shape: Shape, at: Point, { yaw = 0, roll = 0, scale = 1 }: Pose = {}): void {
    const size = typeof scale === 'number' ? new Vector3().setScalar(scale) : new Vector3(...scale);
    const turn = new Quaternion().setFromEuler(new Euler(0, yaw, roll));
    const part = this.kit.geo[shape].clone().applyMatrix4(new Matrix4().compose(new Vector3(...at), turn, size));
    this.parts.set(paint, [...(this.parts.get(paint) ?? []), part]);
  }

  /** Bulbs along the barrier, in these colours by turns. */
  lightString(side: number, bulb: Shape, paints: readonly Paint[]): void {
    const { bulbs, asideM, y, everyM } = LIGHT_STRING;
    for (let i = 0; i < bulbs; i++) {
      this.place(paints[i % paints.length], bulb, [side * (this.edge + asideM), y, -everyM * (i + 0.5)]);
    }
  }

  /** One mesh for each material. */
  merge(): Group {
    const group = new Group();
    for (const [paint, parts] of this.parts) {
      const mesh = new Mesh(mergeGeometries(parts), this.kit.mats[paint]);
      // The world bend moves it far from where its bounds say that it is.
      group.add(Object.assign(mesh, { name: paint, matrixAutoUpdate: false, frustumCulled: false }));
    }
    return group;
  }
}
