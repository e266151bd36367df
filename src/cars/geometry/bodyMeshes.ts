/** What a built car's shape is made of, kits and wings included, for whoever measures it. */
import { AdditiveBlending, InstancedMesh, Mesh, type Object3D } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { objectMarks } from '@/render/marks';

/** Hung on where the measuring says. */
const ATTACHMENTS: ReadonlySet<string> = new Set(['gapcam', 'towstrap']);

/** What the present level of detail hides counts too: the car may be measured from afar. */
export function bodyMeshes({ group, glow, reflection, laser, far }: BuiltCar): Mesh[] {
  const skipped = new Set<Object3D | undefined>([glow, reflection, laser, far?.hull, far?.wheels, far?.mid]);
  const meshes: Mesh[] = [];
  const visit = (node: Object3D): void => {
    const shown = node.visible || far?.hidden.includes(node);
    if (!shown || skipped.has(node) || ATTACHMENTS.has(node.name) || objectMarks(node).laser) return;
    if (node instanceof Mesh && !(node instanceof InstancedMesh) && node.geometry.hasAttribute('position')) {
      const [material] = [node.material].flat();
      if (!(material?.transparent && material.blending === AdditiveBlending)) meshes.push(node);
    }
    node.children.forEach(visit);
  };
  group.children.forEach(visit);
  return meshes;
}
