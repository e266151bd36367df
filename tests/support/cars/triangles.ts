// What a built piece of the world really covers, for tests that ask what stands where.
import { type Material, Mesh, type Object3D, Triangle, Vector3 } from 'three';

/** Every shown triangle under `root` in world space, or only those of one material. */
export function trianglesOf(root: Object3D, material?: Material): Triangle[] {
  const triangles: Triangle[] = [];
  root.updateMatrixWorld(true);
  root.traverseVisible((mesh) => {
    if (!(mesh instanceof Mesh) || (material && mesh.material !== material)) return;
    const { index, attributes } = mesh.geometry;
    const corner = (i: number) =>
      new Vector3().fromBufferAttribute(attributes.position, index?.getX(i) ?? i).applyMatrix4(mesh.matrixWorld);
    for (let i = 0; i < (index ?? attributes.position).count; i += 3) {
      triangles.push(new Triangle(corner(i), corner(i + 1), corner(i + 2)));
    }
  });
  return triangles;
}
