/**
 * The modelled parts of the descent, the deep tunnel and the bridge, fetched once and baked into plain geometry that
 * a chunk can merge. Every user keeps a version made of boxes for as long as a part is missing.
 */
import { BufferGeometry, Float32BufferAttribute, type Matrix4, Mesh } from 'three';

export type Biomas3PartName =
  | 'gc_grade'
  | 'gc_jersey'
  | 'tn_ventilador'
  | 'tn_ventilador_boca'
  | 'tn_nicho'
  | 'tn_nicho_fundo'
  | 'tn_nicho_sos'
  | 'tn_portal'
  | 'tn_portal_aro'
  | 'vd_cabeca'
  | 'vd_coluna'
  | 'pt_torre'
  | 'pt_torre_luz'
  | 'pt_parapeito'
  | 'ds_poste'
  | 'ds_poste_luz';

let parts: Map<string, BufferGeometry> | null = null;
let loading: Promise<void> | null = null;

/** Reads through the accessor, which unpacks interleaved and quantised storage. A missing attribute gives zeros. */
function plainAttribute(source: BufferGeometry, name: string, size: number): Float32BufferAttribute {
  const { count } = source.getAttribute('position');
  const plain = new Float32BufferAttribute(count * size, size);
  if (!source.hasAttribute(name)) return plain;
  const stored = source.getAttribute(name);
  for (let vertex = 0; vertex < count; vertex++) {
    for (let axis = 0; axis < size; axis++) plain.setComponent(vertex, axis, stored.getComponent(vertex, axis));
  }
  return plain;
}

/** An indexed copy with exactly the attributes of a box, moved to where the file places it. */
export function bakePartGeometry(source: BufferGeometry, worldMatrix: Matrix4): BufferGeometry {
  const position = plainAttribute(source, 'position', 3);
  const baked = new BufferGeometry()
    .setAttribute('position', position)
    .setAttribute('normal', plainAttribute(source, 'normal', 3))
    .setAttribute('uv', plainAttribute(source, 'uv', 2))
    .setIndex(source.index ? [...source.index.array] : Array.from({ length: position.count }, (_, i) => i))
    .applyMatrix4(worldMatrix);
  if (!source.hasAttribute('normal')) baked.computeVertexNormals();
  return baked;
}

async function fetchParts(): Promise<Map<string, BufferGeometry>> {
  const [response, { GLTFLoader }] = await Promise.all([
    fetch(new URL('./biomas3.glb', import.meta.url)),
    import('three/addons/loaders/GLTFLoader.js'),
  ]);
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const { scene } = await new GLTFLoader().parseAsync(await response.arrayBuffer(), '');
  const found = new Map<string, BufferGeometry>();
  scene.updateMatrixWorld(true);
  scene.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    found.set(node.name || node.parent?.name || '', bakePartGeometry(node.geometry, node.matrixWorld));
  });
  return found;
}

/** Loads the parts on the first call. It never rejects and never tries again: the boxes are good enough. */
export function loadBiomas3Parts(): Promise<void> {
  loading ??= fetchParts().then(
    (found) => {
      parts = found;
    },
    (error) => console.warn('[biomas3] peças do Blender indisponíveis; ficam as caixas', error),
  );
  return loading;
}

export function biomas3Part(name: Biomas3PartName): BufferGeometry | null {
  return parts?.get(name) ?? null;
}

/** Part of a chunk's template key, so that chunks made of boxes are not reused once the parts have come. */
export function biomas3Ready(): boolean {
  return parts !== null;
}
