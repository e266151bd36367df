/**
 * The materials that every car is dressed from: the trim palette, one paint per colour, and the clearcoat switch.
 * All of them are shared, and none has a texture of its own, so disposing a car never touches them.
 */
import {
  Color,
  Material,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { LruMap } from '@/base/collections/LruMap';
import { WeakList } from '@/base/collections/WeakList';
import { switchAura } from '@/cars/effects/phantomAura';
import { plateAtlasTexture } from '@/render/textures/plateAtlas';

/** More than a full room wears. */
const COLORS_KEPT = 128;
const PAINT = {
  /** Below this lightness a paint needs more gloss and less metal to show any shape at night. */
  darkBelow: 0.15,
  brightChannel: 0.6,
  brightLightness: 0.55,
  /** Keeps white cars under the bloom threshold. */
  brightCap: 0.84,
  noCap: 10000,
} as const;

const clearcoated = new WeakList<MeshPhysicalMaterial>();
const clearcoats = new WeakMap<MeshPhysicalMaterial, number>();
let clearcoatOn = true;

/** Gives the material a clearcoat that follows the reflections option. */
export function withClearcoat<M extends MeshPhysicalMaterial>(material: M, strength: number): M {
  clearcoated.add(material);
  clearcoats.set(material, strength);
  material.clearcoat = clearcoatOn ? strength : 0;
  return material;
}

export function setClearcoat(on: boolean): void {
  if (on === clearcoatOn) return;
  clearcoatOn = on;
  switchAura({ dense: on });
  clearcoated.forEach((material) => {
    material.clearcoat = (on && clearcoats.get(material)) || 0;
    material.needsUpdate = true;
  });
}

/** Draws the material on top of surfaces that it lies flat on. */
export function withPolyOffset<M extends Material>(material: M, strength = 1): M {
  material.polygonOffset = true;
  material.polygonOffsetFactor = -strength;
  material.polygonOffsetUnits = -4 * strength;
  return material;
}

const PAINT_CAP_GLSL = /* glsl */ `
  float paintPeak = max(outgoingLight.r, max(outgoingLight.g, outgoingLight.b));
  if (paintPeak > uPaintCap) outgoingLight *= (uPaintCap + (paintPeak - uPaintCap) * 0.25) / paintPeak;
  #include <opaque_fragment>`;

/** Compresses the light above `cap` to a quarter, keeping its hue. The cap is a uniform: all share one program. */
export function applyPaintCap<M extends Material>(material: M, cap = 1): M {
  const uniform = { value: cap };
  material.userData.paintCap = uniform;
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    shader.uniforms.uPaintCap = uniform;
    shader.fragmentShader = `uniform float uPaintCap;\n${shader.fragmentShader}`.replace(
      '#include <opaque_fragment>',
      PAINT_CAP_GLSL,
    );
  };
  material.customProgramCacheKey = () => 'car-paint-cap';
  return material;
}

/** A physical material under a full clearcoat. */
export function coatedMat(
  color: number,
  metalness: number,
  roughness: number,
  more?: MeshPhysicalMaterialParameters,
): MeshPhysicalMaterial {
  return withClearcoat(new MeshPhysicalMaterial({ color, metalness, roughness, ...more }), 1);
}

/** A metal/roughness material without further layers. */
export function bareMat(
  color: number,
  metalness: number,
  roughness: number,
  more?: MeshStandardMaterialParameters,
): MeshStandardMaterial {
  return new MeshStandardMaterial({ color, metalness, roughness, ...more });
}

const plate = bareMat(0xffffff, 0.1, 0.45, { emissive: new Color(0.32, 0.32, 0.3) });

