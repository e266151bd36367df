/**
 * Makes the materials of the game's people and of what surrounds them in a car: a little light of their own, and a cool
 * rim that sets them off from the night.
 */
import {
  type ColorRepresentation,
  FrontSide,
  Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Side,
} from 'three';

const SELF_LIGHT = 0.32;

interface StdOptions {
  rough?: number;
  metal?: number;
  side?: Side;
  flat?: boolean;
  /** The share of its own colour that the surface gives off. */
  emi?: number;
  rim?: number;
}

const UNIFORMS = 'uniform float uPRim;\nuniform float uPEmi;\n';
const GLOW_GLSL = /* glsl */ `
  #include <emissivemap_fragment>
  float rimShare = pow(1.0 - saturate(dot(normal, normalize(vViewPosition))), 2.4);
  totalEmissiveRadiance += diffuseColor.rgb * uPEmi + vec3(0.50, 0.72, 1.0) * rimShare * uPRim;`;

function lightRim(material: MeshStandardMaterial, program: string, rim: number, selfLight: number): void {
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    shader.uniforms.uPRim = { value: rim };
    shader.uniforms.uPEmi = { value: selfLight };
    shader.fragmentShader = UNIFORMS + shader.fragmentShader.replace('#include <emissivemap_fragment>', GLOW_GLSL);
  };
  material.customProgramCacheKey = () => program;
}

/** Repaints a material of a kit, its own light with it. */
export function tintKitMat(material: MeshStandardMaterial, colour: ColorRepresentation): void {
  const { emi = SELF_LIGHT } = material.userData;
  material.color.set(colour);
  material.emissive.copy(material.color).multiplyScalar(emi);
}

export class MatKit {
  readonly list: Material[] = [];

  /** One colour. */
  std(colour: ColorRepresentation, { emi = SELF_LIGHT, rim = 0.5, ...options }: StdOptions = {}): MeshStandardMaterial {
    const material = this.keep(new MeshStandardMaterial(surfaceOf({ rough: 0.62, ...options })));
    material.userData.emi = emi;
    tintKitMat(material, colour);
    if (rim > 0) lightRim(material, 'ptoon', rim, 0);
    return material;
  }

  /** The colours of the geometry. */
  vc({ emi = SELF_LIGHT, rim = 0.5, ...options }: Omit<StdOptions, 'metal'> = {}): MeshStandardMaterial {
    const surface = surfaceOf({ rough: 0.74, ...options });
    const material = this.keep(new MeshStandardMaterial({ ...surface, vertexColors: true }));
    material.userData.emi = emi;
    lightRim(material, 'pvc', rim, emi);
    return material;
  }

  /** As bright by night as by day. */
  flat(colour: ColorRepresentation, { side = FrontSide, opacity = 1 } = {}): MeshBasicMaterial {
    const seeThrough = opacity < 1 && { transparent: true, opacity, depthWrite: false };
    return this.keep(new MeshBasicMaterial({ color: colour, side, ...seeThrough }));
  }

  dispose(): void {
    for (const material of this.list.splice(0)) material.dispose();
  }

  private keep<Kind extends Material>(material: Kind): Kind {
    this.list.push(material);
    return material;
  }
}

function surfaceOf({ rough, metal = 0, side = FrontSide, flat = false }: StdOptions): MeshStandardMaterialParameters {
  return { roughness: rough, metalness: metal, side, flatShading: flat };
}
