/** What the petrol station is made of, wherever it stands. Whoever asks for a material owns it. */
import {
  AdditiveBlending,
  type BufferGeometry,
  type Material,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  MeshLambertMaterial,
  MeshStandardMaterial,
  type Texture,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** `rich` reflects the night; the plain one is for weak devices. */
export function solidMaterial(rich: boolean): Material {
  if (!rich) return new MeshLambertMaterial({ vertexColors: true });
  return new MeshStandardMaterial({ vertexColors: true, roughness: 0.75, metalness: 0.05 });
}

/** For whatever shines by itself. */
export function litMaterial(atlas: Texture, more: MeshBasicMaterialParameters = {}): MeshBasicMaterial {
  return new MeshBasicMaterial({ vertexColors: true, map: atlas, ...more });
}

/** For light that lies on the ground. */
export function poolMaterial(atlas: Texture): MeshBasicMaterial {
  return litMaterial(atlas, { transparent: true, blending: AdditiveBlending, depthWrite: false, fog: false });
}

/** Uses the parts up. */
export function mergeParts(parts: readonly BufferGeometry[]): BufferGeometry {
  const merged = mergeGeometries([...parts]);
  for (const part of parts) part.dispose();
  return merged;
}
