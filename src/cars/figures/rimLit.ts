/** The soft look of the game's people: a little light of their own, and a cool rim that sets them off from the night. */
import { Material, MeshStandardMaterial, type MeshStandardMaterialParameters } from 'three';

interface RimLight {
  /** The share of its own colour that the surface gives off. */
  selfLight: number;
  rim: number;
}

const UNIFORMS = 'uniform float uSelfLight;\nuniform float uRim;\n';
const GLOW_GLSL = /* glsl */ `
  #include <emissivemap_fragment>
  float rimShare = pow(1.0 - saturate(dot(normal, normalize(vViewPosition))), 2.4);
  totalEmissiveRadiance += diffuseColor.rgb * uSelfLight + vec3(0.50, 0.72, 1.0) * rimShare * uRim;`;

/** All of these share one program, with or without vertex colours. */
export function rimLitMaterial(
  parameters: MeshStandardMaterialParameters,
  { selfLight, rim }: RimLight,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial(parameters);
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    Object.assign(shader.uniforms, { uSelfLight: { value: selfLight }, uRim: { value: rim } });
    shader.fragmentShader = UNIFORMS + shader.fragmentShader.replace('#include <emissivemap_fragment>', GLOW_GLSL);
  };
  material.customProgramCacheKey = () => 'rim-lit';
  return material;
}
