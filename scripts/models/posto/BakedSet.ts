// A film set whose light is computed once, into vertex colours. It is laid out as the camera sees it: x to the
// right, and the station behind the car, towards −z.
import { Box3, BoxGeometry, type BufferGeometry, Color, Float32BufferAttribute, MathUtils, Ray, Vector3 } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Point, Size } from '@/scenery/chunk/ChunkBuilder';
import { POSTO_LAMP_GAIN } from '@/scenery/stages/result/postoModel';

type NodeName = 'posto_base' | 'posto_chao' | 'posto_luz' | 'posto_ceu' | 'hi_detalhes';
/** The finished colour of a point. */
type Shade = (at: Vector3, normal: Vector3) => Color;

interface Lamp {
  at: Point;
  colour: number;
  power: number;
  /** Shines downwards, and the higher this is the narrower; 0 shines all round. */
  focus?: number;
}

/** Something bright that the wet ground mirrors. */
export interface Glint {
  at: Point;
  colour: number;
  power: number;
  widthM: number;
}

/** From the set to the game's scene. The camera then stands a little to the left of the station's front. */
export const SET_YAW = MathUtils.degToRad(-20);
/** Far enough from the canopy to leave the sky above it for the summary's title. */
export const CAR = new Vector3(-2.2, 0, 6.5);
/** The middle of the camera's sway in a wide window. */
export const EYE = new Vector3(-2.2, 1.6, 9).add(CAR);

export const PAINT = {
  brand: 0x0b6f78,
  deep: 0x06323c,
  amber: 0xffa51f,
  white: 0xe4e6e2,
  steel: 0x7d858c,
  black: 0x17191d,
  concrete: 0x8d8a84,
  red: 0xc92a1e,
} as const;
export const LIGHT = { led: 0xdcefff, warm: 0xffcf8f, sodium: 0xff8f2a, aqua: 0x27e0d8, pink: 0xff3d7f } as const;

const NIGHT = { sky: new Color(0.035, 0.05, 0.1), ground: new Color(0.03, 0.026, 0.026) } as const;
/** A vertex this often along a large face lets the light fall off across it. */
const GRAIN_M = 0.9;
/** What reaches a point that a lamp cannot see, by way of the ground. */
const BOUNCE = 0.1;
/** Square metres added to every distance: a lamp has a size, and nothing beside it burns out. */
const LAMP_SOFTNESS = 1.2;

export const box = (size: Size, centre: Point) => new BoxGeometry(...size).translate(...centre);

export const tint = (colour: number, power = 1) => new Color(colour).multiplyScalar(power);

export class BakedSet {
  readonly lamps: Lamp[] = [];
  readonly glints: Glint[] = [];
  private readonly blockers: Box3[] = [];
  private readonly pieces: { node: NodeName; shape: BufferGeometry; shade: Shade }[] = [];

  shaded(shape: BufferGeometry, shade: Shade, node: NodeName = 'posto_base'): void {
    this.pieces.push({ node, shape, shade });
  }

  /** A painted thing under the set's lamps. */
  solid(shape: BufferGeometry, paint: number, node?: NodeName): void {
    this.shaded(shape, (at, normal) => this.lightAt(at, normal).multiply(new Color(paint)), node);
  }

  /** A large painted box that casts shadows. */
  block(size: Size, centre: Point, paint: number): void {
    const shape = new BoxGeometry(...size, ...size.map((side) => Math.ceil(side / GRAIN_M))).translate(...centre);
    this.blockers.push(new Box3().setFromCenterAndSize(new Vector3(...centre), new Vector3(...size)));
    this.solid(shape, paint);
  }

  /** Shines by itself; from a power of about 1 it blooms. */
  glow(shape: BufferGeometry, colour: number, power: number): void {
    this.shaded(shape, () => tint(colour, power / POSTO_LAMP_GAIN), 'posto_luz');
  }

  lightAt(at: Vector3, normal: Vector3): Color {
    const light = NIGHT.ground.clone().lerp(NIGHT.sky, 0.5 + 0.5 * normal.y);
    const from = at.clone().addScaledVector(normal, 0.03);
    for (const { at: place, colour, power, focus = 0 } of this.lamps) {
      const toLamp = new Vector3(...place).sub(from);
      const distance = toLamp.length();
      const ray = new Ray(from, toLamp.normalize());
      const facing = Math.max(0, toLamp.dot(normal)) * Math.max(0, toLamp.y) ** focus;
      const direct = facing > 0 && !this.isBlocked(ray, distance) ? facing : 0;
      light.add(tint(colour, (power * direct) / (distance ** 2 + LAMP_SOFTNESS)));
      light.add(tint(colour, (power * BOUNCE) / (distance ** 2 + 12) / (1 + focus + distance / 4)));
    }
    return light;
  }

  /** The pieces of each node, with positions and colours. */
  bake(): Map<NodeName, BufferGeometry[]> {
    const nodes = new Map<NodeName, BufferGeometry[]>();
    for (const { node, shape, shade } of this.pieces) {
      const { position, normal } = shape.attributes;
      const colours = Array.from({ length: position.count }, (_, vertex) =>
        shade(new Vector3().fromBufferAttribute(position, vertex), new Vector3().fromBufferAttribute(normal, vertex)),
      );
      shape.setAttribute(
        'color',
        new Float32BufferAttribute(
          colours.flatMap(({ r, g, b }) => [r, g, b]),
          3,
        ),
      );
      nodes.set(node, [
        ...(nodes.get(node) ?? []),
        mergeVertices(shape.deleteAttribute('uv').deleteAttribute('normal')),
      ]);
    }
    return nodes;
  }

  private isBlocked(ray: Ray, distance: number): boolean {
    const hit = new Vector3();
    return this.blockers.some((blocker) => ray.intersectBox(blocker, hit) && hit.distanceTo(ray.origin) < distance);
  }
}