/** Trim, glass, rubber and metal. Columns: colour, metalness, roughness. The `…Lite` entries stand in on cheap cars. */
export const CAR_MATS = {
  glass: applyPaintCap(coatedMat(0x080b12, 0.2, 0.05, { envMapIntensity: 1.8 })),
  rubber: bareMat(0x101012, 0, 0.92),
  glassLite: bareMat(0x080b12, 0.4, 0.06, { envMapIntensity: 1.8 }),
  darkLite: bareMat(0x0b0c10, 0.3, 0.45),
  metalLite: bareMat(0xc4c9d1, 1, 0.18, { envMapIntensity: 1.5 }),
  sidewall: bareMat(0x1b1c1f, 0, 0.8),
  trimGloss: applyPaintCap(coatedMat(0x06070a, 0.3, 0.2)),
  trimMatte: bareMat(0x131418, 0.1, 0.85),
  carbon: coatedMat(0x14161a, 0.4, 0.32),
  chrome: bareMat(0xe4e8ef, 1, 0.16, { envMapIntensity: 1.6 }),
  caliper: coatedMat(0xc81d25, 0.2, 0.3),
  disc: bareMat(0x5a5d63, 0.9, 0.45),
  /** Its atlas is painted on first use, and only where there is a page: cars are also built in Node. */
  get plate(): MeshStandardMaterial {
    if (!plate.map && typeof document !== 'undefined') plate.map = plate.emissiveMap = plateAtlasTexture();
    return plate;
  },
  grille: bareMat(0x0b0c0f, 0.5, 0.6),
  lensHousing: coatedMat(0x0b0b0e, 0.45, 0.06, { envMapIntensity: 2 }),
  badge: coatedMat(0x020203, 0.5, 0.08),
  darkChrome: bareMat(0x3a3e46, 1, 0.2, { envMapIntensity: 1.4 }),
  amber: coatedMat(0xd9730f, 0.1, 0.15, { emissive: 0x5a2400 }),
  headLens: coatedMat(0x1a1d24, 0.6, 0.04, { envMapIntensity: 2.2 }),
  mirrorGlass: bareMat(0x9aa3ad, 1, 0.04, { envMapIntensity: 2 }),
  redLine: bareMat(0xc8102e, 0.2, 0.4),
} as const;

/**
 * Turns a maker into a getter that answers the same material for the same colour. Strangers bring any colour there is,
 * so those not asked for any more are forgotten, and last as long as the cars that wear them.
 */
export function perColor<M extends Material>(make: (hex: number) => M): (hex: number) => M {
  const made = new LruMap<number, M>(COLORS_KEPT);
  return (hex) => {
    return getOrMake(made, hex, make);
  };
}

function lightnessOf(color: Color): number {
  return color.getHSL({ h: 0, s: 0, l: 0 }).l;
}

/** The clearcoat paint of a colour. */
export const colorPaintMat = perColor((hex) => {
  const color = new Color(hex);
  const lightness = lightnessOf(color);
  const paint =
    lightness < PAINT.darkBelow
      ? coatedMat(hex, 0.3, 0.22, { clearcoatRoughness: 0.05, envMapIntensity: 1.6 })
      : coatedMat(hex, 0.5, 0.28, { clearcoatRoughness: 0.05, envMapIntensity: 1.45 });
  const bright = Math.max(color.r, color.g, color.b) > PAINT.brightChannel && lightness > PAINT.brightLightness;
  return applyPaintCap(paint, bright ? PAINT.brightCap : PAINT.noCap);
});

/** The paint of a colour without clearcoat, for traffic and other cheap cars. */
export const plainPaintMat = perColor((hex) =>
  lightnessOf(new Color(hex)) < PAINT.darkBelow
    ? bareMat(hex, 0.35, 0.2, { envMapIntensity: 1.5 })
    : bareMat(hex, 0.55, 0.24, { envMapIntensity: 1.5 }),
);

/** Nothing else on a car has it. */
const RIM_FINISH = { metalness: 0.9, roughness: 0.26, envMapIntensity: 1.4 } as const;

export const rimMetalMat = perColor((color) => new MeshStandardMaterial({ color, ...RIM_FINISH }));

export function isRimMetal({ metalness, roughness }: MeshStandardMaterial): boolean {
  return metalness === RIM_FINISH.metalness && roughness === RIM_FINISH.roughness;
}

export const caliperMat = perColor((hex) => coatedMat(hex, 0.2, 0.3));
