/**
 * What a mesh of a traffic car wears over its own material. Two features dress the same cars, each without knowing of
 * the other: the ghost look wins over the repaint, and whoever takes their own off uncovers what lies beneath.
 */
import type { Material, Mesh } from 'three';

/** Of two at once, the first is seen. */
const LOOKS = ['ghost', 'paint'] as const;
export type MeshLook = (typeof LOOKS)[number];

interface Wardrobe extends Record<MeshLook, Material | null> {
  own: Mesh['material'];
}

const wardrobes = new WeakMap<Mesh, Wardrobe>();
/** Every material that was ever worn over another: no mesh may take one for its own. */
const overrides = new WeakSet<Material>();

/** Cheap enough for every frame, which is how a car that comes back from the pool is dressed again. */
export function dressMesh(mesh: Mesh, look: MeshLook, material: Material): void {
  let wardrobe = wardrobes.get(mesh);
  if (!wardrobe) {
    wardrobe = { own: mesh.material, ghost: null, paint: null };
    wardrobes.set(mesh, wardrobe);
  }
  if (wardrobe[look] !== material) overrides.add(material);
  wardrobe[look] = material;
  show(mesh, wardrobe);
}

export function undressMesh(mesh: Mesh, look: MeshLook): void {
  const wardrobe = wardrobes.get(mesh);
  if (!wardrobe) return;
  wardrobe[look] = null;
  show(mesh, wardrobe);
}

/** The game goes on painting cars and switching lamps meanwhile; what it sets is the mesh's own from then on. */
function show(mesh: Mesh, wardrobe: Wardrobe): void {
  const current = mesh.material;
  if (Array.isArray(current) || !overrides.has(current)) wardrobe.own = current;
  const next = wardrobe.ghost ?? wardrobe.paint ?? wardrobe.own;
  if (current !== next) mesh.material = next;
}
