/** Copies of the game's car materials for a small stage: what mirrors the game's night mirrors the stage's room instead. */
import { type Material, MeshStandardMaterial, type Texture } from 'three';
import { hasOwnHook } from '@/render/batch/materialSignature';
import type { Studio3D } from '@/render/stage/Studio3D';

const ENVIRONMENT_GAIN = 2.2;

export class StageCarMaterials {
  environment: Texture | null = null;
  /** By the game's own material, so that the next car finds what it shares with this one. */
  private readonly copies = new WeakMap<Material, Material>();

  constructor(private readonly stage: Studio3D) {}

  /** The colours stay shared, for some of them change. */
  litHere(material: Material | Material[]): Material | Material[] {
    if (Array.isArray(material)) return material.map((one) => this.litHere(one) as Material);
    if (!(material instanceof MeshStandardMaterial)) return material;
    const known = this.copies.get(material);
    if (known) return known;
    const copy = this.stage.mat(material.clone());
    copy.color = material.color;
    copy.emissive = material.emissive;
    copy.envMap = this.environment;
    copy.envMapIntensity = ENVIRONMENT_GAIN * material.envMapIntensity;
    if (hasOwnHook(material)) {
      copy.onBeforeCompile = (shader, renderer) => {
        material.onBeforeCompile(shader, renderer);
        // The hook speaks for the original, which has no map of its own.
        shader.uniforms.uReflectsMore = { value: 0 };
      };
      copy.customProgramCacheKey = material.customProgramCacheKey;
    }
    this.copies.set(material, copy);
    return copy;
  }
}
