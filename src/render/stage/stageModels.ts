/** What stands on a stage: its materials, the templates of a model file, and their merging into few draws. */
import {
  type BufferGeometry,
  type ColorRepresentation,
  FrontSide,
  Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  type Object3D,
} from 'three';
import { addPmat, PLAIN_PAINT, pmatMaterial, type SurfaceOptions } from '@/render/surfaces/pmatMaterial';
import { isGlowMesh, isUnderName, loadModel, MODEL_NAMES, mergePieces, meshesOf, plainPiece } from './modelFiles';
import type { Studio3D } from './Studio3D';

interface Flattened {
  base?: BufferGeometry;
  glow?: BufferGeometry;
}

const WHITE = 0xffffff;
const LAYOUT = { position: [0, 0, 0], color: [1, 1, 1], pmat: PLAIN_PAINT } as const;

export function glowMaterial(stage: Studio3D, color: ColorRepresentation = WHITE, fog = true): MeshBasicMaterial {
  return stage.mat(new MeshBasicMaterial({ vertexColors: true, color, fog }));
}

export function solidMaterial(stage: Studio3D, options: SurfaceOptions = {}): Material {
  if (stage.rich) return stage.mat(pmatMaterial(options));
  const { color = WHITE, side = FrontSide, smooth = false, key = '', extra } = options;
  const material = stage.mat(new MeshLambertMaterial({ vertexColors: true, flatShading: !smooth, color, side }));
  if (!extra) return material;
  material.onBeforeCompile = (shader, engine) => {
    Material.prototype.onBeforeCompile.call(material, shader, engine);
    extra(shader);
  };
  material.customProgramCacheKey = () => `cv-lambert-${key}`;
  return material;
}

/** The file's top-level nodes by name, in the stage's materials. The stage may have been closed by the time they come. */
export async function loadTemplates(
  stage: Studio3D,
  url: string,
  isSmooth?: (mesh: Mesh) => boolean,
): Promise<Map<string, Object3D>> {
  const model = await loadModel(url);
  for (const mesh of meshesOf(model)) {
    const loaded = [mesh.material].flat();
    addPmat(stage.geo(mesh.geometry));
    if (isSmooth?.(mesh)) mesh.geometry.computeVertexNormals();
    mesh.material = isGlowMesh(mesh) ? glowMaterial(stage) : stage.base;
    for (const material of loaded) material.dispose();
  }
  return new Map(model.children.map((node) => [node.name, node]));
}

/** One geometry of the stage's, with every piece in it. */
export function merged(stage: Studio3D, pieces: readonly BufferGeometry[]): BufferGeometry | undefined {
  const whole = mergePieces(pieces);
  return whole && stage.geo(whole);
}

function mergeByMaterial(stage: Studio3D, meshes: readonly Mesh[], frame: Matrix4): Flattened {
  const pieces = { base: [] as BufferGeometry[], glow: [] as BufferGeometry[] };
  for (const { geometry, material, matrixWorld } of meshes) {
    const source = geometry.clone();
    addPmat(source);
    pieces[material === stage.base ? 'base' : 'glow'].push(
      plainPiece(source, LAYOUT, frame.clone().multiply(matrixWorld)),
    );
  }
  return { base: merged(stage, pieces.base), glow: merged(stage, pieces.glow) };
}

/** The subtree as two geometries in its own frame, for instanced or moving meshes. */
export function flatten(stage: Studio3D, root: Object3D): Flattened {
  root.updateWorldMatrix(true, true);
  return mergeByMaterial(stage, meshesOf(root), root.matrixWorld.clone().invert());
}

/** Puts the subtree on the stage where it stands, as two meshes at most. */
export function addStatic(stage: Studio3D, root: Object3D, glowColour?: ColorRepresentation): Mesh[] {
  root.updateWorldMatrix(true, true);
  const wanted = meshesOf(root).filter((mesh) => stage.rich || !isUnderName(mesh, MODEL_NAMES.detailPrefix));
  const { base, glow } = mergeByMaterial(stage, wanted, new Matrix4());
  const meshes: Mesh[] = [];
  if (base) meshes.push(new Mesh(base, stage.base));
  if (glow) meshes.push(new Mesh(glow, glowMaterial(stage, glowColour)));
  for (const mesh of meshes) {
    mesh.matrixAutoUpdate = false;
    stage.scene.add(mesh);
  }
  return meshes;
}
