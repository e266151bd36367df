/** Turns the petrol station's model file into three unlit meshes. Its light is baked into its vertex colours. */
import { DoubleSide, FrontSide, Group, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import {
  disposeModel,
  isGlowMesh,
  isUnderName,
  MODEL_NAMES,
  mergePieces,
  meshesOf,
  plainPiece,
} from '@/render/stage/modelFiles';
import type { OwnedResources } from '@/render/stage/OwnedResources';

/** A file's colours end at 1, and a lamp must be brighter than that to glow. */
export const POSTO_LAMP_GAIN = 4;

const SKY_PREFIX = 'posto_ceu';
const LAYOUT = { position: [0, 0, 0], color: [1, 1, 1] } as const;

// biome-ignore format: a table
const LAYERS = [
  { name: 'posto-base', side: FrontSide,  gain: 1,               renderOrder: 0 },
  { name: 'posto-luz',  side: DoubleSide, gain: POSTO_LAMP_GAIN, renderOrder: 0 },
  { name: 'posto-ceu',  side: DoubleSide, gain: 1,               renderOrder: 1 },
] as const;

function layerOf(mesh: Mesh): (typeof LAYERS)[number]['name'] {
  if (isUnderName(mesh, SKY_PREFIX)) return 'posto-ceu';
  return isGlowMesh(mesh) ? 'posto-luz' : 'posto-base';
}

/** Uses the model up. What is built belongs to `own`. */
export function buildPosto(model: Object3D, detailed: boolean, own: OwnedResources): Group {
  const wanted = meshesOf(model).filter((mesh) => detailed || !isUnderName(mesh, MODEL_NAMES.detailPrefix));
  const root = new Group();
  root.name = 'resultado-posto';
  root.rotation.y = Math.PI;
  for (const { name, side, gain, renderOrder } of LAYERS) {
    const pieces = wanted.filter((mesh) => layerOf(mesh) === name);
    const geometry = mergePieces(pieces.map((mesh) => plainPiece(mesh.geometry, LAYOUT, mesh.matrixWorld)));
    if (!geometry) continue;
    const material = new MeshBasicMaterial({ vertexColors: true, fog: false, side });
    material.color.setScalar(gain);
    own.geo.add(geometry);
    own.mat.add(material);
    root.add(Object.assign(new Mesh(geometry, material), { name, renderOrder }));
  }
  root.traverse((node) => {
    node.updateMatrix();
    node.matrixAutoUpdate = false;
  });
  disposeModel(model);
  return root;
}
