/** Reads the shapes of a built car in the car's own frame, wherever the scene has put it. */
import { Box3, Matrix4, type Mesh, type Object3D } from 'three';

export class CarFrame {
  private readonly toCar: Matrix4;

  constructor(group: Object3D) {
    group.updateWorldMatrix(true, true);
    this.toCar = group.matrixWorld.clone().invert();
  }

  matrixOf({ matrixWorld }: Object3D): Matrix4 {
    return new Matrix4().multiplyMatrices(this.toCar, matrixWorld);
  }

  boundsOf(mesh: Mesh): Box3 {
    const { geometry } = mesh;
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    return new Box3().copy(geometry.boundingBox as Box3).applyMatrix4(this.matrixOf(mesh));
  }

  /** All vertices as x, y, z. A body has a hundred thousand of them, so this is done by hand. */
  pointsOf(mesh: Mesh): Float32Array {
    const source = mesh.geometry.attributes.position.array;
    const [ax, ay, az, , bx, by, bz, , cx, cy, cz, , dx, dy, dz] = this.matrixOf(mesh).elements;
    const points = new Float32Array(source.length);
    for (let at = 0; at < source.length; at += 3) {
      const [x, y, z] = [source[at], source[at + 1], source[at + 2]];
      points[at] = ax * x + bx * y + cx * z + dx;
      points[at + 1] = ay * x + by * y + cy * z + dy;
      points[at + 2] = az * x + bz * y + cz * z + dz;
    }
    return points;
  }
}

/** The corners of the mesh's triangles, as numbers of its vertices. */
export function cornersOf({ geometry: { index, attributes } }: Mesh): ArrayLike<number> {
  return index?.array ?? Uint32Array.from({ length: attributes.position.count }, (_, vertex) => vertex);
}
