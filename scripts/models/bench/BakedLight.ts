// The light that a model carries in its vertex colours: how much of the room each point sees, and what lamps add to it.
import { type BufferGeometry, Color, Vector3 } from 'three';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { TriangleTree } from './TriangleTree';

export interface Lamp {
  at: Point;
  colour: number;
  power: number;
  /** Shines along this direction, and the higher `focus` is the narrower. Without one it shines all round. */
  towards?: Point;
  focus?: number;
}

const RAYS = 40;
const GOLDEN_ANGLE = 2.399963;
/** What a point in the deepest corner still keeps. */
const DARKEST = 0.22;
const OFF_SURFACE_M = 0.004;
/** Square metres added to every distance: a lamp has a size, and nothing beside it burns out. */
const LAMP_SOFTNESS = 0.5;

export class BakedLight {
  readonly lamps: Lamp[] = [];
  private readonly tree: TriangleTree;

  /** @param reachM things farther away than this take no light from a point */
  constructor(
    shapes: readonly BufferGeometry[],
    private readonly reachM: number,
    private readonly ambient = 1,
    private readonly onFloor = false,
  ) {
    this.tree = new TriangleTree(shapes);
  }

  at(point: Vector3, normal: Vector3): Color {
    const { x, y, z } = point.clone().addScaledVector(normal, OFF_SURFACE_M);
    const light = new Color().setScalar(this.ambient * (DARKEST + (1 - DARKEST) * this.openness(x, y, z, normal)));
    for (const lamp of this.lamps) {
      const way = new Vector3(...lamp.at).sub(point);
      const distance = way.length();
      way.divideScalar(distance);
      const beam = lamp.towards ? Math.max(0, -way.dot(new Vector3(...lamp.towards).normalize())) : 1;
      const facing = Math.max(0, way.dot(normal)) * beam ** (lamp.focus ?? 1);
      const strength = (lamp.power * facing) / (distance ** 2 + LAMP_SOFTNESS);
      if (strength < 0.002 || this.tree.blocks(x, y, z, way.x, way.y, way.z, distance - 0.1)) continue;
      light.add(new Color(lamp.colour).multiplyScalar(strength));
    }
    return light;
  }

  private openness(x: number, y: number, z: number, normal: Vector3): number {
    const side = new Vector3(Math.abs(normal.x) > 0.9 ? 0 : 1, Math.abs(normal.x) > 0.9 ? 1 : 0, 0)
      .cross(normal)
      .normalize();
    const other = normal.clone().cross(side);
    let free = 0;
    for (let n = 0; n < RAYS; n++) {
      const share = (n + 0.5) / RAYS;
      const [out, angle] = [Math.sqrt(share), n * GOLDEN_ANGLE];
      const way = normal
        .clone()
        .multiplyScalar(Math.sqrt(1 - share))
        .addScaledVector(side, out * Math.cos(angle))
        .addScaledVector(other, out * Math.sin(angle));
      const meetsFloor = this.onFloor && way.y < 0 && y / -way.y < this.reachM;
      if (!meetsFloor && !this.tree.blocks(x, y, z, way.x, way.y, way.z, this.reachM)) free++;
    }
    return free / RAYS;
  }
}
