/** The few kinds of material that the scenery kits are made of, so that a kit reads as a table of colours. */
import {
  AdditiveBlending,
  Color,
  Material,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  type Texture,
} from 'three';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import type { LinearRgb } from '@/track/routeModel';

const LIGHT_POOL = { opacity: 0.42, layer: 2 } as const;

export const lit = (color: number, emissive = 0) => new MeshLambertMaterial({ color, emissive });

/** Each material that the moon lifts out of the dark, and its colour on an ordinary night. */
const underMoon: { material: MeshLambertMaterial; color: Color }[] = [];
let moonlight = 1;

function followMoon(material: MeshLambertMaterial): MeshLambertMaterial {
  underMoon.push({ material, color: material.color.clone() });
  material.color.multiplyScalar(moonlight);
  return material;
}

/** How much of the moon's light reaches the land, from 0 to 1. */
export function setMoonlight(share: number): void {
  moonlight = share;
  for (const { material, color } of underMoon) material.color.copy(color).multiplyScalar(share);
}

/** Foliage, grass and rock reflect so little that at night they sink into the fog; `gain` lifts them back out. */
export function moonlit(material: MeshLambertMaterial, gain: number): MeshLambertMaterial {
  material.color.multiplyScalar(gain);
  return followMoon(material);
}

/** The night's light is blue, and the film curve takes the little red that it leaves: pines would turn emerald. */
const PLANT_TINT = { red: 1.3, blue: 0.85 } as const;

/** The colour of grass or leaves, lifted by `gain` like anything `moonlit`, and kept green. */
export function moonlitGreen(color: Color, gain: number): Color {
  color.multiplyScalar(gain);
  color.r *= PLANT_TINT.red;
  color.b *= PLANT_TINT.blue;
  return color;
}

export function plant(material: MeshLambertMaterial, gain: number): MeshLambertMaterial {
  moonlitGreen(material.color, gain);
  return followMoon(material);
}

export const standard = (color: number, roughness: number, metalness: number) =>
  new MeshStandardMaterial({ color, roughness, metalness });

export const unlit = (rgb: LinearRgb, map: Texture | null = null) =>
  new MeshBasicMaterial({ color: new Color(...rgb), map });

/** Flat paint that never flickers against the surface it lies on; a higher layer covers a lower one. */
export const groundPaint = (rgb: LinearRgb, layer: number) => withPolyOffset(unlit(rgb), layer);

/** Light that a lamp throws on the ground, added to whatever lies there. */
export function groundLight(
  rgb: LinearRgb,
  map: Texture | null,
  { opacity, layer }: { opacity: number; layer: number } = LIGHT_POOL,
): MeshBasicMaterial {
  const material = unlit(rgb, map);
  material.setValues({ transparent: true, opacity, blending: AdditiveBlending, depthWrite: false });
  return withPolyOffset(material, layer);
}

/** Every material among a kit's fields, members of lists included, in field order. */
export function kitMaterialList(kit: object): Material[] {
  return Object.values(kit)
    .flat()
    .filter((value) => value instanceof Material);
}
