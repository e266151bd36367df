/** Model files for the stages: fetched ahead, shared while they are read, and cut into pieces that always merge. */
import { BufferGeometry, Float32BufferAttribute, type Group, Material, type Matrix4, Mesh, type Object3D } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** The attributes that a piece keeps, each with what a vertex gets when the source has none. */
export type PieceLayout = Readonly<Record<string, readonly number[]>>;

/** Names that a model file may use. */
export const MODEL_NAMES = { detailPrefix: 'hi_', glowMaterial: 'glow' } as const;

const GLB_HEADER = { bytes: 12, magic: 0x46546c67, lengthAt: 8 } as const;

/** A file that nobody reads so soon after it came is left to the browser's own store. */
const HELD_AHEAD_MS = 10_000;

const files = new Map<string, Promise<ArrayBuffer>>();

/** A server that answers every address with its page, or a download cut short, gives something else. */
function isWholeModel(bytes: ArrayBuffer): boolean {
  if (bytes.byteLength < GLB_HEADER.bytes) return false;
  const header = new DataView(bytes);
  return (
    header.getUint32(0, true) === GLB_HEADER.magic && header.getUint32(GLB_HEADER.lengthAt, true) <= bytes.byteLength
  );
}

async function download(url: string): Promise<ArrayBuffer> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`HTTP ${response.status}: ${url}`);
  const bytes = await response.arrayBuffer();
  if (!isWholeModel(bytes)) throw new Error(`Não é um modelo: ${url}`);
  return bytes;
}

/** The file's bytes. A failure is not remembered, so the next call asks again. */
export function prefetchModel(url: string): Promise<ArrayBuffer> {
  let file = files.get(url);
  if (!file) {
    file = download(url);
    files.set(url, file);
    const forget = () => files.delete(url);
    file.then(() => setTimeout(forget, HELD_AHEAD_MS), forget);
  }
  return file;
}

/**
 * A fresh copy of the file's scene, with its world matrices up to date. The bytes are not held on to: the browser keeps
 * the file, and three megabytes of a closed stage are too much for a phone's memory.
 */
export async function loadModel(url: string): Promise<Group> {
  const bytes = await prefetchModel(url);
  try {
    const { scene } = await new GLTFLoader().parseAsync(bytes, '');
    scene.updateMatrixWorld(true);
    return scene;
  } finally {
    files.delete(url);
  }
}

export function meshesOf(root: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  root.traverse((node) => {
    if (node instanceof Mesh) meshes.push(node);
  });
  return meshes;
}

/** Frees a loaded model whose shapes and materials nothing else uses. */
export function disposeModel(root: Object3D): void {
  for (const { geometry, material } of meshesOf(root)) {
    for (const resource of [geometry, material].flat()) resource.dispose();
  }
}

/** Whether the name of the node, or of one above it, starts like this. */
export function isUnderName(node: Object3D | null, prefix: string): boolean {
  return node !== null && (node.name.startsWith(prefix) || isUnderName(node.parent, prefix));
}

export function isGlowMesh({ material }: Mesh): boolean {
  return material instanceof Material && material.name === MODEL_NAMES.glowMaterial;
}

/** An indexed copy with exactly the attributes of `layout` as plain floats, however the source stores them. */
export function plainPiece(source: BufferGeometry, layout: PieceLayout, matrix?: Matrix4): BufferGeometry {
  const { count } = source.getAttribute('position');
  const piece = new BufferGeometry();
  for (const [name, missing] of Object.entries(layout)) {
    const stored = source.hasAttribute(name) ? source.getAttribute(name) : undefined;
    const plain = new Float32BufferAttribute(count * missing.length, missing.length);
    for (let axis = 0; axis < missing.length; axis++) {
      for (let vertex = 0; vertex < count; vertex++) {
        plain.setComponent(
          vertex,
          axis,
          stored && axis < stored.itemSize ? stored.getComponent(vertex, axis) : missing[axis],
        );
      }
    }
    piece.setAttribute(name, plain);
  }
  piece.setIndex(source.index?.clone() ?? Array.from({ length: count }, (_, vertex) => vertex));
  return matrix ? piece.applyMatrix4(matrix) : piece;
}

/** Every attribute that any piece has. Where a piece lacks one it is white, or zero. */
function commonLayout(pieces: readonly BufferGeometry[]): PieceLayout {
  const layout: Record<string, number[]> = {};
  for (const [name, { itemSize }] of pieces.flatMap((piece) => Object.entries(piece.attributes))) {
    layout[name] = new Array(Math.max(itemSize, layout[name]?.length ?? 0)).fill(name === 'color' ? 1 : 0);
  }
  return layout;
}

/** One geometry with all the pieces in it, also when they differ in what they carry. The pieces are disposed. */
export function mergePieces(pieces: readonly BufferGeometry[]): BufferGeometry | undefined {
  if (pieces.length <= 1) return pieces.at(0);
  const layout = commonLayout(pieces);
  const whole = mergeGeometries(pieces.map((piece) => plainPiece(piece, layout)));
  for (const piece of pieces) piece.dispose();
  return whole;
}
