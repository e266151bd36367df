/** One kind of flame for all the pipes of a car, in one draw call: a copy of a cone per pipe, placed by hand. */
import {
  type BufferAttribute,
  BufferGeometry,
  Float32BufferAttribute,
  type Material,
  type Matrix4,
  Mesh,
  type Sphere,
  Vector3,
} from 'three';
import { dynamicAttribute } from '@/render/effects/pools/ParticlePool';

const corner = new Vector3();

export class FlameBatch extends Mesh<BufferGeometry, Material> {
  private readonly shape: BufferGeometry['attributes'][string];
  private readonly positions: BufferAttribute;

  /** `bounds` must hold the longest flame that will ever be put. */
  constructor(template: BufferGeometry, copies: number, material: Material, bounds: Sphere) {
    super(new BufferGeometry(), material);
    this.shape = template.getAttribute('position');
    const { count } = this.shape;
    const corners = Array.from(template.index?.array ?? []);
    const index = Array.from({ length: copies }, (_, copy) => corners.map((vertex) => copy * count + vertex));
    this.positions = dynamicAttribute(copies * count, 3);
    this.geometry.setAttribute('position', this.positions).setIndex(index.flat());
    const glows = Array.from(template.getAttribute('color').array);
    this.geometry.setAttribute(
      'color',
      new Float32BufferAttribute(
        index.flatMap(() => glows),
        3,
      ),
    );
    this.geometry.boundingSphere = bounds;
    this.visible = false;
  }

  /** Scales a copy, moves it `zOffset` along its axis, and places it by `matrix`. */
  put(copy: number, matrix: Matrix4, zOffset: number, scale: Vector3): void {
    const { shape } = this;
    for (let vertex = 0; vertex < shape.count; vertex++) {
      corner.fromBufferAttribute(shape, vertex).multiply(scale).z += zOffset;
      corner.applyMatrix4(matrix);
      this.positions.setXYZ(copy * shape.count + vertex, corner.x, corner.y, corner.z);
    }
  }

  off(copy: number): void {
    const values = 3 * this.shape.count;
    this.positions.array.fill(0, copy * values, (copy + 1) * values);
  }

  show(on: boolean): void {
    this.visible = on;
    if (on) this.positions.needsUpdate = true;
  }
}
